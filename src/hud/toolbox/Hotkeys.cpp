#include "hud/toolbox/Hotkeys.h"

#include "core/Audio.h"
#include "engine/interface/Interface.h"

Hotkeys& Hotkeys::Make(const Ui& parent) {
  return *parent.Row("Hotkeys").Add<Hotkeys>();
}

void Hotkeys::OnCreated() {
  const Ui strip = Ui(Object()).Compact().Panel().Padding(Theme::SmallGap).Gap(2 * kCellSpacing).Pin(Side::Bottom);
  _slots = strip.Row("Slots").Gap(2 * kCellSpacing);
  _bag = Ui(strip.IconButton("Bag", "bag", [this] {
    Audio::PlayButtonClick();
    ShowPaletteBtnClicked.Raise();
  }));
  Listen(_bag->Pressed, [this](bool state) { ShowPaletteBtnPressed.Raise(state); });

  const Ui name = strip.Line("Name").TextSize(Theme::BodyText).Centred().Hide();
  SceneObject* object = &Object();
  name.GetWidget().SetAnchors({{object, 0, -Theme::Control},
                               {object, 1, Theme::Control},
                               {object, 1, Theme::SmallGap},
                               {object, 1, Theme::SmallGap + Theme::ButtonText}});
  _name = name.Add<::BlockNameLabel>();
}

ToolBtn& Hotkeys::AddSlot() {
  return ToolBtn::Make(_slots, fmt::format("{:03}", _slots.Object().Children().size()), kSlotWidth);
}

Vector2 Hotkeys::Position() const {
  return Ui(Object()).GetWidget().GetWishes().offset;
}

void Hotkeys::SetPosition(Vector2 position) {
  Ui(Object()).At(Side::Bottom, position);
}

float Hotkeys::TopInPixels() const {
  Interface::Layout(Object());
  return Interface::ToPixels(Object().ToWorld({0, Ui(Object()).GetWidget().Size().y, 0})).y;
}
