// What the chat and the notices share: a widget of the HUD that shows short lines over the game, and uses the objects
// of old lines again. Lines may hold marks, see Markup.h.
#pragma once

#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "engine/interface/Stack.h"
#include "hud/chat/OnScreenMessage.h"
#include "ui/Ui.h"

class OnScreenMessagesWndBase : public Stack {
 public:
  // Any thread. The line shows with the next late frame; one that comes before Init waits for it.
  void Add(std::string message, Color color = Theme::White);

  // The HUD's switch, off at first. It is not heard while the player's own is off.
  bool Enabled() const { return _enabled; }
  void SetEnabled(bool value);
  // The player's switch, on at first.
  void Toggle() { Toggle(!_toggleState); }
  void Toggle(bool state);

  // The oldest first.
  const std::deque<OnScreenMessage*>& Messages() const { return _inUse; }

  void OnLateFrame() override;

 protected:
  struct Message {
    std::string text;
    Color color;
  };

  OnScreenMessagesWndBase() : Stack({.kind = Kind::Column}) {}

  void Init(int width, int maxMessagesCount, int maxLinesCount, Vector2 pivot);
  virtual void Insert(const std::vector<Message>& messages) = 0;
  virtual void OnSwitched() = 0;

  // Shows the message last in the table: on an idle line, or on the oldest when there is no room for more.
  OnScreenMessage& TakeLine(const Message& message);
  OnScreenMessage& MakeLine();  // an idle one
  void CacheOldest();
  bool IsFull() const { return int(_inUse.size()) >= _maxMessagesCount; }
  void DropWaiting();

  Ui _table;  // holds the lines
  std::deque<OnScreenMessage*> _inUse;
  std::vector<OnScreenMessage*> _inCache;
  int _id = 0, _idStep = 1;  // of the next line

 private:
  void Switch(bool value);

  std::mutex _mutex;  // for those that wait
  std::vector<Message> _waiting, _arriving;
  int _maxMessagesCount = 0, _maxLinesCount = 1;  // no room until Init
  float _alignment = 0;
  bool _enabled = false, _toggleState = true;
};
