#include "driver/BodyWatch.h"

#include <algorithm>

#include "driver/GameSteps.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "entities/mobs/Horse.h"
#include "game/Game.h"
#include "player/Player.h"

namespace {

bool TouchesBlocks(const AABB& body) {
  constexpr float kHair = 0.01f;
  static std::vector<AABB> blocks;
  TheMap().GetCollidingBoundingBoxes(body.Contract(kHair, kHair, kHair), blocks);
  return !blocks.empty();
}

// From there nobody can get out at once.
bool IsBuried(const AABB& body) {
  const Vector3 most = body.Size() * 0.49f;
  return TouchesBlocks(body.Contract(most.x, most.y, most.z).Expand(0.02f, 0.02f, 0.02f));
}

// Where some land is not loaded, nobody moves.
bool IsOnLoadedLand(const SceneEntity& entity) {
  constexpr int kReach = 4;
  const Vector3i cell = entity.Position3i();
  for (int x : {-kReach, kReach}) {
    for (int z : {-kReach, kReach}) {
      if (!TheMap().IsLoaded(cell + Vector3i(x, 0, z))) return false;
    }
  }
  return true;
}

// A steered horse gets through wherever its rider does, and a sleeper lies in the floor below his bed. Without health
// nobody moves, also in creative worlds.
bool MustKeepOut(const SceneEntity& entity) {
  if (!entity.Enabled() || !entity.Type().Is(EntityType::Living) || !IsOnLoadedLand(entity)) return false;
  if (static_cast<const LivingEntity&>(entity).IsDead()) return false;
  if (entity.Type().Is(EntityType::Player)) return !Playing().PoseBeforeSleep;
  const auto* horse = dynamic_cast<const Horse*>(&entity);
  return !horse || !horse->CanBeSteered();
}

}  // namespace

BodyWatch& BodyWatch::Get() {
  static Handle<BodyWatch> watch;
  if (!watch) {
    watch = SceneObject::Create("BodyWatch").Add<BodyWatch>();
    watch->Object().SurviveSceneChanges();
  }
  return *watch;
}

void BodyWatch::OnLateFrame() {
  constexpr int kTicksToGetOut = 3;
  std::map<const SceneEntity*, Body> bodies;
  std::set<const Chunk*> chunks;
  std::set<const SceneEntity*> others;
  const bool isPlaying = Scenes::Find("Game") && Playing().IsPlaying();
  if (!isPlaying) _turning.End();
  if (isPlaying) {
    if (!_turning) {
      _turning = TheMap().BlockActioned.Subscribe([this](Vector3i cell, BlockData) {
        const Vector3 middle = Vector3i::Map2ScenePosition(cell);
        _turned.push_back(AABB(middle.x, middle.y, middle.z, middle.x, middle.y, middle.z).Expand(0.5f, 0.5f, 0.5f));
      });
    }
    for (const ChunkPtr& chunk : TheMap().Chunks()) {
      chunks.insert(chunk.get());
      for (Entity* entity : chunk->Entities()) {
        const SceneEntity& other = SceneEntity::Of(*entity);
        if (!MustKeepOut(other)) {
          others.insert(&other);
          continue;
        }
        const Body& body = bodies[&other] = Look(other);
        if (!body.putThere || Playing().Clock().Ticks() - *body.putThere < kTicksToGetOut || _fault != "nobody")
          continue;
        _fault = fmt::format("{} at {}", other.Id(), other.Position3i().ToString());
      }
    }
  }
  _bodies = std::move(bodies);
  _chunks = std::move(chunks);
  _others = std::move(others);
  _turned.clear();
}

BodyWatch::Body BodyWatch::Look(const SceneEntity& entity) const {
  Body body{entity.BoundingBox, TouchesBlocks(entity.BoundingBox), {}};
  if (!body.isInABlock) return body;
  const auto before = _bodies.find(&entity);
  const bool isKnown = before != _bodies.end();
  if (isKnown && before->second.isInABlock) {
    body.putThere = before->second.putThere;
  } else if (!isKnown || !IsBuiltIn(before->second.box)) {
    if (!IsBuried(body.box) || !MayBeBuried(entity)) body.putThere = Playing().Clock().Ticks();
  }
  return body;
}

// Whether blocks have come to where it was, and have not only turned.
bool BodyWatch::IsBuiltIn(const AABB& body) const {
  return TouchesBlocks(body) &&
         std::ranges::none_of(_turned, [&](const AABB& cell) { return cell.IntersectWith(body); });
}

// The player by "go to"; others when they were stored so, were built in out of view, or come out of one who is buried:
// its young, itself grown up, or a sheep from the spawner that he has thrown.
bool BodyWatch::MayBeBuried(const SceneEntity& entity) const {
  const bool isNew = _chunks.contains(entity.OwnerChunk().get()) && !_others.contains(&entity);
  if (!isNew || entity.Type().Is(EntityType::Player)) return true;
  const Vector3i eye = Vector3i::Scene2MapPosition(ThePlayer().Camera().Object().Position());
  if (TheMap().GetBlockData(eye).IsObstacle() && eye.DistanceSquared(entity.Position3i()) <= 1) return true;
  return std::ranges::any_of(_bodies, [&](const auto& known) {
    return known.second.isInABlock && known.second.box.IntersectWith(entity.BoundingBox);
  });
}

static const Journey::Steps kSteps([] {
  Journey::AddStep("watch the bodies", [](Journey::Words&) { BodyWatch::Get(); });
  Journey::AddValue("who stands in a block", [](Journey::Words&) { return BodyWatch::Get().Fault(); });
});
