/*
 * Decides how well a tool digs, what it can harvest, how hard it hits and how fast it wears. The
 * kind picks a row of kUses and the blocks it suits, while the material adds speed, damage and
 * mining level. Wear goes through ItemStack::DamageItem, which ignores it while CanChange is
 * false. Hoes also till soil, and shears take items from entities.
 */
#include "world/items/ItemTool.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "world/Block.h"
#include "world/Entity.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Aim.h"

using namespace BlockSet;

namespace {

struct Use {
  int damage;   // to entities, besides the material's
  int digWear;  // for each block
  int hitWear;  // for each entity hit
};
// UseOf indexes this by the value of ToolKind, so the rows must keep the order of that enum.
constexpr Use kUses[] = {
    {4, 2, 1},  // Sword
    {1, 1, 2},  // Shovel
    {2, 1, 2},  // Pickaxe
    {3, 1, 2},  // Axe
    {1, 0, 2},  // Hoe
    {1, 1, 2},  // Shears
};
constexpr int kShearsDurability = 238;

const Use& UseOf(ToolKind kind) {
  return kUses[static_cast<size_t>(kind)];
}

template <size_t Count>
bool IsOneOf(int id, const uint8_t (&ids)[Count]) {
  return std::find(std::begin(ids), std::end(ids), id) != std::end(ids);
}

}  // namespace

ItemTool::ItemTool(const ItemRow& row, ToolKind kind, const ToolMaterial& material)
    : Item(row), _kind(kind), _material(material) {
  _maxStackSize = 1;
  // Shears have a durability of their own, whatever their material says.
  _maxDurability = kind == ToolKind::Shears ? kShearsDurability : material.maxDurability;
}

// ---- Blocks ----

bool ItemTool::IsMadeFor(const Block& block) const {
  const BlockMaterial& material = block.Material();
  switch (_kind) {
    case ToolKind::Pickaxe:
      return material == BlockMaterial::Rock || material == BlockMaterial::Iron ||
             material == BlockMaterial::IronDoor || material == BlockMaterial::Anvil || block.Id() == ICE_ID;
    case ToolKind::Axe:
      return material == BlockMaterial::Wood || IsOneOf(block.Id(), {SLAB_ID, DOUBLE_SLAB_ID, PUMPKIN_ID});
    case ToolKind::Shovel:
      return IsOneOf(block.Id(), {GRASS_ID, DIRT_ID, DIRT_WITH_GRASS_ID, SAND_ID, GRAVEL_ID, SnowBlockId, SnowId,
                                  CLAY_ORE_ID, SOUL_SAND_ID});
    // Swords, hoes and shears are made for no block; GetStrengthVsBlock deals with swords before
    // it asks.
    default:
      return false;
  }
}

float ItemTool::GetStrengthVsBlock(const Block& block) const {
  if (_kind == ToolKind::Sword) return 1.5f;
  return IsMadeFor(block) ? _material.efficiencyOnProperMaterial : 1;
}

bool ItemTool::CanHarvestBlock(const Block& block) const {
  const BlockMaterial& material = block.Material();
  if (_kind == ToolKind::Shovel) return block.Id() == SnowBlockId || material == BlockMaterial::Ground;
  if (_kind != ToolKind::Pickaxe) return false;

  // Ids are tested before the material, because the last line accepts rock and iron at any level.
  // Level 1 gets iron ore but is refused gold ore, which needs 2.
  int level = _material.miningLevel;
  if (IsOneOf(block.Id(), {GOLD_ORE_ID, GOLD_BLOCK_ID, DIAMOND_ORE_ID, DIAMOND_BLOCK_ID, REDSTONE_ORE_ID}))
    return level >= 2;
  if (IsOneOf(block.Id(), {IRON_ORE_ID, LAPIS_LAZULI_ORE_ID, LAPIS_LAZULI_BLOCK_ID, IRON_BLOCK_ID})) return level >= 1;
  if (block.Id() == OBSIDIAN_ID) return level == 3;
  return material == BlockMaterial::Rock || material == BlockMaterial::IronDoor || material == BlockMaterial::Iron;
}

void ItemTool::OnBlockDestroyed(ItemStack& stack, const Block& block) const {
  int wear = UseOf(_kind).digWear;
  // Blocks of zero hardness cost nothing, and neither does digging with a hoe, whose digWear is 0.
  // A sword loses 2 for any other block.
  if (wear > 0 && !NearlyEqual(block.BlockHardness(), 0)) stack.DamageItem(static_cast<int16_t>(wear));
}

// ---- Entities ----

int ItemTool::GetDamageVsEntity() const {
  return UseOf(_kind).damage + _material.damageVsEntity;
}

void ItemTool::HitEntity(ItemStack& stack) const {
  stack.DamageItem(static_cast<int16_t>(UseOf(_kind).hitWear));
}

bool ItemTool::IsSword(const ItemStack* stack) {
  // A null stack or an unknown id reaches the cast as null, which yields null and so false.
  const auto* tool = dynamic_cast<const ItemTool*>(stack ? stack->GetItem() : nullptr);
  return tool && tool->_kind == ToolKind::Sword;
}

bool ItemTool::OnItemUse(ItemStack&, Entity& entity, Actor&) const {
  return _kind == ToolKind::Shears && entity.TakeItem(Id());
}

// ---- Soil ----

void ItemTool::OnItemUse(Map& map, ItemStack& stack, const Aim& aim, Actor&) const {
  if (_kind != ToolKind::Hoe) return;
  const auto& hit = aim.hit;
  if (!hit || hit->side != CardinalDirections::Top) return;
  int soil = map.GetBlockData(hit->block).Id();
  if (soil != DIRT_WITH_GRASS_ID && soil != DIRT_ID) return;
  // Tilling costs a hoe 1, apart from the wear in kUses.
  stack.DamageItem(1);
  if (map.SetBlockAndRecompute(BlockData(FARMLAND_ID, 1, 1, 1), hit->block, Announce::Yes))
    map.NotifyBlockChange(hit->InFront());
}
