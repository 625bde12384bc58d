#include "services/reports/Secrets.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "core/settings/OnlineSettings.h"
#include "core/settings/OptionsStorage.h"
#include "engine/platform/Device.h"

namespace {

std::string Without(std::string_view secret, std::string_view text) {
  std::string masked;
  for (size_t at = 0; (at = text.find(secret)) != text.npos; text.remove_prefix(at + secret.size())) {
    masked.append(text.substr(0, at)).append(Secrets::Mask);
  }
  return masked.append(text);
}

}  // namespace

std::string Secrets::Masked(std::string text) {
  using namespace OnlineSettings;
  std::vector<std::string> secrets{OptionsStorage::DeviceId(), Device::Get().id};
  for (Name name : {MailPassword, SocialKey, SocialSecret, AnalyticsKey, AdNetworkKey}) secrets.push_back(Get(name));
  std::ranges::sort(secrets, std::greater(), &std::string::size);  // one may be a part of another
  for (const std::string& secret : secrets) {
    if (!secret.empty()) text = Without(secret, text);
  }
  return text;
}
