/*
 * Moves a thrown thing tick by tick and finds what it strikes. Initialize sets its course, and
 * each update then searches the way ahead before moving along it. FindImpact looks for a block
 * first and then lets FindEntity search only the stretch before that block. The derived class
 * decides in OnImpact what a hit does; if the object survives it, the flight goes on in the same
 * update.
 */
#include "entities/things/ThrowableEntity.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "engine/Random.h"
#include "entities/LivingEntity.h"
#include "entities/PlayersHand.h"
#include "entities/models/ModelBase.h"
#include "world/Map.h"
#include "world/RayBoxCollision.h"

ThrowableEntity::ThrowableEntity() {
  SetSize(0.25f, 0.25f);
  NoClip = true;
}

void ThrowableEntity::Initialize(SceneEntity& thrower, const Ray& ray) {
  const float farthest = 0.0075f * Accuracy();
  const auto stray = [&] { return Random::Float(0, farthest); };
  // Drawn in separate steps, because the order in which constructor arguments are evaluated is not
  // fixed, and a seeded Random should give each axis the same number every time.
  const float x = stray(), y = stray(), z = stray();
  _thrower = thrower;
  _start = ray.origin;
  Motion = (ray.direction + Vector3(x, y, z)) * ThrowSpeed();
  ShowBody();
}

SceneEntity* ThrowableEntity::Thrower() const {
  return _thrower ? _thrower.Get() : LivingEntity::LocalPlayer.Get();
}

// ---- Flying ----

void ThrowableEntity::OnEntityUpdate() {
  constexpr float kDrag = 0.99f, kGravity = 0.03f;
  SceneEntity::OnEntityUpdate();
  ++_ticksInAir;
  if (const auto hit = FindImpact()) {
    OnImpact(*hit);
    ImpactAction.Raise();
    // OnImpact may have disposed of this object, and then it must not be moved any more.
    if (Object().IsDestroyed()) return;
  }
  Motion *= kDrag;
  Motion.y -= kGravity;
  MoveEntity(Motion);
}

std::optional<ThrowableEntity::Impact> ThrowableEntity::FindImpact() const {
  const Vector3 from = Position();
  Vector3 to = NextPosition() + Motion;
  std::optional<Impact> impact;
  const Map& map = *Map::Instance();
  const Ray way{from, Normalized(to - from)};
  if (const auto hit = RayBoxCollision::Cast(map, way, glm::distance(from, to))) {
    Vector3i cell = hit->InFront();
    // Who hits a fence, or a torch beside a ledge, has no free cell there: then the last one on the way.
    constexpr float kStep = 0.1f;
    // Steps back towards the start until the cell is free: from a hit at 0.25 it tries 0.25, 0.15
    // and 0.05. If none is free, the last cell tried is used.
    for (float back = hit->distance; back > 0 && map.GetBlockData(cell).IsObstacle(); back -= kStep)
      cell = Vector3i::Scene2MapPosition(from + way.direction * back);
    to = Vector3i::Map2ScenePosition(cell);
    impact = Impact{to};
  }
  // The way now ends at the block, so a creature found on it was met first and takes the block's
  // place.
  if (SceneEntity* entity = FindEntity(from, to)) impact = Impact{entity->NextPosition(), entity};
  return impact;
}

// The first one that it meets on the way.
SceneEntity* ThrowableEntity::FindEntity(Vector3 from, Vector3 to) const {
  constexpr int kTicksToLeaveThrower = 4;
  constexpr float kBorder = 0.3f;  // round each body, which makes it easier to hit
  static std::vector<Entity*> near;
  Map::Instance()->GetEntitiesWithinAABBExcludingEntity(*this, BoundingBox.AddCoord(Motion).Expand(1, 1, 1), near);
  SceneEntity* nearest = nullptr;
  float distance = std::numeric_limits<float>::max();
  for (Entity* entity : near) {
    SceneEntity& other = Of(*entity);
    // The count has already been raised in this update, so the thrower is passed over in updates 1
    // to 4 and can be hit from the fifth.
    const bool isLeavingIt = &other == Thrower() && _ticksInAir <= kTicksToLeaveThrower;
    if (isLeavingIt || !other.CanBeCollidedWith()) continue;
    const auto crossing = other.BoundingBox.Expand(kBorder, kBorder, kBorder).CalculateIntercept(from, to);
    if (!crossing || glm::distance(from, crossing->point) >= distance) continue;
    nearest = &other;
    distance = glm::distance(from, crossing->point);
  }
  return nearest;
}

// ---- What is seen ----

void ThrowableEntity::OnFrame() {
  ShowBody();
  SceneEntity::OnFrame();
}

// What the player throws grows on its first blocks, else it would fill the view.
void ThrowableEntity::ShowBody() {
  constexpr float kSmallest = 0.01f, kBlocksToGrow = 3;
  // At 1.5 blocks from the start the size is 0.5, and from 3 blocks on it is 1. The lower limit
  // keeps the scale from being zero at the start.
  const float size = std::clamp(glm::distance(Position(), _start) / kBlocksToGrow, kSmallest, 1.0f);
  Object().SetLocalScale(Vector3(IsPlayer(Thrower()) ? size : 1));
  Model().Object().SetRotation(LookRotation(LooksAlong()));
}
