/*
 * Touches the joystick of a running HUD at places given in radii and compares the texts its events
 * leave behind. The constructor subscribes after Play has run, so nothing from the start of the
 * game is recorded. Movement, jumping and turning the view go into one list, which shows their
 * order and also that nothing else was raised.
 */
#include "hud/Joystick.h"

#include "support/HudScene.h"

using testing::ElementsAre;

namespace {

class JoystickTest : public testing::Test {
 protected:
  JoystickTest() {
    pad.Listen(pad.PositionChanged, [this](Vector2 way) { Note(fmt::format("{:.1f} {:.1f}", way.x, way.y)); });
    pad.Listen(pad.JumpButtonPressed, [this](bool isDown) { Note(isDown ? "jump" : "land"); });
    pad.Listen(scene.input.Look, [this](Quaternion, int finger) { Note(fmt::format("look {}", finger)); });
  }

  // One list for the three events; numbers are cut to one decimal so that small errors of the
  // layout do not matter.
  void Note(std::string what) { told.push_back(std::move(what)); }
  std::vector<std::string> Told() { return std::exchange(told, {}); }
  // In radii from its middle.
  Vector2 At(float x, float y) { return Screen::MiddleOf(scene.Part("Joystick")) + Vector2(x, y) * pad.Size() / 2.0f; }

  // Declared first and so destroyed last, after the scene whose events write into it.
  std::vector<std::string> told;
  HudScene scene;
  // Needs the scene above to be built, because its initializer starts the game.
  Joystick& pad = scene.Play().Joystick();
};

}  // namespace

TEST_F(JoystickTest, FollowsAFingerOverASquareAlsoWhenUnseenAndNeverTurnsTheView) {
  pad.SetVisible(false);
  Screen::Down(At(0.5f, 0.5f), 2);
  EXPECT_EQ(pad.WorkingFinger(), 2);
  // Both axes are limited separately, so (3, 2) gives "1.0 1.0". The next place gives the same
  // value and is not reported again.
  Screen::Move(At(3, 2), 2);
  Screen::Move(At(4, 3), 2);
  Screen::Move(At(4, -0.2f), 2);
  Screen::Up(At(4, -0.2f), 2);
  EXPECT_THAT(Told(), ElementsAre("0.5 0.5", "1.0 1.0", "1.0 -0.2", "0.0 0.0"));
  EXPECT_FALSE(pad.IsWorking());
}

TEST_F(JoystickTest, IgnoresItsCornersAndASecondFingerWhichMayLookElsewhere) {
  // This point is about 1.27 radii from the middle, inside the square around the pad but outside
  // its circle. A touch has to begin inside the circle, though it may then move over the square.
  Screen::Down(At(0.9f, 0.9f));
  EXPECT_FALSE(pad.IsWorking());
  Screen::Up(At(0.9f, 0.9f));

  Screen::Down(At(0.5f, 0.5f), 0);
  Screen::Down(At(-0.5f, -0.5f), 1);
  Screen::Up(At(-0.5f, -0.5f), 1);
  // Beside the pad the second finger turns the view while the first one goes on steering.
  Screen::Down({100, 100}, 1);
  Screen::Move({120, 100}, 1);
  Screen::Move({140, 100}, 1);
  Screen::Up({140, 100}, 1);
  EXPECT_THAT(Told(), ElementsAre("0.5 0.5", "look 1"));
  Screen::Up(At(0.5f, 0.5f), 0);
}

TEST_F(JoystickTest, AnArrowGivesItsWholeDirectionUntilTheFingerSlides) {
  for (const auto& [name, way] : std::map<std::string, std::string>{
           {"Forward", "0.0 1.0"}, {"Backward", "0.0 -1.0"}, {"Left", "-1.0 0.0"}, {"Right", "1.0 0.0"}}) {
    Screen::Click(Ui(pad.Object())[name]);
    EXPECT_THAT(Told(), ElementsAre(way, "0.0 0.0"));
  }
  // Pressed at (0.1, 0.6) the arrow gives exactly forward, and a shift of 0.02 does not yet count
  // as a slide. At (0.4, 0.7) the finger's own place takes over.
  Screen::Down(At(0.1f, 0.6f));
  Screen::Move(At(0.12f, 0.6f));
  Screen::RunFrames(30);
  EXPECT_THAT(Told(), ElementsAre("0.0 1.0"));
  Screen::Move(At(0.4f, 0.7f));
  Screen::Up(At(0.4f, 0.7f));
  EXPECT_THAT(Told(), ElementsAre("0.4 0.7", "0.0 0.0"));
}

// A touch on the middle presses the jump button and raises no movement, not even "0.0 0.0".
TEST_F(JoystickTest, TheMiddleJumpsAndStandsStill) {
  Screen::Down(At(0.1f, 0.1f));
  Screen::RunFrames(30);
  Screen::Up(At(0.1f, 0.1f));
  EXPECT_THAT(Told(), ElementsAre("jump", "land"));
}

TEST_F(JoystickTest, SwitchedOffItLetsGoOfFingerAndButtons) {
  // The first place is an arrow, the second the jump button. Switching off sends the release at
  // once, so lifting the finger later adds nothing, and another finger can steer afterwards.
  for (const Vector2 place : {At(0, 0.6f), At(0, 0)}) {
    Screen::Down(place);
    pad.SetEnabled(false);
    EXPECT_FALSE(pad.IsWorking());
    Screen::Up(place);
    pad.SetEnabled(true);
    Screen::Down(At(0.5f, 0.5f), 1);
    Screen::Up(At(0.5f, 0.5f), 1);
  }
  EXPECT_THAT(Told(), ElementsAre("0.0 1.0", "0.0 0.0", "0.5 0.5", "0.0 0.0", "jump", "land", "0.5 0.5", "0.0 0.0"));
}

// No frame runs after the fade begins, so touches are blocked from its start and not just once it
// is dark.
TEST_F(JoystickTest, DoesNotWorkThroughTheBlack) {
  scene.Hud().Fading(true, 1);
  Screen::Down(At(0.5f, 0.5f));
  Screen::Up(At(0.5f, 0.5f));
  EXPECT_THAT(Told(), ElementsAre());
}
