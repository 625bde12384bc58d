// One row of a page of options: an icon, a caption, and on the right the value.
//
//   OptionWndItem& clouds = OptionWndItem::AddTo(list, "Clouds", "cloud", Term("..."), OptionWndItem::Display::Switch);
//   clouds.SetValue(OptionsStorage::EnableClouds());
//   Listen(clouds.Clicked, [this] { ... });
//
// The type of a value says how it is shown, and must suit the row's display.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "ui/Ui.h"

class OptionWndItem : public Component {
 public:
  enum class Display {
    Text,    // for a string; the row leads somewhere
    Switch,  // for a bool
    Slider,  // for a float or an int, with a number beside it; the rest of the row is no button
    Figure,  // for a packed skin
    Mark,    // see TextureOptionWndItem
  };

  template <typename Row = OptionWndItem>
  static Row& AddTo(const Ui& list, std::string name, std::string_view icon, Caption caption, Display display) {
    return *NewRow(list, std::move(name), icon, std::move(caption), display).Add<Row>(display);
  }
  explicit OptionWndItem(Display display) : _display(display) {}

  Event<> Clicked;
  void OnClicked() { Clicked.Raise(); }

  // Nothing happens while the component is switched off.
  virtual void SetValue(bool isOn);
  void SetValue(const std::string& text);
  void SetValue(float sliderPosition);
  void SetValue(int sliderPosition) { SetValue(static_cast<float>(sliderPosition)); }
  void SetValue(int16_t skin);  // the figure wears the player's own, whatever the number
  template <typename Other>
  void SetValue(Other) = delete;

  ::Slider& Slider() const { return *Control<::Slider>(_value); }
  void SetNumber(int number) { _number.Set(Verbatim(number)); }  // beside the slider

  std::string Name() const { return _label->Text(); }
  void SetName(Caption caption) { _label.Set(std::move(caption)); }
  void SetIcon(std::string_view spriteName) { _icon.SetPicture(spriteName); }

  // One that is not is grey and hears nothing.
  bool IsUsable() const { return _isUsable; }
  void SetUsable(bool usable);
  void SetHighlighted(bool highlighted);
  // Lower, while a banner takes room.
  void SetCompact(bool compact);

  void OnCreated() override;

 protected:
  bool TakesValues() const { return IsActive() || !Object().IsActive(); }

  Ui _value;

 private:
  static Ui NewRow(const Ui& list, std::string name, std::string_view icon, Caption caption, Display display);
  void BuildValue(const Ui& row);
  void SetColor(Color color);

  Display _display;
  Ui _icon, _number, _lever;
  Control<UILabelAdvanced> _label;
  bool _isUsable = true;
};

// The row of a texture pack: its value says whether the pack is in use.
class TextureOptionWndItem : public OptionWndItem {
 public:
  using OptionWndItem::OptionWndItem;
  using OptionWndItem::SetValue;
  void SetValue(bool isCurrent) override;
};
