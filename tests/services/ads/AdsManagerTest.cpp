#include "services/ads/AdsManager.h"

#include <thread>

#include "core/log/LogContainer.h"
#include "engine/Log.h"
#include "engine/platform/Input.h"
#include "engine/scene/Scenes.h"
#include "services/ads/AdsConfiguration.h"
#include "services/ads/Rules.h"
#include "support/ServicesTest.h"

using namespace AdsManager;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using Kind = IAdMediation::Kind;
using What = IAdMediation::Callback::What;
using Network = IWindowsStoreAds::InterstitialNetwork;

namespace {

const std::string kMenu = "<loc name='MainMenu'/>";
const std::string kBanner = Service("Banner", "mediation", 100, "top-key", kMenu);
const std::string kFullscreen = Service("Fullscreen", "mediation", 100, "key", kMenu);
const std::string kVideo = Service("Rewarded", "mediation", 100, "key");

class AdsManagerTest : public ServicesTest {
 protected:
  // From a thread of its own, as a real network does.
  void NetworkSays(IAdMediation::Callback callback) {
    std::thread([&] { network.tell(callback); }).join();
    Frames();
  }

  void PlayFullscreenAd() {
    NetworkSays({Kind::Interstitial, What::Shown});
    NetworkSays({Kind::Interstitial, What::Closed});
  }

  size_t TimesShown(Kind kind) const { return size_t(std::ranges::count(network.shown, kind)); }

  template <typename... Args, typename Describe>
  void Note(Event<Args...>& event, Describe describe) {
    subscriptions.push_back(event.Subscribe([this, describe, main = std::this_thread::get_id()](Args... args) {
      EXPECT_EQ(std::this_thread::get_id(), main);
      heard.push_back(describe(args...));
    }));
  }

  ScriptedAdMediation& network = *phone.adMediation;
  ScriptedWindowsStoreAds& plugin = *phone.windowsStoreAds;
  std::vector<std::string> heard;
  std::vector<Subscription> subscriptions;
};

}  // namespace

// ---- The session ----

TEST_F(AdsManagerTest, StartsTheNetworkWithTheServersRulesAndLogsNoKey) {
  LogEverything();
  site.Put(Constants::KestruneAdsConfigId(), Rules(Service("Rewarded", "mediation", 1, "a-service-key")));
  EXPECT_TRUE(FramesUntil([] {
    ShowRewardedAd();  // too early, so it starts the session
    return IsSessionStarted();
  }));
  EXPECT_EQ(network.setup->appKey, "a-service-key");
  EXPECT_TRUE(network.setup->hasRewardedVideos);
  EXPECT_FALSE(network.setup->hasBanners || network.setup->hasInterstitials || network.setup->isTestMode);
  EXPECT_THAT(LogContainer::Dump(), testing::AllOf(HasSubstr("<weight>1</weight>"), Not(HasSubstr("a-service-key"))));

  EndSession();
  EXPECT_FALSE(IsSessionStarted());
  site.Put(Constants::KestruneAdsConfigId(), "The rules of a run stay");
  StartSession();
  EXPECT_TRUE(IsSessionStarted());
}

TEST_F(AdsManagerTest, FallsBackToTheBuiltInRulesAfterAnError) {
  const std::string address = Constants::KestruneAdsConfigId();
  for (const std::function<void()>& breakServer : std::vector<std::function<void()>>{
           [&] { site.Put(address, Rules(kVideo), 500); },
           [&] { site.Put(address, Rules(kVideo) + std::string(4 << 20, ' ')); }, [] { OnlineSettings::Reset(); }}) {
    Reset();
    breakServer();
    ASSERT_TRUE(StartAds());
    EXPECT_EQ(Configuration().BannerStartFrom, 15);
  }
}

TEST_F(AdsManagerTest, TriesAgainAfterRubbishButNotWhileOffline) {
  site.Put(Constants::KestruneAdsConfigId(), "<html>");
  EXPECT_TRUE(FramesUntil([&] {
    StartSession();
    return site.Requests().size() >= 2;
  }));
  EXPECT_FALSE(IsConfigAvailable() || IsConfigValid() || IsSessionStarted());

  phone.reachability->isReachable = false;
  Frames(260);
  LogEverything();
  Subscription log = Log::Written.Subscribe(
      [](Log::Kind, const std::string& text, const std::string&) { EXPECT_THAT(text, Not(HasSubstr("Downloading"))); });
  StartSession();
  log.End();

  phone.reachability->isReachable = true;
  EXPECT_TRUE(StartAds(Rules(kVideo)));
}

TEST_F(AdsManagerTest, GivesASilentServerUpAfter249Frames) {
  const TestServer silent{TestServer::Deaf{}};
  OnlineSettings::Set(OnlineSettings::Ads, fmt::format("http://127.0.0.1:{}", silent.Port()));
  LogEverything();
  int timeouts = 0;
  Subscription log = Log::Written.Subscribe([&](Log::Kind, const std::string& text, const std::string&) {
    timeouts += text.find("Timeout !!!") != text.npos;
  });
  StartSession();
  Frames(248);
  EXPECT_EQ(timeouts, 0);
  Frames(1);
  EXPECT_EQ(timeouts, 1);
  EXPECT_FALSE(IsConfigAvailable());
}

// ---- Banners ----

TEST_F(AdsManagerTest, BannersBeginWithTheRequestThatTheRulesName) {
  site.Put(Constants::KestruneAdsConfigId(), Rules(kBanner, "bannerStartFrom='3'"));
  EXPECT_FALSE(ShowBannerAd(LocationType::MainMenu));  // too early to count
  ASSERT_TRUE(StartAds());
  EXPECT_FALSE(ShowBannerAd(LocationType::MainMenu));
  EXPECT_FALSE(ShowBannerAd(LocationType::Help));
  EXPECT_THAT(network.banners, IsEmpty());
  EXPECT_TRUE(ShowBannerAd(LocationType::MainMenu));
  EXPECT_THAT(network.banners, ElementsAre(Kind::TopBanner));
  EXPECT_EQ(OptionsStorage::BannerAdsCallsCount(), 3);
}

TEST_F(AdsManagerTest, ALighterServiceGetsOnlyPlacesThatTheHeavierHasDisabled) {
  ASSERT_TRUE(
      StartAds(Rules(Service("Banner", "wsa_microsoft", 1, "top_a_b", kMenu + "<loc name='Help'/><loc name='Chest'/>") +
                     Service("Banner", "mediation", 9, "bottom-key", kMenu + "<loc name='Help' enabled='0'/>"))));
  EXPECT_EQ(GetConfigByLocation(LocationType::MainMenu, AdsType::Banner).value().adNetworkName, AdProvider::Mediation);
  EXPECT_EQ(GetConfigByLocation(LocationType::Help, AdsType::Banner).value().adNetworkName, AdProvider::Wsa_microsoft);
  EXPECT_FALSE(GetConfigByLocation(LocationType::Chest, AdsType::Banner));
  ShowBannerAd(LocationType::MainMenu);
  EXPECT_THAT(network.banners, ElementsAre(Kind::BottomBanner));
}

TEST_F(AdsManagerTest, TellsTheCoverAndWhereTheButtonGoes) {
  ASSERT_TRUE(StartAds(Rules(Service("Banner", "mediation", 1, "top-key", "<loc name='Help' x='1' y='-1'/>"))));
  Note(ShowBannerCover, [](AdProvider, AdPivot, int height) { return fmt::format("cover {}", height); });
  Note(BannerAdDisplayed, [](Vector2 at) { return fmt::format("button {} {}", at.x, at.y); });
  ShowBannerAd(LocationType::Help);
  NetworkSays({Kind::TopBanner, What::Loaded, 60});
  NetworkSays({Kind::TopBanner, What::Shown});
  EXPECT_THAT(heard, ElementsAre("cover 108", "cover 130", "button 997.5 728"));

  NetworkSays({Kind::TopBanner, What::Loaded, 50});  // the cover does not shrink
  const AdConfig config = *GetConfigByLocation(LocationType::Help, AdsType::Banner);
  using enum AdPivot;
  for (const auto& [pivot, place] : std::vector<std::pair<AdPivot, std::string>>{{TopLeft, "701 700"},
                                                                                 {TopRight, "579 700"},
                                                                                 {BottomCentered, "995.5 150"},
                                                                                 {BottomLeft, "701 150"},
                                                                                 {BottomRight, "579 150"},
                                                                                 {MiddleLeft, "0 0"}}) {
    ShowBannerAd(config, pivot, AdBannerType::UniversalSmartBanner, 10, 20, 60);
    NetworkSays({Kind::TopBanner, What::Shown});
    EXPECT_EQ(heard.back(), "button " + place);
  }

  ShowBannerAd(LocationType::Help);
  HideAllBannerAds(true);
  heard.clear();
  NetworkSays({Kind::TopBanner, What::Shown});
  EXPECT_THAT(heard, IsEmpty()) << "a late report brought the cover back";
}

TEST_F(AdsManagerTest, ATallScreenHasTheLargeBanner) {
  Device::Set({.screenWidth = 2560, .screenHeight = 1600, .dpi = 320});
  EXPECT_EQ(Vector2(BannerWidthInPx(), BannerHeightInPx()), Vector2(1577, 194));
}

TEST_F(AdsManagerTest, TheBannerComesBackOnlyWhileItIsWanted) {
  ASSERT_TRUE(StartAds(Rules(kBanner + kFullscreen)));
  auto pauseAndResume = [&] {
    Input::PauseChanged.Raise(true);
    EXPECT_THAT(network.banners, IsEmpty());
    Input::PauseChanged.Raise(false);
    Frames(11 * 60);
    EXPECT_THAT(network.banners, IsEmpty());
  };

  ShowBannerAd(LocationType::MainMenu);
  NetworkSays({Kind::Interstitial, What::Shown});
  EXPECT_THAT(network.banners, IsEmpty());
  NetworkSays({Kind::Interstitial, What::Closed});
  EXPECT_THAT(network.banners, Not(IsEmpty()));
  pauseAndResume();
  Frames(62);
  EXPECT_THAT(network.banners, Not(IsEmpty()));

  pauseAndResume();
  RemoveAds();
  Frames(62);
  EXPECT_THAT(network.banners, IsEmpty());
  PlayFullscreenAd();
  EXPECT_THAT(network.banners, IsEmpty());
}

// ---- Full-screen ads ----

TEST_F(AdsManagerTest, FullscreenAdsWaitForTheirCountAndCoolDown) {
  ASSERT_TRUE(StartAds(Rules(kFullscreen, "fullscreenStartFrom='2' fullscreenCooldown='6'")));
  network.precached = {Kind::Interstitial};
  Note(FullscreenAdDisplayed, [] { return fmt::format("on {}", IsDisplayingFullscreenAds()); });
  Note(FullscreenAdDismissed, [] { return fmt::format("off {}", IsDisplayingFullscreenAds()); });
  ShowFullscreenAd(LocationType::MainMenu);
  EXPECT_EQ(TimesShown(Kind::Interstitial), 0u);
  ShowFullscreenAd(LocationType::MainMenu);
  EXPECT_EQ(TimesShown(Kind::Interstitial), 1u);

  Scenes::Register("Next", [] {});
  Scenes::Load("Next");
  PlayFullscreenAd();
  EXPECT_THAT(heard, ElementsAre("on true", "off false"));

  Frames(5 * 60);
  ShowFullscreenAd(LocationType::MainMenu);
  EXPECT_EQ(OptionsStorage::FullscreenAdsCallsCount(), 2);
  Frames(60);
  ShowFullscreenAd(LocationType::MainMenu);
  EXPECT_EQ(TimesShown(Kind::Interstitial), 2u);
}

TEST_F(AdsManagerTest, DrawsFullscreenAdsByWeightWhereverTheyAreAskedFor) {
  ASSERT_TRUE(StartAds(Rules(Service("Fullscreen", "mediation", 900, "key", kMenu) +
                             Service("Fullscreen", "wsa_vungle", 100, "a_b", kMenu))));
  network.loaded = {Kind::Interstitial};
  for (int i = 0; i < 1000; ++i) {
    plugin.InterstitialReady.Raise(Network::Vungle);
    ShowFullscreenAd(LocationType::Help);
  }
  EXPECT_NEAR(double(TimesShown(Kind::Interstitial)), 900, 40);
  EXPECT_NEAR(double(plugin.shown.size()), 100, 40);
}

TEST_F(AdsManagerTest, WithoutADrawTheHeaviestThatIsReadyForThePlaceWins) {
  ASSERT_TRUE(StartAds(Rules(Service("Fullscreen", "wsa_microsoft", -3, "a_b") +
                             Service("Fullscreen", "mediation", 0, "key", "<loc name='Help'/>") +
                             Service("Fullscreen", "wsa_adduplex", -1, "a_b", kMenu))));
  network.loaded = {Kind::Interstitial};
  plugin.InterstitialReady.Raise(Network::Microsoft);
  plugin.requested.clear();
  ShowFullscreenAd(LocationType::MainMenu);
  EXPECT_THAT(network.shown, IsEmpty());
  EXPECT_THAT(plugin.requested, ElementsAre(Network::AdDuplex));
  EXPECT_THAT(plugin.shown, ElementsAre(Network::Microsoft));
}

TEST_F(AdsManagerTest, AWishForAnAdIsGrantedOnceWhenOneIsLoaded) {
  ASSERT_TRUE(StartAds(Rules(kFullscreen)));
  ShowFullscreenAdWhenCached(LocationType::MainMenu);
  network.loaded = {Kind::Interstitial};
  EXPECT_FALSE(IsFullscreenAdCachedForLocation(LocationType::Help));
  EXPECT_TRUE(IsFullscreenAdCachedForLocation(LocationType::None));
  EXPECT_THAT(network.shown, IsEmpty());
  for (int i = 0; i < 2; ++i) Configuration().ProviderOf(AdProvider::Mediation)->OnReceivedInterstitialAd();
  EXPECT_THAT(network.shown, ElementsAre(Kind::Interstitial));
}

// ---- Videos ----

TEST_F(AdsManagerTest, RemovingAdsLeavesTheVideos) {
  ASSERT_TRUE(StartAds(Rules(kBanner + kFullscreen + kVideo)));
  Note(BannerAdHide, [](bool hideCover) { return fmt::format("hide {}", hideCover); });
  Note(RewardedAdDisplayed, [] { return "video"; });
  Note(RewardedAdDismissed, [](bool finished) { return fmt::format("finished {}", finished); });
  EXPECT_TRUE(IsRewardedAvailable());
  EXPECT_FALSE(IsRewardedAdCached());
  network.loaded = {Kind::Interstitial, Kind::RewardedVideo};

  RemoveAds();
  EXPECT_FALSE(ShowBannerAd(LocationType::MainMenu));
  ShowFullscreenAd(LocationType::MainMenu);
  for (bool finished : {false, true}) {
    ShowRewardedAd();
    NetworkSays({Kind::RewardedVideo, What::Shown});
    EXPECT_TRUE(IsDisplayingFullscreenAds());
    NetworkSays({Kind::RewardedVideo, What::Closed, 0, finished});
  }
  EXPECT_THAT(network.shown, ElementsAre(Kind::RewardedVideo, Kind::RewardedVideo));
  EXPECT_THAT(heard, ElementsAre("hide true", "video", "finished false", "video", "finished true"));
}
