// The chat: lines on a dark ground that grows downwards with them, and then scrolls. It follows new lines unless the
// player has scrolled back; a minute after that it follows them again.
//
//   const auto chat = column.Child<OnScreenMessagesScrollableWnd>("Chat");
//   chat->Init(width / 2, freeHeight, 128, 1, Side::Left);
//   chat->SetEnabled(true);
//   Listen(chat->NameClicked, [this] { OnPlayerListBtnClick(); });
//
// It takes touches only where there are lines.
#pragma once

#include "hud/chat/OnScreenMessagesWndBase.h"

class OnScreenMessagesScrollableWnd : public OnScreenMessagesWndBase {
 public:
  // In units. May be called again when the room for it changes.
  void Init(int width, int panelHeight, int maxMessagesCount, int maxLinesCount, Vector2 pivot);

  void Clear();
  // By steps of the wheel: up, to older lines, is positive.
  void Scroll(float steps);

  Event<> NameClicked;  // of a line's sender

  // What it covers now, in pixels from the lower left corner of the screen; empty without lines.
  Rectangle CollidersRect() const;

  void OnCreated() override;

 private:
  void Insert(const std::vector<Message>& messages) override;
  void OnSwitched() override;
  void OnScrolled();
  bool IsNeedToResetPosition() const;
  void ShowNewest();

  Control<UIScrollViewAdv> _scrollView;
  bool _isAutoScrollEnabled = true, _newMessageArrived = false;
  double _autoScrollDisablingTime = 0;
};
