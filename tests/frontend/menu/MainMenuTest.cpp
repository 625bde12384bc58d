// What the journeys cannot bring about: a phone that signs in, an ad that never appears.
#include "frontend/menu/MainMenu.h"

#include "engine/scene/Scenes.h"
#include "frontend/menu/GameLauncher.h"
#include "frontend/menu/MenuPrompts.h"
#include "frontend/menu/ReinstallNotice.h"
#include "support/Screen.h"
#include "support/ServicesTest.h"
#include "windows/base/ProgressBar.h"

using testing::ElementsAre;

namespace {

constexpr const char* kAdBeforeWorlds = R"(<services fullscreenStartFrom="0"><service type="Fullscreen">
  <name>mediation</name><weight>100</weight><id>house</id><loc name="ProgressBar"/></service></services>)";

class MainMenuTest : public ServicesTest {
 protected:
  // The empty name and the false flags keep earlier answers from hiding the prompts under test.
  // The scenes registered here do nothing but note their names, so loaded tells which were opened,
  // in what order and how often.
  MainMenuTest() {
    OptionsStorage::PlayerName.Hold("");
    OptionsStorage::SkipRecommendedSocialAuth.Hold(false);
    OptionsStorage::TouchOrClassicalAccepted.Hold(false);
    for (std::string_view scene : {Constants::Scenes::Empty, Constants::Scenes::MainApplication}) {
      Scenes::Register(std::string(scene), [this, scene] { loaded.push_back(scene); });
    }
    menu.Show();
    prompts.Listen(prompts.SkinsEntered, [this] { skinsEntered++; });
  }

  static void BecomeAPhoneThatSignsIn() { Device::Set({.platform = Device::Platform::Ios}); }
  // The caller picks the window before the ten frames run, so *Window::Top() needs one that is
  // open already; the button is looked up after them.
  static void Press(Window& window, const char* button) {
    Frames(10);
    Screen::Click(Ui(window.Object())[button]);
    Frames();
  }
  void LaunchWithAnAd() {
    ASSERT_TRUE(StartAds(kAdBeforeWorlds));
    phone.adMediation->loaded.insert(IAdMediation::Kind::Interstitial);
    launcher.LoadGameLevel(SavedGame(folder / "Home", "Home"), GameLauncher::Mode::SinglePlayer);
    Frames();
  }

  // Stands before prompts and launcher because their initialisers use it, and members are built in
  // the order of declaration.
  MainMenu& menu = Window::Make<MainMenu>();
  MenuPrompts& prompts = menu.Object().Add<MenuPrompts>(menu);
  GameLauncher& launcher = menu.Object().Add<GameLauncher>(menu);
  std::vector<std::string_view> loaded;
  int skinsEntered = 0;
};

TEST_F(MainMenuTest, SuggestsTheNameOfWhoeverSignsInOnTheWayToTheSkins) {
  BecomeAPhoneThatSignsIn();
  prompts.EnterSkins();
  Press(menu.DialogWnd(), "Ok");
  EXPECT_TRUE(menu.IsLoaderShown());
  phone.signIn->Answer({.isAuthenticated = true, .id = "7", .name = "Ann"});
  Frames();
  EXPECT_FALSE(menu.IsLoaderShown());
  EXPECT_EQ(skinsEntered, 0);
  Press(menu.InputWnd(), "Ok");
  EXPECT_EQ(OptionsStorage::PlayerName(), "Ann");
  EXPECT_EQ(skinsEntered, 1);
}

TEST_F(MainMenuTest, SuggestsSigningInOnlyUntilItIsSkipped) {
  BecomeAPhoneThatSignsIn();
  prompts.EnterSkins();
  Press(menu.DialogWnd(), "Cancel");
  Press(menu.InputWnd(), "Cancel");
  EXPECT_TRUE(menu.AreMainButtonsShown());
  // The dialog was skipped and the name is still empty, so this time the name is asked for at
  // once.
  prompts.EnterSkins();
  EXPECT_EQ(Window::Top(), &menu.InputWnd());
}

TEST_F(MainMenuTest, AsksForTheControlsWhereThereIsAChoice) {
  // With the second argument false there is no choice, and the option becomes true without a
  // window; with both true a window asks.
  prompts.VerifyTouchCapability(true, false);
  EXPECT_TRUE(OptionsStorage::TouchOrClassical());
  EXPECT_EQ(Window::Top(), nullptr);

  prompts.VerifyTouchCapability(true, true);
  Press(*Window::Top(), "Checkbox");
  Press(*Window::Top(), "Cancel");
  EXPECT_FALSE(OptionsStorage::TouchOrClassical());
  prompts.VerifyTouchCapability(true, true);
  EXPECT_EQ(Window::Top(), nullptr);
}

TEST_F(MainMenuTest, WaitsFiveSecondsForAnAdThatDoesNotAppear) {
  LaunchWithAnAd();
  // 280 and 320 frames lie on either side of 300, which is five seconds at sixty a second. The
  // ad's events come after the wait has ended, and the single entry in loaded shows that they open
  // nothing more.
  Frames(280);
  EXPECT_THAT(loaded, ElementsAre());
  Frames(40);
  AdsManager::FullscreenAdDisplayed.Raise();
  AdsManager::FullscreenAdDismissed.Raise();
  Frames();
  EXPECT_THAT(loaded, ElementsAre(Constants::Scenes::Empty));
}

TEST_F(MainMenuTest, OpensNoWorldAfterACancelWhileItWaitsForAnAd) {
  LaunchWithAnAd();
  Press(ProgressBar::Get(), "CancelLoading");
  // This is well beyond the 320 frames of the test above, so a wait that was still running would
  // have opened the world by now.
  Frames(400);
  EXPECT_THAT(loaded, ElementsAre(Constants::Scenes::MainApplication));
}

TEST(ReinstallNotice, IsOneWholeAddress) {
  for (const char* notice : {"https://example.org/a?b=1", " http://example.org\r\n", "market://details?id=a.b"}) {
    EXPECT_TRUE(ReinstallNotice::IsNotice(notice)) << notice;
  }
  // Whitespace around an address is accepted, but not an address inside other text, two addresses,
  // another scheme or a scheme with nothing behind it.
  for (const char* other : {"", "\n", "Not here", "<html>http://a.example</html>", "http://a.example and more",
                            "http://a.example\nhttp://b.example", "file:///etc/passwd", "https://"}) {
    EXPECT_FALSE(ReinstallNotice::IsNotice(other)) << other;
  }
}

}  // namespace
