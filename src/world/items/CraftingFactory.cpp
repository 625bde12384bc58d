#include "world/items/CraftingFactory.h"

#include <algorithm>
#include <iterator>

#include "core/text/LanguageWrapper.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Actor.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

using namespace BlockSet;

constexpr bool Hand = false, Bench = true;
constexpr CraftGroup Blocks = CraftGroup::Block, Tools = CraftGroup::Tool, Armour = CraftGroup::Armor,
                     Items = CraftGroup::Item;

// clang-format off
constexpr Recipe kRecipes[] = {
  // where, tab, result and its count, ingredients and their counts
  {Hand,  Tools,  {STICK_ID, 4},          {{WOODEN_PLANKS_ID, 2}}},
  {Hand,  Tools,  {TORCH_ID, 4},          {{STICK_ID, 1}, {Coal, 1}}},
  {Hand,  Tools,  {FlintAndSteel, 1},     {{IRON_INGOT_ID, 1}, {Flint, 1}}},
  {Hand,  Tools,  {Flint, 1},             {{GRAVEL_ID, 10}}},
  {Bench, Tools,  {BowId, 1},             {{STICK_ID, 3}, {Silk, 3}}},
  {Bench, Tools,  {ArrowId, 4},           {{Flint, 1}, {STICK_ID, 1}, {Feather, 1}}},
  {Bench, Tools,  {WOOD_SHOVEL_ID, 1},    {{WOODEN_PLANKS_ID, 1}, {STICK_ID, 2}}},
  {Bench, Tools,  {WOOD_AXE_ID, 1},       {{WOODEN_PLANKS_ID, 3}, {STICK_ID, 2}}},
  {Bench, Tools,  {WOOD_PICK_ID, 1},      {{WOODEN_PLANKS_ID, 3}, {STICK_ID, 2}}},
  {Bench, Tools,  {WOOD_SWORD_ID, 1},     {{WOODEN_PLANKS_ID, 2}, {STICK_ID, 2}}},
  {Bench, Tools,  {WoodHoe, 1},           {{WOODEN_PLANKS_ID, 2}, {STICK_ID, 2}}},
  {Bench, Tools,  {STONE_SHOVEL_ID, 1},   {{COBBLE_ID, 1}, {STICK_ID, 2}}},
  {Bench, Tools,  {STONE_AXE_ID, 1},      {{COBBLE_ID, 3}, {STICK_ID, 2}}},
  {Bench, Tools,  {STONE_PICK_ID, 1},     {{COBBLE_ID, 3}, {STICK_ID, 2}}},
  {Bench, Tools,  {STONE_SWORD_ID, 1},    {{COBBLE_ID, 2}, {STICK_ID, 2}}},
  {Bench, Tools,  {StoneHoe, 1},          {{COBBLE_ID, 2}, {STICK_ID, 2}}},
  {Bench, Tools,  {IRON_SHOVEL_ID, 1},    {{IRON_INGOT_ID, 1}, {STICK_ID, 2}}},
  {Bench, Tools,  {IRON_AXE_ID, 1},       {{IRON_INGOT_ID, 3}, {STICK_ID, 2}}},
  {Bench, Tools,  {IRON_PICK_ID, 1},      {{IRON_INGOT_ID, 3}, {STICK_ID, 2}}},
  {Bench, Tools,  {IRON_SWORD_ID, 1},     {{IRON_INGOT_ID, 2}, {STICK_ID, 2}}},
  {Bench, Tools,  {IronHoe, 1},           {{IRON_INGOT_ID, 2}, {STICK_ID, 2}}},
  {Bench, Tools,  {GOLD_SHOVEL_ID, 1},    {{GOLD_INGOT_ID, 1}, {STICK_ID, 2}}},
  {Bench, Tools,  {GOLD_AXE_ID, 1},       {{GOLD_INGOT_ID, 3}, {STICK_ID, 2}}},
  {Bench, Tools,  {GOLD_PICK_ID, 1},      {{GOLD_INGOT_ID, 3}, {STICK_ID, 2}}},
  {Bench, Tools,  {GOLD_SWORD_ID, 1},     {{GOLD_INGOT_ID, 2}, {STICK_ID, 2}}},
  {Bench, Tools,  {GoldHoe, 1},           {{GOLD_INGOT_ID, 2}, {STICK_ID, 2}}},
  {Bench, Tools,  {DIAMOND_SHOVEL_ID, 1}, {{DIAMOND_INGOT_ID, 1}, {STICK_ID, 2}}},
  {Bench, Tools,  {DIAMOND_AXE_ID, 1},    {{DIAMOND_INGOT_ID, 3}, {STICK_ID, 2}}},
  {Bench, Tools,  {DIAMOND_PICK_ID, 1},   {{DIAMOND_INGOT_ID, 3}, {STICK_ID, 2}}},
  {Bench, Tools,  {DIAMOND_SWORD_ID, 1},  {{DIAMOND_INGOT_ID, 2}, {STICK_ID, 2}}},
  {Bench, Tools,  {DiamondHoe, 1},        {{DIAMOND_INGOT_ID, 2}, {STICK_ID, 2}}},
  {Bench, Tools,  {SHEARS_ID, 1},         {{IRON_INGOT_ID, 2}}},
  {Hand,  Blocks, {WOODEN_PLANKS_ID, 4},  {{WOOD_ID, 1}}},
  {Hand,  Blocks, {WORK_BENCH_ID, 1},     {{WOODEN_PLANKS_ID, 4}}},
  {Hand,  Items,  {DIAMOND_INGOT_ID, 9},  {{DIAMOND_BLOCK_ID, 1}}},
  {Hand,  Items,  {IRON_INGOT_ID, 9},     {{IRON_BLOCK_ID, 1}}},
  {Hand,  Items,  {GOLD_INGOT_ID, 9},     {{GOLD_BLOCK_ID, 1}}},
  {Bench, Blocks, {CHEST_ID, 1},          {{WOODEN_PLANKS_ID, 8}}},
  {Bench, Blocks, {FURNACE_ID, 1},        {{COBBLE_ID, 8}}},
  {Bench, Blocks, {BedItem, 1},           {{WOODEN_PLANKS_ID, 3}, {WOOL_ID, 3}}},
  {Bench, Blocks, {WoodDoorItem, 1},      {{WOODEN_PLANKS_ID, 6}}},
  {Bench, Blocks, {IronDoorItem, 1},      {{IRON_INGOT_ID, 6}}},
  {Bench, Blocks, {CellDoorItem, 1},      {{IRON_INGOT_ID, 6}}},
  {Bench, Blocks, {WoodenTrapDoorId, 2},  {{WOODEN_PLANKS_ID, 6}}},
  {Bench, Blocks, {IronTrapDoorId, 1},    {{IRON_INGOT_ID, 4}}},
  {Bench, Blocks, {FenceItem, 3},         {{WOODEN_PLANKS_ID, 4}, {STICK_ID, 2}}},
  {Bench, Blocks, {FenceGateItem, 3},     {{WOODEN_PLANKS_ID, 2}, {STICK_ID, 4}}},
  {Bench, Blocks, {LADDER_ID, 3},         {{STICK_ID, 7}}},
  {Bench, Blocks, {WOOL_ID, 1},           {{Silk, 4}}},
  {Bench, Blocks, {PumpkinLantern, 1},    {{PUMPKIN_ID, 1}, {TORCH_ID, 1}}},
  {Bench, Blocks, {SAND_STONE_ID, 1},     {{SAND_ID, 4}}},
  {Bench, Items,  {DIAMOND_BLOCK_ID, 1},  {{DIAMOND_INGOT_ID, 9}}},
  {Bench, Items,  {GOLD_BLOCK_ID, 1},     {{GOLD_INGOT_ID, 9}}},
  {Bench, Items,  {IRON_BLOCK_ID, 1},     {{IRON_INGOT_ID, 9}}},
  {Bench, Items,  {BucketEmpty, 1},       {{IRON_INGOT_ID, 3}}},
  {Bench, Items,  {Bale, 1},              {{Wheat, 9}}},
  {Bench, Items,  {Wheat, 9},             {{Bale, 1}}},
  {Bench, Items,  {Bowl, 4},              {{WOODEN_PLANKS_ID, 3}}},
  {Bench, Items,  {BeetrootSoup, 1},      {{Beetroot, 6}, {Bowl, 1}}},
  {Bench, Items,  {Cookie, 8},            {{CocoaBeans, 1}, {Wheat, 2}}},
  {Bench, Items,  {PumpkinPie, 1},        {{PUMPKIN_ID, 1}, {Sugar, 1}, {Egg, 1}}},
  {Bench, Items,  {RabbitStew, 1},        {{CookedRabbit, 1}, {Carrot, 1}, {CookedPotato, 1}}},
  {Bench, Items,  {Bread, 1},             {{Wheat, 3}}},
  {Bench, Blocks, {TNT_ID, 1},            {{Gunpowder, 5}, {SAND_ID, 4}}},
  {Bench, Items,  {SignItemId, 3},        {{WOODEN_PLANKS_ID, 6}, {STICK_ID, 1}}},
  {Bench, Armour, {LeatherHelmet, 1},     {{Leather, 5}}},
  {Bench, Armour, {LeatherChestPlate, 1}, {{Leather, 8}}},
  {Bench, Armour, {LeatherLeggins, 1},    {{Leather, 6}}},
  {Bench, Armour, {LeatherBoots, 1},      {{Leather, 4}}},
  {Bench, Armour, {GoldHelmet, 1},        {{GOLD_INGOT_ID, 5}}},
  {Bench, Armour, {GoldChestPlate, 1},    {{GOLD_INGOT_ID, 8}}},
  {Bench, Armour, {GoldLeggins, 1},       {{GOLD_INGOT_ID, 6}}},
  {Bench, Armour, {GoldBoots, 1},         {{GOLD_INGOT_ID, 4}}},
  {Bench, Armour, {IronHelmet, 1},        {{IRON_INGOT_ID, 5}}},
  {Bench, Armour, {IronChestPlate, 1},    {{IRON_INGOT_ID, 8}}},
  {Bench, Armour, {IronLeggins, 1},       {{IRON_INGOT_ID, 6}}},
  {Bench, Armour, {IronBoots, 1},         {{IRON_INGOT_ID, 4}}},
  {Bench, Armour, {DiamondHelmet, 1},     {{DIAMOND_INGOT_ID, 5}}},
  {Bench, Armour, {DiamondChestPlate, 1}, {{DIAMOND_INGOT_ID, 8}}},
  {Bench, Armour, {DiamondLeggins, 1},    {{DIAMOND_INGOT_ID, 6}}},
  {Bench, Armour, {DiamondBoots, 1},      {{DIAMOND_INGOT_ID, 4}}},
};
// clang-format on

std::vector<const Recipe*> Choose(bool atWorkbench) {
  std::vector<const Recipe*> recipes;
  for (const Recipe& recipe : kRecipes) {
    if (atWorkbench || !recipe.isWorkBenchNeeded) recipes.push_back(&recipe);
  }
  return recipes;
}

}  // namespace

std::span<const Portion> Recipe::Components() const {
  auto isUnused = [](Portion part) { return part.count == 0; };
  return {std::begin(ingredients), std::find_if(std::begin(ingredients), std::end(ingredients), isUnused)};
}

ItemStack Recipe::CraftingResult() const {
  const Item* item = ItemSet::Find(result.id);
  return item ? ItemStack(*item, result.count) : ItemStack(result.id, result.count);
}

std::string Recipe::Description() const {
  return LanguageWrapper::Get("CraftRecipe_" + std::to_string(result.id));
}

bool Recipe::CanBeCrafted(const IPlayerInventory& inventory) const {
  auto components = Components();
  return std::all_of(components.begin(), components.end(),
                     [&](Portion part) { return inventory.GetItemCount(part.id, 0) >= part.count; });
}

std::vector<ItemStack> Recipe::GetShortageRsources(const IPlayerInventory& inventory) const {
  std::vector<ItemStack> missing;
  for (Portion part : Components()) {
    int count = part.count - inventory.GetItemCount(part.id, 0);
    if (count > 0) missing.emplace_back(part.id, static_cast<uint8_t>(count));
  }
  return missing;
}

std::vector<const Recipe*> CraftingFactory::AllRecipes() {
  return Choose(true);
}

std::vector<const Recipe*> CraftingFactory::SimpleRecipes() {
  return Choose(false);
}

ItemStack CraftingFactory::DoCraft(const Recipe& recipe, IPlayerInventory& inventory) {
  ItemStack result = recipe.CraftingResult();
  if (!recipe.CanBeCrafted(inventory) || !inventory.CanPutToInventory(result)) {
    result.SetStackSize(0);
    return result;
  }
  inventory.AddItemStackToInventory(result);
  for (Portion part : recipe.Components()) inventory.DecreaseStackSize(ItemStack(part.id, part.count));
  inventory.CheckInventoryItems();
  return result;
}
