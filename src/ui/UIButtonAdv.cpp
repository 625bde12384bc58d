#include "ui/UIButtonAdv.h"

#include "engine/interface/Interface.h"
#include "ui/Ui.h"

namespace {

Color Times(Color a, Color b) {
  const auto times = [](uint8_t x, uint8_t y) { return uint8_t(x * y / 255); };
  return {times(a.r, b.r), times(a.g, b.g), times(a.b, b.b), times(a.a, b.a)};
}

bool IsIcon(const SceneObject& object) {
  return object.Name().starts_with("Icon") && object.Find<Widget>();
}

}  // namespace

void UIButtonAdv::OnCreated() {
  Touchable::OnCreated();
  _background = &*Control<Stack>(Ui(Object()));
  Paint();
}

bool UIButtonAdv::Enabled() const {
  return Object().IsSwitchedOn();
}

void UIButtonAdv::SetEnabled(bool enabled) {
  Object().SetActive(enabled);
}

void UIButtonAdv::SetUsable(bool usable) {
  Touchable::SetUsable(usable);
  _background->SetAlpha(usable ? 1 : Theme::DisabledAlpha);
}

UILabelAdvanced* UIButtonAdv::GetLabel() const {
  return Object().FindInChildren<UILabelAdvanced>();
}

std::string UIButtonAdv::Text() const {
  return GetLabel() ? GetLabel()->Text() : "";
}

void UIButtonAdv::SetText(Caption caption) {
  Ui(Object()).Set(std::move(caption));
}

// ---- Its look ----

void UIButtonAdv::SetChosen(bool chosen) {
  if (std::exchange(_isChosen, chosen) == chosen) return;
  for (UILabelAdvanced* label : Object().FindAllInChildren<UILabelAdvanced>()) {
    if (label->Object().FindInParents<UIButtonAdv>() == this) label->SetOnLight(IsLit());
  }
  if (_look == Look::Slot && !_halo) {
    _halo = *Ui(Object()).Image("Halo", "slot-lit");
    SceneObject* slot = &Object();
    _halo->SetAnchors({{slot, 0}, {slot, 1}, {slot, 0}, {slot, 1}});
  }
  if (_halo) _halo->Object().SetActive(chosen);
  Paint();
}

void UIButtonAdv::SetTint(Color tint) {
  _tint = tint;
  Paint();
}

void UIButtonAdv::SetSelectedState(bool state) {
  if (!Selectable) return;
  _isSelected = state;
  Paint();
}

void UIButtonAdv::Paint() {
  if (_look == Look::Bare) return;
  const char* plain = _isDown ? "button-down" : "button";
  const char* lit = _isDown ? "button-lit-down" : "button-lit";
  _background->SetPicture(Pictures::Get(_look == Look::Slot ? "slot" : IsLit() ? lit : plain));
  Color tint = _isSelected ? Times(_tint, SelectedColor) : _tint;
  if (_look == Look::Hud) tint.a = uint8_t(float(tint.a) * Theme::HudAlpha);
  _background->SetTint(tint);
}

void UIButtonAdv::SetDown(bool down) {
  if (std::exchange(_isDown, down) == down) return;
  if (_look != Look::Slot) _background->SetShift({0, down ? -Theme::PressedDrop : 0});
  for (SceneObject* child : Object().Children()) {
    if (IsIcon(*child)) child->SetLocalScale(Vector3(down ? Theme::PressedIconScale : 1));
  }
  Paint();
}

// ---- Its place ----

Vector2 UIButtonAdv::Position() const {
  return Object().LocalPosition();
}

void UIButtonAdv::SetPosition(Vector2 position) {
  Ui(Object()).Free();
  Object().SetLocalPosition({position, 0});
}

void UIButtonAdv::SetScale(Vector2 size) {
  size = glm::trunc(size);
  const Vector2 wished = _background->GetWishes().size;
  const Vector2 before = glm::mix(Scale(), wished, glm::greaterThan(wished, Vector2(0)));
  Ui(Object()).Size(size);
  _background->SetSize(size);
  for (SceneObject* child : Object().Children()) {
    if (!IsIcon(*child) || before.x <= 0 || before.y <= 0) continue;
    Ui(*child).Size(child->Find<Widget>()->GetWishes().size * size / before);
  }
}

// ---- Fingers ----

void UIButtonAdv::ClickByKey() {
  if (!IsActive() || !IsUsable()) return;
  const Rectangle area = _background->Area();
  const Vector3 middle = Object().ToWorld({area.x + area.width / 2, area.y + area.height / 2, 0});
  if (Interface::At(Interface::ToPixels(middle)) == _background) OnClick();
}

void UIButtonAdv::OnDisabled() {
  SetDown(false);
  _background->SetLightened(0);
}

void UIButtonAdv::OnPressed(bool pressed) {
  SetDown(pressed);
  Touchable::OnPressed(pressed);
}

void UIButtonAdv::OnDragBegan(bool isScrolling) {
  if (isScrolling) SetDown(false);
  Touchable::OnDragBegan(isScrolling);
}

void UIButtonAdv::OnHovered(bool hovered) {
  _background->SetLightened(hovered ? Theme::HoverLight : 0);
  Touchable::OnHovered(hovered);
}

// ---- With icons ----

void UIIconButton::OnCreated() {
  UIButtonAdv::OnCreated();
  _icon = *Control<Sprite>(Ui(Object())["Icon"]);
  _firstPicture = _icon->GetPicture();
  _firstAnchors = _icon->GetAnchors();
}

void UIIconButton::SetIconSprite(std::string_view spriteName) {
  _icon->SetPicture(Pictures::Get(spriteName));
}

void UIIconButton::SetIconSprite(std::string_view spriteName, AnchorSide left, AnchorSide right, AnchorSide bottom,
                                 AnchorSide top) {
  SetIconSprite(spriteName);
  left.target = right.target = bottom.target = top.target = Object();
  _icon->SetAnchors({left, right, bottom, top});
}

void UIIconButton::Reset() {
  _icon->SetPicture(_firstPicture);
  _icon->SetAnchors(_firstAnchors);
}

Sprite& UIStateButton::IconActive() const {
  return *Control<Sprite>(Ui(Object())["IconActive"]);
}

void UIStateButton::SetActive(bool active) {
  _isActive = active;
  Icon().Object().SetActive(!active);
  IconActive().Object().SetActive(active);
}
