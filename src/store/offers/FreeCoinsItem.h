// An offer of the price list by which the player earns coins. Its id chooses the kind, and its description holds what
// that needs:
//   sponsored_video     watch a video         [1:100][2:50]: the coins for the first, and for all from the second on
//   twitter_follow      follow an account     its name
//   twitter_post        post a message        the message, with the link that proves it
//   a site's id         visit a page          its address
#pragma once

#include <memory>
#include <string>

#include "core/containers/IndexedDictionary.h"
#include "store/items/StoreItem.h"

class FreeCoinsItem : public StoreItem {
 public:
  enum class Kind {
    WatchVideo,
    TwitterFollow,
    TwitterPost,
    VisitWebSite,
    // No id makes these.
    VisitCommunity,
    GooglePlus,
    Youtube,
    Instagram,
    PostFB,
    InviteFB,
  };
  FreeCoinsItem(StoreItemData data, Kind kind);

  std::string Name() const override { return TextOfId("FREE_COINS_"); }
  std::string Description() const override;

  // Call it before the offer is listed: what a video pays depends on how many were watched.
  void UpdateInfo();

  // Whether the player must first type an account name, and the title of that question.
  bool ShowInputWnd() const { return _kind == Kind::TwitterFollow || _kind == Kind::TwitterPost; }
  std::string GetInputWndMessage() const;

  // Starts the offer with what was typed; FreeCoinsManager tells how it ends.
  void GetFreeCoins(const std::string& data) const;

 private:
  void TakeEffect(Account& account, bool isRestored) const override;

  Kind _kind;
  IndexedDictionary<std::string, std::string> _coinsByVideo;
};

namespace FreeCoinsItemFactory {

// None for an id that is no known offer.
std::unique_ptr<StoreItem> GetFreeCoinsItem(StoreItemData data);

}  // namespace FreeCoinsItemFactory
