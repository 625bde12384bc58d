// A small world with a player in it, who builds, digs and taps along real rays, and whatever drops or is lit there.
//
//   Playground ground;
//   ground.player.Hold(BlockSet::TORCH_ID);
//   ground.Use({3, 63, 5}, CardinalDirections::Top);           // taps that side of that block with what is held
//   EXPECT_EQ(ground.At({3, 64, 5}), "90:5");
#pragma once

#include <algorithm>
#include <array>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "core/settings/Globals.h"
#include "support/World.h"
#include "world/Entity.h"
#include "world/blocks/BlockKeeper.h"
#include "world/items/Actor.h"
#include "world/items/Aim.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"
#include "world/items/Potion.h"

// Lets a test act on a small world as a player would, and records what comes of it. Use sends a
// ray from Towards through an Aim to the stack in the hand, Tap activates a block directly, and
// Dig harvests and breaks one. Dummy is a bare body that notes its damage, while TestInventory and
// TestPlayer keep their state in public fields for the test to set and read. Playground puts its
// own hooks into Entity, so that drops and lit charges are counted and no entity is made. These
// hooks are shared by the whole program, so only one Playground may exist at a time.
class Dummy : public Entity {
 public:
  explicit Dummy(const EntityType& type = EntityType::Living, Vector3 at = {0, 100, 0}) : _type(type) { MoveTo(at); }
  void MoveTo(Vector3 at) {
    _position = at;
    // The box must move with the position: at {0, 100, 0} it reaches from 100 to 101.8 in height
    // and 0.4 to each side.
    BoundingBox = AABB(-0.4f, 0, -0.4f, 0.4f, 1.8f, 0.4f).GetOffsetBoundingBox(at.x, at.y, at.z);
  }

  const EntityType& Type() const override { return _type; }
  Vector3 Position() const override { return _position; }
  bool Enabled() const override { return true; }
  void Enable() override {}
  void Disable() override {}
  void Dispose() override {}
  bool DamageEntity(int damage, Entity*) override { return damages.push_back(damage), true; }
  bool TakeItem(uint8_t item) override { return item == wanted; }

  std::vector<int> damages;
  uint8_t wanted = 0;

 private:
  // A reference, so the type must outlive the body.
  const EntityType& _type;
  Vector3 _position{0};
};

// The slots and the hot bar are separate arrays. A stack lies in both only when the same pointer
// is put into both, as TestPlayer::Hold does.
class TestInventory : public IPlayerInventory {
 public:
  std::string Name() const override { return "test"; }
  std::span<SharedStack> Contents() override { return slots; }
  SharedStack CurrentItem() const override { return hotBar[0]; }
  int CurrentItemIndex() const override { return 0; }
  std::span<SharedStack> HotBar() override { return hotBar; }

  // DecreaseStackSize leaves used up stacks where they are; this takes them out. It goes through
  // both arrays, since a held stack may lie in each.
  void CheckInventoryItems() override {
    auto clear = [](auto& stacks) {
      for (SharedStack& stack : stacks)
        if (stack && stack->NeedToRemove()) stack = nullptr;
    };
    clear(slots);
    clear(hotBar);
  }
  // Counts the slots alone and ignores the second argument.
  int GetItemCount(uint8_t id, int16_t) const override {
    int count = 0;
    for (const SharedStack& stack : slots) count += stack && stack->ItemId() == id ? stack->StackSize() : 0;
    return count;
  }
  // Asks for an empty slot; a stack of the same item with room left does not count.
  bool CanPutToInventory(const ItemStack&) const override {
    return std::count(slots.begin(), slots.end(), nullptr) > 0;
  }
  bool AddItemStackToInventory(ItemStack& stack) override {
    *std::find(slots.begin(), slots.end(), nullptr) = stack.Copy();
    return true;
  }
  void DecreaseStackSize(const ItemStack& component) override {
    int left = component.StackSize();
    for (SharedStack& stack : slots) {
      if (!stack || stack->ItemId() != component.ItemId()) continue;
      // Takes from slot after slot until nothing is left to take: 5 from stacks of 3 and 4 leaves
      // 0 and 2. If there are too few, all are taken and the rest is forgotten.
      int taken = std::min<int>(left, stack->StackSize());
      stack->SetStackSize(static_cast<uint8_t>(stack->StackSize() - taken));
      left -= taken;
    }
  }

  std::array<SharedStack, 6> slots;
  std::array<SharedStack, 2> hotBar;
};

class TestPlayer : public Actor {
 public:
  Entity& Body() override { return body; }
  CardinalDirections GetPlayerDirection() const override { return facing; }
  float Yaw() const override { return yaw; }
  IPlayerInventory& Inventory() override { return inventory; }
  // Changes the hand only; the first slot keeps what Hold put there.
  void SetCurrentItem(SharedStack stack) override { inventory.hotBar[0] = std::move(stack); }
  int FoodLevel() const override { return food; }
  void SetFoodLevel(int level) override { food = level; }
  float FoodSaturationLevel() const override { return saturation; }
  void SetFoodSaturationLevel(float level) override { saturation = level; }
  void AddPotionEffect(const PotionEffect& effect) override { effects.push_back(effect); }
  void CurePotionEffects(const ItemStack& cure) override {
    if (PotionEffect::IsCurativeItem(cure)) effects.clear();
  }

  // Puts a new stack into the first slot and into the hand.
  ItemStack& Hold(uint8_t id, uint8_t count = 10, int16_t durability = -1) {
    const Item* item = ItemSet::Find(id);
    int full = item ? item->MaxDurability() : 0;
    // A negative durability stands for the item's full one, or for 0 where ItemSet knows no such
    // item.
    auto stack = std::make_shared<ItemStack>(id, count, durability < 0 ? static_cast<int16_t>(full) : durability);
    // Both share one stack, so what is used up in the hand is also gone from the slot.
    inventory.slots[0] = inventory.hotBar[0] = stack;
    return *stack;
  }

  Dummy body{EntityType::Player};
  CardinalDirections facing = CardinalDirections::North;
  float yaw = 0;
  TestInventory inventory;
  int food = 10;
  float saturation = 0;
  std::vector<PotionEffect> effects;
};

class Playground {
 public:
  Playground() : keeper(map) {
    ItemStack::CanChange = true;
    // Whoever drops something gets null, as no entity is made. The hook holds this Playground, so
    // the destructor must replace it.
    Entity::Drop = [this](const ItemStack& stack, Vector3, bool) -> Entity* {
      drops[stack.ItemId()] += stack.StackSize();
      return nullptr;
    };
    Entity::LightTnt = [this](Vector3i block, int ticks) { charges.emplace_back(block, ticks); };
  }
  ~Playground() {
    Entity::Drop = [](auto&&...) { return nullptr; };
    Entity::LightTnt = [](auto&&...) {};
    ItemStack::CanChange = false;
  }

  // "id:metadata" of a cell.
  std::string At(Vector3i position) const {
    BlockData cell = map.GetBlockData(position);
    return std::to_string(cell.Id()) + ":" + std::to_string(cell.Data());
  }
  void Put(Vector3i position, int id, int metadata = 0) {
    map.SetBlockAndRecompute(Cell(id, metadata), position, Announce::Yes);
  }
  // As the player digs: with drops, and the neighbours hear of it.
  void Dig(Vector3i position) {
    // The block is looked up once, before the cell changes, and harvested before it is broken.
    const Block& block = *map.GetBlock(position);
    block.HarvestBlock(map, position);
    block.BreakBlock(map, position);
    map.NotifyBlockChange(position);
  }

  // A ray that hits the middle of a side of the block, from outside.
  Ray Towards(Vector3i block, CardinalDirections side) const {
    BlockData cell = map.GetBlockData(block);
    // A side is given in the map's directions, and the scene's x runs the other way.
    Vector3 way(Vector3i(side).InvertXCoord());
    Vector3 middle = Vector3i::Map2ScenePosition(block) + cell.CenterOffset();
    // Starts 1.4 from the middle, which is 0.9 outside the face of a full block, and looks back at
    // it. For Top it starts above and points straight down.
    return {middle + way * 1.4f, -way};
  }
  void Use(Vector3i block, CardinalDirections side) {
    // An empty hand does nothing. The copied pointer keeps the stack alive even if its use
    // replaces what is in the hand.
    if (SharedStack held = player.inventory.CurrentItem()) held->OnItemUse(map, Aim(map, Towards(block, side)), player);
  }
  bool Tap(Vector3i block) {
    BlockData cell = map.GetBlockData(block);
    return cell.Block()->OnBlockActivated(map, block, cell.Data(), player);
  }

  // The order matters: map refers into world, and keeper is built from map.
  World world;
  Map& map = world.map;
  TestPlayer player;
  BlockKeeper keeper;
  std::map<int, int> drops;  // how many of each item
  std::vector<std::pair<Vector3i, int>> charges;
};
