// A text in the interface.
//
//   Label& name = object.Add<Label>("Steve's world");
//   name.SetTextHeight(28);
//   name.SetOutline({0, 0, 0, 255});
//   name.SetFit(Label::Fit::Shrink);      // smaller letters when it is wider than the label
#pragma once

#include <string>
#include <vector>

#include "engine/interface/Widget.h"

class Label : public Widget {
 public:
  explicit Label(std::string text = "");

  const std::string& Text() const { return _text; }
  void SetText(std::string text);

  // What happens when the text does not fit into the label's size.
  enum class Fit {
    Free,    // the label takes the text's size
    Shrink,  // letters become smaller
    Wrap,    // lines break at blanks, the height follows
    Cut,     // the rest is left out, with an ellipsis
  };
  Fit GetFit() const { return _fit; }
  void SetFit(Fit fit);
  void SetSize(Vector2 size) override;

  float TextHeight() const { return _textHeight; }
  void SetTextHeight(float units);  // from line to line
  void SetAlignment(float x);       // 0 left, 0.5 middle, 1 right
  void SetOutline(Color color);     // clear is none

  // Of the text as it is shown now.
  Vector2 TextSize();

 protected:
  void Draw(WidgetPainter& painter, float alpha) override;

 private:
  struct Line {
    size_t begin, end;
    float width;
  };
  void Arrange();

  std::string _text;
  Fit _fit = Fit::Free;
  float _textHeight = 24, _alignment = 0.5f;
  Color _outline{0, 0, 0, 0};
  std::vector<Line> _lines;
  bool _arranged = false;
};
