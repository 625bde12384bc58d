// A text in the interface.
//
//   Label& name = object.Add<Label>("A world of stone");
//   name.SetLineHeight(28);
//   name.SetOutline({0, 0, 0, 255});
//   name.SetFit(Label::Fit::Shrink, {200, 28});    // smaller letters when it is wider than 200
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/interface/Markup.h"
#include "engine/interface/Widget.h"

class Label : public Widget {
 public:
  explicit Label(std::string text = "", float lineHeight = 24);

  const std::string& Text() const { return _text.plain; }  // without marks
  void SetText(std::string_view text);                     // all of it is text
  void SetMarkedText(std::string_view text);               // see Markup.h

  float LineHeight() const { return _lineHeight; }
  void SetLineHeight(float units);
  void SetAlignment(float x) { _alignment = x; }      // of lines in the label: 0 left, 0.5 middle, 1 right
  void SetOutline(Color color) { _outline = color; }  // clear is none
  void SetShadow(Color color, Vector2 offset = {2, -2});
  void SetGradient(Color top, Color bottom);  // of each line; it multiplies the tint

  // What becomes of a text that is larger than the label.
  enum class Fit {
    Free,    // the label takes the text's size
    Shrink,  // letters become smaller; at their smallest size, lines break
    Wrap,    // lines break at blanks, and the label's height follows
    Cut,     // each line ends with "..."
  };
  void SetFit(Fit fit, Vector2 size);
  void SetSmallestHeight(float units);  // of a line that shrinks
  void SetLineLimit(int lines);         // of a text that breaks: the last one ends with "..."; 0 is none

  Vector2 Size() override;
  void SetSize(Vector2 size) override;
  Vector2 TextSize();  // as it is shown
  int LineCount();
  bool IsCut();

  // For a caret: the middle of the gap before a byte of the text, in the label's own space; and back.
  Vector2 PlaceOf(size_t index);
  size_t IndexAt(Vector2 place);

 protected:
  void Draw(WidgetPainter& painter) override;
  Measure MeasureContent(float width) override;

 private:
  struct Line {
    size_t begin, end;
    float width;
    bool isCut = false;
  };
  void TextChanged();
  void Arrange();
  void FitInto(Vector2 box);
  void Shrink(Vector2 box);
  void BreakLines(float width, int limit);
  void AddWrapped(size_t begin, size_t end, float width);
  void Cut(Line& line, float width) const;
  Vector2 SizeOfLines() const;
  Vector2 CornerOf(size_t line);
  std::string_view Part(size_t begin, size_t end) const;
  float Width(std::string_view text) const;
  void DrawLine(WidgetPainter& painter, const Line& line, Vector2 corner, bool isShadow) const;

  MarkedText _text;
  float _lineHeight, _smallestHeight = 0, _alignment = 0.5f;
  int _lineLimit = 0;
  Color _outline{0, 0, 0, 0}, _shadow{0, 0, 0, 0}, _top, _bottom;
  Vector2 _shadowOffset{0};
  Fit _fit = Fit::Free;

  std::vector<Line> _lines;
  float _shownHeight = 0;  // of a line
  bool _isArranged = false;
};
