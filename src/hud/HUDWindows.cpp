// The windows that the HUD keeps for the game.
#include <algorithm>

#include "hud/DieWnd.h"
#include "hud/GameMenuWnd.h"
#include "hud/HUD.h"
#include "hud/chat/ChatInputMessageWindow.h"
#include "hud/chat/PlayersListWnd.h"
#include "hud/toolbox/Toolbox.h"
#include "net/Multiplayer.h"
#include "windows/options/OptionsWnd.h"
#include "windows/store/StoreWnd.h"

namespace {

// A window that was never made counts as closed, and asking does not make it.
template <typename T>
bool IsOpen(const Handle<T>& window) {
  return window && window->IsShown();
}

// What outlives the scene is not the game's: the loading screen, and a phone's till and ads, whose answer is awaited.
bool IsOverTheGame(const Window& window) {
  return window.GetRole() == Window::Role::Modal && window.Object().Parent() != &Interface::LastingRoot();
}

}  // namespace

GameMenuWnd& HUD::GameMenuWnd() {
  return MakeOnce(_gameMenuWnd);
}

DieWnd& HUD::DieWnd() {
  return MakeOnce(_dieWnd);
}

StoreWnd& HUD::StoreWnd() {
  return MakeOnce(_storeWnd);
}

// Looks at the handle and not through StoreWnd(), which would make a store just to close it.
void HUD::CloseStore() {
  if (_storeWnd && _storeWnd->Enabled()) _storeWnd->Close();
}

ChatInputMessageWindow& HUD::ChatInputWindow() {
  return MakeOnce(_chatInputWindow);
}

PlayersListWnd& HUD::PlayersListWnd() {
  Multiplayer& session = Multiplayer::Instance();
  // The room name is set only when the window is made; later calls return the same window with the
  // name it has.
  if (!_playersListWnd) MakeOnce(_playersListWnd, session).SetRoomName(session.JoinedRoomName());
  return *_playersListWnd;
}

OptionsWnd& HUD::OptionsWnd() {
  if (!_optionsWnd) MakeOnce(_optionsWnd).RemoveViewDistance();
  return *_optionsWnd;
}

// None switches the other parts back on, and any other type switches them off. The banner comes
// last, after the parts and the toolbox are back in their state for play.
void HUD::ShowToolboxWindow(ToolboxWindowType type) {
  const bool returnsToPlay = type == ToolboxWindowType::None;
  SetEnabled(AllExceptToolbox, returnsToPlay);
  _toolbox->ShowToolboxWindow(type);
  if (returnsToPlay) ShowAdBanner();
}

bool HUD::IsAnyWindowOpen() const {
  const std::vector<Window*> shown = Window::AllShown();
  // The pause menu, the death window, the chat input and every DefaultWnd are passed over, so a
  // message box alone gives false, as does an empty list.
  return std::any_of(shown.begin(), shown.end(), [this](const Window* window) {
    const bool isCard = window == _gameMenuWnd.Get() || window == _dieWnd.Get() || window == _chatInputWindow.Get() ||
                        dynamic_cast<const DefaultWnd*>(window);
    return IsOverTheGame(*window) && !isCard;
  });
}

// Windows with a closing of their own go first, so that they end in their own way. The loop at the
// end asks for the shown windows afresh and hides what is left over the game.
void HUD::CloseOpenWindows() {
  constexpr float kFadeSeconds = 0.5f;
  if (Fade()) Fading(false, kFadeSeconds);
  CloseStore();
  if (IsOpen(_gameMenuWnd)) _gameMenuWnd->Close();
  if (IsOpen(_playersListWnd)) _playersListWnd->Close();
  if (MessageWnd().IsShown()) MessageWnd().Close(DefaultWnd::Result::LeftButton);
  if (_optionsWnd) _optionsWnd->CloseAll();
  // Goes through the HUD's own method, because hiding the toolbox window alone would leave the
  // other parts switched off.
  if (ToolboxWnd::IsShowing()) ShowToolboxWindow(ToolboxWindowType::None);
  for (Window* window : Window::AllShown()) {
    if (IsOverTheGame(*window)) window->Hide();
  }
}
