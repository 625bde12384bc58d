/*
 * Turns pictures, gradients and text into rectangles of four vertices, in pixels, gathered in
 * batches. BeginWidget has to come first, since what is added afterwards uses the place, clip and
 * tint that it leaves behind. Each Add method then calls UseBatch before AddRectangle, so that the
 * batch's first vertex is counted rightly. Colours that differ between the upper and lower edge
 * are multiplied in afterwards, by ShadeLastRectangle.
 */
#include "engine/interface/WidgetPainter.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Font.h"
#include "engine/interface/Interface.h"

namespace {

// A part with some width gets a right edge beyond its left one from RegionOf, so these two, with
// both at 0, can't be mistaken for it.
constexpr std::array<uint16_t, 4> kPlain{0, 0, 0, 1}, kLetters{0, 0, 0, 0};

// A part may have a negative width or height, which mirrors it, so the edges are sorted first.
// They are also widened to whole texels: x 10.5 with width -4 gives 6 to 11.
std::array<uint16_t, 4> RegionOf(const Rectangle& part) {
  float right = part.x + part.width, top = part.y + part.height;
  return {uint16_t(std::min(part.x, right)), uint16_t(std::min(part.y, top)),
          uint16_t(std::ceil(std::max(part.x, right))), uint16_t(std::ceil(std::max(part.y, top)))};
}

}  // namespace

void WidgetPainter::Clear() {
  _vertices.clear();
  _batches.clear();
  // UseBatch looks at the last batch while one is open, and now there is none.
  _isBatchOpen = false;
}

void WidgetPainter::BeginWidget(const Matrix4& place, const PixelArea& clip, Color tint) {
  // At 0.5 units per pixel, a widget scaled by 3 gets a `_right` 6 pixels long.
  float pixels = 1 / Interface::UnitsPerPixel();
  _origin = Interface::ToPixels(place[3]);
  _right = Vector2(place[0]) * pixels;
  _up = Vector2(place[1]) * pixels;
  _clip = clip;
  _tint = tint;
}

void WidgetPainter::AddPicture(const Texture* texture, const Rectangle& area, const Rectangle& part, float lightened) {
  if (area.width == 0 || area.height == 0) return;
  UseBatch(texture);
  // For pictures the outline's alpha carries the lightening, so `lightened` has to lie between 0
  // and 1.
  AddRectangle(
      _origin + _right * area.x + _up * area.y, _right * area.width, _up * area.height, part,
      {.color = _tint, .outline = {0, 0, 0, uint8_t(lightened * 255)}, .region = texture ? RegionOf(part) : kPlain});
}

void WidgetPainter::AddSlantedPicture(const Texture* texture, Vector2 corner, Vector2 right, Vector2 up,
                                      const Rectangle& part, Color shade) {
  const auto inPixels = [this](Vector2 way) { return _right * way.x + _up * way.y; };
  UseBatch(texture);
  AddRectangle(_origin + inPixels(corner), inPixels(right), inPixels(up), part,
               {.color = _tint, .outline = {0, 0, 0, 0}, .region = texture ? RegionOf(part) : kPlain});
  ShadeLastRectangle(shade, shade);
}

void WidgetPainter::AddGradient(const Rectangle& area, Color top, Color bottom) {
  // AddPicture would add nothing here, and the shading would then hit the four vertices before it.
  if (area.width == 0 || area.height == 0) return;
  AddPicture(nullptr, area, {});
  ShadeLastRectangle(top, bottom);
}

float WidgetPainter::AddText(std::string_view text, Vector2 corner, const Letters& letters) {
  float width = glm::length(_right), height = glm::length(_up);
  int pixels = int(std::lround(letters.lineHeight * height));
  // At least one pixel also means that the height isn't 0, so the divisions below hold.
  if (width == 0 || pixels < 1) return 0;
  UseBatch(nullptr);
  // The tint stands in with alpha 255, since its own alpha is multiplied in just below and would
  // otherwise count twice.
  Vertex vertex{.color = letters.color.value_or(Color{_tint.r, _tint.g, _tint.b, 255}),
                .outline = letters.outline,
                .region = kLetters};
  vertex.color.a = uint8_t(vertex.color.a * _tint.a / 255);
  vertex.outline.a = uint8_t(vertex.outline.a * _tint.a / 255);
  Vector2 right = _right / width, up = _up / height;
  Vector2 line = _origin + _right * corner.x + _up * corner.y + up * Font::BaseLine(pixels);
  bool isStraight = right == Vector2(1, 0) && up == Vector2(0, 1);  // then letters stand on whole pixels, and are sharp
  const bool hasGradient = letters.top != Color() || letters.bottom != Color();
  const auto shadeAt = [&](float y) {  // from the base line to the top of capitals
    // With 20 pixels the upper colour is reached 12 above the base line. A letter that ends 8
    // above it gets two thirds of the way there, so letters of different heights share one
    // gradient.
    return Blended(letters.bottom, letters.top, std::clamp(y / (0.6f * float(pixels)), 0.0f, 1.0f));
  };

  float pen = 0;
  // NextCharacter moves `at` on. The pen counts pixels, and only the answer is turned back into
  // the widget's units.
  for (size_t at = 0; at < text.size();) {
    const Font::Letter& letter = Font::Default().Get(NextCharacter(text, at), pixels);
    Vector2 place = line + right * pen + (isStraight ? Vector2(0) : right * letter.offset.x + up * letter.offset.y);
    if (isStraight) place = glm::round(place) + letter.offset;
    // A space has no picture, but still moves the pen.
    if (letter.part.width > 0) {
      AddRectangle(place, right * letter.part.width, up * letter.part.height, letter.part, vertex);
      if (hasGradient) ShadeLastRectangle(shadeAt(letter.offset.y + letter.part.height), shadeAt(letter.offset.y));
    }
    pen += letter.advance;
  }
  if (letters.isUnderlined) {
    // At 28 pixels the line is 2 thick and its lower edge lies 5 below the base line.
    const float thickness = std::max(1.0f, std::round(float(pixels) / 14));
    AddRectangle(glm::round(line - up * 2.5f * thickness), right * pen, up * thickness, {},
                 {.color = vertex.color, .outline = {0, 0, 0, 0}, .region = kPlain});
  }
  return pen / width;
}

void WidgetPainter::ShadeLastRectangle(Color top, Color bottom) {
  const auto times = [](uint8_t a, uint8_t b) { return uint8_t(a * b / 255); };
  // Relies on the order in which AddRectangle adds the corners: lower left, upper left, upper
  // right, lower right.
  Vertex* vertex = &_vertices[_vertices.size() - 4];
  for (Color shade : {bottom, top, top, bottom}) {
    Color& color = vertex++->color;
    color = {times(color.r, shade.r), times(color.g, shade.g), times(color.b, shade.b), times(color.a, shade.a)};
  }
}

void WidgetPainter::UseBatch(const Texture* texture) {
  if (_isBatchOpen) {
    Batch& batch = _batches.back();
    // No texture goes with any texture, so text and plain areas join the open batch, and the first
    // picture gives it its texture. Text, picture A, text, picture B make two batches: the second
    // starts at B.
    bool fits = !texture || !batch.texture || texture == batch.texture;
    if (fits && batch.clip == _clip) {
      if (texture) batch.texture = texture;
      return;
    }
  }
  _batches.push_back({texture, _clip, _vertices.size()});
  _isBatchOpen = true;
}

void WidgetPainter::AddRectangle(Vector2 corner, Vector2 right, Vector2 up, const Rectangle& part,
                                 const Vertex& vertex) {
  auto add = [&](float x, float y) {
    Vertex& added = _vertices.emplace_back(vertex);
    added.position = corner + right * x + up * y;
    added.uv = {part.x + part.width * x, part.y + part.height * y};
  };
  add(0, 0);
  add(0, 1);
  add(1, 1);
  add(1, 0);
}
