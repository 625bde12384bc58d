// Blocks, chests and furnaces of an open world.

#include "driver/GameSteps.h"
#include "player/Player.h"
#include "world/Block.h"
#include "world/Map.h"
#include "world/blocks/TileEntity.h"
#include "world/items/Item.h"

using Journey::NotPossibleError;
using Journey::Words;

namespace {

// ---- Chests and furnaces ----

IInventory& NextContainer(Words& words) {
  const Vector3i block = NextBlock(words);
  const auto tileEntity = TheMap().GetChunk(Chunk::ToChunkPosition(block))->GetChunkBlockTileEntity(block);
  // A block that keeps nothing and one whose tile entity has no slots fail alike.
  if (!tileEntity || !tileEntity->Inventory()) throw NotPossibleError("There are no slots");
  return *tileEntity->Inventory();
}

// "put into 3 64 5 slot 1 COAL 4"
void PutInto(Words& words) {
  // The words are used up in order, so block, slot and item must be read one after the other. The
  // count may be left out and is then 1.
  IInventory& container = NextContainer(words);
  if (!words.Take("slot")) throw ArgumentError("words", "Which slot?");
  const int slot = words.NextInt();
  const Item& item = NextItem(words);
  // The cast keeps eight bits, so the count must not exceed 255.
  const auto count = static_cast<uint8_t>(words.IsEmpty() ? 1 : words.NextInt());
  ThePlayer().Inventory().DecreaseStackSize(ItemStack(item.Id(), count));
  ThePlayer().Inventory().CheckInventoryItems();
  container.SetItem(slot, std::make_shared<ItemStack>(item, count));
}

void TakeFrom(Words& words) {
  IInventory& container = NextContainer(words);
  if (!words.Take("slot")) throw ArgumentError("words", "Which slot?");
  const int slot = words.NextInt();
  // This pointer shares the stack, which therefore outlives the clearing of its slot and can still
  // be given to the player. An empty slot ends the step before anything has changed.
  const SharedStack stack = container.GetItem(slot);
  if (!stack) throw NotPossibleError("The slot is empty");
  container.Clear(slot);
  ThePlayer().Inventory().AddItemStackToInventory(*stack);
}

// ---- Blocks ----

void PutBlocks(Words& words) {
  // Declarators are evaluated from left to right, so the id is read before "data", and below the
  // first corner before "to".
  const int id = words.NextInt(), data = words.Take("data") ? words.NextInt() : 0;
  const BlockData cell(id, data, 0, 0);
  const Vector3i from = NextBlock(words), to = words.Take("to") ? NextBlock(words) : from;
  // The corners may come in either order and both belong to the box: 3 64 5 to 1 65 5 covers 3 x 2
  // x 1 = 6 blocks.
  for (int x = std::min(from.x, to.x); x <= std::max(from.x, to.x); ++x) {
    for (int y = std::min(from.y, to.y); y <= std::max(from.y, to.y); ++y) {
      for (int z = std::min(from.z, to.z); z <= std::max(from.z, to.z); ++z) {
        if (!TheMap().GetBlockData(x, y, z).IsAir()) TheMap().RemoveBlock({x, y, z});  // with what it keeps
        // Id 0 only clears, for the block before has already been removed.
        if (cell.Id() != 0) TheMap().SetBlockAndRecompute(cell, {x, y, z}, Announce::Yes);
      }
    }
  }
}

// "nearest 17": where to walk to.
std::string NearestBlock(Words& words) {
  constexpr int kFarthest = 40;
  const int id = words.NextInt();
  const Vector3i own = ThePlayer().Position3i();
  // Lies farther off than the cells searched, so the first match replaces it. When there is no
  // match, this place is the answer.
  Vector3i nearest = own + Vector3i(1000, 0, 0);
  for (int x = -kFarthest; x <= kFarthest; ++x) {
    // An offset from the player's height: at 64 it starts at -64, which is height 0, and ends just
    // below MaxBlockY.
    for (int y = -own.y; y < Map::MaxBlockY - own.y; ++y) {
      for (int z = -kFarthest; z <= kFarthest; ++z) {
        const Vector3i there = own + Vector3i(x, y, z);
        // Compared first, so that the map is asked only about cells that could win. Of equally
        // near blocks the first one met stays.
        const bool isNearer = own.DistanceSquared(there) < own.DistanceSquared(nearest);
        if (isNearer && TheMap().GetBlockData(there).Id() == id) nearest = there;
      }
    }
  }
  return nearest.ToString();
}

const Journey::Steps kSteps([] {
  Journey::AddStep("put into", PutInto);
  Journey::AddStep("take from", TakeFrom);
  Journey::AddStep("put", PutBlocks);
  Journey::AddStep("light", [](Words& words) { Entity::LightTnt(NextBlock(words), 20); });
  Journey::AddValue("block", [](Words& words) { return TheMap().GetBlockData(NextBlock(words)).Id(); });
  Journey::AddTextValue("nearest", NearestBlock);
  Journey::AddValue("block data", [](Words& words) { return TheMap().GetBlockData(NextBlock(words)).Data(); });
  Journey::AddValue("lamplight", [](Words& words) { return TheMap().GetBlockData(NextBlock(words)).BlockLight(); });
});

}  // namespace
