// A text that stands in the scene, such as on a sign or over a head. It is read by who looks along its object's forward
// direction, and centred on the object; lines are split at line breaks.
#pragma once

#include <string>

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"

class Font;

class WorldText : public Renderer {
 public:
  explicit WorldText(std::string text = "");

  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  void SetColor(Color color);
  void SetOutline(Color color);      // clear is none
  void SetLineHeight(float height);  // in the scene
  void SetOffset(float z);           // along the forward direction, to lie before a board

  Box Bounds() const override;

 protected:
  void DrawList(int list) const override;
  bool HasList(int list) const override;

 private:
  void Build() const;

  std::string _text;
  Color _color, _outline{0, 0, 0, 0};
  float _lineHeight = 0.2f, _offset = 0;
  mutable Mesh _mesh;
  mutable uint32_t _built = 0;
};
