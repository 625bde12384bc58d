#include "game/journey/GameSteps.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/Constants.h"
#include "core/Globals.h"
#include "core/LanguageWrapper.h"
#include "core/OptionsStorage.h"
#include "core/ThreadProcessor.h"
#include "core/TimeController.h"
#include "core/TimeDate.h"
#include "engine/Errors.h"
#include "engine/Graphics.h"
#include "engine/Input.h"
#include "engine/Journey.h"
#include "engine/Random.h"
#include "engine/Scenes.h"
#include "engine/Time.h"
#include "entities/DroppableItem.h"
#include "entities/EntityList.h"
#include "game/Game.h"
#include "game/GameActions.h"
#include "game/journey/RandomPlay.h"
#include "game/journey/SaveDiary.h"
#include "game/journey/WorldMemory.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "world/Block.h"
#include "world/items/CraftingFactory.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

using Journey::NotPossibleError;
using Journey::Words;

namespace {

Game& Playing() {
  SceneObject* object = Scenes::Find("Game");
  Game* game = object ? object->Find<Game>() : nullptr;
  if (!game) throw NotPossibleError("No world is open");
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

// In each world that opens.
bool areThreadsFree = false, hasDiary = false;

// Into the world that was played last.
void ComeBack() {
  Scenes::Load(Constants::Scenes::Game);
  Journey::RunFrames(1);
  ThreadProcessor::SetSimulated(!areThreadsFree);
  Journey::RunUntil([] { return Playing().IsPlaying(); }, "The world did not open");
  if (hasDiary) Playing().Object().Add<SaveDiary>(Playing());
}

// "open creative flat world Home seed 12"; one that is there already knows all but its name and "creative".
void OpenWorld(Words& words) {
  const GameType game = words.Take("creative") ? GameType::Creative : GameType::Survival;
  const MapType map = words.Take("flat") ? MapType::Flat : MapType::Random;
  if (!words.Take("world")) throw ArgumentError("words", "Expected \"open world NAME\"");
  ChooseWorld(words.Next(), game, map);
  if (words.Take("seed")) Game::NewWorldSeed = words.NextInt();
  ComeBack();
}

// The disk takes as long as it likes. Afterwards chance is the same all the same, and what happens every few frames
// happens in the same ones.
void Leave() {
  constexpr int kRound = 60;
  const int chance = Random::Int(0, 1 << 24);
  Playing().QuitToTitle();
  Journey::RunUntil([] { return Scenes::ActiveName() != Constants::Scenes::Game; }, "The world is still open");
  Journey::RunFrames(kRound - static_cast<int>(Time::FrameCount() % kRound));
  Random::SetSeed(static_cast<uint64_t>(chance));
}

// ---- Moving and looking ----

// In degrees, as fingers turn him: a positive pitch looks down.
void Look(float yaw, float pitch) {
  ThePlayer().Look(FromEuler({pitch, yaw, 0}));
  Playing().Input().SetRotationAngle({yaw, pitch});  // fingers go on from there
  Journey::RunFrames(1);
}

void LookAt(Vector3 point) {
  const Vector3 angles = ToEuler(LookRotation(point - ThePlayer().Head->Position()));
  Look(angles.y, angles.x > 90 ? angles.x - 360 : angles.x);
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
  if (stack.StackSize() > 0) throw NotPossibleError("The inventory is full");
}

void Hold(Words& words) {
  const int slot = ThePlayer().Inventory().GetInventorySlotContainItem(NextItem(words).Id());
  if (slot < 0) throw NotPossibleError("The player has none");
  ThePlayer().SetCurrentItem(ThePlayer().Inventory().GetItem(slot));
}

void Wear(Words& words) {
  const Item& item = NextItem(words);
  if (!InventoryPlayer::IsArmor(item)) throw NotPossibleError("Nobody can wear that");
  const int slot = ThePlayer().Inventory().GetInventorySlotContainItem(item.Id());
  if (slot < 0) throw NotPossibleError("The player has none");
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
    if (!recipe->CanBeCrafted(inventory)) throw NotPossibleError("Something is missing");
    return CraftingFactory::DoCraft(*recipe, inventory);
  }
  throw NotPossibleError("It cannot be crafted here");
}

// ---- Chests and furnaces ----

IInventory& NextContainer(Words& words) {
  const Vector3i block = NextBlock(words);
  const auto tileEntity = World().GetChunk(Chunk::ToChunkPosition(block))->GetChunkBlockTileEntity(block);
  if (!tileEntity || !tileEntity->Inventory()) throw NotPossibleError("There are no slots");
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
  ThePlayer().Inventory().CheckInventoryItems();
  container.SetItem(slot, std::make_shared<ItemStack>(item, count));
}

void TakeFrom(Words& words) {
  IInventory& container = NextContainer(words);
  if (!words.Take("slot")) throw ArgumentError("words", "Which slot?");
  const int slot = words.NextInt();
  const SharedStack stack = container.GetItem(slot);
  if (!stack) throw NotPossibleError("The slot is empty");
  container.Clear(slot);
  ThePlayer().Inventory().AddItemStackToInventory(*stack);
}

// ---- The world ----

void PutBlocks(Words& words) {
  const int id = words.NextInt(), data = words.Take("data") ? words.NextInt() : 0;
  const BlockData cell(id, data, 0, 0);
  const Vector3i from = NextBlock(words), to = words.Take("to") ? NextBlock(words) : from;
  for (int x = std::min(from.x, to.x); x <= std::max(from.x, to.x); ++x) {
    for (int y = std::min(from.y, to.y); y <= std::max(from.y, to.y); ++y) {
      for (int z = std::min(from.z, to.z); z <= std::max(from.z, to.z); ++z) {
        if (!World().GetBlockData(x, y, z).IsAir()) World().RemoveBlock({x, y, z});  // with what it keeps
        if (cell.Id() != 0) World().SetBlockAndRecompute(cell, {x, y, z}, true);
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

// ---- Settings, by their names in the window ----

void ChangeSetting(Words& words) {
  if (words.Take("radius")) return OptionsStorage::ChunkletLookRadius.Set(words.NextInt());
  if (words.Take("texture pack")) return OptionsStorage::TexturePack.Set(words.NextInt());
  if (words.Take("language")) return LanguageWrapper::SwitchLanguage(words.Next());
  if (words.Take("split controls")) return OptionsStorage::IsSplitControlMode.Set(words.NextInt());
  if (words.Take("invert y")) return OptionsStorage::InvertYAxis.Set(words.NextInt());
  if (words.Take("autojump")) return OptionsStorage::Autojump.Set(words.NextInt());
  throw ArgumentError("words", "There is no setting " + words.Rest());
}

WorldMemory remembered;

}  // namespace

void AddGameSteps() {
  AddRandomPlay();
  Journey::AddStep("open", OpenWorld);
  Journey::AddStep("let threads run", [](Words&) { areThreadsFree = true; });
  Journey::AddStep("keep a diary", [](Words&) { hasDiary = true; });
  Journey::AddStep("leave", [](Words&) { Leave(); });
  Journey::AddStep("come back", [](Words&) { ComeBack(); });

  Journey::AddStep("walk to", [](Words& words) {
    const Vector2 column = words.NextPixel();
    WalkTo({-column.x, 0, column.y});
  });
  Journey::AddStep("collect", Collect);
  Journey::AddStep("look at", [](Words& words) { LookAt(NextScenePoint(words)); });
  Journey::AddStep("look", [](Words& words) {
    const Vector2 angles = words.NextPixel();
    Look(angles.x, angles.y);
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
  Journey::AddStep("hurt", [](Words& words) { ThePlayer().DamageEntity(words.NextInt(), nullptr); });
  Journey::AddStep("resurrect", [](Words&) {
    if (ThePlayer().IsDead()) Playing().Resurrect();
  });
  Journey::AddStep("respawn", [](Words&) { Playing().Respawn(); });
  Journey::AddStep("input off", [](Words&) { Playing().SetInputState(false); });
  Journey::AddStep("input on", [](Words&) { Playing().SetInputState(!ThePlayer().IsDead()); });
  Journey::AddStep("set", [](Words& words) {
    ChangeSetting(words);
    Playing().InitOptions();
  });
  Journey::AddStep("stop the clock", [](Words&) { TimeController::PauseTime(); });
  Journey::AddStep("remember", [](Words&) { remembered = WorldMemory(Playing()); });

  Journey::AddValue("tasks", [](Words&) { return ThreadProcessor::UnfinishedTasksCount(); });
  Journey::AddValue("playing", [](Words&) { return Playing().IsPlaying(); });
  Journey::AddTextValue("what has changed", [](Words&) {
    const std::string changes = WorldMemory(Playing()).Changes(remembered);
    return changes.empty() ? "nothing" : changes;
  });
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
