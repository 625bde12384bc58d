// The flames and the smoke that torches and burning furnaces near the player give off now and then. Add it once to a
// game; in rooms it rests.
//
//   SceneObject::Create("ParticleGenerator").Add<ParticleGenerator>(map, head);
//
// Each kind is a row of the table in the .cpp file; the blocks name it and decide when.
#pragma once

#include <string_view>
#include <vector>

#include "core/maths/Vector3i.h"
#include "engine/Handle.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"

class Map;

class ParticleGenerator : public Component {
 public:
  // Blocks round the viewer are asked.
  ParticleGenerator(Map& map, SceneObject& viewer) : _map(map), _viewer(viewer) {}

  // At a point of the scene, turned about the vertical axis. Nothing happens while one still plays in that block.
  void GenerateParticle(std::string_view kind, Vector3 point, float degrees);
  int PlayingCount() const;

  void OnCreated() override;

 private:
  class Effect;
  Effect* FindPlaying(Vector3i block) const;
  Effect* TakeResting(std::string_view kind);
  void AskBlocks();
  void RestFinished();

  Map& _map;
  Handle<SceneObject> _viewer;
  std::vector<Effect*> _effects;  // on children: those that play, and those that wait to be used again
};
