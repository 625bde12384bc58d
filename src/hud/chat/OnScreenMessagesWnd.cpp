/*
 * Makes all its lines in advance, stamps each with the time at which it goes, and returns those
 * that ran out to the cache every frame while it is enabled.
 */
#include "hud/chat/OnScreenMessagesWnd.h"

#include "engine/Time.h"

void OnScreenMessagesWnd::OnCreated() {
  OnScreenMessagesWndBase::OnCreated();
  _table = Ui(Object()).Column("List").Gap(Theme::SmallGap).Hide();
  _idStep = -1;
}

void OnScreenMessagesWnd::Init(int width, int maxMessagesCount, int maxLinesCount, int showTimeInSecs, Vector2 pivot) {
  OnScreenMessagesWndBase::Init(width, maxMessagesCount, maxLinesCount, pivot);
  _showTimeInSecs = showTimeInSecs;
  // Counts used and idle lines, so a repeated Init makes only those still lacking.
  while (int(_inUse.size() + _inCache.size()) < maxMessagesCount) {
    Ui(MakeLine().Object()).Padding({Theme::Gap, Theme::SmallGap}).Tint(Theme::MessageGround).At(pivot);
  }
}

void OnScreenMessagesWnd::Insert(const std::vector<Message>& messages) {
  for (const Message& message : messages) TakeLine(message).HideTime = Time::Seconds() + _showTimeInSecs;
  // Walks from the newest to the oldest, each going to the end: A, B, C in order of arrival are
  // laid out as C, B, A.
  for (auto line = _inUse.rbegin(); line != _inUse.rend(); ++line) Ui((*line)->Object()).MoveToEnd();
}

void OnScreenMessagesWnd::OnSwitched() {
  _table.SetShown(Enabled());
  for (OnScreenMessage* line : _inUse) line->HideTime = Time::Seconds() + _showTimeInSecs;
}

void OnScreenMessagesWnd::OnLateFrame() {
  OnScreenMessagesWndBase::OnLateFrame();
  while (Enabled() && !_inUse.empty() && _inUse.front()->HideTime <= Time::Seconds()) CacheOldest();
}
