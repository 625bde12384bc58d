#include "game/room/RoomChat.h"

#include "core/log/SLogger.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/BadWordFilter.h"
#include "game/PlayState.h"
#include "hud/HUD.h"
#include "hud/chat/ChatHistory.h"
#include "hud/chat/ChatInputMessageWindow.h"
#include "hud/chat/OnScreenMessagesScrollableWnd.h"
#include "hud/chat/OnScreenMessagesWnd.h"
#include "net/Multiplayer.h"

void RoomChat::OnCreated() {
  Listen(_hud.ChatBtnClick, [this] {
    _typing.Stop();  // one whose window was hidden still waits for its answer
    _typing = Start(TypeLine());
  });
  Listen(_session.ChatMsgReceived, [this](const std::string& message, bool isSystemMessage) {
    ShowChatMessage(message, isSystemMessage);
    ChatHistory::Add(message);
  });
}

void RoomChat::OnDestroyed() {
  ChatHistory::Clear();
}

void RoomChat::ShowChatMessage(const std::string& message, bool isSystemMessage) {
  if (isSystemMessage && !OptionsStorage::EnableChat()) return _hud.SystemMessagesWnd().Add(message);
  _hud.ChatWnd().Add(message);
}

Routine RoomChat::TypeLine() {
  ChatInputMessageWindow& window = _hud.ChatInputWindow();
  window.Show(Term("MultiplayerGame_ENTER_MESSAGE"), ChatInputMessageWindow::LimitFor(OptionsStorage::PlayerName()));
  _playState.SetInputState(false);
  _playState.LockInput();
  const auto answer = co_await Next(window.Closed);
  const auto& [text, button] = answer;
  _playState.BackToGame();
  if (button == ChatInputMessageWindow::WindowButtonType::OkButton && !text.empty()) Say(text);
}

// A line with a bad word is shown to its author as if it had been sent.
void RoomChat::Say(const std::string& text) {
  if (BadWordFilter::Contains(text)) return _hud.ChatWnd().Add(OptionsStorage::PlayerName() + "> " + text);
  SLogger::LogWarning("SendNewChatMessage: " + text);
  _session.SendChatMessage(_hud.ChatInputWindow().ColorHex() + text);
}
