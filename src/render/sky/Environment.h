// What surrounds the player's camera: the sky with sun, moon, stars and clouds, the fog, and the colour that the time
// of day gives to the land. Under water and in lava one sees little but their colour.
//
//   auto& environment = SceneObject::Create("Environment").Add<Environment>(map, head);
//   environment.Init(Globals::IsSurvival());
//
// The player's camera stands on `head` and sees the layer World; the camera of the sky comes with this. Follows the
// clock and the settings by itself.
#pragma once

#include <cstdint>

#include "engine/Handle.h"
#include "engine/Maths.h"
#include "engine/drawing/Graphics.h"
#include "engine/scene/Component.h"
#include "render/sky/SkyColors.h"

class BlockData;
class CloudController;
class Map;

enum class EnvironmentType : uint8_t { Air, Water, Lava };

class Environment : public Component {
 public:
  Environment(const Map& map, SceneObject& head) : _map(map), _head(head) {}

  // Day and night, with sun, moon and stars, are for survival; in creative games it is always noon.
  void Init(bool isSurvivalMode);

  static EnvironmentType GetEnvironment(BlockData cell);
  static Graphics::Fog FogIn(EnvironmentType medium, const SkyColors& colors);
  static Color CloudsColor();

  static constexpr int kFrameOrder = 1000;  // after the player's head
  void OnStarted() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  const Map& _map;
  Handle<SceneObject> _head;
  SceneObject* _skyCamera = nullptr;
  SceneObject* _sky = nullptr;
  CloudController* _clouds = nullptr;
  bool _hasDays = false;
};
