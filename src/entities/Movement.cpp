// The part of SceneEntity that moves it: collisions with blocks, steps, water and lava.
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <vector>

#include "core/maths/MathUtils.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Random.h"
#include "entities/SceneEntity.h"
#include "world/Block.h"
#include "world/BlockMaterial.h"
#include "world/Map.h"

namespace {

// The collision boxes of blocks; valid until the next call.
const std::vector<AABB>& BlocksIn(const AABB& box) {
  static std::vector<AABB> boxes;
  Map::Instance()->GetCollidingBoundingBoxes(box, boxes);
  return boxes;
}

bool IsFree(const AABB& box) {
  return BlocksIn(box).empty();
}

// Moves the body as far as the obstacles let it, up or down first, and returns how far that was.
Vector3 Slide(AABB& body, Vector3 way, const std::vector<AABB>& obstacles) {
  for (const AABB& obstacle : obstacles) way.y = obstacle.CalculateYOffset(body, way.y);
  body.Offset(0, way.y, 0);
  for (const AABB& obstacle : obstacles) way.x = obstacle.CalculateXOffset(body, way.x);
  body.Offset(way.x, 0, 0);
  for (const AABB& obstacle : obstacles) way.z = obstacle.CalculateZOffset(body, way.z);
  body.Offset(0, 0, way.z);
  return way;
}

// A move may end a hair inside the wall that stopped it, and blocks that a body reaches into don't stop it. True when
// one reaches deeper: it has come to the body, as a gate that closes.
bool UndoRounding(AABB& body, const std::vector<AABB>& obstacles) {
  constexpr float kHair = 0.01f;
  bool isDeeper = false;
  for (const AABB& obstacle : obstacles) {
    if (!obstacle.IntersectWith(body)) continue;
    const auto out = [](float back, float ahead) { return -back < kHair ? back : ahead < kHair ? ahead : 0; };
    const float x = out(obstacle.MinX - body.MaxX, obstacle.MaxX - body.MinX);
    body.Offset(x, 0, x != 0 ? 0 : out(obstacle.MinZ - body.MaxZ, obstacle.MaxZ - body.MinZ));
    isDeeper |= obstacle.IntersectWith(body.Contract(kHair, kHair, kHair));
  }
  return isDeeper;
}

// Whether a body that is caught in a block would pass a wall on its way along the axis: a door, a gate or a fence. A
// fence reaches out for new neighbours, also over the animal that leans on it, but the wall stays where its post is.
bool IsWallAhead(const AABB& body, const AABB& block, int axis, float way) {
  constexpr float kPost = 0.0625f;  // from its middle
  const Vector3 size = block.Size(), cell = glm::round(block.Center());
  const bool isFenceBuiltIn = size.x == 1 && size.y > 1 && size.z == 1;  // it may be a wall either way
  if (axis == 1 || (size[axis] == 1 && !isFenceBuiltIn)) return false;
  const Vector3 wall = block.IsVec3Inside(cell) ? cell : block.Center();
  return std::copysign(1.0f, way) * (wall[axis] - body.Center()[axis]) > kPost;
}

// For a body whose middle is in a block: beside that block, on a side where it already looks out, so that it never
// passes a wall. Where it has room for all of it, if there is such a side; else the nearest. The same body when all are
// built up.
AABB BesideTheBlock(const AABB& body) {
  constexpr float kMiddle = 0.1f;  // of its size; there MakeRoom begins
  const Vector3 size = body.Size(), rim = size * (0.5f - kMiddle / 2);
  const std::vector<AABB>& blocks = BlocksIn(body.Contract(rim.x, rim.y, rim.z));
  if (blocks.empty()) return body;
  const AABB block = blocks.front();
  const Vector3 apart = block.Center() - body.Center(), reach = block.Size() * 0.5f;

  AABB best = body;
  float shortest = std::numeric_limits<float>::max();
  for (const int axis : {0, 1, 2}) {
    for (const float side : {-1.0f, 1.0f}) {
      const float toFace = side * apart[axis] + reach[axis];
      if (toFace >= size[axis] / 2 || IsWallAhead(body, block, axis, side)) continue;
      Vector3 way(0);
      way[axis] = side * (toFace + size[axis] * kMiddle / 2);
      const AABB moved = AABB(body).Offset(way);
      AABB fitting = moved;
      const bool isWhole = Map::Instance()->MakeRoom(fitting);
      if (!isWhole && fitting == moved) continue;
      const float length = std::abs(way[axis]) + (isWhole ? 0 : Chunk::SIZE_Y);
      if (length >= shortest) continue;
      shortest = length;
      best = fitting;
    }
  }
  return best;
}

// Whoever is built in gets out through the blocks round him, but not through walls.
Vector3 StayOnSide(const AABB& body, Vector3 way, const std::vector<AABB>& obstacles) {
  for (const AABB& obstacle : obstacles) {
    if (!obstacle.IntersectWith(body)) continue;
    for (const int axis : {0, 2}) {
      if (IsWallAhead(body, obstacle, axis, way[axis])) way[axis] = 0;
    }
  }
  return way;
}

// A way that does not lead over an edge.
Vector3 StayOnEdge(const AABB& body, Vector3 way) {
  const auto isEdge = [&](float x, float z) { return IsFree(body.GetOffsetBoundingBox(x, -1, z)); };
  const auto shorten = [](float& part) {
    constexpr float kStep = 0.05f;
    part = std::abs(part) <= kStep ? 0 : part - std::copysign(kStep, part);
  };
  while (way.x != 0 && isEdge(way.x, 0)) shorten(way.x);
  while (way.z != 0 && isEdge(0, way.z)) shorten(way.z);
  while (way.x != 0 && way.z != 0 && isEdge(way.x, way.z)) {
    shorten(way.x);
    shorten(way.z);
  }
  return way;
}

// Stub cells stop nobody who is in them already, and there may be a fence in their place. The world's end has none.
bool ReachesIntoUnloadedLand(const AABB& body) {
  constexpr float kLeaning = 0.02f;
  const Map& map = *Map::Instance();
  for (const float x : {body.MinX + kLeaning, body.MaxX - kLeaning}) {
    for (const float z : {body.MinZ + kLeaning, body.MaxZ - kLeaning}) {
      const Vector3i cell = Vector3i::Scene2MapPosition({x, body.MinY, z});
      if (!map.IsLoaded(cell) && map.Limits().Contains(Chunk::ToChunkPosition(cell))) return true;
    }
  }
  return false;
}

bool IsStopped(float moved, float wanted) {
  return !NearlyEqual(moved, wanted);
}

}  // namespace

void SceneEntity::MoveEntity(Vector3 way) {
  if (NoClip) {
    _nextPosition = BoundingBox.Offset(way).Feet();
    return;
  }
  constexpr float kLongestMove = 16;  // blasts add speed without end, and a move looks at every block on its way
  way = glm::clamp(way, -kLongestMove, kLongestMove);
  if (_needsRoom) MakeRoom();
  if (IsSneaking && IsGrounded && Type().Is(EntityType::Player)) way = StayOnEdge(BoundingBox, way);

  const std::vector<AABB>* obstacles = &BlocksIn(BoundingBox.AddCoord(way));
  if (UndoRounding(BoundingBox, *obstacles) && !_needsRoom) {
    MakeRoom();
    obstacles = &BlocksIn(BoundingBox.AddCoord(way));
  }
  if (_needsRoom) way = StayOnSide(BoundingBox, way, *obstacles);
  const AABB start = BoundingBox;
  Vector3 moved = Slide(BoundingBox, way, *obstacles);
  const bool canStep = StepHeight > 0 && (IsGrounded || (IsStopped(moved.y, way.y) && way.y < 0));
  if (canStep && (IsStopped(moved.x, way.x) || IsStopped(moved.z, way.z))) {
    const Vector3 up(way.x, StepHeight, way.z);
    AABB stepped = start;
    const Vector3 climbed = Slide(stepped, up, BlocksIn(start.AddCoord(up)));
    const auto width = [](Vector3 v) { return v.x * v.x + v.z * v.z; };
    if (width(climbed) > width(moved)) {
      BoundingBox = stepped;
      moved = climbed;
    }
  }
  // Asked last, since a worker may move the window at any moment.
  if (!Type().Is(EntityType::Player) && ReachesIntoUnloadedLand(start)) {
    BoundingBox = start;
    Motion = Vector3(0);
    return;
  }
  _nextPosition = BoundingBox.Feet();

  const bool isStoppedX = IsStopped(moved.x, way.x), isStoppedZ = IsStopped(moved.z, way.z);
  IsCollidedHorizontally = isStoppedX || isStoppedZ;
  IsCollidedVertically = IsStopped(moved.y, way.y);
  IsGrounded = IsCollidedVertically && way.y < 0;
  CalculateFallDistance(moved.y);
  if (isStoppedX) Motion.x = 0;
  if (IsCollidedVertically) Motion.y = 0;
  if (isStoppedZ) Motion.z = 0;
}

void SceneEntity::MakeRoom() {
  if (ReachesIntoUnloadedLand(BoundingBox)) return;
  const AABB fitting = BoundingBox, whole = BoxAt(BoundingBox.Feet());
  BoundingBox = whole;
  _needsRoom = !Map::Instance()->MakeRoom(BoundingBox);
  if (!_needsRoom || BoundingBox != whole) return;
  // His middle is in a block: that above one who has become small, or one that has come to him. Then only what
  // he takes up counts: the whole of him might look out behind a wall.
  BoundingBox = BesideTheBlock(fitting);
}

bool SceneEntity::CanMove(Vector3 way) const {
  AABB body = BoundingBox;
  return IsFree(body) && Slide(body, way, BlocksIn(body.AddCoord(way))) == way;
}

void SceneEntity::CalculateFallDistance(float y) {
  if (!IsGrounded) {
    if (y < 0) FallDistance -= y;
  } else if (FallDistance > 0) {
    Fall(FallDistance);
    FallDistance = 0;
  }
}

void SceneEntity::MoveFlying(float ahead, float left, float strength) {
  const float length = std::sqrt(ahead * ahead + left * left);
  if (length < 0.01f) return;
  strength /= std::max(length, 1.0f);
  const Vector3 push(-left * strength, 0, ahead * strength);
  const Quaternion facing = Facing();
  const bool isLevel = IsGravity || OptionsStorage::HorizontalMovementMode();
  Motion += (isLevel ? FromEuler({0, ToEuler(facing).y, 0}) : facing) * push;
}

float SceneEntity::GroundSlipperiness() const {
  using MathUtils::FastFloor;
  constexpr float kUsual = 0.6f;
  const int below = FastFloor(BoundingBox.MinY) - 1;
  const Block* ground = Map::Instance()->GetBlock({FastFloor(-_nextPosition.x), below, FastFloor(_nextPosition.z)});
  return ground ? ground->Slipperiness() : kUsual;
}

// ---- Water and lava ----

namespace {

// The part of a body that a liquid has to reach. Of a low creature, such as a pig, its middle remains: else it would
// not notice the water round it, and sink.
AABB MiddleOf(const SceneEntity& entity, float sides, float ends) {
  constexpr float kMostOfHeight = 0.49f;
  if (entity.Type().Is(EntityType::Living)) ends = std::min(ends, entity.Height() * kMostOfHeight);
  return entity.BoundingBox.Contract(sides, ends, sides);
}

}  // namespace

bool SceneEntity::HandleWaterMovement() {
  const AABB middle = MiddleOf(*this, 0.001f, 0.401f);
  const bool isInWater = Map::Instance()->HandleMaterialAcceleration(middle, BlockMaterial::Water, *this);
  if (isInWater) FallDistance = 0;
  return isInWater;
}

bool SceneEntity::HandleLavaMovement() const {
  return Map::Instance()->IsMaterialInAABB(MiddleOf(*this, 0.1f, 0.4f), BlockMaterial::Lava);
}

bool SceneEntity::IsOffsetPositionInLiquid(Vector3 way) const {
  const AABB box = BoundingBox.GetOffsetBoundingBox(way.x, way.y, way.z);
  return IsFree(box) && !Map::Instance()->IsAnyLiquid(box);
}

// ---- Stuck in a block ----

bool SceneEntity::PushOutOfBlocks(Vector3 point) {
  const Map& map = *Map::Instance();
  const Vector3i cell = Vector3i::Scene2MapPosition(point);
  if (IsFree(BoundingBox) && !map.CheckAverageLength(cell)) return false;

  struct Exit {
    Vector3i way;  // in the map
    float distance;
    int axis;
    float sign;
  };
  const Vector3 inside = point - Vector3i::Map2ScenePosition(cell) + 0.5f;  // from the lowest corner, 0 to 1
  const std::array<Exit, 5> exits{{{{1, 0, 0}, inside.x, 0, -1},
                                   {{-1, 0, 0}, 1 - inside.x, 0, 1},
                                   {{0, 1, 0}, 1 - inside.y, 1, 1},
                                   {{0, 0, -1}, inside.z, 2, -1},
                                   {{0, 0, 1}, 1 - inside.z, 2, 1}}};
  const Exit* nearest = nullptr;
  for (const Exit& exit : exits) {
    if (!map.CheckAverageLength(cell + exit.way) && (!nearest || exit.distance < nearest->distance)) nearest = &exit;
  }
  const float speed = Random::Float() * 0.2f + 0.1f;
  Motion[nearest ? nearest->axis : 1] = speed * (nearest ? nearest->sign : 1);
  return true;
}
