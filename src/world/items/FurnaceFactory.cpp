#include "world/items/FurnaceFactory.h"

#include "core/text/LanguageWrapper.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"

using namespace BlockSet;

namespace {

struct Smelting {
  uint8_t source, result;
};
constexpr Smelting kSmeltings[] = {
    {IRON_ORE_ID, IRON_INGOT_ID},
    {GOLD_ORE_ID, GOLD_INGOT_ID},
    {DIAMOND_ORE_ID, DIAMOND_INGOT_ID},
    {SAND_ID, GLASS_ID},
    {WOOD_ID, Coal},
    {COAL_ORE_ID, Coal},
    {COBBLE_ID, STONE_ID},
    {RAW_BEEF_ID, STEAK_ID},
    {RAW_PORKCHOP_ID, COOKED_PORKCHOP_ID},
    {RawChicken, CookedChicken},
    {Potato, CookedPotato},
    {RawRabbit, CookedRabbit},
    {ClownFish, CookedClownFish},
    {RawMutton, CookedMutton},
};

}  // namespace

int FurnaceFactory::GetSmeltedId(const ItemStack* source) {
  for (Smelting smelting : kSmeltings) {
    if (source && source->ItemId() == smelting.source) return smelting.result;
  }
  return kNoItem;
}

SharedStack FurnaceFactory::GetSmeltingResult(const ItemStack* source) {
  int id = GetSmeltedId(source);
  return id == kNoItem ? nullptr : std::make_shared<ItemStack>(static_cast<uint8_t>(id));
}

bool FurnaceFactory::ItemIsSource(const ItemStack* stack) {
  return GetSmeltedId(stack) != kNoItem;
}

std::string FurnaceFactory::GetDescriptionRecipe(int resultItemId) {
  for (Smelting smelting : kSmeltings) {
    if (smelting.result == resultItemId) return LanguageWrapper::Get("FurnaceRecipe_" + std::to_string(resultItemId));
  }
  return "";
}

int FurnaceFactory::GetItemBurnTime(const ItemStack* fuel) {
  const Item* item = fuel ? fuel->GetItem() : nullptr;
  if (!item) return 0;
  if (item->IsBlock() && BlockSet::Get(item->Id()).Material() == BlockMaterial::Wood) return 300;
  if (item->Tool() == &ToolMaterial::Wood) return 200;
  if (item->Id() == STICK_ID) return 100;
  return item->Id() == Coal ? 1600 : 0;
}

bool FurnaceFactory::ItemIsFuel(const ItemStack* stack) {
  return GetItemBurnTime(stack) > 0;
}
