// A block as the table tells it: a row of data, and the Block made from it.
//
//   Row(BlockSet::CLAY_ORE_ID, "BlockSet_CLAY", BlockMaterial::Clay, 0.6, 3, {{8, 4}}).Drops(BlockSet::CLAY_ORE_ID, 4)
//
// A kind that does something of its own is a class on top of TableBlock, named in the row with As<Kind>().
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>

#include "world/Block.h"
#include "world/BlockMaterial.h"
#include "world/blocks/Atlas.h"
#include "world/blocks/BlockIds.h"

struct BlockRow {
  uint8_t id;
  const char* name;  // the key of its text
  BlockMaterial material;
  float hardness;    // -1 for what cannot be broken
  float resistance;  // to explosions
  std::array<Tile, 7> tiles{};
  size_t tileCount = 0;

  Shape shape = Shape::Cube;
  std::unique_ptr<Block> (*make)(const BlockRow& row) = nullptr;

  // What it drops: an item, and how many, drawn anew before each.
  uint8_t droppedId = 0;
  uint8_t fewest = 1, most = 1;

  uint8_t luminous = 0;  // the light it sheds
  bool hasItem = true;
  bool needsRandomTicks = false;
  bool needGenerateParticles = false;
  bool hasTileEntity = false;
  bool isOre = false;

  // The same row with one field changed.
  template <typename Value>
  constexpr BlockRow With(Value BlockRow::*field, Value value) const {
    BlockRow row = *this;
    row.*field = value;
    return row;
  }

  // ---- For the table ----
  template <typename Kind>
  constexpr BlockRow As() const {
    BlockRow row = *this;
    row.shape = Kind::kShape;
    row.make = [](const BlockRow& kind) -> std::unique_ptr<Block> { return std::make_unique<Kind>(kind); };
    return row;
  }
  constexpr BlockRow Drops(uint8_t item, uint8_t least = 1) const { return Drops(item, least, least); }
  constexpr BlockRow Drops(uint8_t item, uint8_t least, uint8_t greatest) const {
    BlockRow row = *this;
    row.droppedId = item, row.fewest = least, row.most = greatest;
    return row;
  }
  constexpr BlockRow Shines(uint8_t light) const { return With(&BlockRow::luminous, light); }
  constexpr BlockRow NoItem() const { return With(&BlockRow::hasItem, false); }
  constexpr BlockRow Ticks() const { return With(&BlockRow::needsRandomTicks, true); }
  constexpr BlockRow Sparks() const { return With(&BlockRow::needGenerateParticles, true); }
  constexpr BlockRow TileEntity() const { return With(&BlockRow::hasTileEntity, true); }
  constexpr BlockRow Ore() const { return With(&BlockRow::isOre, true); }

  // ---- What follows from the rest ----
  constexpr bool IsTransparent() const {
    return material.Transparent() || shape == Shape::StandingSign || shape == Shape::WallSign;
  }
  constexpr bool IsCube() const {
    return shape == Shape::Cube || shape == Shape::DirectionalCube || shape == Shape::TrapDoor;
  }
  // Entities walk through fluids, plants, torches, ladders and thin snow.
  constexpr bool IsObstacle() const {
    return !material.Liquid() && id != BlockSet::SnowId && shape != Shape::Cross && shape != Shape::Grid &&
           shape != Shape::Torch && shape != Shape::Ladder;
  }
};

class TableBlock : public Block {
 public:
  static constexpr ::Shape kShape = ::Shape::Cube;
  explicit TableBlock(const BlockRow& row);

  uint8_t IdDropped(int /*metadata*/) const override { return _row.droppedId; }
  int QuantityDropped() const override;
  bool HasTileEntity() const override { return _row.hasTileEntity; }

 protected:
  Rectangle TileFace(size_t tile) const { return TileRectangle(_row.tiles[tile]); }
  // Drops itself and goes when no block is left on the side on which it stands or hangs.
  void FallWithout(Map& map, Vector3i position, Vector3i support) const;

  const BlockRow& _row;  // stays as long as the program
};

// A plain cube that drops itself.
constexpr BlockRow Row(uint8_t id, const char* name, const BlockMaterial& material, float hardness, float resistance,
                       std::initializer_list<Tile> tiles) {
  BlockRow row{id, name, material, hardness, resistance};
  std::copy(tiles.begin(), tiles.end(), row.tiles.begin());
  row.tileCount = tiles.size();
  row.droppedId = id;
  return row.As<TableBlock>();
}

// ---- What the kinds share ----

// The mask of the faces for which the question is answered with yes: bit i for face i. With a face given, only that one
// is asked about.
template <typename Question>
uint8_t MaskOfFaces(std::optional<CubeFace> onlyFace, Question isVisible) {
  uint8_t faces = 0;
  for (int i = 0; i < 6; ++i) {
    auto face = static_cast<CubeFace>(i);
    if ((!onlyFace || *onlyFace == face) && isVisible(face)) faces |= 1 << i;
  }
  return faces;
}

constexpr uint8_t Bit(CubeFace face) {
  return static_cast<uint8_t>(1 << static_cast<int>(face));
}
inline constexpr uint8_t kSides =
    Bit(CubeFace::Front) | Bit(CubeFace::Back) | Bit(CubeFace::Right) | Bit(CubeFace::Left);

// The metadata for a direction, out of those for North, South, East, West, Top, Bottom and None.
constexpr BlockMetaData DataFor(CardinalDirections direction, std::array<uint8_t, 7> metadata) {
  return {metadata[static_cast<size_t>(direction)], 0, {}};
}

// Which way beds, doors and gates were placed, by bits 0-1 of their metadata.
constexpr CardinalDirections PlacedDirection(int metadata) {
  using enum CardinalDirections;
  constexpr CardinalDirections kDirections[] = {South, West, North, East};
  return kDirections[metadata & 3];
}

// Whether a face towards a neighbour can be seen: through air or another kind of see-through block, or over a half
// slab.
inline bool IsSeenPast(BlockData cell, BlockData neighbour) {
  return neighbour.IsSeeThrough() && !neighbour.IsStub() && neighbour.Id() != cell.Id();
}

// Whether a block can carry doors, ladders and the like: neither see-through nor leaves.
inline bool IsFirm(const Block* block) {
  return block && !block->Transparent() && block->Material() != BlockMaterial::Leaves;
}
