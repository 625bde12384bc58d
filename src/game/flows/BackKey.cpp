#include "game/flows/BackKey.h"

#include "game/PlayState.h"
#include "game/flows/PauseMenu.h"
#include "game/flows/Sleep.h"
#include "services/ads/AdsManager.h"
#include "ui/Window.h"

void BackKey::OnCreated() {
  Listen(Window::BackInScene(), [this] { UserInputOnEscapePressed(); });
}

void BackKey::UserInputOnEscapePressed() {
  if (AdsManager::IsDisplayingFullscreenAds() || _sleep.IsSleeping() || !_playState.CanPlay()) return;
  if (!_opening.IsRunning()) _opening = Start(OpenMenu());
}

Routine BackKey::OpenMenu() {
  constexpr float kDelay = 0.1f;
  _playState.LockInput();
  co_await Seconds(kDelay);
  const Window* top = Window::Top();
  const bool isOvertaken = top && top->GetRole() == Window::Role::Modal;  // whose flow gives the controls back
  if (!isOvertaken) _pauseMenu.MenuButtonOnClick();
}
