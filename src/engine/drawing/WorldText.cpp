/*
 * Turns a string into a mesh with a textured face for each visible letter, in the space of its
 * object, and draws it with the scene. Text, colour, line height and distance are built into the
 * mesh, so changing one of them rebuilds it at once; the outline is kept in the material and needs
 * no rebuild. Drawing rebuilds as well when the font has renewed its letters since, because the
 * faces hold places in the font's picture.
 */
#include "engine/drawing/WorldText.h"

#include <algorithm>

#include "engine/drawing/Font.h"
#include "engine/drawing/SceneDrawing.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr int kPixels = 48;  // the size of the letters that are stretched over the text

}  // namespace

WorldText::WorldText(std::string text) {
  static const auto material = std::make_shared<Material>(Material{.shader = Shader::Text, .color = {0, 0, 0, 0}});
  SetMaterial(material);
  SetText(std::move(text));
}

void WorldText::SetText(std::string text) {
  _text = std::move(text);
  Build();
}

void WorldText::SetColor(Color color) {
  _color = color;
  Build();
}

void WorldText::SetOutline(Color color) {
  OwnMaterial().color = color;
}

void WorldText::SetLineHeight(float height) {
  _lineHeight = height;
  Build();
}

void WorldText::SetDistance(float distance) {
  _distance = distance;
  Build();
}

Box WorldText::Bounds() const {
  return Moved(_mesh.Bounds(), Object().LocalToWorld());
}

void WorldText::Build() const {
  Font& font = Font::Default();
  float unit = _lineHeight / float(kPixels);
  // The upper edge of the block, half its height above the object. Two lines of 0.2 start at 0.2,
  // and their lower edges come to lie at 0 and -0.2.
  float y = float(std::count(_text.begin(), _text.end(), '\n') + 1) * _lineHeight / 2;
  MeshContent faces;
  // With `<=` an empty text, or the end after a last line break, still passes as an empty line.
  for (size_t begin = 0; begin <= _text.size();) {
    size_t end = std::min(_text.find('\n', begin), _text.size());
    std::string_view line = std::string_view(_text).substr(begin, end - begin);
    y -= _lineHeight;
    // A line of 96 pixels at a line height of 0.2 is 96 * 0.2 / 48 = 0.4 wide, so the pen starts
    // at -0.2.
    Vector3 pen(-font.Width(line, kPixels) * unit / 2, y + Font::BaseLine(kPixels) * unit, _distance);
    for (size_t at = 0; at < line.size();) {
      const Font::Letter& letter = font.Get(NextCharacter(line, at), kPixels);
      Vector3 left = pen + Vector3(letter.offset, 0) * unit;
      Vector3 right(letter.part.width * unit, 0, 0), up(0, letter.part.height * unit, 0);
      if (letter.part.width > 0) faces.AddFace({left, left + up, left + up + right, left + right}, letter.part, _color);
      pen.x += letter.advance * unit;
    }
    begin = end + 1;
  }
  _mesh.Set(faces);
  _renewals = font.Renewals();
}

void WorldText::Draw(int list, const View& view) const {
  if (_renewals != Font::Default().Renewals()) Build();
  SceneDrawing::SetPlace(Object().LocalToWorld(), view);
  _mesh.Draw(list);
}
