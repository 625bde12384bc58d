#include "game/GameJourney.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/Constants.h"
#include "core/Globals.h"
#include "core/TimeDate.h"
#include "engine/Errors.h"
#include "engine/Graphics.h"
#include "engine/Input.h"
#include "engine/Journey.h"
#include "engine/Scenes.h"
#include "entities/DroppableItem.h"
#include "entities/EntityList.h"
#include "game/Game.h"
#include "game/GameActions.h"
#include "player/Player.h"
#include "world/Block.h"
#include "world/items/CraftingFactory.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

using Journey::Words;

namespace {

Game& Playing() {
  SceneObject* object = Scenes::Find("Game");
  Game* game = object ? object->Find<Game>() : nullptr;
  if (!game) throw InvalidOperationError("No world is open");
  return *game;
}
Player& ThePlayer() {
  return Playing().Player();
}
Map& World() {
  return Playing().Map();
}

// Points of journeys are those of the map; whole numbers are the middle of a block.
Vector3 NextScenePoint(Words& words) {
  const Vector3 point = words.NextPoint();
  return {-point.x, point.y, point.z};
}

Vector3i NextBlock(Words& words) {
  return Vector3i::Scene2MapPosition(NextScenePoint(words));
}

// By number, or by its key, such as "ItemSet_COAL" or "COAL".
const Item& NextItem(Words& words) {
  const std::string name = words.Next();
  for (const Item* item : ItemSet::All()) {
    const size_t at = item->Name().find('_');
    if (name == std::to_string(item->Id()) || name == item->Name().substr(at + 1) || name == item->Name()) return *item;
  }
  throw ArgumentError("words", "There is no item " + name);
}

// ---- Coming and going ----

// "open creative flat world Home seed 12"; one that is there already knows all but its name and "creative".
void OpenWorld(Words& words) {
  const GameType game = words.Take("creative") ? GameType::Creative : GameType::Survival;
  const MapType map = words.Take("flat") ? MapType::Flat : MapType::Random;
  if (!words.Take("world")) throw ArgumentError("words", "Expected \"open world NAME\"");
  ChooseWorld(words.Next(), game, map);
  if (words.Take("seed")) Game::NewWorldSeed = words.NextInt();
  Scenes::Load(Constants::Scenes::Game);
  Journey::RunFrames(1);
  Journey::RunUntil([] { return Playing().IsPlaying(); }, "The world did not open");
}

// ---- Moving and looking ----

void LookAt(Vector3 point) {
  const Vector3 angles = ToEuler(LookRotation(point - ThePlayer().Head->Position()));
  ThePlayer().Look(FromEuler({angles.x, angles.y, 0}));
  Playing().SetInputState(true);  // it goes on from there
  Journey::RunFrames(1);
}

void WalkTo(Vector3 goal) {
  constexpr float kNear = 0.25f;
  const auto way = [&] { return (goal - ThePlayer().NextPosition()) * Vector3(1, 0, 1); };
  const auto isThere = [&] {
    if (glm::length(way()) < kNear) return true;
    ThePlayer().Look(LookRotation(way()));
    Playing().Actions().Move({0, 1});
    return false;
  };
  Journey::RunUntil(isThere, "The player did not get there");
  Playing().Actions().Move({0, 0});
  Journey::RunFrames(20);
}

std::vector<DroppableItem*> LyingItems() {
  std::vector<DroppableItem*> items;
  for (const ChunkPtr& chunk : World().Chunks()) {
    for (Entity* entity : chunk->Entities()) {
      if (entity->Type().Is(EntityType::DroppableItem)) items.push_back(static_cast<DroppableItem*>(entity));
    }
  }
  return items;
}

// Walks to whatever lies about, one after another.
void Collect(Words&) {
  constexpr float kNear = 16;
  for (int i = 0; i < 20; ++i) {
    DroppableItem* nearest = nullptr;
    float distance = kNear * kNear;
    for (DroppableItem* item : LyingItems()) {
      if (item->GetDistanceSqr(ThePlayer().Position()) >= distance) continue;
      nearest = item;
      distance = item->GetDistanceSqr(ThePlayer().Position());
    }
    if (!nearest) return;
    WalkTo(nearest->Position());
  }
  throw InvalidOperationError("Some things cannot be picked up");
}

// ---- Hands ----

Vector2 Middle() {
  return Vector2(Graphics::Width(), Graphics::Height()) * 0.5f;
}

void TapMiddle() {
  Input::SimulateTouchDown(0, Middle());
  Journey::RunFrames(2);
  Input::SimulateTouchUp(0, Middle());
  Journey::RunFrames(2);
}

// Rests a finger on a block until it is another one, and keeps the seconds that it took.
float digSeconds = 0;
void Dig(Words& words) {
  const Vector3 point = NextScenePoint(words);
  const Vector3i block = Vector3i::Scene2MapPosition(point);
  const int id = World().GetBlockData(block).Id();
  LookAt(point);
  int frames = 0;
  Input::SimulateTouchDown(0, Middle());
  const auto isBroken = [&] {
    ++frames;
    return World().GetBlockData(block).Id() != id;
  };
  Journey::RunUntil(isBroken, "The block did not break");
  Input::SimulateTouchUp(0, Middle());
  Journey::RunFrames(2);
  digSeconds = static_cast<float>(frames) / 60;
}

void Give(Words& words) {
  const Item& item = NextItem(words);
  ItemStack stack(item, static_cast<uint8_t>(words.IsEmpty() ? 1 : words.NextInt()));
  ThePlayer().Inventory().AddItemStackToInventory(stack);
  if (stack.StackSize() > 0) throw InvalidOperationError("The inventory is full");
}

void Hold(Words& words) {
  const int slot = ThePlayer().Inventory().GetInventorySlotContainItem(NextItem(words).Id());
  if (slot < 0) throw InvalidOperationError("The player has none");
  ThePlayer().SetCurrentItem(ThePlayer().Inventory().GetItem(slot));
}

void Wear(Words& words) {
  const int slot = ThePlayer().Inventory().GetInventorySlotContainItem(NextItem(words).Id());
  if (slot < 0) throw InvalidOperationError("The player has none");
  ThePlayer().Inventory().WearArmor(ThePlayer().Inventory().GetItem(slot));
}

bool IsAtWorkbench() {
  const Vector3i own = ThePlayer().Position3i();
  for (int x = -4; x <= 4; ++x)
    for (int y = -2; y <= 3; ++y)
      for (int z = -4; z <= 4; ++z)
        if (World().GetBlockData(own + Vector3i(x, y, z)).Id() == BlockSet::WORK_BENCH_ID) return true;
  return false;
}

void Craft(Words& words) {
  const Item& item = NextItem(words);
  InventoryPlayer& inventory = ThePlayer().Inventory();
  for (const Recipe* recipe : IsAtWorkbench() ? CraftingFactory::AllRecipes() : CraftingFactory::SimpleRecipes()) {
    if (recipe->result.id != item.Id()) continue;
    if (!recipe->CanBeCrafted(inventory)) throw InvalidOperationError("Something is missing");
    return CraftingFactory::DoCraft(*recipe, inventory);
  }
  throw InvalidOperationError("It cannot be crafted here");
}

// ---- Chests and furnaces ----

IInventory& NextContainer(Words& words) {
  const Vector3i block = NextBlock(words);
  const auto tileEntity = World().GetChunk(Chunk::ToChunkPosition(block))->GetChunkBlockTileEntity(block);
  if (!tileEntity || !tileEntity->Inventory()) throw InvalidOperationError("There are no slots");
  return *tileEntity->Inventory();
}

// "put into 3 64 5 slot 1 COAL 4"
void PutInto(Words& words) {
  IInventory& container = NextContainer(words);
  if (!words.Take("slot")) throw ArgumentError("words", "Which slot?");
  const int slot = words.NextInt();
  const Item& item = NextItem(words);
  const auto count = static_cast<uint8_t>(words.IsEmpty() ? 1 : words.NextInt());
  ThePlayer().Inventory().DecreaseStackSize(ItemStack(item.Id(), count));
  container.SetItem(slot, std::make_shared<ItemStack>(item, count));
}

void TakeFrom(Words& words) {
  IInventory& container = NextContainer(words);
  if (!words.Take("slot")) throw ArgumentError("words", "Which slot?");
  const int slot = words.NextInt();
  const SharedStack stack = container.GetItem(slot);
  if (!stack) throw InvalidOperationError("The slot is empty");
  container.Clear(slot);
  ThePlayer().Inventory().AddItemStackToInventory(*stack);
}

// ---- The world ----

void PutBlocks(Words& words) {
  const BlockData cell(words.NextInt(), words.Take("data") ? words.NextInt() : 0, 0, 0);
  const Vector3i from = NextBlock(words), to = words.Take("to") ? NextBlock(words) : from;
  for (int x = std::min(from.x, to.x); x <= std::max(from.x, to.x); ++x) {
    for (int y = std::min(from.y, to.y); y <= std::max(from.y, to.y); ++y) {
      for (int z = std::min(from.z, to.z); z <= std::max(from.z, to.z); ++z) {
        if (cell.Id() == 0) {
          World().RemoveBlock({x, y, z});
        } else {
          World().SetBlockAndRecompute(cell, {x, y, z}, true);
        }
      }
    }
  }
}

// Builds one of each block that the player carries, in rows on flat ground that begin at a block, two apart and 20 in a
// row. Tells which could not stand there.
std::string notBuilt;
void BuildAll(Words& words) {
  constexpr int kInRow = 20;
  const Vector3i first = NextBlock(words);
  notBuilt.clear();
  int count = 0;
  for (const SharedStack& stack :
       std::vector(ThePlayer().Inventory().Contents().begin(), ThePlayer().Inventory().Contents().end())) {
    const Item* item = stack ? stack->GetItem() : nullptr;
    if (!item || !BlockSet::IsPresent(item->GetBlockId()) || item->Tool()) continue;
    const Vector3i site = first + Vector3i(count % kInRow * 2, 0, count / kInRow * 2);
    ++count;
    const Vector3 ground = Vector3i::Map2ScenePosition(site) - Vector3(0, 0.5f, 0);
    ThePlayer().SetPosition(ground + Vector3(0, 1.5f, -2));
    ThePlayer().SetCurrentItem(stack);
    LookAt(ground);
    TapMiddle();
    if (World().GetBlockData(site).IsEmpty()) notBuilt += (notBuilt.empty() ? "" : " ") + item->Name();
  }
}

// "nearest 17": where to walk to.
std::string NearestBlock(Words& words) {
  constexpr int kFarthest = 40;
  const int id = words.NextInt();
  const Vector3i own = ThePlayer().Position3i();
  Vector3i nearest = own + Vector3i(1000, 0, 0);
  for (int x = -kFarthest; x <= kFarthest; ++x) {
    for (int y = -own.y; y < Map::MaxBlockY - own.y; ++y) {
      for (int z = -kFarthest; z <= kFarthest; ++z) {
        const Vector3i there = own + Vector3i(x, y, z);
        const bool isNearer = own.DistanceSquared(there) < own.DistanceSquared(nearest);
        if (isNearer && World().GetBlockData(there).Id() == id) nearest = there;
      }
    }
  }
  return nearest.ToString();
}

// ---- What must be the same when a world opens again ----

std::string Describe(const SharedStack& stack) {
  return stack ? fmt::format("{}x{}/{} ", stack->StackSize(), stack->ItemId(), stack->ItemDurability()) : "- ";
}

using Memory = std::map<std::string, std::string>;
Memory remembered;

Memory Remember() {
  Memory now;
  Player& player = ThePlayer();
  const Vector3 place = player.NextPosition();
  now["place"] = fmt::format("{:.3f} {:.3f} {:.3f}", place.x, place.y, place.z);
  const Vector3 look = ToEuler(player.HeadRotation());
  now["look"] = fmt::format("{:.0f} {:.0f}", look.x, look.y);
  now["health"] = std::to_string(player.Health());
  now["food"] = std::to_string(player.FoodLevel());
  now["flies"] = std::to_string(!player.IsGravity);
  for (const SharedStack& stack : player.Inventory().Contents()) now["inventory"] += Describe(stack);
  for (const SharedStack& stack : player.Inventory().ArmorContents()) now["armour"] += Describe(stack);
  if (Globals::IsSurvival()) {  // creative ones are filled anew
    for (const SharedStack& stack : player.Inventory().HotBar()) now["hot bar"] += Describe(stack);
  }
  now["hand"] = std::to_string(player.Inventory().CurrentItemIndex());

  std::map<std::string_view, int> creatures;
  for (const ChunkPtr& chunk : World().Chunks())
    for (Entity* entity : chunk->Entities()) ++creatures[SceneEntity::Of(*entity).Id()];
  for (const auto& [id, count] : creatures) now["creatures"] += fmt::format("{} {} ", count, id);

  std::vector<std::string> items;
  for (const DroppableItem* item : LyingItems())
    items.push_back(Describe(item->Stack()) + item->Position3i().ToString());
  std::sort(items.begin(), items.end());
  now["items"] = fmt::format("{}", fmt::join(items, ", "));

  constexpr int kNear = 3;  // chunks farther off may not be loaded yet
  uint64_t land = 0;        // the chunks come in any order
  for (const ChunkPtr& chunk : World().Chunks()) {
    const Vector2i way = chunk->Position() - Chunk::ToChunkPosition(player.Position3i());
    if (std::abs(way.X) > kNear || std::abs(way.Z) > kNear) continue;
    uint64_t sum = std::hash<Vector2i>()(chunk->Position());
    for (int i = 0; i < Chunk::BLOCKS_COUNT; ++i) {
      const BlockData cell = chunk->GetBlock(i >> 11, i & 127, i >> 7 & 15);
      sum = (sum ^ static_cast<uint64_t>(cell.Id() << 8 | cell.Data())) * 0x100000001b3;
    }
    land += sum;
  }
  now["land"] = fmt::format("{:x}", land);
  return now;
}

std::string WhatHasChanged() {
  std::string changes;
  for (const auto& [what, now] : Remember()) {
    if (remembered[what] != now) changes += fmt::format("{} was {}, is {}; ", what, remembered[what], now);
  }
  return changes.empty() ? "nothing" : changes;
}

}  // namespace

void AddGameSteps() {
  Journey::AddStep("open", OpenWorld);
  Journey::AddStep("leave", [](Words&) {
    Playing().QuitToTitle();
    Journey::RunUntil([] { return Scenes::ActiveName() != Constants::Scenes::Game; }, "The world is still open");
  });

  Journey::AddStep("walk to", [](Words& words) {
    const Vector2 column = words.NextPixel();
    WalkTo({-column.x, 0, column.y});
  });
  Journey::AddStep("collect", Collect);
  Journey::AddStep("look at", [](Words& words) { LookAt(NextScenePoint(words)); });
  Journey::AddStep("look", [](Words& words) {
    const Vector2 angles = words.NextPixel();
    ThePlayer().Look(FromEuler({angles.y, angles.x, 0}));
    Playing().SetInputState(true);
    Journey::RunFrames(1);
  });
  Journey::AddStep("go to", [](Words& words) {
    ThePlayer().SetPosition(NextScenePoint(words));
    Journey::RunFrames(5);
  });
  Journey::AddStep("tap", [](Words& words) {
    LookAt(NextScenePoint(words));
    TapMiddle();
  });
  Journey::AddStep("dig", Dig);

  Journey::AddStep("give", Give);
  Journey::AddStep("hold", Hold);
  Journey::AddStep("wear", Wear);
  Journey::AddStep("craft", Craft);
  Journey::AddStep("put into", PutInto);
  Journey::AddStep("take from", TakeFrom);

  Journey::AddStep("put", PutBlocks);
  Journey::AddStep("build one of each", BuildAll);
  Journey::AddTextValue("not built", [](Words&) { return notBuilt; });
  Journey::AddStep("light", [](Words& words) { Entity::LightTnt(NextBlock(words), 20); });
  Journey::AddStep("spawn", [](Words& words) {
    const std::string id = words.Next();
    EntityList::Instance()->Instantiate(id, NextScenePoint(words));
  });
  Journey::AddStep("time", [](Words& words) {
    const int hours = words.NextInt();
    Playing().Clock().Init(TimeDate(hours, words.IsEmpty() ? 0 : words.NextInt(), 0).Ticks());
  });
  Journey::AddStep("hunger", [](Words& words) { ThePlayer().SetFoodLevel(words.NextInt()); });
  Journey::AddStep("respawn", [](Words&) { Playing().Respawn(); });
  Journey::AddStep("remember", [](Words&) { remembered = Remember(); });

  Journey::AddValue("playing", [](Words&) { return Playing().IsPlaying(); });
  Journey::AddValue("what has changed", [](Words&) { return WhatHasChanged(); });
  Journey::AddValue("health", [](Words&) { return ThePlayer().Health(); });
  Journey::AddValue("food", [](Words&) { return ThePlayer().FoodLevel(); });
  Journey::AddValue("armour", [](Words&) { return ThePlayer().Inventory().TotalArmorValue(); });
  Journey::AddValue("flying", [](Words&) { return !ThePlayer().IsGravity; });
  Journey::AddValue("in water", [](Words&) { return ThePlayer().IsInWater; });
  Journey::AddValue("place", [](Words&) { return ThePlayer().Position3i().ToString(); });
  Journey::AddValue("height", [](Words&) { return ThePlayer().NextPosition().y; });
  Journey::AddValue("block", [](Words& words) { return World().GetBlockData(NextBlock(words)).Id(); });
  Journey::AddTextValue("nearest", NearestBlock);
  Journey::AddValue("block data", [](Words& words) { return World().GetBlockData(NextBlock(words)).Data(); });
  Journey::AddValue("count",
                    [](Words& words) { return ThePlayer().Inventory().GetItemCount(NextItem(words).Id(), 0); });
  Journey::AddValue("dig seconds", [](Words&) { return digSeconds; });
  Journey::AddValue("lying items", [](Words&) { return LyingItems().size(); });
}
