// What grows, and the soil it grows in. A plant's metadata is its stage, 0 to 7 when ripe; farmland's is its moisture,
// 0 dry to 7 wet; that of dirt with grass is 1 under snow.
#pragma once

#include <memory>

#include "world/blocks/TableBlock.h"

// Crossed squares with one tile.
class CrossBlock : public TableBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::Cross;
  using TableBlock::TableBlock;

  Rectangle GetPreviewFace(CubeFace face, int) const override { return GetFace(face, CardinalDirections::North, 0); }
  Vector3 DroppabelItemScale() const override { return Vector3(0.4f); }
};

// Stands on ground and breaks without it.
class PlantBlock : public CrossBlock {
 public:
  using CrossBlock::CrossBlock;
  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;
  void OnNeighborBlockChange(Map& map, Vector3i position) const override;
};

class FlowerBlock : public PlantBlock {
 public:
  using PlantBlock::PlantBlock;
  Vector3 GetSize(BlockData) const override { return {0.19f, 0.6f, 0.19f}; }
  Vector3 GetCenterOffset(BlockData) const override { return {0, -0.22f, 0}; }
};

// Tall grass: now and then it hides something.
class GrassBlock : public PlantBlock {
 public:
  using PlantBlock::PlantBlock;
  Vector3 GetSize(BlockData) const override { return {1, 0.47f, 1}; }
  Vector3 GetCenterOffset(BlockData) const override { return {0, -0.234375f, 0}; }
  uint8_t IdDropped(int metadata) const override;
  int QuantityDropped() const override;
};

// Grows on farmland, the faster the better the soil, and never in the dark.
class GrowingBlock : public FlowerBlock {
 public:
  static constexpr int kRipe = 7;
  using FlowerBlock::FlowerBlock;
  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;

  // 1 on poor soil to 10 on wet farmland; half of it where plants of the same kind crowd.
  float GetGrowRate(const Map& map, Vector3i position) const;

 protected:
  // Whether a random tick lets the plant grow this time.
  bool IsTimeToGrow(const Map& map, Vector3i position) const;
  // One stage more.
  void Grow(Map& map, Vector3i position) const;
  virtual bool GrowsOn(uint8_t soil) const;
};

// Wheat, with a look for each of its eight stages.
class CropsBlock : public GrowingBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::Grid;
  using GrowingBlock::GrowingBlock;

  Vector3 GetSize(BlockData cell) const override;
  Vector3 GetCenterOffset(BlockData cell) const override;
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;

  uint8_t IdDropped(int metadata) const override;
  std::vector<ItemStack> GetDropBlocks(int metadata) const override;
  void UpdateTick(Map& map, Vector3i position) const override;

 protected:
  struct Stage {
    float height, offset;  // of the box and of its middle
    Tile tile;
  };
  virtual const Stage& GetStage(int metadata) const;
};

// Carrots and potatoes, with four looks.
class RootCropsBlock : public CropsBlock {
 public:
  using CropsBlock::CropsBlock;
  uint8_t IdDropped(int metadata) const override;
  std::vector<ItemStack> GetDropBlocks(int metadata) const override;

 protected:
  const Stage& GetStage(int metadata) const override;
  bool GrowsOn(uint8_t soil) const override;
};

// The stem of pumpkins and melons: once ripe, it sets fruits beside it.
class StemBlock : public GrowingBlock {
 public:
  using GrowingBlock::GrowingBlock;
  std::vector<ItemStack> GetDropBlocks(int metadata) const override;
  void UpdateTick(Map& map, Vector3i position) const override;

  // Where the fruit of a ripe stem stands: 0 to 3 for x - 1, x + 1, z - 1 and z + 1, or -1.
  int GetState(const Map& map, Vector3i position) const;
  void FertilizeStem(Map& map, Vector3i position) const;  // nothing uses it yet

 private:
  uint8_t Fruit() const;
  uint8_t Seeds() const;
};

class LeavesBlock : public TableBlock {
 public:
  using TableBlock::TableBlock;
  std::vector<ItemStack> GetDropBlocks(int metadata) const override;
};

class DirtWithGrassBlock : public TableBlock {
 public:
  using TableBlock::TableBlock;
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;
  void OnNeighborBlockChange(Map& map, Vector3i position) const override;
};

class FarmlandBlock : public TableBlock {
 public:
  using TableBlock::TableBlock;
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;
  void OnNeighborBlockChange(Map& map, Vector3i position) const override;
  void UpdateTick(Map& map, Vector3i position) const override;
  static bool IsWaterNearby(const Map& map, Vector3i position);
};
