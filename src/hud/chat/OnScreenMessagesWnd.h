// The notices: a few lines, the newest on top, each of which goes after some seconds. While it is switched off they
// wait, and then get their whole time.
//
//   Control<OnScreenMessagesWnd> notices = column.Child<OnScreenMessagesWnd>("Notices").At(Side::TopRight);
//   notices->Init(width * 0.34f, 4, 2, 5, Side::Right);
//   notices->SetEnabled(true);
//   notices->Add(LanguageWrapper::Get(key), Theme::Accent);
#pragma once

#include "hud/chat/OnScreenMessagesWndBase.h"

class OnScreenMessagesWnd : public OnScreenMessagesWndBase {
 public:
  void Init(int width, int maxMessagesCount, int maxLinesCount, int showTimeInSecs, Vector2 pivot);

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  void Insert(const std::vector<Message>& messages) override;
  void OnSwitched() override;

  int _showTimeInSecs = 5;
};
