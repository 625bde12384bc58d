// The services on a scripted phone of 1280 x 720 pixels, in a running engine, with a scripted site as their server.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/settings/OnlineSettings.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Engine.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "services/Services.h"
#include "services/ads/AdsManager.h"
#include "support/ScriptedServices.h"
#include "support/ScriptedSite.h"
#include "support/TemporaryFolder.h"
#include "support/WaitFor.h"

// Sets up device, engine, preferences and services for each test and puts the global settings back
// afterwards. Tests advance the game by whole frames: FramesUntil lets web requests finish, runs a
// frame and then looks at its condition, and StartAds is built on that. What the game asks for is
// found in `phone` and `site`.
class ServicesTest : public testing::Test {
 protected:
  ServicesTest() {
    Device::Set({.model = "Brick 3", .system = "Oak 11", .id = "the-pin-of-this-phone"});
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    Preferences::Load();
    OnlineSettings::Set(OnlineSettings::Web, site.Address());
    OptionsStorage::ShowAds.Hold(true);
    OptionsStorage::BannerAdsCallsCount.Hold(0);
    OptionsStorage::FullscreenAdsCallsCount.Hold(0);
    StartServices(phone.All());
  }
  ~ServicesTest() override {
    // The members still exist in this body, so completions left after the stop can reach the phone
    // and the site.
    Engine::Stop();
    Completions::Deliver();
    SetFailureListener({});
    SLogger::SetEnabled(false);
    OnlineSettings::Reset();
    Device::Set({});
  }

  static void Frames(int count = 3) {
    for (int i = 0; i < count; ++i) Engine::RunFrame();
  }
  static bool FramesUntil(const std::function<bool()>& condition) {
    return WaitFor([&] {
      WaitForTheWeb();
      Frames(1);
      return condition();
    });
  }

  static bool StartAds() {
    return FramesUntil([] {
      // Asked again before each look until the session has started, not just once.
      AdsManager::StartSession();
      return AdsManager::IsSessionStarted();
    });
  }
  bool StartAds(const std::string& rules) {
    // The rules must be on the site before the first StartSession; without them it would answer
    // 404.
    site.Put(Constants::KestruneAdsConfigId(), rules);
    return StartAds();
  }

  static void LogEverything() {
    SLogger::SetEnabled(true);
    SLogger::SetEnabledComponents(LogComponents::All);
  }

  // Members are made before the constructor's body runs: the folder is in place when the
  // preferences are loaded, and the site has its port when its address is set.
  TemporaryFolder folder;
  ScriptedSite site;
  ScriptedServices phone;
};
