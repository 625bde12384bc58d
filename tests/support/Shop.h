// A running game with nothing in it but the store, on a scripted phone. No server answers unless the test names one.
#pragma once

#include <gmock/gmock.h>

#include <string>

#include "core/Core.h"
#include "core/settings/OnlineSettings.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Engine.h"
#include "engine/platform/Preferences.h"
#include "net/Multiplayer.h"
#include "services/Services.h"
#include "services/reports/AnalyticsWrapper.h"
#include "skins/SkinPackSet.h"
#include "store/StoreService.h"
#include "store/items/PriceListFile.h"
#include "support/ScriptedServices.h"
#include "support/TemporaryFolder.h"
#include "support/TestServer.h"
#include "support/WaitFor.h"

// A block of a price list.
inline std::string Entry(const std::string& id, const std::string& type, const std::string& lines = "") {
  return "{\nid: " + id + "\ntype: " + type + "\n" + lines + "\n}\n";
}

inline std::string Reply(const std::string& body, const std::string& status = "200 OK") {
  return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
         body;
}

inline std::string AddressOf(const TestServer& server) {
  return "http://127.0.0.1:" + std::to_string(server.Port());
}

inline bool RunUntil(const std::function<bool()>& condition) {
  return WaitFor([&] {
    WaitForTheWeb();
    Engine::RunFrame();
    return condition();
  });
}

class Shop : public testing::Test {
 protected:
  Shop() { Start(); }
  ~Shop() override {
    Stop();
    OnlineSettings::Reset();
  }

  static StoreService& Store() { return StoreService::Instance(); }
  static Account& Wallet() { return Account::Instance(); }
  static SkinPack& Pack(std::string_view id) { return *SkinPackSet::Instance().GetSkinPackById(id); }

  // With the list that is downloaded, stored or built in.
  static void Open() {
    Store().Init();
    ASSERT_TRUE(RunUntil([] { return Store().IsConfigLoaded(); }));
  }
  static void OpenWith(const std::string& priceList) {
    PriceListFile::RewritePriceList(priceList);
    Open();
  }

  // Ends the game and starts it again; wiping takes the preferences away in between.
  enum class Disk { Kept, Wiped };
  void Restart(Disk disk = Disk::Kept) {
    Stop();
    if (disk == Disk::Wiped) std::filesystem::remove(folder / "preferences.txt");
    Start();
  }

  TemporaryFolder folder;
  ScriptedServices phone;

 private:
  void Start() {
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    Preferences::Load();
    InitCore();
    StartServices(phone.All());
    AnalyticsWrapper::StartSession();
    phone.analytics->events.clear();
  }
  static void Stop() {
    Multiplayer::Instance().HardDisconnect();
    Preferences::Flush();
    Engine::Stop();
  }
};
