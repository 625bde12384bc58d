// Thumbs that stay on the HUD's controls, what they do to the player, and the HUD's states for the sweep.
#include <map>

#include "core/settings/Globals.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/LanguageWrapper.h"
#include "driver/GameSteps.h"
#include "driver/Sweep.h"
#include "driver/WindowSteps.h"
#include "engine/Errors.h"
#include "engine/platform/Input.h"
#include "hud/DieWnd.h"
#include "hud/GameMenuWnd.h"
#include "hud/HUD.h"
#include "hud/chat/OnScreenMessagesWnd.h"
#include "player/Player.h"
#include "services/ads/AdsManager.h"
#include "storage/SaveFailureText.h"
#include "store/Account.h"
#include "store/StoreService.h"

namespace {

using Journey::Words;

// The last place of each finger. It is kept between steps because "by" goes on from it and "off"
// lifts the finger there.
std::map<int, Vector2> thumbs;  // in units

HUD& TheHud() {
  if (!HUD::Instance()) throw Journey::NotPossibleError("There is no HUD");
  return *HUD::Instance();
}

// In units. The layout is brought up to date first, since a widget may have moved or changed its
// size since the last frame. An area from x = 10 with a width of 40 has its middle at 30, which
// ToWorld then takes out of the object's own space.
Vector2 MiddleOf(const SceneObject& object) {
  Interface::Layout();
  const Rectangle area = object.Find<Widget>()->Area();
  return object.ToWorld({area.x + area.width / 2, area.y + area.height / 2, 0});
}

// "thumb 0 on Joystick/Forward", "thumb 1 at 200 50", "thumb 1 by -80 0", "thumb 0 off"
void Thumb(Words& words) {
  constexpr int kFramesOfSlide = 10;
  const int finger = words.NextInt();
  // A reference into the map, so that each change below is remembered for the next step.
  Vector2& place = thumbs[finger];
  if (words.Take("by")) {
    // Spread over ten frames, so that the game sees a slide and not a jump: "by -80 0" moves the
    // thumb by -8 in each frame.
    const Vector2 step = words.NextPixel() / float(kFramesOfSlide);
    for (int i = 0; i < kFramesOfSlide; i++) {
      Input::SimulateTouchMove(finger, Interface::ToPixels(place += step));
      Journey::RunFrames(1);
    }
  } else if (words.Take("off")) {
    Input::SimulateTouchUp(finger, Interface::ToPixels(place));
  } else {
    const std::string how = words.Next();
    if (how != "on" && how != "at") throw ArgumentError("words", "A thumb goes on, at, by or off");
    // NextPixel only reads two numbers; here they count as units and are turned into pixels when
    // the touch is sent.
    place = how == "on" ? MiddleOf(NextWidget(words)) : words.NextPixel();
    Input::SimulateTouchDown(finger, Interface::ToPixels(place));
  }
  // Lets the game take in the touch before the next line. After a slide it is one more frame with
  // the thumb at rest.
  Journey::RunFrames(1);
}

// The option comes first, because the call to the HUD is not told which hand it is.
void SetLeftHanded(bool isLeftHanded) {
  OptionsStorage::IsLeftHandedMode.Set(isLeftHanded);
  TheHud().SetLeftRightHandedMode();
}

// Returns without running a frame when the prices are there already.
void LoadPrices() {
  StoreService& store = StoreService::Instance();
  if (!store.IsConfigLoaded()) store.Init();
  Journey::RunUntil([&] { return store.IsConfigLoaded(); }, "No price list came");
}

void AddHudState(std::string name, Sweep::World world, bool isLeftHanded) {
  // Captures by value, since the sweep may call it after AddHudState has returned.
  const auto show = [=] {
    Account::Instance().UnlockCompass();
    SetLeftHanded(isLeftHanded);
  };
  // Puts back what the states change, so that the next one does not begin left-handed or with the
  // compass showing.
  const auto undo = [] {
    OptionsStorage::ShowCompass.Set(false);
    SetLeftHanded(false);
    TheHud().SetEnabled(true);
  };
  Sweep::Add(std::move(name), show, {.world = world, .undo = undo});
}

// As many as there is room for, so that none is left of the language before.
void ShowNotices() {
  OnScreenMessagesWnd& notices = TheHud().SystemMessagesWnd();
  // The errors are made only for their text and are not thrown.
  notices.Add(SaveFailureText(DiskFullError("")), Theme::Short);
  notices.Add(SaveFailureText(AccessDeniedError("")), Theme::Short);
  for (const char* term : {"YouCantSleepMonstersNearby", "YouCanOnlySleepAtNight"}) {
    // Looked up when the notices are shown, not when the state is added, so the text is in the
    // language of that moment.
    notices.Add(LanguageWrapper::Get(std::string("Constants.Messages.") + term), Theme::Accent);
  }
}

void AddWindows() {
  AddHudState("HUD", Sweep::World::Survival, false);
  AddHudState("HUD-left-handed", Sweep::World::Survival, true);
  Sweep::Add("HUD-notices", ShowNotices, {.world = Sweep::World::Survival});
  AddHudState("HUD-creative", Sweep::World::Creative, false);
  AddHudState("HUD-creative-left-handed", Sweep::World::Creative, true);
  Sweep::Add("GameMenuWnd", [] { Window::Make<GameMenuWnd>().Show(); });
  Sweep::Add("GameMenuWnd-room", [] {
    // On only while the menu is made, which is when it can differ for a room. It is off again
    // before the window shows, so that no frame of the game runs in multiplayer mode.
    Globals::IsMultiplayerMode = true;
    GameMenuWnd& menu = Window::Make<GameMenuWnd>();
    Globals::IsMultiplayerMode = false;
    menu.Show();
  });
  Sweep::Add("DieWnd", [] {
    // Waits for the prices first, so that the window does not depend on how soon they come.
    LoadPrices();
    Window::Make<DieWnd>().ShowAt({-12345, 12345});
  });
}

const Journey::Steps kSteps([] {
  Journey::AddStep("thumb", Thumb);
  Journey::AddStep("unlock the compass", [](Words&) { Account::Instance().UnlockCompass(); });
  Journey::AddStep("start the ads", [](Words&) {
    LoadPrices();
    const auto hasStarted = [] {
      // Tried again before each frame until it works, as the rules for ads may arrive later than
      // the prices.
      AdsManager::StartSession();
      return AdsManager::IsSessionStarted();
    };
    Journey::RunUntil(hasStarted, "The ad rules did not come");
  });
  // In units, as "thumb 0 at" takes them, so an answer can be used there unchanged.
  Journey::AddValue("middle x", [](Words& words) { return MiddleOf(NextWidget(words)).x; });
  Journey::AddValue("middle y", [](Words& words) { return MiddleOf(NextWidget(words)).y; });
  Journey::AddValue("map x", [](Words&) { return ThePlayer().Position3i().x; });
  Journey::AddValue("map z", [](Words&) { return ThePlayer().Position3i().z; });
  // Rounded, because a comparison allows only a tiny difference: 89.6 answers 90.
  Journey::AddValue("yaw", [](Words&) { return std::lround(ThePlayer().Yaw()); });
  Journey::AddValue("sneaking", [](Words&) { return ThePlayer().IsSneaking; });
  AddWindows();
});

}  // namespace
