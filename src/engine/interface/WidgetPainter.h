// What widgets draw themselves with. Places are in the widget's own space; its tint, alpha and clipping are added.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/Maths.h"
#include "engine/interface/PixelArea.h"

class Texture;

class WidgetPainter {
 public:
  // Part of a texture, in texels, stretched over an area. Without a texture it is the plain tint.
  void AddPicture(const Texture* texture, const Rectangle& area, const Rectangle& part, float lightened = 0);
  // The same over a parallelogram with these two sides from its corner. The shade multiplies the tint.
  void AddSlantedPicture(const Texture* texture, Vector2 corner, Vector2 right, Vector2 up, const Rectangle& part,
                         Color shade);
  // Plain colour that changes from the upper edge to the lower one.
  void AddGradient(const Rectangle& area, Color top, Color bottom);

  struct Letters {
    float lineHeight;
    Color outline;
    std::optional<Color> color;  // in place of the tint
    Color top, bottom;           // multiply it
    bool isUnderlined = false;
  };
  // One line of text; `corner` is its lower left one. Answers its width.
  float AddText(std::string_view text, Vector2 corner, const Letters& letters);

  size_t BatchCount() const { return _batches.size(); }  // each is one draw call

 private:
  friend class InterfaceDrawing;

  // Regions are left, bottom, right and top of the part in texels. See Program.cpp for the two that are none.
  struct Vertex {
    Vector2 position, uv;
    Color color, outline;
    std::array<uint16_t, 4> region;
  };
  // Rectangles that are drawn at once.
  struct Batch {
    const Texture* texture;
    PixelArea clip;
    size_t firstVertex;
  };

  void Clear();
  void BeginWidget(const Matrix4& place, const PixelArea& clip, Color tint);
  void EndBatch() { _isBatchOpen = false; }
  void UseBatch(const Texture* texture);
  void AddRectangle(Vector2 corner, Vector2 right, Vector2 up, const Rectangle& part, const Vertex& vertex);
  void ShadeLastRectangle(Color top, Color bottom);

  Vector2 _origin{0}, _right{1, 0}, _up{0, 1};  // the widget's place and units, in pixels
  PixelArea _clip;
  Color _tint;
  std::vector<Vertex> _vertices;
  std::vector<Batch> _batches;
  bool _isBatchOpen = false;
};
