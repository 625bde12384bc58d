// A picture in the interface, plain or with a border that keeps its width while the rest is stretched.
//
//   object.Add<Sprite>(SpritePicture{.texture = frames, .part = {0, 0, 32, 32}, .border = 8}, Vector2{300, 200});
#pragma once

#include <memory>

#include "engine/drawing/Texture.h"
#include "engine/interface/Widget.h"

struct SpritePicture {
  std::shared_ptr<Texture> texture;  // none is plain white
  Rectangle part{};                  // in texels from the lower left; empty is all of it
  float border = 0;                  // texels at each edge that are not stretched
  float borderScale = 1;             // units for each texel of the border
};

class Sprite : public Widget {
 public:
  explicit Sprite(SpritePicture picture = {}, Vector2 size = {100, 100}) : Widget(size), _picture(std::move(picture)) {}

  const SpritePicture& GetPicture() const { return _picture; }
  void SetPicture(SpritePicture picture) { _picture = std::move(picture); }
  // From 0 (as it is) to 1 (white), which no tint can do.
  void SetLightened(float share) { _lightened = share; }

 protected:
  void Draw(WidgetPainter& painter) override;

 private:
  SpritePicture _picture;
  float _lightened = 0;
};

// Plain colour that changes from the upper edge to the lower one.
class Gradient : public Widget {
 public:
  Gradient(Color top, Color bottom) : _top(top), _bottom(bottom) {}

 protected:
  void Draw(WidgetPainter& painter) override;

 private:
  Color _top, _bottom;
};
