/*
 * Builds the offers of free coins and starts them. The id picks the kind from a table, and the
 * kind decides which method of FreeCoinsManager runs and how the description is used. Once the
 * manager is satisfied it calls Purchased, which leads back to TakeEffect here. The pay for a
 * video depends on a stored count that TakeEffect raises, so UpdateInfo has to run again before
 * the next one.
 */
#include "store/offers/FreeCoinsItem.h"

#include "core/log/SLogger.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/LanguageWrapper.h"
#include "core/text/Numbers.h"
#include "store/Account.h"
#include "store/JsonUtils.h"
#include "store/offers/FreeCoinsManager.h"

namespace {

using enum FreeCoinsItem::Kind;
// Ids must match exactly. Several sites share one kind, as they differ only in the page that their
// description names.
constexpr std::pair<std::string_view, FreeCoinsItem::Kind> kKinds[] = {
    {"sponsored_video", WatchVideo}, {"twitter_follow", TwitterFollow}, {"twitter_post", TwitterPost},
    {"google_plus", VisitWebSite},   {"community_drven", VisitWebSite}, {"community_kestrune", VisitWebSite},
    {"youtube", VisitWebSite},       {"facebook_like", VisitWebSite},   {"instagram", VisitWebSite},
};

}  // namespace

std::unique_ptr<StoreItem> FreeCoinsItemFactory::GetFreeCoinsItem(StoreItemData data) {
  for (const auto& [id, kind] : kKinds) {
    // The data is moved only after a match, and the loop is left at once, so no later comparison
    // sees an emptied id.
    if (id == data.Id) return std::make_unique<FreeCoinsItem>(std::move(data), kind);
  }
  return nullptr;
}

FreeCoinsItem::FreeCoinsItem(StoreItemData data, Kind kind) : StoreItem(std::move(data)), _kind(kind) {
  // Only a video's description is a table of amounts; the other kinds use theirs as plain text.
  if (kind == WatchVideo) _coinsByVideo = JsonUtils::ParseAdditionalParams(DescriptionFromStoreConfig);
}

std::string FreeCoinsItem::Description() const {
  return _kind == InviteFB ? LanguageWrapper::Get("FREE_COINS_FACEBOOK_INVITE_DESCRIPTION")
                           : DescriptionFromStoreConfig;
}

void FreeCoinsItem::UpdateInfo() try {
  if (_kind != WatchVideo) return;
  // Stops before the last entry of an empty table is read. The handler below logs the error, and
  // PurchasedAmount keeps its value.
  if (_coinsByVideo.Count() == 0) throw MissingArgumentError("description");
  // Widened to 64 bits before adding, so that the sum cannot overflow an int.
  const std::string next = std::to_string(int64_t{OptionsStorage::SponsoredVideoShowCount()} + 1);
  // With [1:100][2:50], no video watched so far looks up "1" and pays 100. After five videos "6"
  // is not in the table, so the last entry applies and pays 50.
  PurchasedAmount = ParseInt(_coinsByVideo.ContainsKey(next) ? _coinsByVideo[next] : _coinsByVideo.All().back().second);
} catch (const ArgumentError&) {
  SLogger::Log(LogComponents::Store, "Problem with parsing additional params for free coins by watching video");
}

std::string FreeCoinsItem::GetInputWndMessage() const {
  return ShowInputWnd() ? LanguageWrapper::Get("Store_CHECK_TWITTER_MESSAGE") : "";
}

void FreeCoinsItem::GetFreeCoins(const std::string& data) const {
  FreeCoinsManager& manager = FreeCoinsManager::Instance();
  // What the player typed goes only to the two Twitter offers. The two Facebook kinds return
  // without starting anything or raising an event.
  switch (_kind) {
    case WatchVideo:
      return manager.WatchVideo(*this);
    case TwitterFollow:
      return manager.FollowOnTwitter(*this, data);
    case TwitterPost:
      return manager.PostOnTwitter(*this, data);
    case VisitWebSite:
      return manager.VisitWebSite(*this);
    case VisitCommunity:
    case GooglePlus:
    case Youtube:
    case Instagram:
      return manager.VisitCommunity(*this);
    case PostFB:
    case InviteFB:
      return;
  }
}

void FreeCoinsItem::TakeEffect(Account& account, bool isRestored) const {
  if (!isRestored) account.AddCoins(PurchasedAmount);
  // The count goes up for a restored purchase too, although that pays no coins.
  if (_kind == WatchVideo) OptionsStorage::SponsoredVideoShowCount.Set(OptionsStorage::SponsoredVideoShowCount() + 1);
}
