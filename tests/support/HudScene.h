// A player on flat land under a HUD that is not yet initialised. On the default phone a pixel is a unit.
//
//   HudScene scene(GameType::Creative);
//   scene.Play();
//   Screen::Click(scene.Part("Fly"));
#pragma once

#include "core/settings/OptionsStorage.h"
#include "engine/platform/Preferences.h"
#include "hud/HUD.h"
#include "player/FingerGesturesWrapper.h"
#include "player/PlayerInput.h"
#include "support/Camp.h"
#include "support/Screen.h"

// Comes before the engine starts, and takes back what a test has chosen.
class HudSettings {
 public:
  HudSettings(std::string_view device, bool isRoom) {
    Preferences::Load();
    Device::Set({});
    if (!device.empty()) Device::SetFromText(device);
    Globals::IsMultiplayerMode = isRoom;
  }
  ~HudSettings() {
    using namespace OptionsStorage;
    for (Setting<bool>* setting : {&IsLeftHandedMode, &IsSplitControlMode, &ShowCompass}) setting->Hold(false);
    IsDebugBuild.Hold(false);
    EnableChat.Hold(true);
    Globals::IsMultiplayerMode = false;
    Interface::SetSafeInsets({});
    Device::Set({});
  }

 private:
  TemporaryFolder _folder;
};

class HudScene : private HudSettings, public Camp {
 public:
  explicit HudScene(GameType type = GameType::Survival, std::string_view device = "", bool isRoom = false)
      : HudSettings(device, isRoom),
        Camp(type),
        gestures(SceneObject::Create("Gestures").Add<FingerGesturesWrapper>()),
        input(SceneObject::Create("Input").Add<PlayerInput>(player, gestures)) {}

  HUD& Hud() { return HUD::Instance() ? *HUD::Instance() : HUD::Make(player, input, gestures); }
  HUD& Play() {
    Hud().Init();
    Hud().Fading(false, 0.05f);
    Hud().SetEnabled(true);
    Screen::RunFrames(6);
    return Hud();
  }

  Ui Part(std::string_view name) { return Ui(Hud().Object())[name]; }
  bool Shows(std::string_view name) {
    const SceneObject* part = Hud().Object().FindBelow(name);
    return part && part->IsActive();
  }

  FingerGesturesWrapper& gestures;
  PlayerInput& input;
};
