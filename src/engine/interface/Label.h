// A text in the interface.
//
//   Label& name = object.Add<Label>("A world of stone");
//   name.SetLineHeight(28);
//   name.SetOutline({0, 0, 0, 255});
//   name.SetFit(Label::Fit::Shrink, {200, 28});    // smaller letters when it is wider than 200
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/interface/Widget.h"

class Label : public Widget {
 public:
  explicit Label(std::string text = "", float lineHeight = 24);

  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  float LineHeight() const { return _lineHeight; }
  void SetLineHeight(float units);
  void SetAlignment(float x) { _alignment = x; }      // of lines in the label: 0 left, 0.5 middle, 1 right
  void SetOutline(Color color) { _outline = color; }  // clear is none

  // What becomes of a text that is larger than the label.
  enum class Fit {
    Free,    // the label takes the text's size
    Shrink,  // letters become smaller
    Wrap,    // lines break at blanks, and the label's height follows
    Cut,     // each line ends with "..."
  };
  void SetFit(Fit fit, Vector2 size);

  Vector2 Size() override;
  void SetSize(Vector2 size) override;
  Vector2 TextSize();  // as it is shown
  int LineCount();

 protected:
  void Draw(WidgetPainter& painter) override;

 private:
  struct Line {
    std::string_view text;
    float width;
    bool isCut = false;
  };
  void Arrange();
  void AddLine(std::string_view text);
  void AddWrapped(std::string_view text);
  float Width(std::string_view text) const;

  std::string _text;
  float _lineHeight, _alignment = 0.5f;
  Color _outline{0, 0, 0, 0};
  Fit _fit = Fit::Free;

  std::vector<Line> _lines;
  float _shownHeight = 0;  // of a line
  bool _isArranged = false;
};
