// A camera looks along its object's forward direction. Cameras draw one after another over the whole screen: those of
// the sky, then those of the world, then those of the hand.
//
//   sky.Add<Camera>(Renderer::Layer::Sky).SetBackground(Color{150, 190, 230, 255});   // one colour, then the sky
//   head.Add<Camera>(Renderer::Layer::World);                                         // over it: clears depth only
#pragma once

#include <array>
#include <memory>
#include <optional>

#include "engine/drawing/Renderer.h"
#include "engine/scene/Component.h"

class Texture;

// Where from and how something is seen. Points go to the screen as they are counted from `position`, so that they stay
// exact far out in the world.
struct View {
  Vector3 position{0};
  Quaternion rotation{1, 0, 0, 0};
  Matrix4 toScreen{1};
  std::array<Vector4, 6> planes{};  // the sides of what it sees: inside, dot(xyz, point) + w >= 0
  bool hasFog = true;
};

class Camera : public Component {
 public:
  explicit Camera(Renderer::Layer sees) : _sees(sees) {}

  Renderer::Layer Sees() const { return _sees; }
  // The colour that the screen is cleared with; none leaves what is there, and clears depth only.
  const std::optional<Color>& Background() const { return _background; }
  void SetBackground(std::optional<Color> color) { _background = color; }

  void SetVerticalAngle(float degrees) { _verticalAngle = degrees; }
  float Near() const { return _near; }
  float Far() const { return _far; }
  void SetRange(float nearest, float farthest);

  // From the camera through a pixel, counted from the lower left corner.
  Ray RayThrough(Vector2 pixel) const;
  View Look(float widthByHeight) const;

  // What this camera alone sees, over its background or else the colour of the fog. None when nothing is drawn.
  std::shared_ptr<Texture> Picture(int width, int height) const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Renderer::Layer _sees;
  std::optional<Color> _background;
  float _verticalAngle = 60, _near = 0.1f, _far = 200;
};
