// Flat land to set things up on, with the game's clock. Places are those of the scene: x right, z away from the viewer.
#pragma once

#include <string>

#include "core/TimeController.h"
#include "engine/scene/Component.h"
#include "world/Map.h"

inline constexpr int kFloor = 20;        // the height of the lowest air
inline constexpr float kGround = 19.5f;  // the top of the highest block

class Meadow : public Component {
 public:
  Meadow();

  void Put(Vector3i place, int id, int metadata = 0);
  void Write(Vector3i place, std::string title);  // on the sign that stands there
  // The land as it is now.
  void Show();

  void OnEarly() override;

  Map map;

 private:
  TimeController _clock;
  Handle<SceneObject> _land;
};
