/*
 * Works an explosion in two passes: rays first tear out blocks, then whatever is near gets hurt
 * and pushed. Every ray starts with a random strength, loses some at each step and more in each
 * block, and ends when nothing is left. The Blast outlives the first pass because the second asks
 * it which items it has just dropped, so that those are spared. Cover is judged after the blocks
 * have gone.
 */
#include "world/blocks/Explosion.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>
#include <vector>

#include "core/settings/Globals.h"
#include "engine/Random.h"
#include "world/Block.h"
#include "world/Entity.h"
#include "world/Map.h"
#include "world/RayBoxCollision.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/TileEntity.h"
#include "world/items/IInventory.h"

namespace {

// What the blast does to the blocks on its way.
class Blast {
 public:
  Blast(Map& map, Vector3 center, float power)
      : _map(map), _center(center), _power(power), _dropChance(static_cast<int>(100 / (2 * power))) {}

  // Rays to the cells on the faces of a cube of 16 x 16 x 16. Each finds the holes that earlier ones have torn.
  void BreakBlocks() {
    for (int x = 0; x < kRays; ++x) {
      for (int y = 0; y < kRays; ++y) {
        for (int z = 0; z < kRays; ++z) {
          auto isOutermost = [](int i) { return i == 0 || i == kRays - 1; };
          // Maps 0 to 15 onto -1 to 1. An outermost cell has at least one coordinate at either
          // end, so the vector is never zero and can be normalized.
          if (isOutermost(x) || isOutermost(y) || isOutermost(z)) Cast(glm::normalize(Vector3(x, y, z) / 7.5f - 1.0f));
        }
      }
    }
  }

  bool HasDropped(const Entity* entity) const {
    return std::find(_drops.begin(), _drops.end(), entity) != _drops.end();
  }

 private:
  static constexpr int kRays = 16;
  static constexpr float kStep = 0.3f;

  void Cast(Vector3 direction) {
    float strength = Random::Float(0.7f, 1.3f) * _power;
    // With power 3 and a draw of 1, a ray through empty cells looks at 14 points, the last 3.9
    // from the centre. A continue still takes the step and pays for it.
    for (Vector3 point = _center; strength > 0; point += direction * kStep, strength -= 0.225f) {
      Vector3i position = Vector3i::Scene2MapPosition(point);
      BlockData cell = _map.GetBlockData(position);
      const Block* block = cell.IsStub() ? nullptr : cell.Block();
      if (!block) continue;
      // A resistance of 30 costs (6 + 0.3) * 0.3 = 1.89 on top of the step. It is paid before the
      // test, so a block that uses up the ray stays whole. The set keeps a cell from being
      // destroyed twice.
      strength -= (block->BlockResistance() / 5 + 0.3f) * 0.3f;
      if (strength > 0 && _affected.insert(position).second) Destroy(*block, cell, position);
    }
  }

  // Drops and contents are taken while the cell still holds its block; breaking comes last.
  // Outside survival the block just goes, and TNT is not lit.
  void Destroy(const Block& block, BlockData cell, Vector3i position) {
    if (Globals::IsSurvival()) {
      if (block.Id() == BlockSet::TNT_ID) {
        Entity::LightTnt(position, 10 + Random::Int(0, 20));
      } else {
        Drop(block, cell, position);
        if (block.HasTileEntity()) Scatter(position);
      }
    }
    block.BreakBlock(_map, position);
  }

  // Power 3 gives a chance of 16, and 0 counts as well, so 0 to 16 win.
  bool IsLucky() { return Random::Int(0, 100) <= _dropChance; }

  void Drop(const Block& block, BlockData cell, Vector3i position) {
    if (!IsLucky()) return;
    for (const ItemStack& stack : block.GetDropBlocks(cell.Data())) {
      if (stack.StackSize() > 0) _drops.push_back(Entity::Drop(stack, Vector3i::Map2ScenePosition(position), false));
    }
  }

  // Some of what a container held flies about; the rest is gone with it.
  void Scatter(Vector3i position) {
    auto tileEntity = _map.GetChunk(Chunk::ToChunkPosition(position))->GetChunkBlockTileEntity(position);
    IInventory* inventory = tileEntity ? tileEntity->Inventory() : nullptr;
    if (!inventory) return;
    for (const SharedStack& stack : inventory->Contents()) {
      if (!stack || !IsLucky()) continue;
      Entity* item = Entity::Drop(*stack, Vector3i::Map2ScenePosition(position), false);
      float speed = Random::Float(0.1f, 0.3f);
      float angle = glm::radians(static_cast<float>(Random::Int(0, 360)));
      if (item) item->AddVelocity(Vector3(std::sin(angle), 0, std::cos(angle)) * speed);
    }
    inventory->Clear();
  }

  Map& _map;
  Vector3 _center;
  float _power;
  int _dropChance;  // in a hundred
  std::unordered_set<Vector3i> _affected;
  std::vector<const Entity*> _drops;
};

void Hurt(const Map& map, Vector3 center, float reach, Entity& entity) {
  float distance = glm::distance(center, entity.Position());
  Vector3 push = entity.Position() + Vector3(0, entity.Height(), 0) - center;
  float length = glm::length(push);
  if (distance / reach > 1 || !(length > 0)) return;

  double impact = (1.0 - distance / reach) * Explosion::GetBlockDensity(map, center, entity.BoundingBox);
  // For TNT the reach is 6: half way out and in full view the impact is 0.5, which makes 0.75 *
  // 0.5 * 48 + 1 = 19. The 1 is dealt even behind full cover.
  int damage = static_cast<int>((impact + impact * impact) * 0.5 * 8 * reach + 1);
  entity.AddVelocity(push / length);
  entity.DamageEntity(damage, nullptr);  // perhaps its end
}

}  // namespace

void Explosion::DoExplosion(Map& map, Vector3 position, float power) {
  Blast blast(map, position, power);
  {
    Map::LightLater later(map);
    blast.BreakBlocks();
  }

  float reach = 2 * power;
  Vector3 min = glm::ceil(position - (reach + 1)), max = glm::ceil(position + (reach + 1));
  AABB box(min.x, min.y, min.z, max.x, max.y, max.z);
  std::vector<Entity*> living, items;
  map.GetEntitiesWithinAABB(EntityType::Living, box, living);
  map.GetEntitiesWithinAABB(EntityType::DroppableItem, box, items);
  for (Entity* entity : living) Hurt(map, position, reach, *entity);
  for (Entity* entity : items) {
    if (!blast.HasDropped(entity)) Hurt(map, position, reach, *entity);
  }
}

float Explosion::GetBlockDensity(const Map& map, Vector3 explosion, const AABB& box) {
  Vector3 min(box.MinX, box.MinY, box.MinZ), size = box.Size();
  Vector3 step = 1.0f / (size * 2.0f + 1.0f);
  // A negative step would keep the loops below running; NaN fails the test too.
  if (!(step.x >= 0 && step.y >= 0 && step.z >= 0)) return 0;
  // Centres the samples.
  Vector3 offset((1 - std::floor(1 / step.x) * step.x) * 0.5f, 0, (1 - std::floor(1 / step.z) * step.z) * 0.5f);

  // A box of 0.6 x 1.8 x 0.6 has steps of 1/2.2 and 1/4.6, hence 3 * 5 * 3 = 45 samples. The loops
  // start at 0, so there is at least one to divide by.
  int samples = 0, exposed = 0;
  for (float x = 0; x <= 1; x += step.x) {
    for (float y = 0; y <= 1; y += step.y) {
      for (float z = 0; z <= 1; z += step.z) {
        Vector3 sample = min + Vector3(x, y, z) * size + offset;
        ++samples;
        exposed += !RayBoxCollision::IsBlocked(map, explosion, sample);
      }
    }
  }
  return static_cast<float>(exposed) / static_cast<float>(samples);
}
