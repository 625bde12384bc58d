/*
 * Builds a row in two steps: NewRow makes the frame with its icon and caption, then OnCreated
 * finds those by name, adds the value part that the display calls for and listens to the button.
 * Later SetValue calls write to that one part, so the type passed must match the display chosen at
 * creation.
 */
#include "windows/options/OptionWndItem.h"

#include "windows/base/PlayerIcon.h"

Ui OptionWndItem::NewRow(const Ui& list, std::string name, std::string_view icon, Caption caption, Display display) {
  // The slider's row is a plain one, so the two children that OnCreated looks up, "Icon" and
  // "Caption", are made by hand below.
  if (display != Display::Slider) return list.RowButton(std::move(name), icon, std::move(caption));
  const Ui row = list.Row(std::move(name)).Frame("button").Padding({Theme::ScreenMargin, 0});
  row.Icon("Icon", icon);
  row.Heading("Caption", std::move(caption));
  return row;
}

void OptionWndItem::OnCreated() {
  const Ui row(Object());
  _icon = row["Icon"];
  _label = row["Caption"];
  // Must come before SetCompact, which also sizes the value of a Figure row.
  BuildValue(row);
  SetCompact(false);
  if (auto* button = Object().Find<UIButtonAdv>()) Listen(button->Clicked, [this] { OnClicked(); });
}

void OptionWndItem::BuildValue(const Ui& row) {
  switch (_display) {
    case Display::Text:
      _value = row.Line("Value").Most({Theme::OptionValue, 0});
      row.Icon("Arrow", "arrow-right", Theme::SmallIcon);
      break;
    case Display::Switch:
      _value = row.Heading("Value").Hug();
      _lever = row.Image("Lever", "lever-off").Size(Theme::Lever).At(Side::Middle);
      break;
    case Display::Slider:
      _value = row.Compact().Slider("Value").Flex(0).Width(Theme::OptionValue).At(Side::Middle);
      _number = row.Heading("ValueLabel").Centred().Width(Theme::Knob);
      break;
    case Display::Figure:
      _value = row.Child<PlayerIcon>("Value", Vector2(Theme::Control));
      row.Icon("Arrow", "arrow-right", Theme::SmallIcon);
      break;
    case Display::Mark:
      _value = row.Row("Value");
      _value.Heading("Text").Hug();
      _value.Icon("Tick", "tick", Theme::TickBox).Tint(Theme::Chosen);
      break;
  }
}

void OptionWndItem::SetValue(bool isOn) {
  // A value is refused only while the component is off and its object is active; a row whose
  // object is inactive still takes it.
  if (!TakesValues()) return;
  _value.Set(Term(isOn ? "OptionWndItem_ENABLED" : "OptionWndItem_DISABLED"));
  if (_lever) _lever.SetPicture(isOn ? "lever-on" : "lever-off");
}

void OptionWndItem::SetValue(const std::string& text) {
  if (TakesValues()) _value.Set(Verbatim(text));
}

void OptionWndItem::SetValue(float sliderPosition) {
  if (TakesValues()) Slider().SetValue(sliderPosition);
}

void OptionWndItem::SetValue(int16_t) {
  if (TakesValues()) Control<PlayerIcon>(_value)->Init(true);
}

// In a slider row only the slider itself is switched, because the rest is no button; in the others
// the whole row is.
void OptionWndItem::SetUsable(bool usable) {
  _isUsable = usable;
  SetColor(usable ? Theme::Text : Theme::Selected);
  (_display == Display::Slider ? _value : Ui(Object())).SetUsable(usable);
}

// Writes the same tint as SetUsable, so the later of the two calls decides the colour.
void OptionWndItem::SetHighlighted(bool highlighted) {
  SetColor(highlighted ? Theme::Highlight : Theme::Text);
}

void OptionWndItem::SetColor(Color color) {
  _icon.Tint(color);
  _label.Tint(color);
  if (_number) _number.Tint(color);
  if (_value.Object().Find<Label>()) _value.Tint(color);
}

void OptionWndItem::SetCompact(bool compact) {
  const float scale = compact ? Theme::CompactOption : 1;
  const bool isFigure = _display == Display::Figure;
  const float height = (isFigure ? Theme::FigureOption : Theme::Control) * scale;
  Ui(Object()).Height(height);
  _icon.Size(Vector2(Theme::Icon * scale));
  if (isFigure) _value.Size(Vector2(height - Theme::Padding)).At(Side::Middle);
}

void TextureOptionWndItem::SetValue(bool isCurrent) {
  _value.SetShown(isCurrent);
  if (TakesValues()) _value.Set(Term("TexturePack_CURRENT"));
}
