#include "standins/StandIns.h"

#include "engine/interface/Interface.h"
#include "engine/platform/Input.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Scenes.h"
#include "engine/web/Web.h"
#include "services/platform/AndroidPermissionsManager.h"
#include "standins/PhoneWindow.h"
#include "support/ServicesTest.h"

using testing::ElementsAre;

namespace {

// An empty window, enough to see which one is on top.
class GameWnd : public Window {
  void Build(Ui ui) override { ui.Page({}); }
};

class StandInsTest : public ServicesTest {
 protected:
  StandInsTest() {
    StartServices(StandIns());
    // The callback holds this fixture, so the destructor must take it away before the list of
    // addresses is gone.
    SetBrowser([this](const std::string& address) { opened.push_back(address); });
  }
  ~StandInsTest() override { SetBrowser({}); }

  // With a finger, in the top window.
  static void Press(std::string_view button) {
    // A window needs a frame to appear before its button can be located. The loop then waits until
    // a touch at that pixel would count, and would not end if it never did. Down and up need a
    // frame between them to be seen as two steps, and the last five let the answer through.
    Frames();
    ASSERT_NE(Window::Top(), nullptr);
    const Vector2 pixel = Interface::ToPixels(Ui(Window::Top()->Object())[button].Object().Position());
    while (!Pointer::IsMeant(pixel)) Frames();
    Input::SimulateTouchDown(0, pixel);
    Frames();
    Input::SimulateTouchUp(0, pixel);
    Frames(5);
  }

  const PlatformServices& pc = PlatformServices::Get();
  std::vector<std::string> opened;
};

}  // namespace

TEST_F(StandInsTest, AtTheTillThePlayerChoosesTheOutcome) {
  using enum IBilling::Outcome;
  std::vector<IBilling::Outcome> outcomes;
  auto buy = [&](const std::string& id) {
    pc.billing->Purchase(id, [&](auto outcome) { outcomes.push_back(outcome); });
  };
  pc.billing->Start({{"coins", "500 coins", 0.99f}}, [](bool isReady) { EXPECT_TRUE(isReady); });
  EXPECT_EQ(pc.billing->PriceText("coins"), "$0.99");
  // Not among the products given to Start, so it fails at once without a window, which gives the
  // first outcome.
  buy("castle");
  for (const char* button : {"Buy", "Cancel", "Fail"}) {
    buy("coins");
    Press(button);
  }
  // The back key counts as cancelling, the same as the button.
  buy("coins");
  Input::EscapePressed.Raise();
  Frames();
  EXPECT_THAT(outcomes, ElementsAre(Failed, Bought, Cancelled, Failed, Cancelled));
  EXPECT_EQ(Window::Top(), nullptr);
}

TEST_F(StandInsTest, TheTillKeepsReceiptsUntilTheyAreFinished) {
  // Starting over stands for closing and reopening the game: whatever is still known afterwards
  // was saved.
  const auto start = [this] {
    StartServices(StandIns());
    pc.billing->Start({{"coins", "500 coins", 0.99f}}, [](bool isReady) { EXPECT_TRUE(isReady); });
  };
  // The callback writes to a local variable, so the answer must come before Press returns; without
  // one the result stays empty and the comparison fails.
  const auto buy = [this] {
    std::optional<IBilling::Outcome> outcome;
    pc.billing->Purchase("coins", [&](IBilling::Outcome answer) { outcome = answer; });
    Press("Buy");
    return outcome;
  };
  start();
  EXPECT_EQ(buy(), IBilling::Outcome::Bought);
  EXPECT_EQ(buy(), IBilling::Outcome::Bought);
  start();
  const std::vector<IBilling::Receipt> receipts = pc.billing->OpenReceipts();
  ASSERT_EQ(receipts.size(), 2);
  EXPECT_EQ(receipts[0].productId, "coins");
  // Two purchases of the same product need different tokens, or finishing one would finish both.
  EXPECT_NE(receipts[0].token, receipts[1].token);
  EXPECT_TRUE(pc.billing->Finish(receipts[0].token));
  start();
  EXPECT_EQ(pc.billing->OpenReceipts().at(0).token, receipts[1].token);

  // A directory takes the name needed for the new file. A purchase that cannot be saved fails, and
  // a receipt whose removal cannot be saved stays open.
  std::filesystem::create_directory(folder / "till.txt.new");  // no file can be written there
  EXPECT_EQ(buy(), IBilling::Outcome::Failed);
  EXPECT_FALSE(pc.billing->Finish(receipts[1].token));
  EXPECT_EQ(pc.billing->OpenReceipts().size(), 1);
}

TEST_F(StandInsTest, AVideoPaysOnlyWhenItWasWatchedToItsEnd) {
  ASSERT_TRUE(StartAds());
  std::vector<bool> rewards;
  Subscription dismissed =
      AdsManager::RewardedAdDismissed.Subscribe([&](bool finished) { rewards.push_back(finished); });
  // The video's end lies between the two waits: closing after about 285 frames earns nothing,
  // after about 305 the reward. Press adds some frames of its own.
  for (int frames : {285, 305}) {
    AdsManager::ShowRewardedAd();
    EXPECT_FALSE(AdsManager::IsRewardedAdCached());
    Frames(frames);
    Press("Close");
  }
  EXPECT_THAT(rewards, ElementsAre(false, true));
}

TEST_F(StandInsTest, AFullscreenAdStaysOverNewScenesAndWindowsAndSwallowsTheBackKey) {
  OptionsStorage::FullscreenAdsCallsCount.Hold(100);
  ASSERT_TRUE(StartAds());
  AdsManager::ShowFullscreenAd(LocationType::MainMenu);
  Handle<Window> window;
  // The new scene opens its window while the ad is still showing, which would cover the ad if it
  // were an ordinary window.
  Scenes::Register("Next", [&] { (window = Window::Make<GameWnd>())->Show(); });
  Scenes::Load("Next");
  Frames();
  Input::EscapePressed.Raise();
  Frames();
  EXPECT_TRUE(AdsManager::IsDisplayingFullscreenAds());
  Press("Close");
  EXPECT_FALSE(AdsManager::IsDisplayingFullscreenAds());
  // Had the back key gone through to the window below, it would no longer be on top here.
  EXPECT_EQ(Window::Top(), window.Get());
}

TEST_F(StandInsTest, APermissionIsGrantedAfterTheDialog) {
  Preferences::Load();
  bool isGranted = false;
  Subscription granted = AndroidPermissionsManager::PermissionGranted.Subscribe([&] { isGranted = true; });
  AndroidPermissionsManager::ShowStoragePermissionDialogWindow();
  // The back key neither grants the permission nor closes the dialog, as Ok can still be pressed
  // afterwards.
  Input::EscapePressed.Raise();
  EXPECT_FALSE(AndroidPermissionsManager::IsStoragePermissionGranted());
  Press("Ok");
  EXPECT_TRUE(isGranted && AndroidPermissionsManager::IsStoragePermissionGranted());
}

TEST_F(StandInsTest, AVisitToAPageIsOnePause) {
  std::vector<bool> states;
  Subscription changed =
      OptionsStorage::ApplicationStateChanged.Subscribe([&](bool isActive) { states.push_back(isActive); });
  auto leaveAndReturn = [] {
    // Focus is reported lost twice in a row, and the repeat must not count as a second pause.
    for (bool hasFocus : {true, false, false, true}) {
      Input::FocusChanged.Raise(hasFocus);
      Frames();
    }
  };
  // This address is refused, so losing focus afterwards is no visit. The market link is opened and
  // yields one pause and one return; the third round follows no opening and adds nothing.
  pc.browser->Open("file:///etc/passwd");
  leaveAndReturn();
  pc.browser->Open("market://details?id=a");
  leaveAndReturn();
  leaveAndReturn();
  EXPECT_THAT(states, ElementsAre(false, true));

  pc.gallery->Open();
  // The market link arrives as a page of the test site. The refused address is absent, so the
  // second entry comes from the gallery.
  EXPECT_THAT(opened, ElementsAre(site.Address() + "/site/store/details?id=a", testing::StartsWith("file:///")));
}
