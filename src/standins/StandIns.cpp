/*
 * Gathers the PC's substitutes for the phone services into one PlatformServices. The small ones
 * are defined here and do little more than log, refuse or agree; the others have files of their
 * own.
 */
#include "standins/StandIns.h"

#include <utility>

#include "engine/Completions.h"
#include "engine/Log.h"
#include "engine/platform/Folders.h"
#include "engine/web/Web.h"
#include "standins/DesktopBrowser.h"
#include "standins/PermissionsDialog.h"
#include "standins/PlaceholderAds.h"
#include "standins/TestTill.h"

namespace {

// An event "level" with the parameter coins of 5 becomes "Analytics: level; coins = 5".
struct LoggedAnalytics : IAnalytics {
  void Start(const Setup&) override {}  // it needs no key
  void Send(const std::string& eventName, const Parameters& parameters) override {
    std::string line = "Analytics: " + eventName;
    for (const auto& [name, value] : parameters) line += fmt::format("; {} = {}", name, value);
    Log::Info(line);
  }
};

struct NoSignIn : ISignIn {
  User LocalUser() const override { return {}; }
  void Authenticate(std::function<void(bool)> done) override {
    // Posted and not called at once, so the caller never gets its answer inside its own call.
    Completions::Post([done = std::move(done)] { done(false); });
  }
};

struct PicturesFolder : IGallery {
  bool ScanMedia(const std::filesystem::path&) override { return true; }
  void Open() override { ShowFolder(Folders::Pictures()); }
};

// The server may be on this very machine.
struct AlwaysReachable : IReachability {
  bool IsInternetReachable() const override { return true; }
};

}  // namespace

// Makes new objects at each call. As it may run before the engine starts, their constructors must
// not need the engine: the till, for one, reads its file only in Start.
PlatformServices StandIns() {
  return {.billing = std::make_shared<TestTill>(),
          .adMediation = std::make_shared<PlaceholderMediation>(),
          .windowsStoreAds = std::make_shared<PlaceholderWindowsStoreAds>(),
          .analytics = std::make_shared<LoggedAnalytics>(),
          .signIn = std::make_shared<NoSignIn>(),
          .permissions = std::make_shared<PermissionsDialog>(),
          .gallery = std::make_shared<PicturesFolder>(),
          .reachability = std::make_shared<AlwaysReachable>(),
          .browser = std::make_shared<DesktopBrowser>()};
}
