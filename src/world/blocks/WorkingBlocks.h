// Blocks that do something when tapped, or give off light: chests, furnaces, workbenches, TNT and torches.
#pragma once

#include "world/blocks/DirectionalBlock.h"

// Has slots and a window, which opens in survival games only. Two of a kind never stand side by side by a tap on one.
class ContainerBlock : public DirectionalBlock {
 public:
  using DirectionalBlock::DirectionalBlock;
  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;
  bool OnBlockActivated(Map& map, Vector3i position, int metadata, Actor& actor) const override;
};

class ChestBlock : public ContainerBlock {
 public:
  using ContainerBlock::ContainerBlock;
  std::shared_ptr<TileEntity> CreateTileEntity() const override;
};

// Two blocks, one burning and one cold; both keep the same tile entity.
class FurnaceBlock : public ContainerBlock {
 public:
  using ContainerBlock::ContainerBlock;
  // Puts the burning or the cold block into a cell that holds a furnace.
  static void UpdateFurnaceBlockState(bool isBurning, Map& map, Vector3i position);

  std::shared_ptr<TileEntity> CreateTileEntity() const override;
  void GenerateParticle(Map& map, Vector3i position) const override;
};

class WorkbenchBlock : public TableBlock {
 public:
  using TableBlock::TableBlock;
  bool OnBlockActivated(Map& map, Vector3i position, int metadata, Actor& actor) const override;
};

// Flint and steel turn the block into burning TNT, an entity, which the game makes when it hears of the click.
class TntBlock : public TableBlock {
 public:
  using TableBlock::TableBlock;
  bool CanBeActivatedWith(const ItemStack* held) const override;
  bool OnBlockActivated(Map& map, Vector3i position, int metadata, Actor& actor) const override;
};

// Its metadata is where it leans: 1 to 4 on the east, west, north and south side of its support, 5 on top of it.
class TorchBlock : public TableBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::Torch;
  using TableBlock::TableBlock;

  bool IsPlacedRelativePlayer() const override { return false; }
  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;
  BlockMetaData GetMetaData(CardinalDirections side, Map& map, Vector3i cursor) const override;
  void OnNeighborBlockChange(Map& map, Vector3i position) const override;
  void GenerateParticle(Map& map, Vector3i position) const override;

  Vector3 GetSize(BlockData) const override { return {0.35f, 0.7f, 0.35f}; }
  Vector3 GetCenterOffset(BlockData cell) const override;
  Vector3 GetCursorCenterOffset(BlockData cell, const Map& map, Vector3i position) const override;
  Vector3 DroppabelItemScale() const override { return Vector3(0.4f); }
};
