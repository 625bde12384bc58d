/*
 * Holds what the kinds of store items share: their ids for the till and for analytics, price
 * rounding, the bonus percentage and the common path of a purchase. A new purchase is reported and
 * heard first, then control passes to the TakeEffect of the kind. Texts are looked up under terms
 * built from the item's id.
 */
#include "store/items/StoreItem.h"

#include <algorithm>
#include <cmath>

#include "core/Audio.h"
#include "core/settings/BuildSettings.h"
#include "core/text/LanguageWrapper.h"
#include "core/text/ReplaceAll.h"
#include "services/reports/AnalyticsWrapper.h"

namespace {

// Rows are found by the number of the StoreItemType, so a type added to the enum needs a row at
// the same position here.
struct InAnalytics {
  const char *type, *idPrefix;
};
// By StoreItemType.
constexpr InAnalytics kInAnalytics[] = {
    {"Coins", ""},
    {"GetFreeCoins", ""},
    {"FreeCoinsItem", "FREE_COINS_"},
    {"Skin", "SKIN_"},
    {"SkinPack", "SKIN_PACK_"},
    {"Item", ""},
    {"Resources", "RESOURCES_"},
    {"RemoveAds", ""},
    {"Compass", ""},
    {"Resurrections", ""},
    {"None", ""},
};

}  // namespace

bool StoreItem::IsGameMarketItem() const {
  return Type != StoreItemType::Coins && Type != StoreItemType::None && !IsFreeCoinsItem();
}

std::string StoreItem::InAppId() const {
  return Type == StoreItemType::Coins ? std::string(BuildSettings::BundleId) + "." + Id : "";
}

std::string StoreItem::AnalyticsId() const {
  // A Skin with the id "red fox" becomes "SKIN_red_fox".
  return kInAnalytics[static_cast<size_t>(Type)].idPrefix + ReplaceAll(Id, " ", "_");
}

float StoreItem::RoundedPrice() const {
  return std::floor(Price + 0.5f);
}

void StoreItem::Purchased(Account& account, bool isRestored) const {
  // This item is only a tile in the store, so it is neither reported nor given an effect.
  if (Type == StoreItemType::GetFreeCoins) return;
  if (!isRestored) {
    AnalyticsWrapper::LogEventWithParameters(
        "Shop", {{"Purchase_Item", AnalyticsId()}, {"Type", kInAnalytics[static_cast<size_t>(Type)].type}});
    Audio::PlayCoinsPurchase();
  }
  TakeEffect(account, isRestored);
}

void StoreItem::CalculateFreeCoinsPercent(float ratio) {
  constexpr float kLargest = 1e9f;  // fits an int
  if (Type != StoreItemType::Coins && Type != StoreItemType::Resources) return;
  const float expected = RoundedPrice() * ratio, extra = static_cast<float>(PurchasedAmount) - expected;
  // With a ratio of 0.5, a pack of 60 for 100 is expected to hold 50; the extra 10 make 20
  // percent. Without an extra the former percentage stays. The cap comes before the cast because a
  // float too large for an int has no defined result.
  if (expected > 0 && extra > 0) DiscountPercent = static_cast<int>(std::min(extra / expected * 100, kLargest));
}

std::string StoreItem::TextOfId(const char* prefix, const char* suffix) const {
  std::string id = Id;
  for (char& letter : id) {
    if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(letter - 'a' + 'A');
  }
  return LanguageWrapper::Get(prefix + id + suffix);
}

std::string StoreItem::WithAmount(std::string_view text) const {
  return ReplaceAll(text, "[X]", std::to_string(PurchasedAmount));
}
