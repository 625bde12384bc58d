/*
 * A text label with an optional button laid over the sender's name. Init can refill the same line
 * for another message, and ArrangeChildren then fits the button to the new name.
 */
#include "hud/chat/OnScreenMessage.h"

#include <fmt/format.h>

#include <algorithm>

#include "hud/chat/ChatHistory.h"

OnScreenMessage::OnScreenMessage(float alignment, int maxLines)
    : Stack({.kind = Kind::Layers}), _alignment(alignment), _maxLines(maxLines) {}

void OnScreenMessage::OnCreated() {
  Stack::OnCreated();
  _label = Ui(Object()).Text("Text").Align(_alignment).Lines(_maxLines);
}

void OnScreenMessage::Init(std::string_view text, int id, Color color) {
  _id = id;
  Object().SetName(fmt::format("{:07}", id));
  _label->Set(Marked(text));
  _label->SetTextColor(color);
  if (!_nameButton) return;
  // Measured in the label's own text, since PlaceOf counts in that one. Without a sender the
  // length is 0 and the button is hidden.
  _nameLength = ChatHistory::SenderOf(_label->Text()).value_or("").size();
  _nameButton.SetShown(_nameLength > 0);
}

UIButtonAdv& OnScreenMessage::AddNameButton() {
  _nameButton = Ui(Object()).Layers("Name").Free().Add<UIButtonAdv>(UIButtonAdv::Look::Bare);
  return *_nameButton;
}

void OnScreenMessage::ArrangeChildren() {
  Stack::ArrangeChildren();
  if (_nameLength == 0) return;
  const Rectangle line = Area();
  const float name = GetStyle().padding.x + _label->PlaceOf(_nameLength).x - _label->PlaceOf(0).x;
  const Vector2 size(std::max(name, Theme::Thumb), Theme::Thumb);
  // Centred on the line: with a height of 20 and a button of 50 it starts 15 before the line's
  // edge.
  _nameButton.GetWidget().PlaceIn({line.x, line.y + (line.height - size.y) / 2, size.x, size.y});
}
