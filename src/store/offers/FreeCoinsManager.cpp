/*
 * Carries an offer from its start to payment or failure. A video waits for the ad to be dismissed;
 * a page offer waits until the app is active again and then starts a check, whose verdict pays or
 * fails. Both waits share one subscription, so a new offer replaces the wait of the last. Items
 * are held by reference or pointer and must outlive the wait and the check.
 */
#include "store/offers/FreeCoinsManager.h"

#include "core/Immortal.h"
#include "core/log/SLogger.h"
#include "core/settings/OptionsStorage.h"
#include "engine/scene/SceneObject.h"
#include "services/ads/AdsManager.h"
#include "services/platform/PlatformServices.h"
#include "store/Account.h"

using enum CoinsGainFailedReason;

FreeCoinsManager& FreeCoinsManager::Instance() {
  static Handle<FreeCoinsManager> instance;
  if (!instance) instance = &Immortal::Instance().Object().Add<FreeCoinsManager>(Account::Instance());
  return *instance;
}

void FreeCoinsManager::WatchVideo(const FreeCoinsItem& item) {
  _waiting.End();
  if (!AdsManager::IsRewardedAdCached()) return Fail(NoRewardedAds);
  // Subscribed before the ad is shown, so that even an immediate dismissal is noticed.
  _waiting = AdsManager::RewardedAdDismissed.Subscribe([this, &item](bool finished) {
    // Ended before paying or failing, because a listener of those events may start another offer,
    // whose wait would otherwise be ended here.
    _waiting.End();
    finished ? Purchase(item) : Fail(RewardedDidNotFinish);
  });
  AdsManager::ShowRewardedAd();
}

void FreeCoinsManager::VisitWebSite(const FreeCoinsItem& item) {
  const std::string page = item.Description();
  // The bound check keeps its own copy of the page, since it runs long after this method has
  // returned.
  OpenAndCheck(item, page, std::bind_front(OfferChecks::CheckPage, page), ProblemToVisitWebSite);
}

void FreeCoinsManager::FollowOnTwitter(const FreeCoinsItem& item, const std::string& twitterId) {
  const std::string account = item.Description();
  OpenAndCheck(item, OfferChecks::AccountPage(account), std::bind_front(OfferChecks::CheckFollow, account, twitterId),
               CheckTwitterFollowProblem);
}

void FreeCoinsManager::PostOnTwitter(const FreeCoinsItem& item, const std::string& twitterId) {
  const std::string message = item.Description();
  OpenAndCheck(item, OfferChecks::PostPage(message), std::bind_front(OfferChecks::CheckPost, message, twitterId),
               CheckTweetProblem);
}

void FreeCoinsManager::VisitCommunity(const FreeCoinsItem& item) {
  _waiting.End();
  // Paid directly, without a check, so the offer never becomes the current item.
  Purchase(item);
  PlatformServices::Get().browser->Open(item.Description());
}

void FreeCoinsManager::OpenAndCheck(const FreeCoinsItem& item, const std::string& page, const Check& check,
                                    CoinsGainFailedReason failure) {
  _waiting.End();
  // Set before the address is tested, so that an offer that fails at once can still be tried
  // again.
  _currentItem = &item;
  // No browser would open, so the player would never come back.
  if (!page.starts_with("http://") && !page.starts_with("https://")) return Fail(failure);

  const auto verdict = [this, &item, failure](bool isDone) { isDone ? Purchase(item) : Fail(failure); };
  _waiting = OptionsStorage::ApplicationStateChanged.Subscribe([this, check, verdict](bool isActive) {
    // Leaving the app for the browser is also a change of state; only the return counts.
    if (!isActive) return;
    _waiting.End();
    // Empty when an earlier check of the same offer has paid in the meantime; then nothing is left
    // to check.
    if (_currentItem) Start(check(verdict));
  });
  PlatformServices::Get().browser->Open(page);
}

void FreeCoinsManager::Purchase(const FreeCoinsItem& item) {
  // A consumable offer pays each time. Any other pays once, yet a repeat still raises CoinsGained
  // below.
  if (item.Consumable || !_account.IsItemAlreadyBought(item.Id)) {
    item.Purchased(_account, false);
    _account.AddPurchase(item.Id, true);
  }
  // A late check of an older offer must not clear the one started after it. This comes before the
  // event, so listeners already see the new state.
  if (_currentItem == &item) _currentItem = nullptr;
  CoinsGained.Raise(item);
}

void FreeCoinsManager::Fail(CoinsGainFailedReason reason) {
  // Indexed by the value of the reason, so the names must keep the order of CoinsGainFailedReason.
  constexpr const char* kNames[] = {"FBFailed",
                                    "NoRewardedAds",
                                    "CheckTweetProblem",
                                    "CheckTwitterFollowProblem",
                                    "ProblemToVisitWebSite",
                                    "RewardedDidNotFinish"};
  SLogger::Log(LogComponents::Store, std::string("Some problem ") + kNames[static_cast<size_t>(reason)]);
  CoinsGainFailed.Raise(reason);
}
