#include "game/WorldMemory.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <string_view>

#include "core/Globals.h"
#include "entities/DroppableItem.h"
#include "game/Game.h"
#include "player/Player.h"
#include "render/streaming/StartPlace.h"
#include "world/Block.h"
#include "world/Map.h"
#include "world/blocks/SignTileEntity.h"

namespace {

std::string Describe(const SharedStack& stack) {
  return stack ? fmt::format("{}x{}/{} ", stack->StackSize(), stack->ItemId(), stack->ItemDurability()) : "- ";
}

template <typename Stacks>
std::string DescribeAll(Stacks&& stacks) {
  std::string text;
  for (const SharedStack& stack : stacks) text += Describe(stack);
  return text;
}

std::string Describe(TileEntity& tileEntity) {
  if (IInventory* slots = tileEntity.Inventory()) return DescribeAll(slots->Contents());
  const auto* sign = dynamic_cast<const SignTileEntity*>(&tileEntity);
  return sign ? sign->Title() : "";
}

}  // namespace

WorldMemory::WorldMemory(Game& game) {
  RememberPlayer(game.Map(), game.Player());
  constexpr int kNear = 3;  // chunks farther off may not be loaded yet
  for (const ChunkPtr& chunk : game.Map().Chunks()) {
    const Vector2i way = chunk->Position() - Chunk::ToChunkPosition(game.Player().Position3i());
    if (std::abs(way.X) > kNear || std::abs(way.Z) > kNear) continue;
    RememberThings(*chunk);
    RememberLand(*chunk);
  }
}

void WorldMemory::RememberPlayer(const Map& map, Player& player) {
  const Vector3 place = StartPlace::MakeFree(map, player.NextPosition());  // nobody comes back inside a rock
  _facts["place"] = fmt::format("{:.3f} {:.3f} {:.3f}", place.x, place.y, place.z);
  const Vector3 look = ToEuler(player.HeadRotation());
  _facts["look"] = fmt::format("{:.0f} {:.0f}", look.x, look.y);
  _facts["health"] = std::to_string(player.Health());
  _facts["food"] = std::to_string(player.FoodLevel());
  _facts["flies"] = std::to_string(!player.IsGravity);

  InventoryPlayer& inventory = player.Inventory();
  _facts["hand"] = inventory.CurrentItem() ? std::to_string(inventory.CurrentItemIndex()) : "bare";
  if (!Globals::IsSurvival()) return;  // creative players get everything anew
  _facts["inventory"] = DescribeAll(inventory.Contents());
  _facts["armour"] = DescribeAll(inventory.ArmorContents());
  _facts["hot bar"] = DescribeAll(inventory.HotBar());
}

void WorldMemory::RememberThings(const Chunk& chunk) {
  std::map<std::string, std::vector<std::string>> items;  // in any order, several in a cell
  for (Entity* entity : chunk.Entities()) {
    if (!entity->Record()) continue;  // the player, and what flies
    const auto& body = SceneEntity::Of(*entity);
    const auto* item = dynamic_cast<const DroppableItem*>(&body);
    items[fmt::format("{} {}", body.Id(), body.Position3i().ToString())].push_back(item ? Describe(item->Stack())
                                                                                        : "1");
  }
  for (auto& [what, there] : items) {
    std::sort(there.begin(), there.end());
    _facts[what] = fmt::format("{}", fmt::join(there, ""));
  }
  for (const SharedTileEntity& tileEntity : chunk.TileEntities()) {
    _facts["kept at " + tileEntity->WorldPosition().ToString()] = Describe(*tileEntity);
  }
}

void WorldMemory::RememberLand(const Chunk& chunk) {
  std::vector<uint16_t>& cells = _land[chunk.Position()];
  cells.reserve(Chunk::BLOCKS_COUNT);
  for (int i = 0; i < Chunk::BLOCKS_COUNT; ++i) {
    const BlockData cell = chunk.GetBlock(i >> 11, i & 127, i >> 7 & 15);
    cells.push_back(static_cast<uint16_t>(cell.Id() << 8 | cell.Data()));
  }
}

std::string WorldMemory::Changes(const WorldMemory& before) const {
  constexpr int kMostBlocks = 10;
  std::string changes;
  for (const auto& [what, now] : _facts) {
    const auto then = before._facts.find(what);
    if (then == before._facts.end())
      changes += fmt::format("{} is new: {}; ", what, now);
    else if (then->second != now)
      changes += fmt::format("{} was {}, is {}; ", what, then->second, now);
  }
  for (const auto& [what, then] : before._facts) {
    if (!_facts.contains(what)) changes += fmt::format("{} is gone: {}; ", what, then);
  }
  int blocks = 0;
  for (const auto& [chunk, cells] : _land) {
    const auto then = before._land.find(chunk);
    if (then == before._land.end()) continue;
    for (int i = 0; i < Chunk::BLOCKS_COUNT; ++i) {
      const int old = then->second[static_cast<size_t>(i)], now = cells[static_cast<size_t>(i)];
      if (old == now || ++blocks > kMostBlocks) continue;
      changes += fmt::format("block {} {} {} was {} {}, is {} {}; ", chunk.X * 16 + (i >> 11), i & 127,
                             chunk.Z * 16 + (i >> 7 & 15), old >> 8, old & 255, now >> 8, now & 255);
    }
  }
  if (blocks > kMostBlocks) changes += fmt::format("{} more blocks", blocks - kMostBlocks);
  return changes;
}
