// The stars: the same hundred for the same world. They fade in at dusk, turn about the vertical while the night goes
// on, and fade out at dawn.
#pragma once

#include <cstdint>

#include "core/TimeDate.h"
#include "engine/scene/Component.h"

class MeshRenderer;

class StarsController : public Component {
 public:
  static void Add(SceneObject& sky, int32_t seed);

  // How bright they are, from 0 to 1.
  static float BrightnessAt(TimeDate time);

  explicit StarsController(MeshRenderer& stars) : _stars(stars) {}
  void OnFrame() override;

 private:
  MeshRenderer& _stars;
};
