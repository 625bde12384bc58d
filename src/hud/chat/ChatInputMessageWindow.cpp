/*
 * Shows one input row and a colour picker below it. Submitting, the buttons and going back all end
 * in OnClosed, which hides the window and raises the text with the button. Every choice of colour
 * passes through SetColor, which stores it, repaints the swatch, the input and the sliders, and
 * writes it to the settings as a hexadecimal mark. Build reads that mark back.
 */
#include "hud/chat/ChatInputMessageWindow.h"

#include <algorithm>
#include <cctype>

#include <fmt/format.h>

#include "core/settings/OptionsStorage.h"
#include "core/text/StringUtils.h"
#include "engine/Random.h"

namespace {

const struct {
  const char* name;
  // A pointer to the member, so that one loop can read and write any channel. The order is that of
  // `_sliders`.
  uint8_t Color::*value;
  Color look;
} kChannels[] = {
    {"Red", &Color::r, Theme::Danger}, {"Green", &Color::g, Theme::Good}, {"Blue", &Color::b, Theme::Blue}};

// Expects 0 to 1 and cuts off the fraction: 0.5 gives 127, and 255 needs the full 1.
uint8_t ToByte(float share) {
  return uint8_t(share * 255);
}

}  // namespace

int ChatInputMessageWindow::LimitFor(std::string_view playerName) {
  constexpr int kLine = 48;
  // Counted in UTF-16 units: a name of 12 leaves 36, and one of 50 still leaves 1.
  return std::max(1, kLine - int(StringUtils::ToUtf16(playerName).size()));
}

void ChatInputMessageWindow::Build(Ui ui) {
  const Ui card = ui.Card(Theme::PageWidth).At(Side::Top);
  card.Title("Title", Term("MultiplayerGame_YOUR_MESSAGE"));
  const Ui line = card.Row("Line");  // one, so that the screen's keyboard covers nothing
  _input = line.Field("Input", Term("MultiplayerGame_ENTER_MESSAGE"));
  Listen(_input->Submitted, [this] { OnClosed(WindowButtonType::OkButton); });
  line.MainButton("Ok", Term("Common_OK"), [this] { OnClosed(WindowButtonType::OkButton); });
  line.Button("Cancel", Term("Common_CANCEL"), [this] { OnClosed(WindowButtonType::CancelButton); });
  for (const char* control : {"Input", "Ok", "Cancel"}) line[control].Height(Theme::Thumb);
  BuildColorPicker(card.Row("Color"));

  _color = HexStringToColor(OptionsStorage::ChatColorHex());
  // Needs the sliders built above. SetColor is not used here, since it would write the setting
  // just read.
  ShowColor();
}

void ChatInputMessageWindow::BuildColorPicker(Ui row) {
  const Ui swatch = row.Slot("Swatch", Theme::Thumb, [this] {
    SetColor({ToByte(Random::Float()), ToByte(Random::Float()), ToByte(Random::Float()), 255});
  });
  _swatch = swatch.Padding(Theme::Gap).Image("Paint");
  for (size_t i = 0; i < _sliders.size(); i++) {
    _sliders[i] = row.Slider(kChannels[i].name, [this, i](float value) {
      // Changes one channel in a copy and leaves the rest to SetColor, so the other two keep their
      // values.
      Color color = _color;
      color.*kChannels[i].value = ToByte(value);
      SetColor(color);
    });
    _sliders[i]->Track().SetColor(kChannels[i].look);
  }
}

// ---- Opening and closing ----

void ChatInputMessageWindow::Show(Caption hint, int maxChars, std::string_view text) {
  _input->SetLimit(maxChars);
  _input->SetText(text);
  _input->SetHint(std::move(hint));
  Show();
  _input->SelectSoon();
}

void ChatInputMessageWindow::OnBack() {
  OnClosed(WindowButtonType::CancelButton);
}

void ChatInputMessageWindow::OnClosed(WindowButtonType button) {
  const std::string text = _input->Text();  // a handler may show it again
  // Hidden before the event, or a handler that shows the window again would see it vanish.
  Hide();
  Closed.Raise(text, button);
}

// ---- The colour ----

std::string ChatInputMessageWindow::ColorHex() const {
  // The alpha is left out: 255, 128, 0 becomes "[FF8000]".
  return fmt::format("[{:02X}{:02X}{:02X}]", _color.r, _color.g, _color.b);
}

void ChatInputMessageWindow::SetColor(Color color) {
  _color = color;
  ShowColor();
  OptionsStorage::ChatColorHex.Set(ColorHex());
}

void ChatInputMessageWindow::ShowColor() {
  _swatch.Tint(_color);
  _input->GetLabel().SetTint(_color);
  for (size_t i = 0; i < _sliders.size(); i++) _sliders[i]->SetValue(float(_color.*kChannels[i].value) / 255);
}

Color ChatInputMessageWindow::HexStringToColor(std::string_view hexColor) {
  const std::string digits = ExtractHexDigits(hexColor);
  if (digits.size() != 6) return Theme::White;
  // Six hexadecimal digits are at most 0xFFFFFF, which fits an int, so stoi can't throw here.
  const int value = std::stoi(digits, nullptr, 16);
  // The casts keep the lowest byte: for FF8000 the shifts give FF, FF80 and FF8000, hence FF, 80
  // and 00.
  return {uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value), 255};
}

std::string ChatInputMessageWindow::ExtractHexDigits(std::string_view input) {
  std::string digits(input);
  // Taken as unsigned, because isxdigit is undefined for negative characters other than EOF.
  std::erase_if(digits, [](unsigned char character) { return !std::isxdigit(character); });
  return digits;
}
