/*
 * Drives a whole HUD in a simulated scene: touches, option changes and frames go in, and raised
 * events, visible parts and their places on the screen are checked. Apart from the slot count, a
 * test builds a HudScene and calls Play, which hands back the running HUD. Presses then records
 * what the buttons raise, and Told empties that record, so a check sees just what happened since
 * the one before. An option set with Hold reaches a running HUD through a later call such as
 * SetEnabled(true) or SetLeftRightHandedMode.
 */
#include "hud/HUD.h"

#include "engine/interface/InterfaceDrawing.h"
#include "hud/DieWnd.h"
#include "hud/GameMenuWnd.h"
#include "hud/chat/ChatInputMessageWindow.h"
#include "hud/chat/OnScreenMessagesScrollableWnd.h"
#include "hud/chat/OnScreenMessagesWnd.h"
#include "hud/chat/PlayersListWnd.h"
#include "hud/toolbox/Toolbox.h"
#include "services/ads/AdsManager.h"
#include "support/Allocations.h"
#include "support/HudScene.h"
#include "support/WindowFaults.h"
#include "windows/base/InputWnd.h"
#include "windows/store/StoreWnd.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// What the HUD's buttons raise.
class Presses {
 public:
  // The callbacks keep the address of this object, so it has to stay where it was built for as
  // long as events may come.
  explicit Presses(HUD& hud) {
    const auto note = [&](Event<>& event, const char* name) {
      _subscriptions.push_back(event.Subscribe([this, name] { _told.push_back(name); }));
    };
    note(hud.MenuBtnClick, "menu");
    note(hud.StoreBtnClick, "store");
    note(hud.FlyBtnClick, "fly");
    note(hud.SneakBtnClick, "sneak");
    note(hud.ChatBtnClick, "chat");
    note(hud.PlayersListBtnClick, "players");
    // These two events carry a state instead of a click, so a full touch leaves a pair: "+up" when
    // the finger comes down and "-up" when it leaves.
    _subscriptions.push_back(hud.JumpBtnPress.Subscribe([this](bool is) { _told.push_back(is ? "+up" : "-up"); }));
    _subscriptions.push_back(hud.SneakBtnPress.Subscribe([this](bool is) { _told.push_back(is ? "+down" : "-down"); }));
  }
  std::vector<std::string> Told() { return std::exchange(_told, {}); }

 private:
  std::vector<std::string> _told;
  // Declared after _told and therefore destroyed before it.
  std::vector<Subscription> _subscriptions;
};

bool IsLit(const Ui& button) {
  return Control<UIButtonAdv>(button)->IsChosen();
}

}  // namespace

// The count stays between 2 and 8: no length at all still gives 2, and 5000 gives no more than 700
// does. A larger scale makes the slots need more room, so at 1.25 a length of 700 holds 6 instead
// of 8.
TEST(HUD, TheHotBarGetsAsManySlotsAsFit) {
  for (const auto& [length, count] : std::map<float, int>{{0, 2}, {300, 3}, {700, 8}, {5000, 8}}) {
    EXPECT_EQ(HUD::HotkeysCountFor(length, 1000, 1), count) << length;
  }
  EXPECT_EQ(HUD::HotkeysCountFor(700, 1000, 1.25f), 6);
}

// Before Init a call to SetEnabled shows nothing but is remembered, and the last one counts. Here
// that is false, so after Init the toolbox has its 8 slots while the hot bar stays hidden until
// the HUD is enabled again.
TEST(HUD, WhatIsAskedBeforeInitIsAppliedThenAndCannotKeepTheToolboxFromStarting) {
  HudScene scene;
  HUD& hud = scene.Hud();
  // The scene has made its HUD already, and a second one is refused.
  EXPECT_THROW(HUD::Make(scene.player, scene.input, scene.gestures), InvalidOperationError);
  hud.SetEnabled(true);
  EXPECT_FALSE(scene.Shows("Menu"));
  hud.SetEnabled(false);
  bool isInitialized = false;
  hud.Listen(hud.Initialized, [&] { isInitialized = true; });
  hud.Init();
  EXPECT_TRUE(isInitialized);
  EXPECT_EQ(hud.Toolbox().HotkeysItems().size(), 8u);
  EXPECT_FALSE(scene.Shows("Hotkeys"));
  hud.SetEnabled(true);
  EXPECT_TRUE(scene.Shows("Hotkeys"));
}

// Survival has Lives and no Fly, creative the reverse, and a room adds the three chat and player
// buttons. Cross is asked for too but expected nowhere, since it is hidden by default. The order
// in the strings is that of the list of names below, not that of the layout.
TEST(HUD, HasThePartsOfItsKindOfGame) {
  struct Case {
    GameType type;
    bool isRoom;
    std::string parts;
  };
  for (const Case& game : {Case{GameType::Survival, false, "Menu Store Sneak Jump Lives "},
                           Case{GameType::Creative, false, "Menu Store Sneak Fly Jump "},
                           Case{GameType::Creative, true, "Chat ToggleChat Players Menu Store Sneak Fly Jump "}}) {
    HudScene scene(game.type, "", game.isRoom);
    scene.Play();
    std::string parts;
    for (const char* name :
         {"Chat", "ToggleChat", "Players", "Menu", "Store", "Sneak", "Fly", "Jump", "Lives", "Cross"}) {
      if (scene.Shows(name)) parts += std::string(name) + " ";
    }
    EXPECT_EQ(parts, game.parts);
  }
}

// On foot Sneak is a toggle above Jump. In flight the two swap places and Sneak becomes a button
// that is held, raising press and release instead of a click.
TEST(HUD, InFlightJumpAndSneakChangePlacesAndSneakingEnds) {
  HudScene scene(GameType::Creative);
  HUD& hud = scene.Play();
  Presses presses(hud);
  const Ui jump = scene.Part("Jump"), sneak = scene.Part("Sneak");
  const Vector2 top = Screen::MiddleOf(sneak), bottom = Screen::MiddleOf(jump);
  EXPECT_GT(top.y, bottom.y);
  for (const char* name : {"Jump", "Sneak", "Fly"}) Screen::Click(scene.Part(name));
  // Jump raises its press and release here, while Sneak and Fly raise clicks.
  EXPECT_THAT(presses.Told(), ElementsAre("+up", "-up", "sneak", "fly"));
  EXPECT_TRUE(IsLit(sneak));

  hud.SetIsFlyMode(true);
  // Taking off while sneaking raises the Sneak click once more by itself, so a listener that
  // toggles on it comes out of sneaking.
  EXPECT_THAT(presses.Told(), ElementsAre("sneak"));
  EXPECT_FALSE(IsLit(sneak));
  EXPECT_EQ(Screen::MiddleOf(jump), top);
  EXPECT_EQ(Screen::MiddleOf(sneak), bottom);
  Screen::Click(sneak);
  EXPECT_THAT(presses.Told(), ElementsAre("+down", "-down"));

  hud.SetIsFlyMode(false);
  hud.SetIsRidingMode(true);
  EXPECT_EQ(Screen::MiddleOf(sneak), top);
  Screen::Click(sneak);
  // While riding, Sneak is back on top and raises a click again, but it does not stay lit.
  EXPECT_THAT(presses.Told(), ElementsAre("sneak"));
  EXPECT_FALSE(IsLit(sneak));
}

// Opening the window hides the buttons under the fingers, so the HUD itself has to send the
// releases. Otherwise the player would go on rising or sinking behind the window.
TEST(HUD, AWindowOfTheToolboxLeavesOnlyTheHotBarAndReleasesWhatIsHeld) {
  HudScene scene(GameType::Creative);
  HUD& hud = scene.Play();
  // Flight makes Sneak a held button, so both fingers have something to release.
  hud.SetIsFlyMode(true);
  Presses presses(hud);
  const Vector2 jump = Screen::MiddleOf(scene.Part("Jump")), sneak = Screen::MiddleOf(scene.Part("Sneak"));
  Screen::Down(jump, 0);
  Screen::Down(sneak, 1);
  hud.ShowToolboxWindow(Toolbox::WindowType::Inventory);
  EXPECT_THAT(presses.Told(), ElementsAre("+up", "+down", "-up", "-down"));
  EXPECT_TRUE(scene.Shows("Hotkeys"));
  for (const char* name : {"Menu", "Jump", "Joystick"}) EXPECT_FALSE(scene.Shows(name)) << name;
  // The releases were sent when the window opened, so lifting the fingers must not send them
  // twice. The menu button is called directly, as it is hidden, and stays silent while the window
  // is open.
  Screen::Up(jump, 0);
  Screen::Up(sneak, 1);
  hud.MenuButtonOnClick();
  EXPECT_THAT(presses.Told(), IsEmpty());

  hud.ShowToolboxWindow(Toolbox::WindowType::None);
  Screen::Click(scene.Part("Menu"));
  EXPECT_THAT(presses.Told(), ElementsAre("menu"));
}

// Either reason is enough for the cross: aiming shows it at once, and the split control option
// shows it when SetEnabled runs again.
TEST(HUD, TheCrosshairShowsWithSplitControlsOrADrawnBow) {
  HudScene scene;
  HUD& hud = scene.Play();
  hud.SetIsAiming(true);
  EXPECT_TRUE(scene.Shows("Cross"));
  hud.SetIsAiming(false);
  EXPECT_FALSE(scene.Shows("Cross"));
  OptionsStorage::IsSplitControlMode.Hold(true);
  hud.SetEnabled(true);
  Interface::SetSafeInsets({.top = 100});
  EXPECT_TRUE(scene.Shows("Cross"));
  EXPECT_EQ(Screen::MiddleOf(scene.Part("Cross")), Vector2(0));  // where the rays go, also under a banner
}

// ToggleChat raises none of the recorded events; it shows or hides the chat window itself. What
// the player chose there survives SetEnabled(true), which must not bring a closed chat back.
TEST(HUD, TheChatFollowsItsButtonAndItsOption) {
  HudScene scene(GameType::Creative, "", true);
  HUD& hud = scene.Play();
  Presses presses(hud);
  for (const char* name : {"Chat", "Players", "ToggleChat"}) Screen::Click(scene.Part(name));
  EXPECT_THAT(presses.Told(), ElementsAre("chat", "players"));
  hud.SetEnabled(true);
  EXPECT_FALSE(hud.ChatWnd().Enabled());
  Screen::Click(scene.Part("ToggleChat"));
  EXPECT_TRUE(hud.ChatWnd().Enabled());

  OptionsStorage::EnableChat.Hold(false);
  hud.SetEnabled(true);
  // Switching the option off removes the window and both chat buttons, but the list of players
  // does not depend on it.
  EXPECT_FALSE(hud.ChatWnd().Enabled() || scene.Shows("Chat") || scene.Shows("ToggleChat"));
  EXPECT_TRUE(scene.Shows("Players"));
}

// The ad switches the HUD off, and its end switches it on again, unless somebody else has asked
// for it to be off in between. Then the later request wins and nothing comes back.
TEST(HUD, AFullScreenAdGivesBackWhatItTook) {
  HudScene scene;
  HUD& hud = scene.Play();
  AdsManager::FullscreenAdDisplayed.Raise();
  EXPECT_FALSE(hud.Enabled() || scene.Shows("Joystick") || scene.Shows("Hotkeys"));
  AdsManager::FullscreenAdDismissed.Raise();
  EXPECT_TRUE(hud.Enabled() && scene.Shows("Joystick") && scene.Shows("Hotkeys"));

  AdsManager::FullscreenAdDisplayed.Raise();
  hud.SetEnabled(false);  // the player has died meanwhile
  AdsManager::FullscreenAdDismissed.Raise();
  EXPECT_FALSE(hud.Enabled() || scene.Shows("Joystick"));
}

// Each screen is tried with both hands and three banners, and the places are measured anew each
// time. The middle of the screen is the origin and y grows upwards, so an area's y is its lower
// edge and y + height its upper one.
TEST(HUD, OnEveryScreenAndForEitherHandNothingOverlapsAndTheWorldEndsAtTheControls) {
  struct Case {
    const char *device, *later = "";  // the screen may change while the player plays
  };
  for (const auto& [device, later] :
       {Case{"phone"}, Case{"phone,screen=1600x720"}, Case{"phone,screen=960x720"}, Case{"tablet,screen=1024x768"},
        Case{"phone", "phone,screen=800x720"}, Case{"phone,screen=960x720", "tablet,screen=2000x1600"},
        Case{"tablet", "phone,screen=960x720"}}) {
    HudScene scene(GameType::Creative, device, true);
    OptionsStorage::ShowCompass.Hold(true);
    HUD& hud = scene.Play();
    // Changes the screen under a HUD that is already laid out, so a layout made only once at the
    // start would fail here. An empty string means no change.
    if (*later) Device::SetFromText(later);
    // Enough lines to fill the chat, which is when it could grow into its neighbours.
    for (int i = 0; i < 40; i++) hud.ChatWnd().Add("Somebody: something");
    for (const bool isLeftHanded : {true, false}) {
      for (const Interface::Insets banner : {Interface::Insets{}, {.bottom = 100}, {.top = 100}}) {
        SCOPED_TRACE(fmt::format("{} {} {} {} {}", device, later, isLeftHanded, banner.bottom, banner.top));
        OptionsStorage::IsLeftHandedMode.Hold(isLeftHanded);
        hud.SetLeftRightHandedMode();
        Interface::SetSafeInsets(banner);
        Screen::RunFrames(2);
        EXPECT_THAT(WindowFaults::Find(hud, "Lines"), IsEmpty());
        // The joystick lies on the side opposite to Jump: right of the middle for a left-handed
        // player, left of it otherwise.
        EXPECT_EQ(Screen::MiddleOf(scene.Part("Joystick")).x > 0, isLeftHanded);
        EXPECT_EQ(Screen::MiddleOf(scene.Part("Jump")).x < 0, isLeftHanded);

        // Whatever stands on the left side of the screen: the move buttons for a left-handed
        // player, the joystick for others. The chat lines must end above it.
        const Rectangle column = Screen::AreaOf(scene.Part(isLeftHanded ? "MoveButtons" : "Joystick"));
        EXPECT_GE(Screen::AreaOf(scene.Part("Lines")).y, column.y + column.height);
        // Takes a point given as a share of a part's area plus an offset, and asks the input
        // whether a touch there may act on the world. The input works in pixels, hence the
        // conversion.
        const auto isWorld = [&](const char* name, Vector2 share, Vector2 offset) {
          const Rectangle area = Screen::AreaOf(scene.Part(name));
          const Vector2 place = Vector2(area.x, area.y) + Vector2(area.width, area.height) * share + offset;
          return !scene.input.CantAction(Interface::ToPixels(place));
        };
        // The border has to fit tightly: 3 units above the upper edge is world, 3 units below it
        // is not. For Menu it is the other way round, since the world begins under its lower edge.
        for (const char* name : {"Joystick", "MoveButtons", "Hotkeys"}) {
          EXPECT_TRUE(isWorld(name, Side::Top, {0, 3})) << name;
          EXPECT_FALSE(isWorld(name, Side::Top, {0, -3})) << name;
        }
        EXPECT_TRUE(isWorld("Menu", Side::Bottom, {0, -3}));
        EXPECT_FALSE(isWorld("Menu", Side::Bottom, {0, 3}));
      }
    }
  }
}

// The black is there before play begins and gone once Play returns.
TEST(HUD, TheLastFadeWinsAndAFlashIsNotBegunTwice) {
  HudScene scene;
  EXPECT_TRUE(scene.Shows("Fade"));
  HUD& hud = scene.Play();
  EXPECT_FALSE(scene.Shows("Fade"));
  // Three fades begin without a frame between them. The last one asks for black in 0.2 seconds,
  // and 20 frames at 60 a second are about 0.33, so it must have finished, with nothing left of
  // the fade to clear.
  hud.Fading(true, 0.1f);
  hud.Fading(false, 0.1f);
  hud.Fading(true, 0.2f);
  Screen::RunFrames(20);
  EXPECT_TRUE(hud.Fade() && scene.Shows("Fade"));
  EXPECT_EQ(scene.Part("Fade").GetWidget().Alpha(), 1);

  hud.OnPlayerDamaged();
  // The flash still shows after 15 frames and is gone after 25. Had the second hit begun it anew
  // at frame 15, it would show 10 frames later, as the first one did.
  Screen::RunFrames(15);
  EXPECT_TRUE(scene.Shows("Damage"));
  hud.OnPlayerDamaged();
  Screen::RunFrames(10);
  EXPECT_FALSE(scene.Shows("Damage"));
}

// Closing is not the same as answering. The game menu reports result 0 and the message its end,
// but the question with an input field reports nothing.
TEST(HUD, ClosesEveryWindowAndAnUnansweredQuestionStaysSo) {
  HudScene scene(GameType::Creative, "", true);
  HUD& hud = scene.Play();
  std::vector<std::string> answers;
  hud.Listen(hud.GameMenuWnd().Closed,
             [&](GameMenuWnd::Result result) { answers.push_back(fmt::to_string(int(result))); });
  hud.ShowToolboxWindow(Toolbox::WindowType::Inventory);
  hud.GameMenuWnd().Show();
  hud.ChatInputWindow().Show({}, 10);
  hud.InputWnd().Show(Verbatim("Report"), {}).Then([&](const InputWnd::Entry&) { answers.push_back("report"); });
  hud.MessageWnd().Show(Verbatim("Note"), {}).Then([&](DefaultWnd::Result) { answers.push_back("note"); });
  // The toolbox, the menu, the chat input, the question and the message do not count as open
  // windows here; the list of players does.
  EXPECT_FALSE(hud.IsAnyWindowOpen());
  hud.PlayersListWnd().Show();
  EXPECT_TRUE(hud.IsAnyWindowOpen());
  hud.Fading(true, 0.1f);

  hud.CloseOpenWindows();
  EXPECT_EQ(Window::Top(), nullptr);
  EXPECT_FALSE(hud.Fade() || GameMenuWnd::IsShowing() || DefaultWnd::IsShowing() || ToolboxWnd::IsShowing());
  // Answers a new question in the same window. The callback of the old one must be forgotten by
  // now, or "report" would turn up among the answers.
  hud.InputWnd().Show(Verbatim("Name"), {});
  hud.InputWnd().Close(DefaultWnd::Result::LeftButton);
  EXPECT_THAT(answers, ElementsAre("0", "note"));
}

// The first call finds the store closed and must raise nothing, so the one closing counted belongs
// to the second.
TEST(HUD, TheStoreIsClosedWithItsEvent) {
  HudScene scene;
  HUD& hud = scene.Play();
  int closings = 0;
  hud.Listen(hud.StoreWnd().Closed, [&](bool) { closings++; });
  hud.CloseOpenWindows();
  hud.StoreWnd().SetEnabledState(true, true);
  EXPECT_TRUE(hud.IsAnyWindowOpen());
  hud.CloseOpenWindows();
  EXPECT_EQ(closings, 1);
  EXPECT_EQ(Window::Top(), nullptr);
}

// The compass, a held stack and a chat line are there so that these parts are drawn as well.
TEST(HUD, ASteadyFrameAllocatesNothing) {
  HudScene scene;
  OptionsStorage::ShowCompass.Hold(true);
  scene.Hold(BlockSet::STONE_ID, 12);
  scene.Play().ChatWnd().Add("Hello");
  const auto twoSeconds = [] {
    for (int i = 0; i < 120; i++) {
      Screen::RunFrames();
      InterfaceDrawing::Collect();
    }
  };
  // The first run lets caches and buffers reach their size; the same 120 frames are then counted.
  twoSeconds();
  EXPECT_EQ(CountAllocations(twoSeconds), 0);
}
