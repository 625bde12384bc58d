/*
 * Messages pass through a queue to a fixed stock of lines. Add only queues them under a lock;
 * OnLateFrame takes the whole queue and gives it to the subclass's Insert, which calls TakeLine
 * for each. Lines move between `_inUse`, oldest first, and `_inCache`, and are reused rather than
 * destroyed.
 */
#include "hud/chat/OnScreenMessagesWndBase.h"

#include <utility>

#include "core/log/SLogger.h"

void OnScreenMessagesWndBase::Init(int width, int maxMessagesCount, int maxLinesCount, Vector2 pivot) {
  if (maxMessagesCount < 1) SLogger::LogError("OnScreenMessagesWnd: MaxVisibleMessagesCount < 1");
  Ui(Object()).Width(float(width));
  _maxMessagesCount = maxMessagesCount;
  _maxLinesCount = maxLinesCount;
  _alignment = pivot.x;
}

// ---- Switches ----

void OnScreenMessagesWndBase::SetEnabled(bool value) {
  // After Toggle(false) this does nothing until Toggle(true), which switches on whatever was asked
  // for in between.
  if (_toggleState) Switch(value);
}

void OnScreenMessagesWndBase::Toggle(bool state) {
  _toggleState = state;
  Switch(state);
}

void OnScreenMessagesWndBase::Switch(bool value) {
  if (std::exchange(_enabled, value) != value) OnSwitched();
}

// ---- Messages that wait ----

void OnScreenMessagesWndBase::Add(std::string message, Color color) {
  constexpr size_t kMostWaiting = 256;  // more than any window shows
  const std::lock_guard lock(_mutex);
  if (_waiting.size() == kMostWaiting) _waiting.erase(_waiting.begin());
  _waiting.push_back({std::move(message), color});
}

void OnScreenMessagesWndBase::DropWaiting() {
  const std::lock_guard lock(_mutex);
  _waiting.clear();
}

void OnScreenMessagesWndBase::OnLateFrame() {
  if (_maxMessagesCount < 1) return;
  _arriving.clear();
  {
    const std::lock_guard lock(_mutex);
    // Only the swap needs the lock. Insert runs after its release, so laying out lines never holds
    // up Add.
    _arriving.swap(_waiting);
  }
  if (!_arriving.empty()) Insert(_arriving);
}

// ---- Lines ----

OnScreenMessage& OnScreenMessagesWndBase::MakeLine() {
  const Control<OnScreenMessage> line = _table.Child<OnScreenMessage>("Idle", _alignment, _maxLinesCount).Hide();
  _inCache.push_back(&*line);
  return *line;
}

OnScreenMessage& OnScreenMessagesWndBase::TakeLine(const Message& message) {
  if (IsFull()) CacheOldest();
  // Needs an idle line: a full window has just freed one, otherwise the subclass must have made
  // it.
  OnScreenMessage& line = *_inCache.back();
  _inCache.pop_back();
  _inUse.push_back(&line);
  // Uses the present id and then steps on: from 0 with a step of -1 this line gets 0 and the next
  // -1.
  line.Init(message.text, std::exchange(_id, _id + _idStep), message.color);
  Ui(line.Object()).MoveToEnd().Show();
  return line;
}

void OnScreenMessagesWndBase::CacheOldest() {
  _inUse.front()->Object().SetActive(false);
  _inCache.push_back(_inUse.front());
  _inUse.pop_front();
}
