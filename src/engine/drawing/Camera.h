// An eye in the scene: looks along its object's forward direction. Cameras draw one after another over the whole
// screen.
//
//   sky.Add<Camera>(Renderer::Layer::Sky).SetBackground({150, 190, 230, 255});   // one colour, then the sky
//   head.Add<Camera>(Renderer::Layer::World);                                    // clears depth only
#pragma once

#include <array>
#include <optional>

#include "engine/Component.h"
#include "engine/drawing/Renderer.h"

class Texture;

class Camera : public Component {
 public:
  // Cameras of the sky draw before those of the world.
  explicit Camera(Renderer::Layer sees);

  Renderer::Layer Sees() const { return _sees; }
  // The colour that it clears the screen with; without one it only clears depth.
  const std::optional<Color>& Background() const { return _background; }
  void SetBackground(std::optional<Color> color) { _background = color; }

  float VerticalAngle() const { return _verticalAngle; }  // degrees
  void SetVerticalAngle(float degrees) { _verticalAngle = degrees; }
  float Near() const { return _near; }
  float Far() const { return _far; }
  void SetRange(float nearest, float farthest);

  Matrix4 WorldToView() const;
  Matrix4 ViewToClip(float aspect) const;

  // The six sides of what it sees: xyz is the normal, inward; a point is inside when dot(normal, point) + w >= 0.
  std::array<Vector4, 6> Planes() const;
  // From the camera through a pixel, counted from the lower left corner.
  Ray RayThrough(Vector2 pixel) const;

  // What this camera alone sees, over its background or else the fog's colour.
  std::shared_ptr<Texture> Picture(int width, int height) const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Renderer::Layer _sees;
  std::optional<Color> _background;
  float _verticalAngle = 60, _near = 0.1f, _far = 200;
};
