/*
 * Keeps the chat in a scroll view that is shown only while the window is enabled and has lines.
 * New messages fill reused lines, and then the view either jumps to the newest or stays where the
 * player is reading. Scroll events decide which, by noting whether the end was reached and when.
 */
#include "hud/chat/OnScreenMessagesScrollableWnd.h"

#include <algorithm>
#include <utility>

#include "engine/Time.h"
#include "engine/interface/Interface.h"

void OnScreenMessagesScrollableWnd::OnCreated() {
  OnScreenMessagesWndBase::OnCreated();
  _scrollView = Ui(Object()).ScrollColumn("List").Tint(Theme::MessageGround).Hide();
  _table = _scrollView.Padding({Theme::Gap, Theme::SmallGap}).Gap(0);
  Listen(_scrollView->BottomReached, [this] { OnScrolled(); });
  Listen(_scrollView->MovedBottom, [this] { OnScrolled(); });
  Listen(_scrollView->MovedTop, [this] { OnScrolled(); });
}

void OnScreenMessagesScrollableWnd::Init(int width, int panelHeight, int maxMessagesCount, int maxLinesCount,
                                         Vector2 pivot) {
  OnScreenMessagesWndBase::Init(width, maxMessagesCount, maxLinesCount, pivot);
  _scrollView.Most({0, float(panelHeight)});
  ShowNewest();
}

// ---- Lines ----

void OnScreenMessagesScrollableWnd::Insert(const std::vector<Message>& messages) {
  float goneAbove = 0;
  for (const Message& message : messages) {
    if (IsFull()) {
      // Taken before TakeLine recycles this line, because its height then vanishes from above the
      // rest.
      goneAbove += _inUse.front()->Size().y;
    } else if (_inCache.empty()) {
      OnScreenMessage& line = MakeLine();
      Ui(line.Object()).TextSize(Theme::SmallText).Padding({0, Theme::RuleWidth});
      // Listened to once, when the line is made; it keeps the listener through all later messages.
      Listen(line.AddNameButton().Clicked, [this] { NameClicked.Raise(); });
    }
    TakeLine(message);
  }
  // What the player is reading stays where it is.
  Viewport& viewport = *Control<Viewport>(Ui(_scrollView));
  // With an offset of 100 and 30 gone above, 70 shows the same lines. If what was being read is
  // itself gone, it stops at 0.
  if (goneAbove > 0) viewport.SetOffset(std::max(0.0f, viewport.Offset() - goneAbove));
  _newMessageArrived = true;
  OnSwitched();
}

void OnScreenMessagesScrollableWnd::OnSwitched() {
  _scrollView.SetShown(Enabled() && !_inUse.empty());
  // The flag is cleared only while the view is shown, so lines that arrive while it is off still
  // bring it to the newest once it is on.
  if (_scrollView.IsShown() && std::exchange(_newMessageArrived, false)) ShowNewest();
}

void OnScreenMessagesScrollableWnd::Clear() {
  // Messages still queued would otherwise appear in the next frame, after the clearing.
  DropWaiting();
  while (!_inUse.empty()) CacheOldest();
  _id = 0;
  _isAutoScrollEnabled = true;
  _scrollView.Hide();
}

Rectangle OnScreenMessagesScrollableWnd::CollidersRect() const {
  if (!_scrollView.IsShown()) return {};
  Widget& view = _scrollView.GetWidget();
  // The object's position is that of its pivot: with x 300, width 200 and pivot 0.5 the left edge
  // is at 200.
  const Vector2 corner = Interface::ToPixels(Vector2(view.Object().Position()) - view.Size() * view.Pivot());
  const Vector2 size = view.Size() / Interface::UnitsPerPixel();
  return {corner.x, corner.y, size.x, size.y};
}

// ---- Scrolling ----

void OnScreenMessagesScrollableWnd::Scroll(float steps) {
  if (_scrollView.IsShown()) _scrollView->OnWheel(steps);
}

void OnScreenMessagesScrollableWnd::OnScrolled() {
  _isAutoScrollEnabled = _scrollView->IsAtEnd();
  // Each scroll event starts the minute of reading anew.
  _autoScrollDisablingTime = Time::Seconds();
}

bool OnScreenMessagesScrollableWnd::IsNeedToResetPosition() const {
  constexpr double kSecondsToRead = 60;
  return _isAutoScrollEnabled || Time::Seconds() - _autoScrollDisablingTime > kSecondsToRead;
}

void OnScreenMessagesScrollableWnd::ShowNewest() {
  if (!_scrollView.IsShown() || !IsNeedToResetPosition()) return;
  // Without this the jump would go to the end as it was before the new lines.
  Interface::Layout();  // its height comes from the stacks around it
  _scrollView->SetPosition(1);
}
