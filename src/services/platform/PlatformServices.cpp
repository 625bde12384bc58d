#include "services/platform/PlatformServices.h"

#include <utility>

#include "engine/Errors.h"

namespace {

PlatformServices& Current() {
  static auto& services = *new PlatformServices;  // static objects may still use them while they go
  return services;
}

}  // namespace

const PlatformServices& PlatformServices::Get() {
  if (!Current().billing) throw InvalidOperationError("The services have not been started");
  return Current();
}

void PlatformServices::Set(PlatformServices services) {
  if (!services.billing || !services.adMediation || !services.windowsStoreAds || !services.analytics ||
      !services.signIn || !services.permissions || !services.gallery || !services.reachability || !services.browser) {
    throw MissingArgumentError("services", "One of the phone's services is missing");
  }
  Current() = std::move(services);
}
