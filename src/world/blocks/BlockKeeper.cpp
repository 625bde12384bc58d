/*
 * Keeps tile entities in step with the blocks of the map and updates them. The constructor
 * subscribes to the map's events: added blocks get a tile entity, and removed ones lose theirs
 * after their contents are dropped. Tick then updates the watched ones and, in survival, runs the
 * random ticks. Outside survival just removals are listened to.
 */
#include "world/blocks/BlockKeeper.h"

#include <algorithm>

#include "core/settings/Globals.h"
#include "world/Block.h"
#include "world/Entity.h"
#include "world/Map.h"
#include "world/blocks/SignTileEntity.h"
#include "world/items/IInventory.h"

BlockKeeper::BlockKeeper(Map& map) : _map(map), _randomTicks(map) {
  _removed = map.BlockRemoved.Subscribe([this](Vector3i position, BlockData old) { OnBlockRemoved(position, old); });
  if (!Globals::IsSurvival()) return;

  _added = map.BlockAdded.Subscribe([this](Vector3i position, BlockData cell) { OnBlockAdded(position, cell); });
  _arrived = map.TileEntityArrived.Subscribe([this](const SharedTileEntity& tileEntity) { Watch(tileEntity); });
  _harvested = map.BlockHarvested.Subscribe([](Vector3i position, const std::vector<ItemStack>& drops, uint8_t) {
    for (const ItemStack& stack : drops) {
      if (stack.StackSize() > 0) Entity::Drop(stack, Vector3i::Map2ScenePosition(position), false);
    }
  });
}

void BlockKeeper::Tick() {
  std::erase_if(_tileEntities, [](const SharedTileEntity& tileEntity) { return !tileEntity->OwnerChunk(); });
  // Goes by index and holds its own pointer, because an update may change blocks, and so add to
  // this list or let go of the entity being updated.
  for (size_t i = 0; i < _tileEntities.size(); ++i) SharedTileEntity(_tileEntities[i])->UpdateEntity(_map);
  if (Globals::IsSurvival() && ++_ticks % RandomTicksController::Period == 0) _randomTicks.UpdateTick();
}

// An entity listed twice would be updated twice in a tick.
void BlockKeeper::Watch(const SharedTileEntity& tileEntity) {
  bool isWatched = std::find(_tileEntities.begin(), _tileEntities.end(), tileEntity) != _tileEntities.end();
  if (!isWatched) _tileEntities.push_back(tileEntity);
}

void BlockKeeper::OnBlockAdded(Vector3i position, BlockData cell) {
  if (!cell.HasTileEntity()) return;
  SharedTileEntity tileEntity = cell.Block()->CreateTileEntity();
  // Put into the chunk before it is watched, since Tick forgets those without an owner chunk.
  _map.GetChunk(Chunk::ToChunkPosition(position))->AddTileEntity(tileEntity, position);
  Watch(tileEntity);
}

// Runs when the cell is already empty, so `old` has to tell whether there was a tile entity. Its
// place in the watched list is left for Tick to clear.
void BlockKeeper::OnBlockRemoved(Vector3i position, BlockData old) {
  if (!old.HasTileEntity()) return;
  ChunkPtr chunk = _map.GetChunk(Chunk::ToChunkPosition(position));
  SharedTileEntity tileEntity = chunk->GetChunkBlockTileEntity(position);
  if (!tileEntity) return;

  if (auto* sign = dynamic_cast<SignTileEntity*>(tileEntity.get())) sign->SetTitle("");
  if (IInventory* inventory = tileEntity->Inventory()) {
    for (const SharedStack& stack : inventory->Contents()) {
      if (stack && Globals::IsSurvival()) Entity::Drop(*stack, Vector3i::Map2ScenePosition(position), true);
    }
    inventory->Clear();  // a window may still show them
  }
  chunk->RemoveTileEntity(*tileEntity);
}
