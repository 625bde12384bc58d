/*
 * Turns a block of the price list into a store item in two steps: the fields are read into a
 * StoreItemData, then the maker for its type builds the object. One table serves both the lookup
 * of a type by its text and the choice of the maker, so a new kind needs a row there. A type
 * without a row ends as a null pointer.
 */
#include "store/items/StoreItemFactory.h"

#include "core/text/Numbers.h"
#include "store/items/ResourcesStoreItem.h"
#include "store/items/StoreItems.h"
#include "store/offers/FreeCoinsItem.h"

namespace {

// Gives the kinds one common signature, so that a plain function pointer fits into the table.
template <typename Kind>
std::unique_ptr<StoreItem> Make(StoreItemData data) {
  return std::make_unique<Kind>(std::move(data));
}

struct Kind {
  std::string_view text;
  StoreItemType type;
  std::unique_ptr<StoreItem> (*make)(StoreItemData);
};
// clang-format off
constexpr Kind kKinds[] = {
    {"COINS",          StoreItemType::Coins,         Make<CoinsStoreItem>},
    {"GET_FREE_COINS", StoreItemType::GetFreeCoins,  Make<GetFreeCoins>},
    {"FREE_COINS",     StoreItemType::FreeCoinsItem, FreeCoinsItemFactory::GetFreeCoinsItem},
    {"SKIN",           StoreItemType::Skin,          Make<SkinStoreItem>},
    {"SKIN_PACK",      StoreItemType::SkinPack,      Make<SkinPackStoreItem>},
    {"RESOURCES",      StoreItemType::Resources,     Make<ResourcesStoreItem>},
    {"REMOVE_ADS",     StoreItemType::RemoveAds,     Make<RemoveAdsStoreItem>},
    {"COMPASS",        StoreItemType::Compass,       Make<CompassStoreItem>},
    {"RESURRECTIONS",  StoreItemType::Resurrections, Make<ResurrectionsStoreItem>},
};
// clang-format on

}  // namespace

std::unique_ptr<StoreItem> StoreItemFactory::GetStoreItem(const JsonUtils::Block& block) {
  using JsonUtils::NumberOf, JsonUtils::TextOf;
  // The fields must stay in the order in which StoreItemData declares them. A missing price counts
  // as 0, and a block without a consumable entry gives an item that is bought once.
  return CreateItemByType({.Id = TextOf(block, "id"),
                           .NameFromStoreConfig = TextOf(block, "name"),
                           .Price = block.contains("price") ? ParseFloat(TextOf(block, "price")) : 0,
                           .DescriptionFromStoreConfig = TextOf(block, "description"),
                           .Type = GetType(TextOf(block, "type")),
                           .Consumable = block.contains("consumable") && NumberOf(block, "consumable") == 0,
                           .PurchasedAmount = NumberOf(block, "purchased_amount")});
}

StoreItemType StoreItemFactory::GetType(std::string_view text) {
  for (const Kind& kind : kKinds) {
    // The whole text must match, including case: "SKIN_PACK" is not taken for "SKIN".
    if (kind.text == text) return kind.type;
  }
  return StoreItemType::None;
}

std::unique_ptr<StoreItem> StoreItemFactory::CreateItemByType(StoreItemData data) {
  for (const Kind& kind : kKinds) {
    // The maker itself may return null, as the one for free coins does for an unknown id.
    if (kind.type == data.Type) return kind.make(std::move(data));
  }
  return nullptr;
}

const StoreItem& StoreItemFactory::GetFreeCoinStoreItem() {
  // Built on the first call and kept until the program ends, so the reference stays valid when a
  // price list is replaced.
  static const GetFreeCoins item(
      {.Id = "free_coins", .NameFromStoreConfig = "Get free coins", .Type = StoreItemType::GetFreeCoins});
  return item;
}
