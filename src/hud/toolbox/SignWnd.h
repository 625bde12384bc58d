// Writing a sign that was just placed. Each letter goes to the sign at once, so that it is kept whatever closes the
// window, or ends the program. Only the back key leaves the sign empty.
//
//   toolbox.ShowToolboxWindow(Toolbox::WindowType::Sign);
//   toolbox.Sign().Initialize(sign);
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "hud/toolbox/ToolboxWnd.h"
#include "world/blocks/SignTileEntity.h"

class SignWnd : public ToolboxWnd {
 public:
  static constexpr int FontSize = 40, kLines = 4, kLineLength = 15;

  SignWnd() : ToolboxWnd(ToolboxWindowType::Sign, ::LocationType::None) {}

  void Initialize(std::shared_ptr<SignTileEntity> sign);  // none is an InvalidOperationError
  // After CloseButtonClicked.
  static inline Event<SignTileEntity&> Closed;

  void OnBack() override;

  // With a break after every full line, and no more lines than a sign has.
  static std::string BreakLines(std::string_view text);

 protected:
  void Build(Ui ui) override;
  void OnShown() override;
  void OnCloseButtonClicked() override;
  const TileEntity* Subject() const override { return _sign.get(); }

 private:
  void OnTextChanged(const std::string& text);
  void Write(std::string text) const;  // unless the sign has left the world

  std::shared_ptr<SignTileEntity> _sign;
  Control<Sprite> _plank, _post;
  Control<InputField> _input;
  size_t _lengthBefore = 0;
};
