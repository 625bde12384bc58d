/*
 * Drives the adapter against a scripted plugin that records accounts and shown ads and lets the
 * test raise the network's events. The adapter gets its ids first, then a session start hands them
 * to the plugin; afterwards events flow back from the plugin through the adapter to its
 * subscribers.
 */
#include "services/ads/WindowsStoreAdsAdapter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/ScriptedServices.h"

using testing::ElementsAre;
using testing::FieldsAre;
using testing::Pair;
using Network = IWindowsStoreAds::InterstitialNetwork;

TEST(WindowsStoreAdsAdapter, UsesTheTestAccountsOnlyInTestMode) {
  ScriptedWindowsStoreAds plugin;
  WindowsStoreAdsAdapter adapter(AdProvider::Wsa_vungle, plugin);
  adapter.SetAdsType(AdsType::All);
  // The id is split at its underscores: "bottom" becomes the placement, "app" and "strip" the two
  // account fields.
  adapter.SetBannerAdId("bottom_app_strip");
  adapter.SetFullscreenAdId("app_page");
  EXPECT_EQ(adapter.BannerPosition(), IWindowsStoreAds::VerticalPlacement::Bottom);

  adapter.StartSession(false);
  EXPECT_THAT(plugin.bannerAccounts,
              ElementsAre(Pair(IWindowsStoreAds::BannerNetwork::Microsoft, FieldsAre("app", "strip"))));
  EXPECT_THAT(plugin.interstitialAccounts, ElementsAre(Pair(Network::Vungle, FieldsAre("app", "page"))));
  adapter.StartSession(true);
  EXPECT_EQ(plugin.bannerAccounts.begin()->second.adUnit, "test");
  EXPECT_EQ(plugin.interstitialAccounts.begin()->second.adUnit, "test");
}

TEST(WindowsStoreAdsAdapter, HearsOnlyItsOwnNetwork) {
  ScriptedWindowsStoreAds plugin;
  WindowsStoreAdsAdapter adapter(AdProvider::Wsa_adduplex, plugin);
  adapter.StartSession(false);
  std::string heard;
  Subscription displayed = adapter.FullscreenAdDisplayed.Subscribe([&] { heard += "on "; });
  Subscription dismissed = adapter.FullscreenAdDismissed.Subscribe([&] { heard += "off "; });
  // The round for Microsoft adds nothing to what is heard, while AdDuplex adds "on " and then "off
  // " twice, for cancelled and for completed. A failure raised after the ready event does not take
  // the readiness away.
  for (Network network : {Network::Microsoft, Network::AdDuplex}) {
    plugin.InterstitialReady.Raise(network);
    plugin.InterstitialFailed.Raise(network, "It stays ready");
    adapter.DisplayFullscreenAds();
    plugin.InterstitialCancelled.Raise(network);
    plugin.InterstitialCompleted.Raise(network);
  }
  EXPECT_EQ(heard, "on off off ");
  EXPECT_THAT(plugin.shown, ElementsAre(Network::AdDuplex, Network::AdDuplex));
  EXPECT_FALSE(adapter.IsFullscreenAdsReady());
}
