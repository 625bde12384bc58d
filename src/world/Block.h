// A kind of block, shared by every cell with its id: how it looks, what it drops, where it may stand, what happens when
// it is tapped. The table of blocks makes them when it is first needed; they never change, and any thread may ask.
//
//   const Block* block = map.GetBlock(position);                 // none for air
//   if (block && block->CanBlockBreak()) {
//     block->HarvestBlock(map, position);                        // its drops
//     block->BreakBlock(map, position);
//   }
//
// Whatever differs from cell to cell comes in as a cell, its metadata or its position. Positions are those of the map;
// sizes, offsets and boxes those of the scene, where x runs the other way. What changes the world belongs to the main
// thread; the questions of meshing may come from any.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "core/maths/AABB.h"
#include "core/maths/Directions.h"
#include "core/maths/Vector3i.h"
#include "engine/Event.h"
#include "engine/Maths.h"
#include "world/BlockData.h"
#include "world/BlockMaterial.h"
#include "world/blocks/Atlas.h"

class Actor;
class Entity;
class ItemStack;
class Map;
class TileEntity;

// How a block is drawn: `render` has one builder for each shape, for the world and for the hand.
enum class Shape : uint8_t {
  Cube,             // a box of the block's size and offset: cubes, slabs, snow layers, fluids
  DirectionalCube,  // a cube whose faces turn with its direction
  Cross,            // two crossed squares
  Grid,             // four upright squares
  Torch,
  Ladder,
  Fence,
  FenceGate,
  Door,
  TrapDoor,
  Bed,
  StandingSign,
  WallSign,
};

// The cells that touch a cell, by direction.
struct Neighbours {
  std::array<BlockData, 6> cells;
  BlockData operator[](CubeFace face) const { return cells[static_cast<size_t>(face)]; }
  BlockData operator[](CardinalDirections direction) const { return cells[static_cast<size_t>(direction)]; }
};

class Block {
 public:
  Block(uint8_t id, const BlockMaterial& material);
  virtual ~Block() = default;
  Block(const Block&) = delete;
  Block& operator=(const Block&) = delete;

  // ---- What it is ----
  uint8_t Id() const { return _id; }
  const std::string& Name() const { return _name; }  // the key of its text
  const BlockMaterial& Material() const { return _material; }
  ::Shape Shape() const { return _shape; }
  Atlas AtlasId() const {
    return _translucent ? Atlas::Translucent : _transparent ? Atlas::Transparent : Atlas::Opaque;
  }

  bool Transparent() const { return _transparent; }  // lets light and looks through
  bool Translucent() const { return _translucent; }  // a fluid
  bool IsCube() const { return _isCube; }
  bool IsObstacle() const { return _isObstacle; }  // entities bump into it
  bool NeedsRandomTicks() const { return _needsRandomTicks; }
  bool NeedGenerateParticles() const { return _needGenerateParticles; }
  uint8_t Luminous() const { return _luminous; }               // the block light it sheds, 0 to 15
  bool DontAddToPalette() const { return _dontAddToPalette; }  // has no item of its own
  float IconLocalYScale() const { return _iconLocalYScale; }

  float BlockHardness() const { return _blockHardness; }  // -1 for what cannot be broken
  float BlockResistance() const { return _blockResistance; }
  float Slipperiness() const { return _slipperiness; }
  bool CanBlockBreak() const { return _blockHardness != -1; }
  bool IsWater() const { return _id == 8 || _id == 9; }

  // For the table: which tiles its faces show. One tile for all; two for the sides and for top and bottom; three for
  // the sides, top and bottom; or six, by CubeFace. Another number is an ArgumentOutOfRangeError.
  virtual void SetFaces(std::span<const Tile> tiles);

  // ---- Drops ----
  virtual uint8_t IdDropped(int /*metadata*/) const { return _id; }
  virtual int QuantityDropped() const { return 1; }  // asked anew before each stack
  virtual std::vector<ItemStack> GetDropBlocks(int metadata) const;
  virtual std::vector<ItemStack> GetSubBlocks() const;  // the variants that inventories offer

  // Announces its drops; to be called before it is broken.
  void HarvestBlock(Map& map, Vector3i position) const { DropBlockAsItem(map, position); }
  virtual void DropBlockAsItem(Map& map, Vector3i position) const;

  // Removes it from the world, without drops. False when it cannot be broken. With a light, fragments fly.
  virtual bool BreakBlock(Map& map, Vector3i position, std::optional<float> particlesLight = {}) const;

  // ---- Placing ----
  // Whether it may stand before the given side of the block at that position, placed by one who looks that way.
  virtual bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const;
  // Whether its metadata depends on where the player looks, not on the side that was tapped.
  virtual bool IsPlacedRelativePlayer() const { return true; }
  virtual BlockMetaData GetMetaData(CardinalDirections /*facing*/, Map&, Vector3i /*cursor*/) const { return {}; }

  // ---- What happens to it ----
  virtual void OnBlockAdded(Map&, Vector3i) const {}
  virtual void OnNeighborBlockChange(Map&, Vector3i) const {}
  // Whether a tap on it did something; else the held item is used.
  virtual bool OnBlockActivated(Map&, Vector3i, int /*metadata*/, Actor&) const { return false; }
  virtual bool CanBeActivatedWith(const ItemStack* /*held*/) const { return true; }
  virtual void UpdateTick(Map&, Vector3i) const {}        // a random tick
  virtual void GenerateParticle(Map&, Vector3i) const {}  // now and then, near the player

  // A block that opens something was tapped: id, position, metadata.
  static Event<uint8_t, Vector3i, int>& Clicked();
  void OnBlockClicked(Vector3i position, int metadata) const { Clicked().Raise(_id, position, metadata); }

  // None for a block without one.
  virtual std::shared_ptr<TileEntity> CreateTileEntity() const { return nullptr; }
  virtual bool HasTileEntity() const { return false; }

  // ---- Size, relative to the middle of the cell ----
  virtual Vector3 GetSize(BlockData) const { return Vector3(1); }
  virtual Vector3 GetCenterOffset(BlockData) const { return Vector3(0); }
  virtual Vector3 GetCursorSize(BlockData cell) const { return GetSize(cell) + Vector3(0.05f); }
  // The same for blocks that look at their neighbours.
  virtual Vector3 GetSize(BlockData cell, const Map&, Vector3i) const { return GetSize(cell); }
  virtual Vector3 GetCenterOffset(BlockData cell, const Map&, Vector3i) const { return GetCenterOffset(cell); }
  virtual Vector3 GetCursorSize(BlockData cell, const Map&, Vector3i) const { return GetCursorSize(cell); }
  virtual Vector3 GetCursorCenterOffset(BlockData cell, const Map& map, Vector3i position) const {
    return GetCenterOffset(cell, map, position);
  }
  virtual Vector3 DroppabelItemScale() const { return Vector3(0.3f); }  // lying on the ground

  // ---- Collisions ----
  virtual Vector3 GetCollisionSize(BlockData cell, const Map&, Vector3i) const { return GetSize(cell); }
  virtual Vector3 GetCollisionCenterOffset(BlockData cell, const Map& map, Vector3i position) const {
    return GetCenterOffset(cell, map, position);
  }
  AABB GetCollisionBoundingBox(BlockData cell, Vector3i position, const Map& map) const;
  // Adds its boxes that touch the entity's.
  virtual void AddCollisionBoxesToList(BlockData cell, const Map& map, Vector3i position, const AABB& entityBox,
                                       std::vector<AABB>& boxes) const;
  // The way in which it flows, added to the velocity.
  virtual void VelocityToAddToEntity(const Map&, Vector3i, Vector3& /*velocity*/) const {}

  // ---- For its builder ----
  // The faces to draw, bit i for face i. With a face given, only that one is looked at.
  virtual uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                                  std::optional<CubeFace> onlyFace = {}) const;
  virtual CubeFace TransformFace(CubeFace face, CardinalDirections) const { return face; }
  virtual CardinalDirections GetDirection(int /*metadata*/) const { return CardinalDirections::North; }
  virtual Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const;
  virtual Rectangle GetPreviewFace(CubeFace face, int metadata) const {
    return GetFace(face, CardinalDirections::North, metadata);
  }
  // From its own cell to the one whose light lights the face.
  virtual Vector3i GetAlphaCoords(CubeFace face) const { return _transparent ? Vector3i::Zero : Vector3i(face); }

 protected:
  // For subclasses to set in their constructors.
  std::string _name;
  ::Shape _shape = ::Shape::Cube;
  bool _transparent;
  bool _translucent;
  bool _isCube = true;
  bool _isObstacle;  // all but fluids; what one walks through clears it
  bool _needsRandomTicks = false;
  bool _needGenerateParticles = false;
  bool _dontAddToPalette = false;
  uint8_t _luminous = 0;
  float _iconLocalYScale = 1;
  float _blockHardness = 0;
  float _blockResistance = 0;
  float _slipperiness = 0.6f;

 private:
  uint8_t _id;
  const BlockMaterial& _material;
  Rectangle _faces[6];
};

constexpr CardinalDirections Inverse(CardinalDirections direction) {
  int index = static_cast<int>(direction);
  return direction == CardinalDirections::None ? direction : static_cast<CardinalDirections>(index ^ 1);
}
