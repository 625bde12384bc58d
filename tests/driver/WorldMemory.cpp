/*
 * Takes a snapshot of the player and the loaded chunks as texts and cell numbers, and compares two
 * of them in words. The constructor lets the map take in finished work, remembers the player, and
 * then goes through the chunks for their blocks, creatures, dropped things and tile entities.
 * Changes judges only chunks that both snapshots have loaded. A snapshot keeps no pointers into
 * the game, so it can be compared after that game has been left. Describe and CountThings work
 * directly on a player or chunk and need no snapshot.
 */
#include "driver/WorldMemory.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

#include "core/Nbt.h"
#include "core/settings/Globals.h"
#include "entities/mobs/Horse.h"
#include "entities/things/DroppableItem.h"
#include "game/Game.h"
#include "player/Player.h"
#include "render/streaming/StartPlace.h"
#include "world/Block.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/SignTileEntity.h"

namespace {

// Count, id and durability: four of item 263 with durability 0 read "4x263/0 ". An empty slot
// leaves a dash, so a stack that has moved to another slot shows as a change.
std::string TextOf(const SharedStack& stack) {
  return stack ? fmt::format("{}x{}/{} ", stack->StackSize(), stack->ItemId(), stack->ItemDurability()) : "- ";
}

template <typename Stacks>
std::string TextOfAll(Stacks&& stacks) {
  std::string text;
  for (const SharedStack& stack : stacks) text += TextOf(stack);
  return text;
}

std::string TextOf(TileEntity& tileEntity) {
  // Slots come before a title. With neither the text is empty, but RememberThings still notes the
  // place, so a tile entity that vanishes is noticed.
  if (IInventory* slots = tileEntity.Inventory()) return TextOfAll(slots->Contents());
  const auto* sign = dynamic_cast<const SignTileEntity*>(&tileEntity);
  std::string title = sign ? sign->Title() : "";
  // Keeps a sign of several lines within the one line of the report.
  std::replace(title.begin(), title.end(), '\n', '|');
  return title;
}

// Age, love, coat, saddle and all else that is a whole number in its record.
std::string TextOf(const Mob& mob) {
  std::string text;
  const auto record = mob.Record();
  for (const NbtTag& tag : record->Tags()) {
    // Kinds after Int are passed over, among them the fractions and lists in which NBT keeps place
    // and motion.
    if (tag.value.Type() > NbtType::Int || tag.name == "OnGround") continue;
    const int number = NumberIn<int>(tag.value);
    // Health above the maximum counts as the maximum: where that is 20, both 25 and 20 read
    // "Health 20 ".
    text += fmt::format("{} {} ", tag.name, tag.name == "Health" ? std::min(number, mob.MaxHealth()) : number);
  }
  return text;
}

}  // namespace

WorldMemory::WorldMemory(Game& game) {
  game.Map().Update();  // what workers have just brought comes to life
  // Has to come before the chunks. RememberThings adds the horse to _player and clears _look for a
  // rider, and RememberPlayer would overwrite both.
  RememberPlayer(game.Map(), game.Player());
  for (const ChunkPtr& chunk : game.Map().Chunks()) {
    // Without cells such a chunk does not count as loaded, and Changes passes it by.
    if (chunk->IsMakeshift()) continue;
    _chunks[chunk->Position()].cells = CellsOf(*chunk);
    RememberThings(*chunk);
  }
}

void WorldMemory::RememberPlayer(const Map& map, Player& player) {
  const Vector3 place = StartPlace::MakeFree(map, player.State().position);  // nobody comes back inside a rock
  // Replaces the whole map, so the other facts can only be added after it.
  _player = FactsOf(player);
  _player["flies"] = {std::to_string(!player.IsGravity)};
  _look = player.HeadRotation();
  _player["place"] = {fmt::format("{:.3f} {:.3f} {:.3f}", place.x, place.y, place.z)};
}

WorldMemory::Facts WorldMemory::FactsOf(Player& player) {
  Facts facts;
  facts["health"] = {std::to_string(player.Health())};
  facts["food"] = {std::to_string(player.FoodLevel())};

  InventoryPlayer& inventory = player.Inventory();
  // The index counts only while the slot holds something; moving from one empty slot to another is
  // no change.
  facts["hand"] = {inventory.CurrentItem() ? std::to_string(inventory.CurrentItemIndex()) : "bare"};
  if (!Globals::IsSurvival()) return facts;  // creative players get everything anew
  facts["inventory"] = {TextOfAll(inventory.Contents())};
  facts["armour"] = {TextOfAll(inventory.ArmorContents())};
  facts["hot bar"] = {TextOfAll(inventory.HotBar())};
  return facts;
}

// Where it is, for it may still belong to the chunk that it came from.
void WorldMemory::RememberThings(const Chunk& chunk) {
  for (Entity* entity : chunk.Entities()) {
    if (!entity->Record()) continue;  // the player, and what flies
    const auto& body = SceneEntity::Of(*entity);
    const auto* item = dynamic_cast<const DroppableItem*>(&body);
    const auto* mob = dynamic_cast<const Mob*>(&body);
    const auto* horse = body.Id() == "Horse" ? static_cast<const Horse*>(mob) : nullptr;
    if (horse && horse->IsBeingRidden()) _look.reset();
    if (horse && horse->CanBeSteered()) {
      _player["horse"] = {TextOf(*horse)};  // it is wherever the player comes back
      continue;
    }
    const Vector3i cell = body.Position3i();
    // Filed under the chunk in which it stands now, which may be another than the one being read.
    // Things of one kind in one cell share a key, and the multiset keeps equal ones apart, so
    // losing one of two like heaps is noticed.
    _chunks[Chunk::ToChunkPosition(cell)].things[fmt::format("{} {}", body.Id(), cell.ToString())].insert(
        item  ? TextOf(item->Stack())
        : mob ? TextOf(*mob)
              : "");
  }
  for (const SharedTileEntity& tileEntity : chunk.TileEntities()) {
    _chunks[chunk.Position()].kept["kept at " + tileEntity->WorldPosition().ToString()] = {TextOf(*tileEntity)};
  }
}

std::vector<uint16_t> WorldMemory::CellsOf(const Chunk& chunk) {
  std::vector<uint16_t> cells;
  cells.reserve(Chunk::BLOCKS_COUNT);
  for (int i = 0; i < Chunk::BLOCKS_COUNT; ++i) {
    // Height runs fastest in i, then z, then x. For i = 6848, i >> 11 is x 3, i & 127 is height
    // 64, and i >> 7 & 15 is z 5. Compare takes i apart in the same way.
    const BlockData cell = chunk.GetBlock(i >> 11, i & 127, i >> 7 & 15);
    const int id = (i & 127) == 0 ? BlockSet::BEDROCK_ID : cell.Id();  // as the lowest layer comes back
    // The id goes into the high byte and the metadata into the low one: 46 with 0 becomes 11776.
    // Both must fit into eight bits.
    cells.push_back(static_cast<uint16_t>(id << 8 | cell.Data()));
  }
  return cells;
}

// ---- What has changed ----

std::string WorldMemory::Changes(const WorldMemory& before) const {
  std::string changes = Compare(before._player, _player) + CompareLook(before);
  // The map is unordered, so the chunks may be told in any order.
  for (const auto& [position, now] : _chunks) {
    if (!IsLoaded(position) || !before.IsLoaded(position)) continue;
    const ChunkMemory& then = before._chunks.at(position);
    // Only what can move depends on the neighbours; blocks and the contents of tile entities are
    // compared in any case.
    if (HasSameNeighbours(before, position)) changes += Compare(then.things, now.things);
    changes += Compare(then.kept, now.kept) + Compare(position, then.cells, now.cells);
  }
  return changes;
}

bool WorldMemory::IsLoaded(Vector2i chunk) const {
  const auto found = _chunks.find(chunk);
  // An entry alone proves nothing, for RememberThings makes one wherever a creature or item has
  // strayed. Only the constructor fills the cells.
  return found != _chunks.end() && !found->second.cells.empty();
}

// What was saved in mid-step stands in one chunk and is stored with the next: it comes and goes with that one.
bool WorldMemory::HasSameNeighbours(const WorldMemory& before, Vector2i chunk) const {
  // Goes through the chunk itself and the eight around it: i = 5 gives X + 1 and the same Z.
  for (int i = 0; i < 9; ++i) {
    const Vector2i neighbour{chunk.X + i % 3 - 1, chunk.Z + i / 3 - 1};
    if (IsLoaded(neighbour) != before.IsLoaded(neighbour)) return false;
  }
  return true;
}

// A stored angle comes back a hair off.
std::string WorldMemory::CompareLook(const WorldMemory& before) const {
  constexpr float kSame = 0.99999f;  // within half a degree
  const std::optional<Quaternion>&was = before._look, &is = _look;
  // The dot product is the cosine of half the angle between two looks, and 0.99999 belongs to
  // about 0.26 degrees, so 0.51 in all. A quaternion and its negative are the same turn, hence
  // abs. Two riders have nothing to compare, but a look on one side only is a change.
  if (was && is ? std::abs(glm::dot(*was, *is)) > kSame : !was && !is) return "";
  const auto textOf = [](const std::optional<Quaternion>& look) {
    return look ? fmt::format("{:.1f} {:.1f}", ToEuler(*look).y, ToEuler(*look).x) : "the horse's";
  };
  return fmt::format("look was {}, is {}; ", textOf(was), textOf(is));
}

std::string WorldMemory::Compare(const Facts& before, const Facts& now) {
  std::string changes;
  for (const auto& [what, is] : now) {
    const auto was = before.find(what);
    if (was == before.end()) {
      changes += fmt::format("{} is new: {}; ", what, fmt::join(is, ""));
    } else if (was->second != is) {
      changes += fmt::format("{} was {}, is {}; ", what, fmt::join(was->second, ""), fmt::join(is, ""));
    }
  }
  // The first loop cannot meet what is missing from now. A cow that has stepped into the next cell
  // is therefore told twice: new there and gone here.
  for (const auto& [what, was] : before) {
    if (!now.contains(what)) changes += fmt::format("{} is gone: {}; ", what, fmt::join(was, ""));
  }
  return changes;
}

std::string WorldMemory::Compare(Vector2i chunk, const std::vector<uint16_t>& before,
                                 const std::vector<uint16_t>& now) {
  constexpr int kMost = 10;  // that are told one by one
  std::string changes;
  int count = 0;
  for (int i = 0; i < Chunk::BLOCKS_COUNT; ++i) {
    // Both lists must be full; Changes sees to that through IsLoaded.
    const int was = before[static_cast<size_t>(i)], is = now[static_cast<size_t>(i)];
    // The count goes on after the limit: of 13 changed blocks ten are told, and then "3 more
    // blocks".
    if (was == is || ++count > kMost) continue;
    changes += fmt::format("block {} {} {} was {} {}, is {} {}; ", chunk.X * 16 + (i >> 11), i & 127,
                           chunk.Z * 16 + (i >> 7 & 15), was >> 8, was & 255, is >> 8, is & 255);
  }
  if (count > kMost) changes += fmt::format("{} more blocks; ", count - kMost);
  return changes;
}

// ---- In a line ----

std::string WorldMemory::Describe(Player& player) {
  std::string text;
  // Place, flight and look are not among these facts, so moving about does not alter the line.
  for (const auto& [what, is] : FactsOf(player)) text += fmt::format("{} {}; ", what, fmt::join(is, ""));
  return text;
}

std::string WorldMemory::Describe(const Chunk& chunk) {
  uint64_t sum = 0;
  // Multiplying after each cell, with overflow wrapping at 64 bits, makes the sum depend on the
  // order of the cells and not only on which there are.
  for (uint16_t cell : CellsOf(chunk)) sum = (sum ^ cell) * 0x100000001b3;
  std::set<std::string> kept;  // in any order
  for (const SharedTileEntity& tileEntity : chunk.TileEntities()) {
    kept.insert(tileEntity->Local().ToString() + " " + TextOf(*tileEntity));
  }
  return fmt::format("{:016x} {}", sum, fmt::join(kept, ", "));
}

namespace {

template <typename Stacks>
void Add(const Stacks& stacks, WorldMemory::Counts& counts) {
  for (const SharedStack& stack : stacks) {
    // A new id starts at 0, and counts is added to rather than replaced, so one map can gather
    // several inventories.
    if (stack) counts[stack->ItemId()] += stack->StackSize();
  }
}

}  // namespace

WorldMemory::Counts WorldMemory::CountThings(Player& player) {
  Counts counts;
  Add(player.Inventory().Contents(), counts);
  Add(player.Inventory().ArmorContents(), counts);
  return counts;
}

WorldMemory::Counts WorldMemory::CountThings(const Chunk& chunk) {
  Counts counts;
  for (const SharedTileEntity& tileEntity : chunk.TileEntities()) {
    if (IInventory* slots = tileEntity->Inventory()) Add(slots->Contents(), counts);
  }
  for (const auto& record : chunk.EntityRecords()) {  // also of what rests, as the chunk has left the window
    // A heap on the ground is one record, so its Count is added and not 1.
    if (record->Get<std::string>("id") == "Item") counts[record->Number<int>("ItemId")] += record->Number<int>("Count");
  }
  return counts;
}
