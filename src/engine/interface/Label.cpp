#include "engine/interface/Label.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/drawing/Font.h"
#include "engine/interface/Interface.h"
#include "engine/interface/WidgetPainter.h"

namespace {

constexpr std::string_view kEllipsis = "…";
constexpr float kEndless = 1e9f;
constexpr float kRounding = 0.01f;  // a text still fits the width that it measured

// Chinese and Japanese break between any two characters; Korean has blanks.
bool BreaksAnywhere(char32_t character) {
  const bool isKorean = (character >= 0xAC00 && character <= 0xD7AF) || (character >= 0x3130 && character <= 0x318F);
  return character >= 0x2E80 && !isKorean;
}

bool MayBreakBetween(char32_t before, char32_t after) {
  constexpr std::u32string_view kNeverFirst = U"。、，．！？：；）」』ー…,.!?:;)", kNeverLast = U"（「『(";
  return (BreaksAnywhere(before) || BreaksAnywhere(after)) && kNeverFirst.find(after) == kNeverFirst.npos &&
         kNeverLast.find(before) == kNeverLast.npos;
}

}  // namespace

Label::Label(std::string text, float lineHeight) : _text{std::move(text)}, _lineHeight(lineHeight) {}

void Label::SetText(std::string_view text) {
  _text.spans.clear();
  if (text == _text.plain) return;
  _text.plain = text;
  TextChanged();
}

void Label::SetMarkedText(std::string_view text) {
  _text.Read(text);
  TextChanged();
}

void Label::SetLineHeight(float units) {
  _lineHeight = units;
  TextChanged();
}

void Label::SetShadow(Color color, Vector2 offset) {
  _shadow = color;
  _shadowOffset = offset;
}

void Label::SetGradient(Color top, Color bottom) {
  _top = top;
  _bottom = bottom;
}

void Label::SetFit(Fit fit, Vector2 size) {
  _fit = fit;
  _size = size;
  TextChanged();
}

void Label::SetSmallestHeight(float units) {
  _smallestHeight = units;
  TextChanged();
}

void Label::SetLineLimit(int lines) {
  _lineLimit = lines;
  TextChanged();
}

void Label::TextChanged() {
  _isArranged = false;
  NeedsArranging();
}

// ---- Sizes ----

void Label::SetSize(Vector2 size) {
  if (_fit == Fit::Free || (size.x == _size.x && (_fit == Fit::Wrap || size.y == _size.y))) return;
  _isArranged = false;
  Widget::SetSize(size);
}

Vector2 Label::Size() {
  Arrange();
  return _size;
}

Vector2 Label::TextSize() {
  Arrange();
  return SizeOfLines();
}

int Label::LineCount() {
  Arrange();
  return int(_lines.size());
}

bool Label::IsCut() {
  Arrange();
  return std::any_of(_lines.begin(), _lines.end(), [](const Line& line) { return line.isCut; });
}

Measure Label::MeasureContent(float width) {
  FitInto({width, kEndless});
  _isArranged = false;
  Vector2 size = SizeOfLines();
  const bool hasGivenWay = _shownHeight < _lineHeight || _lines.back().isCut;
  if (hasGivenWay) size = {width, std::max(size.y, _lineHeight)};
  return {size, size.y};
}

Vector2 Label::SizeOfLines() const {
  float width = 0;
  for (const Line& line : _lines) width = std::max(width, line.width);
  return {width, _shownHeight * float(_lines.size())};
}

std::string_view Label::Part(size_t begin, size_t end) const {
  return std::string_view(_text.plain).substr(begin, end - begin);
}

float Label::Width(std::string_view text) const {
  float pixel = Interface::UnitsPerPixel();
  return Font::Default().Width(text, int(std::lround(_shownHeight / pixel))) * pixel;
}

// ---- Lines ----

void Label::Arrange() {
  if (std::exchange(_isArranged, true)) return;
  FitInto(_size);
  if (_fit == Fit::Free) _size = SizeOfLines();
  if (_fit == Fit::Wrap) _size.y = SizeOfLines().y;
}

void Label::FitInto(Vector2 box) {
  box += kRounding;
  _shownHeight = _lineHeight;
  if (_fit == Fit::Wrap) return BreakLines(box.x, _lineLimit);
  BreakLines(kEndless, 0);
  if (_fit == Fit::Shrink) Shrink(box);
  for (Line& line : _lines) {
    if (_fit == Fit::Cut && line.width > box.x) Cut(line, box.x);
  }
}

void Label::Shrink(Vector2 box) {
  const float pixel = Interface::UnitsPerPixel();
  const float smallest = std::min(_lineHeight, std::max(_smallestHeight, pixel));
  for (Vector2 text = SizeOfLines(); text.x > box.x || text.y > box.y; text = SizeOfLines()) {
    if (_shownHeight <= smallest) {
      const int fitting = std::max(1, int(std::min(box.y / _shownHeight, 1000.0f)));
      return BreakLines(box.x, _lineLimit > 0 ? std::min(_lineLimit, fitting) : fitting);
    }
    const float share = std::min(text.x > 0 ? box.x / text.x : 1, box.y / text.y);
    _shownHeight = std::max(smallest, std::min(std::floor(_shownHeight * share / pixel) * pixel, _shownHeight - pixel));
    BreakLines(kEndless, 0);
  }
}

void Label::BreakLines(float width, int limit) {
  _lines.clear();
  for (size_t begin = 0; begin <= _text.plain.size();) {
    const size_t end = std::min(_text.plain.find('\n', begin), _text.plain.size());
    width < kEndless ? AddWrapped(begin, end, width) : _lines.push_back({begin, end, Width(Part(begin, end))});
    begin = end + 1;
  }
  if (limit <= 0 || int(_lines.size()) <= limit) return;
  _lines.resize(size_t(limit));
  Line& last = _lines.back();
  last.end = std::min(_text.plain.find('\n', last.begin), _text.plain.size());
  Cut(last, width);
}

void Label::AddWrapped(size_t begin, size_t end, float limit) {
  const std::string_view text = Part(0, end);
  size_t lineEnd = 0, next = 0;  // the last place where it may break; none when `next` is not behind `begin`
  float width = 0;
  char32_t before = ' ';
  for (size_t at = begin; at < end;) {
    const size_t place = at;
    const char32_t character = NextCharacter(text, at);
    const float added = Width(Part(place, at));
    if (character == ' ') {
      lineEnd = place;
      next = at;
    } else {
      if (before != ' ' && MayBreakBetween(before, character)) lineEnd = next = place;
      if (width + added > limit && place > begin) {
        if (next <= begin) lineEnd = next = place;
        _lines.push_back({begin, lineEnd, Width(Part(begin, lineEnd))});
        at = begin = next;
        width = 0;
        before = ' ';
        continue;
      }
    }
    width += added;
    before = character;
  }
  _lines.push_back({begin, end, Width(Part(begin, end))});
}

void Label::Cut(Line& line, float limit) const {
  const std::string_view text = Part(0, line.end);
  line = {line.begin, line.begin, Width(kEllipsis), true};
  for (size_t at = line.begin; at < text.size(); line.end = at) {
    NextCharacter(text, at);
    const float added = Width(Part(line.end, at));
    if (line.width + added > limit) break;
    line.width += added;
  }
}

Vector2 Label::CornerOf(size_t line) {
  const Rectangle area = Area();
  const float top = area.y + (area.height + _shownHeight * float(_lines.size())) / 2;
  return {area.x + (area.width - _lines[line].width) * _alignment, top - _shownHeight * float(line + 1)};
}

// ---- The caret ----

Vector2 Label::PlaceOf(size_t index) {
  Arrange();
  size_t number = _lines.size() - 1;
  while (number > 0 && _lines[number].begin > index) number--;
  const Line& line = _lines[number];
  return CornerOf(number) + Vector2(Width(Part(line.begin, std::min(index, line.end))), _shownHeight / 2);
}

size_t Label::IndexAt(Vector2 place) {
  Arrange();
  size_t number = 0;
  while (number + 1 < _lines.size() && place.y < CornerOf(number).y) number++;
  const Line& line = _lines[number];
  float x = CornerOf(number).x;
  for (size_t at = line.begin; at < line.end;) {
    const size_t index = at;
    NextCharacter(_text.plain, at);
    const float width = Width(Part(index, at));
    if (place.x < x + width / 2) return index;
    x += width;
  }
  return line.end;
}

// ---- Drawing ----

void Label::Draw(WidgetPainter& painter) {
  Arrange();
  for (size_t i = 0; i < _lines.size(); i++) {
    if (_shadow.a > 0) DrawLine(painter, _lines[i], CornerOf(i) + _shadowOffset, true);
    DrawLine(painter, _lines[i], CornerOf(i), false);
  }
}

void Label::DrawLine(WidgetPainter& painter, const Line& line, Vector2 corner, bool isShadow) const {
  WidgetPainter::Letters letters{.lineHeight = _shownHeight, .outline = _outline};
  if (!isShadow) letters.top = _top, letters.bottom = _bottom;
  auto next = _text.spans.begin();
  MarkedText::Span span;
  for (size_t begin = line.begin; begin < line.end;) {
    while (next != _text.spans.end() && next->begin <= begin) span = *next++;
    const size_t end = next == _text.spans.end() ? line.end : std::min(line.end, next->begin);
    letters.color = isShadow ? _shadow : span.color;
    letters.isUnderlined = span.isUnderlined;
    corner.x += painter.AddText(Part(begin, end), corner, letters);
    begin = end;
  }
  if (line.isCut) painter.AddText(kEllipsis, corner, letters);
}
