// Long flights over the endless land of an open world, for journeys: no hole may be seen in it. See
// tests/journeys/README.md.

#include <algorithm>
#include <cmath>

#include "driver/Journey.h"
#include "engine/Errors.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/Game.h"
#include "game/GameActions.h"
#include "player/Player.h"
#include "render/streaming/MapOptimizer.h"

namespace {

template <typename T>
T& FindIn(const char* name) {
  SceneObject* object = Scenes::Find(name);
  T* component = object ? object->Find<T>() : nullptr;
  if (!component) throw InvalidOperationError("No world is open");
  return *component;
}

int CountMissing() {
  return FindIn<MapOptimizer>("Map").CountMissing();
}

// Sections whose faces show other light than their cells have.
int CountInOldLight() {
  int count = 0;
  for (const ChunkletGO* view : FindIn<MapOptimizer>("Map").Object().FindAllInChildren<ChunkletGO>()) {
    if (!view->Chunklet()) continue;
    const BuiltChunklet now = ChunkletBuilder::BuildLight(*view->Chunklet(), view->lights);
    count += view->SharedMesh()->Content().colors != now.mesh->colors;
  }
  return count;
}

// The highest block below the player and a little ahead.
int GroundNear(const Player& player) {
  constexpr float kAhead = 12;
  int highest = 0;
  for (float way : {0.0f, 0.5f, 1.0f}) {
    const Vector3 point = player.Position() + player.HeadRotation() * Vector3(0, 0, way * kAhead);
    const Vector3i column = Vector3i::Scene2MapPosition(point), local = Chunk::ToLocalPosition(column);
    const ChunkPtr chunk = Map::Instance()->GetChunk(Chunk::ToChunkPosition(column));
    highest = std::max(highest, int{chunk->Height(local.x, local.z)});
  }
  return highest;
}

int mostMissing = 0;
float blocksFlown = 0;

// Straight on and round bends, up and down over the hills, and now and then right back. Nobody hurts the player,
// who has always just eaten.
void Fly(Journey::Words& words) {
  constexpr int kTurnsBackEvery = 20 * 60, kAboveGround = 12;
  const int frames = static_cast<int>(words.NextNumber() * 60);
  words.Take("seconds");
  Player& player = FindIn<Game>("Game").Player();
  GameActions& actions = FindIn<GameActions>("Game");
  LivingEntity::IsAttackOnPlayerDisabled = true;
  player.IsGravity = false;
  mostMissing = 0;
  blocksFlown = 0;

  float yaw = ToEuler(player.HeadRotation()).y;
  for (int frame = 1; frame <= frames; ++frame) {
    const float seconds = static_cast<float>(frame) / 60;
    yaw += frame % kTurnsBackEvery == 0 ? 180 : 0.9f * std::sin(seconds * 0.6f);
    player.Look(FromEuler({10 + 12 * std::sin(seconds * 0.9f), yaw, 0}));
    const float above = player.Position().y - static_cast<float>(GroundNear(player) + kAboveGround);
    actions.Move({0, 1});
    actions.Jump(above < 0);
    actions.Sneak(above > 4);
    player.SetFoodLevel(20);
    const Vector3 before = player.Position();
    Journey::RunFrames(1);
    blocksFlown += glm::distance(before, player.Position());
    mostMissing = std::max(mostMissing, CountMissing());
  }
  actions.Move({0, 0});
  actions.Jump(false);
  actions.Sneak(false);
}

}  // namespace

static const Journey::Steps kSteps([] {
  Journey::AddStep("fly for", Fly);
  Journey::AddValue("missing sections", [](Journey::Words&) { return CountMissing(); });
  Journey::AddValue("most missing sections", [](Journey::Words&) { return mostMissing; });
  Journey::AddValue("sections in old light", [](Journey::Words&) { return CountInOldLight(); });
  Journey::AddValue("blocks flown", [](Journey::Words&) { return blocksFlown; });
});
