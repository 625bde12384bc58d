#include "engine/interface/Label.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Font.h"
#include "engine/interface/Interface.h"
#include "engine/interface/WidgetPainter.h"

namespace {

constexpr std::string_view kEllipsis = "…";
constexpr char32_t kFirstIdeogram = 0x2E80;  // from here on lines may break after every sign

}  // namespace

Label::Label(std::string text, float lineHeight) : _text(std::move(text)), _lineHeight(lineHeight) {}

void Label::SetText(std::string text) {
  if (text == _text) return;
  _text = std::move(text);
  _isArranged = false;
}

void Label::SetLineHeight(float units) {
  _lineHeight = units;
  _isArranged = false;
}

void Label::SetFit(Fit fit, Vector2 size) {
  _fit = fit;
  _size = size;
  _isArranged = false;
}

void Label::SetSize(Vector2 size) {
  if (_fit == Fit::Free || (size.x == _size.x && (_fit == Fit::Wrap || size.y == _size.y))) return;
  _size = size;
  _isArranged = false;
}

Vector2 Label::Size() {
  Arrange();
  return _size;
}

Vector2 Label::TextSize() {
  Arrange();
  float width = 0;
  for (const Line& line : _lines) width = std::max(width, line.width);
  return {width, _shownHeight * float(_lines.size())};
}

int Label::LineCount() {
  Arrange();
  return int(_lines.size());
}

void Label::Arrange() {
  if (_isArranged) return;
  _isArranged = true;
  _shownHeight = _lineHeight;
  _lines.clear();
  for (size_t begin = 0; begin <= _text.size();) {
    size_t end = std::min(_text.find('\n', begin), _text.size());
    std::string_view line = std::string_view(_text).substr(begin, end - begin);
    _fit == Fit::Wrap ? AddWrapped(line) : AddLine(line);
    begin = end + 1;
  }

  Vector2 text = TextSize();
  if (_fit == Fit::Free) _size = text;
  if (_fit == Fit::Wrap) _size.y = text.y;
  if (_fit == Fit::Shrink && (text.x > _size.x || text.y > _size.y)) {
    float pixel = Interface::UnitsPerPixel();
    float fitting = _lineHeight * std::min(_size.x / text.x, _size.y / text.y);
    _shownHeight = std::max(1.0f, std::floor(fitting / pixel)) * pixel;
    for (Line& line : _lines) line.width = Width(line.text);
  }
}

float Label::Width(std::string_view text) const {
  float pixel = Interface::UnitsPerPixel();
  return Font::Default().Width(text, int(std::lround(_shownHeight / pixel))) * pixel;
}

void Label::AddLine(std::string_view text) {
  float width = Width(text);
  if (_fit != Fit::Cut || width <= _size.x) return _lines.push_back({text, width});

  float dots = Width(kEllipsis);
  width = 0;
  size_t end = 0;
  for (size_t at = 0; at < text.size(); end = at) {
    size_t begin = at;
    NextSign(text, at);
    float next = Width(text.substr(begin, at - begin));
    if (width + next + dots > _size.x) break;
    width += next;
  }
  _lines.push_back({text.substr(0, end), width + dots, true});
}

void Label::AddWrapped(std::string_view text) {
  size_t begin = 0;              // of the line
  size_t lineEnd = 0, next = 0;  // the last place where it may break; none when `next` is not behind `begin`
  float width = 0;
  for (size_t at = 0; at < text.size();) {
    size_t place = at;
    char32_t sign = NextSign(text, at);
    float added = Width(text.substr(place, at - place));
    if (sign == ' ') {
      lineEnd = place;
      next = at;
    } else if (width + added > _size.x && place > begin) {
      if (next <= begin) lineEnd = next = place;
      AddLine(text.substr(begin, lineEnd - begin));
      at = begin = next;
      width = 0;
      continue;
    }
    width += added;
    if (sign >= kFirstIdeogram) lineEnd = next = at;
  }
  AddLine(text.substr(begin));
}

void Label::Draw(WidgetPainter& painter) {
  Arrange();
  Rectangle area = Area();
  float y = area.y + (area.height + _shownHeight * float(_lines.size())) / 2;
  for (const Line& line : _lines) {
    y -= _shownHeight;
    Vector2 corner(area.x + (area.width - line.width) * _alignment, y);
    painter.AddText(line.text, corner, _shownHeight, _outline);
    if (line.isCut) painter.AddText(kEllipsis, corner + Vector2(Width(line.text), 0), _shownHeight, _outline);
  }
}
