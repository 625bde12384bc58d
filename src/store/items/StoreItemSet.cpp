/*
 * Loads the price list and answers questions about it. A download that fails in any way falls back
 * to the list from PriceListFile, and both texts go through ParseItems, which swaps in a new set
 * only once it is complete. Bonuses of gold and diamond packs are set while parsing; those of coin
 * packs need a separate call after loading. The vector owns the items, and the map by id only
 * points to them.
 */
#include "store/items/StoreItemSet.h"

#include <algorithm>
#include <cmath>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "engine/web/Web.h"
#include "store/Account.h"
#include "store/items/PriceListFile.h"
#include "store/items/ResourcesStoreItem.h"
#include "store/items/StoreItemFactory.h"
#include "world/blocks/BlockIds.h"

namespace {

// One with another id would be paid and not known again, and a price below 0 would pay the buyer.
bool IsForSale(const StoreItem& item) {
  return Account::CanKeep(item.Id) && item.Price >= 0;
}

WebTransfer RequestPriceList() {
  const std::string address =
      Constants::AdsServerURL() + "/trnw/purchases-" + std::string(BuildSettings::BundleId) + ".txt";
  SLogger::Log(LogComponents::Store, "Start downloading Market config " + address);
  return WebTransfer({.address = address, .timeoutSeconds = 5, .maxBytes = 4 << 20});
}

// The list must not be empty, since the result of the search is dereferenced; callers return early
// in that case. Of equally small packs the first one counts.
const StoreItem& Smallest(const std::vector<StoreItem*>& packs) {
  return **std::min_element(packs.begin(), packs.end(),
                            [](StoreItem* a, StoreItem* b) { return a->PurchasedAmount < b->PurchasedAmount; });
}

}  // namespace

// ---- Loading ----

Routine StoreItemSet::DownloadMarket() {
  try {
    const WebTransfer transfer = RequestPriceList();
    co_await EndOf(transfer);
    const WebAnswer& answer = transfer.Answer();
    // Parsing comes before saving, so a text that yields no items never overwrites the stored
    // list.
    if (answer.HasSucceeded() && ParseItems(answer.Text())) {
      PriceListFile::RewritePriceList(answer.Text());
      co_return;
    }
  } catch (const ArgumentError& error) {
    SLogger::LogError(LogComponents::Store, error.what());
  }
  // Reached after a failed transfer, an unusable text or a caught error alike.
  SLogger::Log(LogComponents::Store, "ERROR DOWNLOADING MARKET");
  InitDefaultItems();
}

void StoreItemSet::InitDefaultItems() {
  SLogger::Log(LogComponents::Store, "InitDefaultItems");
  ParseItems(PriceListFile::LoadPriceList());
}

bool StoreItemSet::ParseItems(std::string_view text) try {
  SLogger::Log(LogComponents::Store, "Parse");
  // Filled apart from the present set, so an error halfway leaves that one untouched. The final
  // move destroys the old items, and with them what earlier GetItem pointers referred to.
  StoreItemSet parsed;
  for (const JsonUtils::Block& block : JsonUtils::ParsePurchasesList(text)) {
    auto item = StoreItemFactory::GetStoreItem(block);
    // An unknown or unsellable item is skipped and the rest of the list still counts, whereas an
    // ArgumentError rejects the whole text.
    if (item && IsForSale(*item)) parsed.Add(std::move(item));
  }
  if (!parsed.Initialized()) return false;
  parsed.CalculateResourceDiscount(BlockSet::GOLD_INGOT_ID);
  parsed.CalculateResourceDiscount(BlockSet::DIAMOND_INGOT_ID);
  *this = std::move(parsed);
  return true;
} catch (const ArgumentError& error) {
  SLogger::LogError(LogComponents::Store, std::string("The price list is faulty: ") + error.what());
  return false;
}

void StoreItemSet::Add(std::unique_ptr<StoreItem> item) {
  _types.set(static_cast<size_t>(item->Type));
  // The key is a view of the item's own Id, which therefore must not change later. The item stays
  // at its place on the heap when its pointer moves into the vector. For a repeated id nothing is
  // inserted, and the new item is freed on return.
  if (_byId.emplace(item->Id, item.get()).second) _items.push_back(std::move(item));
}

// ---- Items ----

StoreItem* StoreItemSet::GetItem(std::string_view id) const {
  const auto found = _byId.find(id);
  return found == _byId.end() ? nullptr : found->second;
}

StoreItem* StoreItemSet::GetCoinsItem(std::string_view inAppId) const {
  for (const auto& item : _items) {
    if (item->Type == StoreItemType::Coins && item->InAppId() == inAppId) return item.get();
  }
  return nullptr;
}

// ---- Bonuses: the smallest pack sets the rate ----

void StoreItemSet::CalculateResourceDiscount(uint8_t resource) {
  std::vector<StoreItem*> packs;
  for (const auto& item : _items) {
    auto* pack = dynamic_cast<ResourcesStoreItem*>(item.get());
    if (pack && pack->GetResourceType() == resource) packs.push_back(pack);
  }
  if (packs.empty()) return;
  const StoreItem& base = Smallest(packs);
  // A free pack sets no rate, and its price could not be a divisor.
  if (base.Price <= 0) return;
  // If the smallest pack holds 10 for a price of 20, the rate is 0.5.
  for (StoreItem* pack : packs) pack->CalculateFreeCoinsPercent(static_cast<float>(base.PurchasedAmount) / base.Price);
}

void StoreItemSet::CalcucalteCoinsDiscount() {
  std::vector<StoreItem*> packs;
  for (const auto& item : _items) {
    // A price below 0.5 rounds to 0; leaving such packs out keeps the divisor below at 1 or more.
    if (item->Type == StoreItemType::Coins && item->RoundedPrice() >= 1 && item->PurchasedAmount >= 1) {
      packs.push_back(item.get());
    }
  }
  if (packs.empty()) return;
  const StoreItem& base = Smallest(packs);
  // If the smallest pack has 250 coins for 2.99, the rate is 250 / 3 rounded down, 83. A pack of
  // 1000 for 9.99 is then expected to hold 830, and its 170 extra coins show as 20 percent.
  const double ratio = std::floor(base.PurchasedAmount / static_cast<double>(base.RoundedPrice()));
  for (StoreItem* pack : packs) pack->CalculateFreeCoinsPercent(static_cast<float>(ratio));
}
