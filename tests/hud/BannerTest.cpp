/*
 * Tests where a banner hangs and how the game's windows deal with it. BannerPlace is checked by
 * pure numbers; the other tests build a HUD or window on a fake phone, with ads configured by a
 * piece of XML and goods by a price list from a fake site. A banner appears when its screen is
 * enabled, and the results of clicks are gathered through the windows' Closed event.
 */
#include "core/TimeController.h"
#include "hud/BannerPlace.h"
#include "hud/DieWnd.h"
#include "hud/GameMenuWnd.h"
#include "services/ads/AdsManager.h"
#include "store/Account.h"
#include "store/StoreService.h"
#include "support/HudScene.h"
#include "support/ServicesTest.h"

using testing::ElementsAre;

TEST(BannerPlace, HangsOnThePartThatTheRulesName) {
  HudMeasures hud{.screen = {1000, 500},
                  .topMargin = 10,
                  .menuButtonHeight = 50,
                  .positionInfoHeight = 40,
                  .hotbar = {300, 10, 400, 60},
                  .statsDepth = 70,
                  .statsIconHeight = 30};
  // These are percentages: of the screen without a parent, so 10 and 20 give 100 and 100,
  // otherwise of the part's height below it. The menu button gives 10 + 50 + 10 = 70, the position
  // 10 + 40 + 8 = 58, the stats 70 + 30 + 6 = 106. The hot bar also sets x: 300 + 40 = 340, with y
  // 10 + 60 + 12 = 82.
  const Location location{.x = 10, .y = 20, .adPivot = AdPivot::MiddleLeft};
  struct Case {
    Parent parent;
    AdPivot pivot;
    Vector2 offset;
  };
  for (const Case& expected :
       {Case{Parent::None, AdPivot::MiddleLeft, {100, 100}}, Case{Parent::MenuButton, AdPivot::TopRight, {100, 70}},
        Case{Parent::ChatButton, AdPivot::TopLeft, {100, 70}},
        Case{Parent::PositionInfo, AdPivot::MiddleLeft, {100, 58}}, Case{Parent::Stats, AdPivot::TopLeft, {100, 106}},
        Case{Parent::Hotbar, AdPivot::BottomLeft, {340, 82}}}) {
    const BannerPlace place = BannerPlace::Find(location, expected.parent, hud);
    EXPECT_EQ(place.pivot, expected.pivot) << int(expected.parent);
    EXPECT_EQ(place.offset, expected.offset) << int(expected.parent);
  }
  // Room beside the controls takes the place of the percentages: the banner goes to that x, at the
  // very edge.
  hud.besideControls = 240;
  EXPECT_EQ(BannerPlace::Find(location, Parent::Hotbar, hud).offset, Vector2(240, 0));
  EXPECT_THROW(BannerPlace::Find(location, Parent(9), hud), ArgumentOutOfRangeError);
}

namespace {

// On this phone a unit is a pixel, and a banner 691 x 108.
class HudAdsTest : public ServicesTest {
 protected:
  void StartWithPlaces(const std::string& places) {
    ASSERT_TRUE(StartAds("<services><service type='Banner'><name>mediation</name><weight>9</weight><id>top-key</id>" +
                         places + "</service></services>"));
  }

  // The HUD is ready but not yet enabled, so that a test can see the state before the banner
  // comes.
  HUD& MakeHud() {
    Player& player = Player::Make();
    player.Restore({});
    auto& gestures = SceneObject::Create("Gestures").Add<FingerGesturesWrapper>();
    HUD& hud = HUD::Make(player, SceneObject::Create("Input").Add<PlayerInput>(player, gestures), gestures);
    hud.Init();
    return hud;
  }

  void LoadPrices(const std::string& list) {
    // The list must be on the site before Init, which starts the loading; the frames then run
    // until it has arrived.
    site.Put("/trnw/purchases-com.tarnwick.game.txt", list);
    StoreService::Instance().Init();
    ASSERT_TRUE(FramesUntil([] { return StoreService::Instance().IsConfigLoaded(); }));
  }

  HudAdsTest() { Preferences::Load(); }
  ~HudAdsTest() override {
    // Runs before the members are destroyed, so the scene ends while world and clock still exist.
    Engine::Stop();
    OptionsStorage::ShowCompass.Hold(false);
  }

  World world;
  TimeController clock;
};

}  // namespace

TEST_F(HudAdsTest, ABannerComesWithTheHudWhichMakesRoomAndGoesWithDeath) {
  StartWithPlaces("<loc name='HUDSurvival'/>");
  HUD& hud = MakeHud();
  EXPECT_TRUE(phone.adMediation->banners.empty());
  hud.SetEnabled(true);
  EXPECT_FALSE(phone.adMediation->banners.empty());
  const Rectangle menu = Screen::AreaOf(Ui(hud.Object())["Menu"]);
  // Heights count from the bottom, so this is the menu's upper edge: 360 less the banner's 108
  // leaves 252, less the margin.
  EXPECT_EQ(menu.y + menu.height, 360 - 108 - Theme::ScreenMargin);

  hud.DieWnd().ShowAt({0, 0});
  EXPECT_TRUE(phone.adMediation->banners.empty());
  EXPECT_EQ(Interface::SafeInsets().top, 0);
}

TEST_F(HudAdsTest, ABannerThatIsWiderThanTheHotBarTakesItsReserveParent) {
  StartWithPlaces("<loc name='HUDSurvival' parent='Hotbar' parent2='MenuButton'/>");
  HUD& hud = MakeHud();
  hud.SetEnabled(true);
  EXPECT_EQ(AdsManager::LastAdPivot(), AdPivot::BottomLeft);
  // At this scale the hot bar is narrower than the banner's 691. The place is chosen when the
  // banner is shown, so it has to be shown again.
  hud.Object().FindBelow("Hotkeys")->SetLocalScale(Vector3(1));
  hud.ShowAdBanner();
  EXPECT_EQ(AdsManager::LastAdPivot(), AdPivot::TopRight);
}

TEST_F(HudAdsTest, TheDeathWindowOffersWhatTheStoreHasAndThePlayerLacks) {
  DieWnd& window = Window::Make<DieWnd>();
  const Ui ui(window.Object());
  std::vector<DieWnd::Result> results;
  window.Listen(window.Closed, [&](DieWnd::Result result) { results.push_back(result); });
  window.ShowAt({-2, 7});
  EXPECT_EQ(Control<Label>(ui["Message"])->Text(), "You died at -2, 7");
  // No price list is loaded yet, so there is nothing to offer.
  EXPECT_FALSE(ui["Resurrect"].IsShown() || ui["Compass"].IsShown());
  window.Close();
  EXPECT_FALSE(DieWnd::IsShowing());

  LoadPrices("{\nid: compass\ntype: COMPASS\nprice: 5\n}\n{\nid: lives\ntype: RESURRECTIONS\nprice: 5\n}\n");
  window.ShowAt({0, 0});
  EXPECT_TRUE(ui["ToStore"].IsShown());
  window.Close();
  OptionsStorage::Resurrections.Hold(3);
  window.ShowAt({0, 0});
  // The window took the number when it was shown; the button still says 3 after this.
  OptionsStorage::Resurrections.Hold(0);
  EXPECT_FALSE(ui["ToStore"].IsShown());
  EXPECT_EQ(Control<UIButtonAdv>(ui["Resurrect"])->Text(), "Revive here (3)");
  for (const char* name : {"Resurrect", "Respawn", "Buy", "Quit"}) Screen::Click(ui[name]);
  Screen::Press(Key::Escape);
  using enum DieWnd::Result;
  // Escape counts as quitting, which makes five results from four clicks. The two calls of Close
  // above have added none.
  EXPECT_THAT(results, ElementsAre(Resurrect, Respawn, BuyCompass, QuitToTitle, QuitToTitle));
  Account::Instance().UnlockCompass();
  EXPECT_FALSE(ui["Compass"].IsShown());
}

TEST_F(HudAdsTest, ThePauseMenuHasABannerAndInARoomThreeMoreChoices) {
  StartWithPlaces("<loc name='GameMenu'/>");
  EXPECT_EQ(Window::Make<GameMenuWnd>().Object().FindAllInChildren<UIButtonAdv>().size(), 3u);
  Globals::IsMultiplayerMode = true;
  GameMenuWnd& menu = Window::Make<GameMenuWnd>();
  // The window reads the mode while it is made, so the flag can be put back at once.
  Globals::IsMultiplayerMode = false;
  std::vector<int> results;
  menu.Listen(menu.Closed, [&](GameMenuWnd::Result result) { results.push_back(int(result)); });
  menu.SetEnabled(true);
  EXPECT_TRUE(GameMenuWnd::IsShowing());
  EXPECT_FALSE(phone.adMediation->banners.empty());
  for (const char* name : {"BackToGame", "PlayersList", "Options", "Quit", "ClearChat", "ReportMap"}) {
    Screen::Click(Ui(menu.Object())[name]);
  }
  Screen::Press(Key::Escape);
  // The names are clicked in the order of the results' values. Escape gives 0, the same as
  // BackToGame.
  EXPECT_THAT(results, ElementsAre(0, 1, 2, 3, 4, 5, 0));
}
