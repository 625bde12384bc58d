#include "world/blocks/WorkingBlocks.h"

#include <typeinfo>

#include "core/settings/Globals.h"
#include "engine/Random.h"
#include "world/Map.h"
#include "world/blocks/ChestTileEntity.h"
#include "world/blocks/FurnaceTileEntity.h"
#include "world/items/ItemStack.h"

using namespace BlockSet;

// ---- Chests, furnaces, workbenches ----

bool ContainerBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition,
                                 CardinalDirections facing) const {
  const Block* hit = map.GetBlock(hitPosition);
  bool isSameKind = hit && typeid(*hit) == typeid(*this);
  return side != CardinalDirections::Bottom && !isSameKind && Block::CanBePlaced(map, side, hitPosition, facing);
}

bool ContainerBlock::OnBlockActivated(Map&, Vector3i position, int metadata, Actor&) const {
  OnBlockClicked(position, metadata);
  return Globals::IsSurvival();
}

std::shared_ptr<TileEntity> ChestBlock::CreateTileEntity() const {
  return std::make_shared<ChestTileEntity>();
}

std::shared_ptr<TileEntity> FurnaceBlock::CreateTileEntity() const {
  return std::make_shared<FurnaceTileEntity>();
}

void FurnaceBlock::UpdateFurnaceBlockState(bool isBurning, Map& map, Vector3i position) {
  BlockData cell = map.GetBlockData(position);
  if (cell.Id() != FURNACE_ID && cell.Id() != FURNACE_ACTIVE_ID) return;
  map.SetBlockAndRecompute(BlockData(isBurning ? FURNACE_ACTIVE_ID : FURNACE_ID, cell.Data(), 1, 1), position,
                           Announce::No);
}

void FurnaceBlock::GenerateParticle(Map& map, Vector3i position) const {
  if (Random::Int(0, 10) != 0) return;
  Vector3 point = Vector3i::Map2ScenePosition(position) - Vector3(0, 0.16f, 0);
  // Before the front, looking the same way.
  switch (map.GetBlockData(position).Data()) {
    case 2:
      return map.ParticleWanted.Raise("FurnaceParticle", point + Vector3(-0.45f, 0, 0), 270);
    case 3:
      return map.ParticleWanted.Raise("FurnaceParticle", point + Vector3(0.45f, 0, 0), 90);
    case 4:
      return map.ParticleWanted.Raise("FurnaceParticle", point + Vector3(0, 0, -0.45f), 180);
    default:
      return map.ParticleWanted.Raise("FurnaceParticle", point + Vector3(0, 0, 0.45f), 0);
  }
}

bool WorkbenchBlock::OnBlockActivated(Map&, Vector3i position, int metadata, Actor&) const {
  OnBlockClicked(position, metadata);
  return Globals::IsSurvival();
}

// ---- TNT ----

bool TntBlock::CanBeActivatedWith(const ItemStack* held) const {
  return held && held->ItemId() == FlintAndSteel;
}

bool TntBlock::OnBlockActivated(Map& map, Vector3i position, int metadata, Actor&) const {
  map.RemoveBlock(position);
  OnBlockClicked(position, metadata);
  return Globals::IsSurvival();
}

// ---- Torches ----

namespace {

// From a torch to what it hangs on or stands on; zero for one without support.
Vector3i SupportOf(int metadata) {
  switch (metadata) {
    case 1:
      return CardinalDirections::West;
    case 2:
      return CardinalDirections::East;
    case 3:
      return CardinalDirections::South;
    case 4:
      return CardinalDirections::North;
    case 5:
      return CardinalDirections::Bottom;
    default:
      return Vector3i::Zero;
  }
}

// So far towards the wall that it hangs on, if any, in the scene.
Vector3 Leaning(int metadata, float distance) {
  if (metadata < 1 || metadata > 4) return Vector3(0);
  return Vector3(SupportOf(metadata).InvertXCoord()) * distance;
}

}  // namespace

bool TorchBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const {
  const Block* support = map.GetBlock(hitPosition);
  if (!support || !Block::CanBePlaced(map, side, hitPosition, facing)) return false;
  bool isWall = IsFirm(support) && support->Material() != BlockMaterial::Plants && support->Id() != SLAB_ID;
  if (isWall) return side != CardinalDirections::Bottom;
  return side == CardinalDirections::Top && support->Id() == FenceId;
}

BlockMetaData TorchBlock::GetMetaData(CardinalDirections side, Map&, Vector3i) const {
  return DataFor(side, {3, 4, 1, 2, 5, 0, 0});
}

void TorchBlock::OnNeighborBlockChange(Map& map, Vector3i position) const {
  FallWithout(map, position, SupportOf(map.GetBlockData(position).Data()));
}

void TorchBlock::GenerateParticle(Map& map, Vector3i position) const {
  if (Random::Int(0, 50) != 0) return;
  Vector3 flame = Vector3i::Map2ScenePosition(position) + Vector3(0, 0.38f, 0);
  map.ParticleWanted.Raise("TorchParticle", flame + Leaning(map.GetBlockData(position).Data(), 0.19f), 0);
}

Vector3 TorchBlock::GetCenterOffset(BlockData cell) const {
  return cell.Data() > 5 ? Vector3(0) : Leaning(cell.Data(), 0.25f) - Vector3(0, 0.15f, 0);
}

Vector3 TorchBlock::GetCursorCenterOffset(BlockData cell, const Map&, Vector3i) const {
  return cell.Data() > 5 ? Vector3(0) : Leaning(cell.Data(), 0.3f) - Vector3(0, 0.15f, 0);
}
