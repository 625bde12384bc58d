// Where the player types a line of the chat, or a command, and picks the colour of his lines. What the text means is up
// to whoever opens it.
//
//   input.Show(Term("MultiplayerGame_ENTER_MESSAGE"), ChatInputMessageWindow::LimitFor(name), "/");
//   Listen(input.Closed, [](const std::string& text, ChatInputMessageWindow::WindowButtonType button) { ... });
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "ui/Window.h"

class ChatInputMessageWindow : public Window {
 public:
  enum class WindowButtonType { OkButton, CancelButton };

  // What a name leaves of a line's 48 characters; at least 1.
  static int LimitFor(std::string_view playerName);

  using Window::Show;
  void Show(Caption hint, int maxChars, std::string_view text = {});
  // After it is hidden; with the text also when it was cancelled. Hide alone raises nothing.
  Event<const std::string&, WindowButtonType> Closed;
  void OnBack() override;

  // ---- The colour, which is kept in the settings ----
  std::string ColorHex() const;  // as a mark: "[FFFFFF]"
  void SetColor(Color color);
  // White unless there are exactly six hexadecimal digits in it.
  static Color HexStringToColor(std::string_view hexColor);
  static std::string ExtractHexDigits(std::string_view input);

 protected:
  void Build(Ui ui) override;

 private:
  void BuildColorPicker(Ui row);
  void ShowColor();
  void OnClosed(WindowButtonType button);

  Control<InputField> _input;
  Ui _swatch;
  std::array<Control<Slider>, 3> _sliders;  // red, green, blue
  Color _color = Theme::White;
};
