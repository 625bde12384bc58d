/*
 * Passes the text, its colour and the background on to the button on the same object, while
 * showing and hiding act on the object itself. A pool shows a row when it hands it out, and hides
 * it and ends its click handlers when it takes it back.
 */
#include "ui/ListItem.h"

#include "ui/Ui.h"

UIButtonAdv& ListItem::Button() const {
  return *Control<UIButtonAdv>(Ui(Object()));
}

std::string ListItem::Text() const {
  return Button().Text();
}

void ListItem::SetText(Caption caption) {
  Button().SetText(std::move(caption));
}

Color ListItem::TextColor() const {
  return Button().GetLabel()->TextColor();
}

void ListItem::SetTextColor(Color color) {
  Button().GetLabel()->SetTextColor(color);
}

bool ListItem::Enabled() const {
  return Object().IsSwitchedOn();
}

void ListItem::SetEnabled(bool enabled) {
  Object().SetActive(enabled);
}

void ListItem::EnableBackground(bool enabled) {
  Button().SetTint(enabled ? Theme::White : Theme::Clear);
}

UIScrollViewAdv* ListItem::DragScrollView() const {
  return Object().FindInParents<UIScrollViewAdv>();
}

void ListItem::SetAnchor(SceneObject& anchor) {
  Anchors anchors = Button().Background().GetAnchors();
  // Top and bottom stay those of the button's background; only the sides move to the anchor's
  // edges.
  anchors.left = {anchor, 0};
  anchors.right = {anchor, 1};
  Ui(Object()).Free().GetWidget().SetAnchors(anchors);
}

void ListItem::OnClick(std::function<void(ListItem&)> handler) {
  _clicks.push_back(Button().Clicked.Subscribe([this, handler = std::move(handler)] { handler(*this); }));
}

void ListItem::OnGetFromPool() {
  SetEnabled(true);
}

void ListItem::OnPutToPool() {
  SetEnabled(false);
  // Dropping the subscriptions keeps the row's next user from setting off old handlers. The value
  // and the text stay until they are set again.
  _clicks.clear();
}

void ListImageItem::SetSprite(std::string name) {
  _spriteName = std::move(name);
  Ui(Object()).SetPicture(_spriteName);
}
