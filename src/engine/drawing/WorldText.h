// A text that stands in the world, such as on a sign or over a head. Who looks along its object's forward direction can
// read it. It is centred on the object, one line under the other.
#pragma once

#include <string>

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"

class WorldText : public Renderer {
 public:
  explicit WorldText(std::string text = "");

  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  void SetColor(Color color);
  void SetOutline(Color color);      // clear is none
  void SetLineHeight(float height);  // in the scene
  void SetDistance(float distance);  // along the forward direction, to lie before a board

  Box Bounds() const override;

 protected:
  int TriangleCount(int list) const override { return _mesh.TriangleCount(list); }
  void Draw(int list, const View& view) const override;

 private:
  void Build() const;

  std::string _text;
  Color _color;
  float _lineHeight = 0.2f, _distance = 0;
  mutable Mesh _mesh;
  mutable uint32_t _renewals = 0;  // of the letters that the mesh shows
};
