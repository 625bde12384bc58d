/*
 * Gives the kinds of store items their texts and their effects on the account. Names come from a
 * language term, from the id or from the price list, depending on the kind. The effects run at the
 * end of StoreItem::Purchased, which passes on whether the purchase is restored. Resource packs do
 * the most work: the id decides which item they hold, and the amount is handed out in stacks.
 */
#include "store/items/StoreItems.h"

#include <algorithm>

#include "core/text/LanguageWrapper.h"
#include "core/text/StringUtils.h"
#include "store/Account.h"
#include "world/blocks/BlockIds.h"
#include "world/items/ItemStack.h"

namespace {

constexpr std::string_view kGoldKey = "gold";
// The order matters, because the first word found wins: an id such as "diamond_and_gold" counts as
// gold.
constexpr std::pair<std::string_view, uint8_t> kResources[] = {
    {kGoldKey, BlockSet::GOLD_INGOT_ID}, {"diamond", BlockSet::DIAMOND_INGOT_ID}, {"saddle", BlockSet::Saddle}};

std::string WithAmount(std::string text, int amount) {
  constexpr std::string_view kMark = "[X]";
  // Each mark is replaced: "[X] of [X]" with 5 becomes "5 of 5". The search resumes at the
  // inserted number, which cannot contain the mark, so the loop ends.
  for (size_t at = 0; (at = text.find(kMark, at)) != text.npos;) text.replace(at, kMark.size(), std::to_string(amount));
  return text;
}

}  // namespace

// ---- Coins ----

std::string CoinsStoreItem::Name() const {
  return std::to_string(PurchasedAmount) + " " + LanguageWrapper::Get("Store_COINS");
}
void CoinsStoreItem::TakeEffect(Account& account, bool) const {
  account.AddCoins(PurchasedAmount);
}

std::string GetFreeCoins::Name() const {
  return LanguageWrapper::Get("Store_GET_FREE_COINS");
}

// ---- Skins ----

std::string SkinStoreItem::Name() const {
  return Id;
}
void SkinStoreItem::TakeEffect(Account& account, bool isRestored) const {
  // A restored skin is not unlocked here; only a new purchase does that.
  if (!isRestored) account.UnlockSkin(Id);
}

std::string SkinPackStoreItem::Name() const {
  return NameFromStoreConfig;
}
std::string SkinPackStoreItem::Description() const {
  return LanguageWrapper::Get("SKIN_SKINPACK");
}
// Unlike a single skin, a pack is unlocked for restored purchases as well.
void SkinPackStoreItem::TakeEffect(Account& account, bool) const {
  account.UnlockSkinPack(Id);
}

// ---- Resources ----

std::string ResourcesStoreItem::Name() const {
  return WithAmount(TextOfId("RESOURCES_"), PurchasedAmount);
}
std::string ResourcesStoreItem::Description() const {
  // Only packs with gold in their id have a description; the others return an empty text.
  return StringUtils::ToLower(Id).find(kGoldKey) != Id.npos ? TextOfId("RESOURCES_", "_DESCRIPTION") : "";
}
uint8_t ResourcesStoreItem::GetResourceType() const {
  for (const auto& [word, item] : kResources) {
    if (Id.find(word) != Id.npos) return item;
  }
  // No word matched; TakeEffect then gives nothing, and no bonus is worked out for the pack.
  return 0;
}
void ResourcesStoreItem::TakeEffect(Account& account, bool) const {
  const uint8_t item = GetResourceType();
  if (item == 0) return;
  const int most = ItemStack(item).MaxStackSize();
  // If a stack holds 64, an amount of 150 goes out as 64, 64 and 22. The smaller of the rest and a
  // full stack is taken before the cast to a byte. An amount of 0 or less gives nothing.
  for (int left = PurchasedAmount; left > 0; left -= most) {
    account.OnResourcePurchased(ItemStack(item, static_cast<uint8_t>(std::min(left, most))));
  }
}

// ---- Comforts ----

std::string RemoveAdsStoreItem::Name() const {
  return LanguageWrapper::Get("Store_RemoveAds");
}
std::string RemoveAdsStoreItem::Description() const {
  return LanguageWrapper::Get("Store_RemoveAds_DESCRIPTION");
}
// The flag for restored purchases is ignored, so restoring also removes the ads.
void RemoveAdsStoreItem::TakeEffect(Account& account, bool) const {
  account.RemoveAds();
}

std::string CompassStoreItem::Name() const {
  return LanguageWrapper::Get("Store_COMPASS");
}
std::string CompassStoreItem::Description() const {
  return LanguageWrapper::Get("Store_COMPASS_DESCRIPTION");
}
// Restoring unlocks the compass in the same way as buying it.
void CompassStoreItem::TakeEffect(Account& account, bool) const {
  account.UnlockCompass();
}

std::string ResurrectionsStoreItem::Name() const {
  return WithAmount(LanguageWrapper::Get("Store_Resurrections"), PurchasedAmount);
}
std::string ResurrectionsStoreItem::Description() const {
  return LanguageWrapper::Get("Store_Resurrections_DESCRIPTION");
}
void ResurrectionsStoreItem::TakeEffect(Account& account, bool) const {
  account.AddResurrections(PurchasedAmount);
}
