// The two gauges of a furnace: pictures behind a shutter, through which they show only faintly.
#pragma once

#include "engine/interface/Sprite.h"

class ProgressSprite : public Sprite {
 public:
  virtual void SetProgress(float progress) = 0;
  void Reset() { _shutter = Vector2(1); }       // covers it
  Vector2 Shutter() const { return _shutter; }  // shares of the width and the height, from the upper right

 protected:
  explicit ProgressSprite(SpritePicture picture) : Sprite(std::move(picture)) {}
  void Draw(WidgetPainter& painter) override;

  Vector2 _shutter{1};
};

// Grows to the right as what is still to do shrinks from 1 to 0.
class ProgressArrow : public ProgressSprite {
 public:
  ProgressArrow();
  void SetProgress(float progress) override { _shutter = {glm::clamp(progress, 0.0f, 1.0f), 1}; }
};

// Burns down with the fuel that is left, from 1 to 0.
class FireIcon : public ProgressSprite {
 public:
  FireIcon();
  void SetProgress(float progress) override { _shutter = {1, 1 - glm::clamp(progress, 0.0f, 1.0f)}; }
};
