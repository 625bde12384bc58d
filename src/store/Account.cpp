// The wallet as the server keeps it:
//   {
//   Coins: 120,
//   MarketOperationVersion: 7,
//   Resurrections: 5,
//   PurchaseId: compass,      a line for each, and one with an empty id when there is none
//   }
#include "store/Account.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <optional>

#include "core/log/SLogger.h"
#include "core/settings/OptionsStorage.h"
#include "services/ads/AdsManager.h"
#include "skins/SkinPackSet.h"
#include "store/JsonUtils.h"
#include "store/items/StoreItemSet.h"

namespace {

constexpr int kMost = std::numeric_limits<int>::max();

int Saturated(int64_t count) {
  return static_cast<int>(std::clamp<int64_t>(count, 0, kMost));
}

// An empty text is one empty id.
std::vector<std::string_view> IdsOf(std::string_view purchases) {
  std::vector<std::string_view> ids;
  for (size_t end = 0; end != purchases.npos; purchases.remove_prefix(end + 1)) {
    end = purchases.find('&');
    ids.push_back(purchases.substr(0, end));
  }
  return ids;
}

struct ServerCopy {
  int version, coins, resurrections;
  std::string purchases;
};

std::optional<ServerCopy> ReadServerCopy(std::string_view text) try {
  using JsonUtils::NumberOf;
  const JsonUtils::Block values = JsonUtils::ParseSavedPurchases(text);
  ServerCopy copy{NumberOf(values, "MarketOperationVersion"), NumberOf(values, "Coins"),
                  NumberOf(values, "Resurrections"), JsonUtils::TextOf(values, "PurchaseId")};
  if (copy.coins < 0 || copy.resurrections < 0) throw ArgumentOutOfRangeError("text", "A count is below 0");
  return copy;
} catch (const ArgumentError& error) {
  SLogger::LogError(LogComponents::Store, std::string("The server's wallet is faulty: ") + error.what());
  return std::nullopt;
}

}  // namespace

Account::Account(const StoreItemSet& priceList, SkinPackSet& skins) : _priceList(priceList), _skins(skins) {
  _skins.Reset();
  SetCoins(Saturated(Coins()));
  ReadPurchases();
}

// ---- Coins and resurrections ----

int Account::Coins() const {
  return OptionsStorage::Coins();
}

void Account::SetCoins(int coins) {
  if (coins < 0) throw ArgumentOutOfRangeError("coins", "Coins value can`t be < 0");
  OptionsStorage::Coins.Set(coins);
  CoinsValueChanged.Raise(coins);
}

void Account::AddCoins(int64_t coins) {
  SetCoins(Saturated(Coins() + coins));
}

int Account::Resurrections() const {
  return OptionsStorage::Resurrections();
}

void Account::AddResurrections(int count) {
  OptionsStorage::Resurrections.Set(Saturated(int64_t{Resurrections()} + count));
}

bool Account::ResurrectPlayer() {
  if (Resurrections() <= 0) return false;
  AddResurrections(-1);
  CountOperation();
  return true;
}

// ---- Purchases ----

void Account::ReadPurchases() {
  _purchases.clear();
  for (std::string_view id : IdsOf(OptionsStorage::Purchases())) {
    if (!id.empty()) _purchases.emplace(id);
  }
  UnlockBoughtSkins();
}

void Account::UnlockBoughtSkins() {
  for (SkinPack& pack : _skins.AllSkinPacks()) {
    for (Skin& skin : pack.Skins) {
      if (!skin.IsUnlocked && IsItemAlreadyBought(skin.Id)) skin.IsUnlocked = skin.IsAvailable = true;
    }
  }
}

void Account::AddPurchase(const std::string& purchaseId, bool autoPersistPurchase) {
  const StoreItem* item = _priceList.GetItem(purchaseId);
  if (item && !item->Consumable && item->Type != StoreItemType::SkinPack && _purchases.insert(purchaseId).second) {
    const std::string& before = OptionsStorage::Purchases();
    OptionsStorage::Purchases.Set(before.empty() ? purchaseId : before + "&" + purchaseId);
    UnlockBoughtSkins();
  }
  CountOperation();
  if (autoPersistPurchase) Persist();
}

bool Account::IsCompassUnlocked() const {
  return OptionsStorage::ShowCompass();
}

void Account::UnlockCompass() {
  OptionsStorage::ShowCompass.Set(true);
  CompassUnlocked.Raise();
}

void Account::RemoveAds() {
  AdsManager::RemoveAds();
  OptionsStorage::ShowAds.Set(false);
  AdsRemoved.Raise();
}

void Account::UnlockSkinPack(const std::string& id) {
  if (SkinPack* pack = _skins.GetSkinPackById(id)) {
    for (Skin& skin : pack->Skins) {
      if (!skin.IsAvailable) continue;
      AddPurchase(skin.Id, false);
      skin.IsUnlocked = true;
    }
    Persist();  // only now: an earlier copy would have paid for all skins and hold some
  }
  SkinPackUnlocked.Raise(id);
}

// ---- The server's copy ----

int Account::MarketOperationVersion() const {
  return OptionsStorage::MarketOperationVersion();
}

void Account::SetMarketOperationVersion(int version) {
  OptionsStorage::MarketOperationVersion.Set(version);
}

void Account::CountOperation() {
  if (MarketOperationVersion() < kMost) SetMarketOperationVersion(MarketOperationVersion() + 1);
}

std::string Account::EncodePurchases() const {
  std::string text = fmt::format("{{\nCoins: {},\nMarketOperationVersion: {},\nResurrections: {},\n", Coins(),
                                 MarketOperationVersion(), Resurrections());
  for (std::string_view id : IdsOf(OptionsStorage::Purchases())) text += fmt::format("PurchaseId: {},\n", id);
  return text + "}";
}

void Account::DecodePurchases(std::string_view text) {
  const std::optional<ServerCopy> copy = text.empty() ? std::nullopt : ReadServerCopy(text);
  const int version = MarketOperationVersion();
  const bool isNewer = copy && copy->version > version;
  if (isNewer) {
    SLogger::Log(LogComponents::Store, fmt::format("Server version  {} Market version: {}", copy->version, version));
    SetMarketOperationVersion(copy->version);
    OptionsStorage::Resurrections.Set(copy->resurrections);
    OptionsStorage::Purchases.Set(copy->purchases);
    ReadPurchases();
    SetCoins(copy->coins);  // last: its listeners see the whole copy
  } else if (copy) {
    SLogger::Log(LogComponents::Store, fmt::format("Persist MarketOperationVersion:{}", version));
    Persist();
  }
  PurchasesRestored.Raise(isNewer);
}
