#include "world/Block.h"

#include <limits>

#include "engine/Errors.h"
#include "world/Map.h"
#include "world/blocks/TableBlock.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"
#include "world/items/ItemStack.h"

Block::Block(uint8_t id, const BlockMaterial& material)
    : _transparent(material.Transparent()),
      _translucent(material.Liquid()),
      _isObstacle(!material.Liquid()),
      _id(id),
      _material(material) {}

void Block::SetFaces(std::span<const Tile> tiles) {
  // Which of the given tiles shows on Front, Back, Right, Left, Top and Bottom.
  auto show = [&](std::array<size_t, 6> order) {
    for (size_t face = 0; face < order.size(); ++face) _faces[face] = TileRectangle(tiles[order[face]]);
  };
  switch (tiles.size()) {
    case 1:
      return show({0, 0, 0, 0, 0, 0});
    case 2:
      return show({0, 0, 0, 0, 1, 1});
    case 3:
      return show({0, 0, 0, 0, 1, 2});
    case 6:
      return show({0, 1, 2, 3, 4, 5});
    default:
      throw ArgumentOutOfRangeError(
          "tc", "Block " + _name + " (" + std::to_string(_id) + ") contains incompartible faces params!");
  }
}

// ---- Drops ----

std::vector<ItemStack> Block::GetDropBlocks(int metadata) const {
  std::vector<ItemStack> stacks;
  const Item* item = ItemSet::Find(IdDropped(metadata));
  if (!item) return stacks;
  int16_t subtype = item->HasSubtypes() ? static_cast<int16_t>(metadata) : int16_t{0};
  for (int count = 0; count < QuantityDropped(); ++count) stacks.emplace_back(*this, uint8_t{1}, subtype);
  return stacks;
}

std::vector<ItemStack> Block::GetSubBlocks() const {
  return {ItemStack(_id)};
}

void Block::DropBlockAsItem(Map& map, Vector3i position) const {
  map.BlockHarvested.Raise(position, GetDropBlocks(map.GetBlockData(position).Data()), _id);
}

bool Block::BreakBlock(Map& map, Vector3i position, std::optional<float> particlesLight) const {
  if (!CanBlockBreak()) return false;
  BlockData old = map.GetBlockData(position);
  if (particlesLight) map.BlockCrushed.Raise(position, old, *particlesLight);
  map.RemoveBlock(position);
  map.OnSetBlock(BlockChange::Of(position, BlockData(0, 0, 0, 0), old));
  return true;
}

// ---- Placing ----

bool Block::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections /*facing*/) const {
  const Block* there = map.GetBlock(hitPosition + Vector3i(side));
  return !there || there->Material().Replaceable();
}

Event<uint8_t, Vector3i, int>& Block::Clicked() {
  static Event<uint8_t, Vector3i, int> clicked;
  return clicked;
}

// ---- Collisions ----

AABB Block::GetCollisionBoundingBox(BlockData cell, Vector3i position, const Map& map) const {
  Vector3 half = GetCollisionSize(cell, map, position) * 0.5f;
  Vector3 middle = Vector3i::Map2ScenePosition(position) + GetCollisionCenterOffset(cell, map, position);
  Vector3 min = middle - half, max = middle + half;
  return {min.x, min.y, min.z, max.x, max.y, max.z};
}

void Block::AddCollisionBoxesToList(BlockData cell, const Map& map, Vector3i position, const AABB& entityBox,
                                    std::vector<AABB>& boxes) const {
  if (!cell.IsObstacle()) return;
  AABB box = GetCollisionBoundingBox(cell, position, map);
  bool isThere = glm::dot(box.Size(), box.Size()) > std::numeric_limits<float>::epsilon();
  if (isThere && box.IntersectWith(entityBox)) boxes.push_back(box);
}

// ---- For its builder ----

uint8_t Block::GetVisibleFaces(BlockData cell, const Neighbours& around, std::optional<CubeFace> onlyFace) const {
  return MaskOfFaces(onlyFace, [&](CubeFace face) { return IsSeenPast(cell, around[face]); });
}

Rectangle Block::GetFace(CubeFace face, CardinalDirections direction, int /*metadata*/) const {
  auto index = static_cast<size_t>(TransformFace(face, direction));
  if (index >= std::size(_faces)) throw ArgumentOutOfRangeError("face");
  return _faces[index];
}
