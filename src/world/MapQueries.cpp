// What moving bodies ask of the blocks and of each other. Boxes are the scene's, whose x runs against the map's.
#include <algorithm>
#include <cmath>
#include <limits>

#include "core/maths/MathUtils.h"
#include "world/Block.h"
#include "world/Entity.h"
#include "world/Map.h"

namespace {

using MathUtils::FastFloor;
using MathUtils::RoundToInt;

// Cells of the map, both corners included.
struct Cells {
  Vector3i min, max;
};

// Negating x swaps its ends, so the lowest cell comes from MaxX. A box from x 2.6 to 3.4 gives -3
// for both ends, the one cell -3.
Cells CellsIn(const AABB& box) {
  return {{RoundToInt(-box.MaxX), RoundToInt(box.MinY), RoundToInt(box.MinZ)},
          {RoundToInt(-box.MinX), RoundToInt(box.MaxY), RoundToInt(box.MaxZ)}};
}

// Whether the condition holds for any cell; x by x, then y by y.
template <typename Condition>
bool AnyOf(const Cells& cells, Condition holds) {
  // The walk ends at the first cell that holds. A condition that returns false throughout is
  // thereby led through every cell.
  for (int x = cells.min.x; x <= cells.max.x; ++x)
    for (int y = cells.min.y; y <= cells.max.y; ++y)
      for (int z = cells.min.z; z <= cells.max.z; ++z)
        if (holds(Vector3i(x, y, z))) return true;
  return false;
}

constexpr float kMaxEntityRadius = 2;  // an entity reaches this far out of the chunk that lists it
constexpr float kFlowPush = 0.014f;

}  // namespace

// Empties the list first, so a caller can use one vector again and again.
void Map::GetCollidingBoundingBoxes(const AABB& box, std::vector<AABB>& boxes) const {
  boxes.clear();
  // Cells are centred on whole numbers, so the range is rounded outwards: a box from z 0.2 to 0.8
  // asks cells 0 and 1.
  int lastX = FastFloor(1 - box.MinX), lastZ = FastFloor(box.MaxZ + 1), lastY = FastFloor(box.MaxY + 1);
  for (int x = FastFloor(-box.MaxX); x <= lastX; ++x) {
    for (int z = FastFloor(box.MinZ); z <= lastZ; ++z) {
      // Starts one cell lower, because a block can rise above its own cell into the box.
      for (int y = FastFloor(box.MinY) - 1; y <= lastY; ++y) {
        BlockData cell = GetBlockData(x, y, z);
        if (const ::Block* block = cell.Block()) block->AddCollisionBoxesToList(cell, *this, {x, y, z}, box, boxes);
      }
    }
  }
}

// Shrinks the body until no block touches it, then lets it grow back axis by axis, which may shift
// it. True means that it has its full size again. On false it is either back where it was, with no
// room found, or left smaller than it was.
bool Map::MakeRoom(AABB& body) const {
  constexpr int kSteps = 20;
  thread_local std::vector<AABB> blocks;
  const auto isFree = [&] {
    GetCollidingBoundingBoxes(body, blocks);
    return blocks.empty();
  };
  const AABB whole = body;
  // The whole body is tested first, then 19 smaller ones, the last contracted by 0.5 * 19 / 20 =
  // 0.475 of its size. Step 20 would leave nothing, so it puts the whole body back and gives up.
  for (int step = 1; !isFree(); ++step) {
    const Vector3 less = whole.Size() * (0.5f * static_cast<float>(step) / kSteps);
    body = step < kSteps ? whole.Contract(less.x, less.y, less.z) : whole;
    if (step == kSteps) return false;
  }
  if (body == whole) return true;

  // Grows again along one axis, as near to where it was as the blocks let it.
  bool isWhole = true;
  // The body is free at this point, so a block found in the longer box lies to one side of it on
  // this axis and limits either `from` or `to`.
  const auto grow = [&](float AABB::*min, float AABB::*max) {
    const float size = whole.*max - whole.*min;
    AABB reach = body;
    reach.*min -= size;
    reach.*max += size;
    GetCollidingBoundingBoxes(reach, blocks);
    float from = reach.*min, to = reach.*max;
    for (const AABB& block : blocks) {
      if (block.*min >= body.*max) {
        to = std::min(to, block.*min);
      } else {
        from = std::max(from, block.*max);
      }
    }
    // Stays as near to the old place as the gap allows. A body from 0 to 1, shrunk to 0.25 to 0.75
    // beside a wall that ends at 0.2, comes to lie from 0.2 to 1.2. In a gap smaller than its size
    // it fills the gap.
    body.*min = std::clamp(whole.*min, from, std::max(from, to - size));
    body.*max = std::min(body.*min + size, to);
    isWhole = isWhole && to - from >= size;
  };
  // Each call starts from the body as the one before left it, so the order decides which axis gets
  // the room first. Height comes last.
  grow(&AABB::MinX, &AABB::MaxX);
  grow(&AABB::MinZ, &AABB::MaxZ);
  grow(&AABB::MinY, &AABB::MaxY);
  return isWhole;
}

bool Map::IsAnyLiquid(const AABB& box) const {
  Cells cells = CellsIn(box);
  cells.min = cells.min - Vector3i(box.MinX < 0, box.MinY < 0, box.MinZ < 0);
  return AnyOf(cells, [&](Vector3i position) {
    const ::Block* block = GetBlock(position);
    return block && block->Material().Liquid();
  });
}

// A cell counts as a whole, however little of it the block fills.
bool Map::IsMaterialInAABB(const AABB& box, const BlockMaterial& material) const {
  return AnyOf(CellsIn(box), [&](Vector3i position) {
    const ::Block* block = GetBlock(position);
    return block && block->Material() == material;
  });
}

// Adds up the flow of all cells of the material and pushes the entity along the sum. The result
// tells whether the box touches the material, even when nothing flows.
bool Map::HandleMaterialAcceleration(const AABB& box, const BlockMaterial& material, Entity& entity) const {
  bool isInside = false;
  Vector3 flow(0);
  AnyOf(CellsIn(box), [&](Vector3i position) {
    const ::Block* block = GetBlock(position);
    if (block && block->Material() == material) {
      block->VelocityToAddToEntity(*this, position, flow);
      isInside = true;
    }
    // Never ends the walk, since every cell has to add its flow.
    return false;
  });
  // Just the direction of the sum matters: a flow of length 2 is scaled by 0.007 and pushes by
  // 0.014. Still water, or flows that cancel out, would divide by zero without the condition.
  if (float speed = glm::length(flow); speed > 0) entity.Motion += flow * (kFlowPush / speed);
  return isInside;
}

// A cell without a block fails.
bool Map::CheckAverageLength(Vector3i position) const {
  BlockData cell = GetBlockData(position);
  const ::Block* block = cell.Block();
  return block && block->GetCollisionBoundingBox(cell, position, *this).GetAverageEdgeLength() >= 1;
}

// ---- Entities ----

template <typename Condition>
void Map::FindEntities(const AABB& box, std::vector<Entity*>& found, Condition belongs) const {
  found.clear();
  // The chunks are searched wider than the box, as an entity is listed in one chunk but may reach
  // into the next. A box from x 10 to 11 covers map columns -13 to -8.
  Vector2i min(FastFloor(-kMaxEntityRadius - box.MaxX), FastFloor(box.MinZ - kMaxEntityRadius));
  Vector2i max(FastFloor(kMaxEntityRadius - box.MinX), FastFloor(box.MaxZ + kMaxEntityRadius));
  Bounds2i chunks(Chunk::ToChunkPosition(min), Chunk::ToChunkPosition(max));
  // Fetched once, so that all chunks of a search come from the same window. Places without a chunk
  // are passed over.
  auto window = GetWindow();
  for (int x = chunks.Min.X; x <= chunks.Max.X; ++x) {
    for (int z = chunks.Min.Z; z <= chunks.Max.Z; ++z) {
      const ChunkPtr& chunk = window->Find({x, z});
      if (!chunk) continue;
      for (Entity* entity : chunk->Entities()) {
        if (entity->BoundingBox.IntersectWith(box) && entity->Enabled() && belongs(*entity)) found.push_back(entity);
      }
    }
  }
}

void Map::GetEntitiesWithinAABB(const EntityType& type, const AABB& box, std::vector<Entity*>& found) const {
  FindEntities(box, found, [&](const Entity& entity) { return entity.Type().Is(type); });
}

// Compares addresses, so each type must exist as one object, and an entity of a related type does
// not match.
void Map::SelectEntitiesWithinAABB(const EntityType& exactType, const AABB& box, std::vector<Entity*>& found) const {
  FindEntities(box, found, [&](const Entity& entity) { return &entity.Type() == &exactType; });
}

void Map::GetEntitiesWithinAABBExcludingEntity(const Entity& entity, const AABB& box,
                                               std::vector<Entity*>& found) const {
  FindEntities(box, found, [&](const Entity& other) { return &other != &entity; });
}

// Compares squared distances, which order the same way and need no root. Null when the box holds
// no other entity of the type.
Entity* Map::FindNearestEntityWithinAABB(const EntityType& type, const AABB& box, const Entity& entity) const {
  thread_local std::vector<Entity*> found;
  GetEntitiesWithinAABB(type, box, found);
  Entity* nearest = nullptr;
  float nearestDistance = std::numeric_limits<float>::max();
  for (Entity* other : found) {
    Vector3 way = other->Position() - entity.Position();
    float distance = glm::dot(way, way);
    if (other == &entity || distance > nearestDistance) continue;  // the later of two as near
    nearest = other;
    nearestDistance = distance;
  }
  return nearest;
}
