/*
 * Shows banners through AdsManager and checks what AdsService puts around them: the cover behind a
 * banner, the safe area that it takes from the windows, and the button for removing ads. A banner
 * counts as shown once the mediation reports it, which ShowBanner plays, and the service then acts
 * in the following frames. CoverChanged is written into `covers`. The button needs two things, a
 * visible banner and a loaded price list that sells the removal of ads, and the tests bring them
 * in either order.
 */
#include "windows/base/AdsService.h"

#include "engine/interface/Interface.h"
#include "engine/interface/Pointer.h"
#include "store/StoreService.h"
#include "support/ServicesTest.h"

using testing::ElementsAre;

namespace {

// On this phone a unit is a pixel, and a banner 691 x 108.
class AdsServiceTest : public ServicesTest {
 protected:
  AdsServiceTest() {
    // A location without a pivot gets its banner at the top centre. Craft is switched off in the
    // first service, so the second one serves it. The colour begins with its alpha, so FF102030 is
    // 10, 20, 30 at full strength.
    EXPECT_TRUE(StartAds(R"(<services bannerBackgroundColor="FF102030">
        <service type="Banner"><name>mediation</name><weight>9</weight><id>top-key</id>
          <loc name="MainMenu"/><loc name="Help" pivot="BottomCentered"/><loc name="Chest" pivot="TopRight"/>
          <loc name="Craft" enabled="0"/></service>
        <service type="Banner"><name>wsa_vungle</name><weight>1</weight><id>top_a_b</id><loc name="Craft"/></service>
      </services>)"));
    ads.Listen(ads.CoverChanged, [this](bool isShown, AdPivot pivot, int height) {
      covers.push_back(fmt::format("{} {} {}", isShown, NameOf(pivot), height));
    });
  }

  void ShowBanner(LocationType location) {
    EXPECT_TRUE(AdsManager::ShowBannerAd(location));
    // The manager has only asked for the banner so far; this stands in for the network's answer.
    phone.adMediation->tell({IAdMediation::Kind::TopBanner, IAdMediation::Callback::What::Shown});
    Frames();
  }

  void LoadPrices(const std::string& type) {
    // The list has to be on the site before Init, which starts loading it.
    site.Put("/trnw/purchases-com.tarnwick.game.txt", "{\nid: thing\ntype: " + type + "\nprice: 5\n}\n");
    StoreService::Instance().Init();
    ASSERT_TRUE(FramesUntil([] { return StoreService::Instance().IsConfigLoaded(); }));
  }

  AdsService& ads = AdsService::Make();
  // Looked up inside the service, so it has to be declared after it.
  Control<Touchable> button = Ui(ads.Object())["RemoveAds"];
  std::vector<std::string> covers;
};

}  // namespace

TEST_F(AdsServiceTest, TheSafeAreaEndsAtTheCoverForAsLongAsThatStays) {
  ShowBanner(LocationType::MainMenu);
  EXPECT_EQ(Interface::SafeInsets(), Interface::Insets{.top = 108});
  EXPECT_EQ(ads.TopBannerField().Find<Widget>()->Size(), Vector2(1280, 108));
  EXPECT_EQ(ads.TopBannerField().Find<Widget>()->Tint(), (Color{0x10, 0x20, 0x30}));

  // With false the banner goes but its cover stays, so windows do not jump while another banner
  // may follow. With true the cover goes too and the safe area is whole again.
  AdsManager::HideAllBannerAds(false);
  EXPECT_EQ(Interface::SafeInsets().top, 108);
  EXPECT_EQ(ads.BannerHeight(), 0);
  AdsManager::HideAllBannerAds(true);
  EXPECT_EQ(Interface::SafeInsets(), Interface::Insets{});
  EXPECT_FALSE(AdsManager::IsBanneCoverShown());
  EXPECT_THAT(covers, ElementsAre("true TopCentered 108", "true TopCentered 108", "false TopCentered 0"));

  ShowBanner(LocationType::Help);
  EXPECT_EQ(Interface::SafeInsets(), Interface::Insets{.bottom = 108});
  // The inset belongs to the service and must not outlive it.
  ads.Object().Destroy();
  EXPECT_EQ(Interface::SafeInsets(), Interface::Insets{});
}

TEST_F(AdsServiceTest, ABannerInACornerOrOfSomeNetworksHasNoCover) {
  // The banner of the second service is shown without any cover being told.
  ShowBanner(LocationType::Craft);
  EXPECT_TRUE(covers.empty());
  ShowBanner(LocationType::MainMenu);
  ShowBanner(LocationType::Chest);
  // A banner in a corner takes nothing from the safe area, not even what the one before had taken,
  // although the event and the manager still report a cover.
  EXPECT_EQ(Interface::SafeInsets(), Interface::Insets{});
  EXPECT_EQ(covers.back(), "true TopRight 108");
  EXPECT_TRUE(AdsManager::IsBanneCoverShown());
}

TEST_F(AdsServiceTest, TheButtonWaitsForThePriceListAndStandsBesideTheNewestBanner) {
  ShowBanner(LocationType::Chest);
  ShowBanner(LocationType::MainMenu);
  EXPECT_FALSE(button.IsShown());
  LoadPrices("REMOVE_ADS");
  // The banner is centred and 691 wide, so it ends at 640 + 345.5 = 985.5: x 990 is beside it and
  // 980 still on it. Here y counts from the bottom.
  EXPECT_EQ(Interface::At({990, 715}), &button.GetWidget());
  EXPECT_EQ(Interface::At({980, 715}), nullptr);
  ShowBanner(LocationType::Chest);
  // In the right corner the banner begins at 1280 - 691 = 589, so the button has moved to its left
  // side.
  EXPECT_EQ(Interface::At({585, 665}), &button.GetWidget());

  int clicks = 0;
  ads.Listen(ads.RemoveAdsBtnClick, [&] { ++clicks; });
  button->OnClick();
  EXPECT_EQ(clicks, 1);
  AdsManager::HideAllBannerAds(false);
  EXPECT_FALSE(button.IsShown());
}

TEST_F(AdsServiceTest, CoverAndButtonFollowTheScreen) {
  Interface::SafeArea();  // as any window does
  LoadPrices("REMOVE_ADS");
  ShowBanner(LocationType::MainMenu);
  Device::SetFromText("screen=1600x1440");
  Frames();
  // At 1440 pixels of height a unit is two pixels, so the same banner takes 54 units.
  EXPECT_EQ(Interface::SafeInsets(), Interface::Insets{.top = 54}) << "108 pixels";
  // The banner keeps its 691 pixels and now ends at 800 + 345.5 = 1145.5, between the two points.
  EXPECT_EQ(Interface::At({1155, 1435}), &button.GetWidget());
  EXPECT_EQ(Interface::At({1140, 1435}), nullptr);
}

TEST_F(AdsServiceTest, NoButtonComesForABannerThatIsGone) {
  ShowBanner(LocationType::MainMenu);
  AdsManager::HideAllBannerAds(false);
  // The list arrives after the banner has gone and must not bring the button up on its own.
  LoadPrices("REMOVE_ADS");
  EXPECT_FALSE(button.IsShown());
}

TEST_F(AdsServiceTest, NoButtonComesWhenTheStoreDoesNotRemoveAds) {
  // The list loads well but offers something else, so a shown banner is not enough.
  LoadPrices("COMPASS");
  ShowBanner(LocationType::MainMenu);
  EXPECT_FALSE(button.IsShown());
}
