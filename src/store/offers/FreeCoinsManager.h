// Runs the offers of free coins: shows the video or opens the page, waits for the player to come back, checks what can
// be checked, and pays.
//
//   Listen(FreeCoinsManager::Instance().CoinsGained, [this](const FreeCoinsItem&) { ListOffers(); });
//   offer.GetFreeCoins(typedName);
//
// Starting an offer ends the wait for the one before; a check that already runs goes on, also across scenes, and pays
// its own offer. No failure changes the wallet. Main thread only.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"
#include "store/offers/FreeCoinsItem.h"
#include "store/offers/OfferChecks.h"

enum class CoinsGainFailedReason {
  FBFailed,
  NoRewardedAds,
  CheckTweetProblem,
  CheckTwitterFollowProblem,
  ProblemToVisitWebSite,
  RewardedDidNotFinish
};

class FreeCoinsManager : public Component {
 public:
  // Made on first use; it outlives scenes and ends with the engine.
  static FreeCoinsManager& Instance();
  explicit FreeCoinsManager(Account& account) : _account(account) {}

  // ---- Each ends with one of the two events, possibly inside the call ----
  void WatchVideo(const FreeCoinsItem& item);
  void VisitWebSite(const FreeCoinsItem& item);
  void FollowOnTwitter(const FreeCoinsItem& item, const std::string& twitterId);
  void PostOnTwitter(const FreeCoinsItem& item, const std::string& twitterId);
  void VisitCommunity(const FreeCoinsItem& item);  // pays unchecked, then opens the page
  // Pays, unless the wallet already holds the offer.
  void Purchase(const FreeCoinsItem& item);

  Event<const FreeCoinsItem&> CoinsGained;
  Event<CoinsGainFailedReason> CoinsGainFailed;

  // The visit, follow or post that was started last, until it has paid: the one to try again.
  const FreeCoinsItem* CurrentItem() const { return _currentItem; }

  void OnDestroyed() override { _waiting.End(); }

 private:
  using Check = std::function<Routine(OfferChecks::Verdict)>;
  void OpenAndCheck(const FreeCoinsItem& item, const std::string& page, const Check& check,
                    CoinsGainFailedReason failure);
  void Fail(CoinsGainFailedReason reason);

  Account& _account;
  const FreeCoinsItem* _currentItem = nullptr;
  Subscription _waiting;  // for the video's end, or the player's return
};
