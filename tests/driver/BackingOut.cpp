/*
 * Brings the player back to the main menu or to control of the game from whatever is on the
 * screen. BackOutUntil repeats a small step until its condition holds, and each step presses at
 * most one way out: Quit in the game menu, or what BackOut chooses. The conditions are asked anew
 * every time, since windows may open or close between steps. Waiting for disk or network goes by
 * the real clock instead, because frames can run much faster than either.
 */
#include "driver/BackingOut.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "driver/GameSteps.h"
#include "driver/WindowSteps.h"
#include "engine/Time.h"
#include "engine/scene/Scenes.h"
#include "frontend/menu/MainMenu.h"
#include "game/Game.h"
#include "game/PlayState.h"
#include "hud/HUD.h"
#include "net/Multiplayer.h"
#include "player/PlayerInput.h"

using Journey::Words;

namespace {

// Of the windows that swallow the back key on purpose.
constexpr std::pair<std::string_view, const char*> kWaysOut[] = {
    {"EulaWnd", "Accept"},       {"PlaceholderAdWnd", "Close"}, {"PermissionWnd", "Ok"},
    {"TestTillWnd", "Cancel"},   {"SaveFailedWnd", "Cancel"},   {"BuyItemWnd", "Close"},
    {"BuyItemWnd", "MoreCoins"}, {"SkinPreviewWnd", "Close"}};

bool IsOnTop(std::string_view window) {
  return Window::Top() && Window::Top()->Object().Name() == window;
}

// Of the top window; false when it is missing or covered.
bool TryToPress(const char* name) {
  // Needs a window on top, so callers ask IsOnTop first.
  SceneObject* button = Window::Top()->Object().FindBelow(name);
  try {
    if (!button || !button->IsActive()) return false;
    TouchWidget(*button, 2);
    return true;
  } catch (const Journey::NotPossibleError&) {
    // A covered button is no error here: the caller goes on to the next way out.
    return false;
  }
}

// An earlier step may have left fingers resting on the screen, and they would disturb the presses
// to come. The frame lets the game notice that they are gone.
void LetGo() {
  for (const char* finger : {"0", "1", "2"}) Journey::Do(fmt::format("finger up {} 0 0", finger));
  Journey::RunFrames(1);
}

// ---- Waiting ----

bool IsSpinning() {
  return std::ranges::any_of(Interface::Root().FindAllInChildren<Loader>(), &Loader::IsActive);
}

// For the disk or the network, unless a window asks something meanwhile.
bool IsBusy() {
  // These windows wait for an answer, so waiting for them would only use up the time.
  if (IsOnTop("PlaceholderAdWnd") || IsOnTop("TestTillWnd") || dynamic_cast<DefaultWnd*>(Window::Top())) return false;
  // Being neither in the menu nor in a world counts as loading.
  return IsOnTop("ProgressBar") || IsSpinning() || (!Scenes::FindOnly<MainMenu>() && !IsInAWorld());
}

// The other end takes real time, in which frames would race ahead. Giving up is no failure.
void WaitWhile(bool (*condition)(), int seconds) {
  const int64_t end = Time::ClockMilliseconds() + seconds * 1000;
  while (condition() && Time::ClockMilliseconds() < end) {
    SetThreadsAsAsked();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Journey::RunFrames(1);
  }
}

// ---- The ways back ----

void BackOutUntil(bool (*isThere)(), bool leavesTheWorld, const std::string& whatWentWrong) {
  // Must come before the first step, which may already press a button.
  LetGo();
  const auto step = [&] {
    if (isThere()) return true;
    if (leavesTheWorld && IsOnTop("GameMenuWnd") && TryToPress("Quit")) return false;
    // Without a window, back is pressed only on the way out of a world. A player who is to regain
    // control just waits, for instance until a fade or pause ends.
    if (Window::Top() || leavesTheWorld) BackOut();
    if (IsBusy()) std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return false;
  };
  try {
    Journey::RunUntil(step, whatWentWrong);
  } catch (const TimeoutError&) {
    // The picture and the names of the windows show where it got stuck, which the bare timeout
    // would not tell.
    Journey::Do("screenshot stuck");
    std::string shown;
    for (const Window* window : Window::AllShown()) shown += " " + window->Object().Name();
    throw TimeoutError(whatWentWrong + ". Shown are:" + shown);
  }
}

// Nothing is left of the way there: no fade, and nothing that takes the touches. An ad may come at any time.
bool IsMainMenuClear() {
  if (!IsAtMainMenu()) return false;
  Journey::RunFrames(20);
  // Asked again because a window may have opened during those frames.
  if (!IsAtMainMenu()) return false;
  Words button("MainMenu/SinglePlayer"), fade("MainMenu/Fade");
  try {
    Reach(NextWidget(button));
  } catch (const Journey::NotPossibleError& covered) {
    // An open list rightly covers the button, so the next step may still close it. Anything else
    // in the way is reported as an error rather than as "not yet".
    if (std::ranges::any_of(Interface::Root().FindAllInChildren<PopupList>(), &PopupList::IsOpen)) return false;
    throw InvalidOperationError(covered.what());
  }
  if (NextWidget(fade).Find<Widget>()->Alpha() > 0) throw InvalidOperationError("The main menu stays dimmed");
  return true;
}

bool HasControlOrCannot() {
  // Outside a world, or when dead, there is no control to regain, so the step ends well.
  if (!IsInAWorld() || IsOnTop("DieWnd")) return true;
  return !Window::Top() && Playing().Input().IsInputEnabled() && !Playing().Input().Lock &&
         HUD::Instance()->Enabled() && !HUD::Instance()->Fade() && !Playing().Clock().IsPaused();
}

const Journey::Steps kSteps([] {
  Journey::AddStep("back to the main menu",
                   [](Words&) { BackOutUntil(IsMainMenuClear, true, "No way leads back to the main menu"); });
  Journey::AddStep("regain control", [](Words&) {
    BackOutUntil(HasControlOrCannot, false, "The player does not get the controls back");
  });
  Journey::AddStep("wait while busy", [](Words&) { WaitWhile(IsBusy, 15); });
  Journey::AddStep("wait for the link", [](Words&) {
    Journey::RunFrames(10);
    // Ends at once outside a world, and after four seconds goes on even without a connection.
    WaitWhile([] { return IsInAWorld() && !Multiplayer::Instance().IsConnected(); }, 4);
  });
});

}  // namespace

void BackOut() {
  // A window may stand here twice, and its buttons are tried in order: BuyItemWnd first by Close,
  // then by MoreCoins. If none can be pressed, the back key is used after all.
  for (const auto& [window, button] : kWaysOut) {
    if (IsOnTop(window) && TryToPress(button)) return;
  }
  Journey::Do("key Escape");
  Journey::RunFrames(12);
}

bool IsAtMainMenu() {
  const MainMenu* menu = Scenes::FindOnly<MainMenu>();
  return menu && menu->AreMainButtonsShown() && !menu->IsLoaderShown() && !Window::Top();
}

bool IsInAWorld() {
  // The order matters: Playing() is asked only once the scene is known to exist.
  return Scenes::Find("Game") && Playing().IsPlaying() && !Playing().Object().Find<PlayState>()->IsLeaving();
}
