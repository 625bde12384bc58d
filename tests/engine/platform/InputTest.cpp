/*
 * Checks how events become the input of a frame. A test queues events, by the Simulate functions
 * or straight through SDL, then begins a frame, whose Poll turns them into touches, pinches, keys
 * and typed text. Most notices are sent by that Poll, but a pause is told at once, while the event
 * is being pushed. Input keeps its state between tests, so fingers and pauses have to be ended
 * before a test is over.
 */
#include "engine/platform/Input.h"

#include <SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <vector>

#include "engine/Errors.h"
#include "engine/Time.h"
#include "engine/platform/Device.h"

namespace {

using Phase = Touch::Phase;
using testing::ElementsAre;

class InputTest : public testing::Test {
 protected:
  // Takes up what is still queued, and makes the test's thread the one that polls.
  InputTest() { Frame(); }

  // The clock goes first, so that the touches read by Poll count this frame's time.
  void Frame(float seconds = 0.1f) {
    Time::BeginFrame(seconds);
    Input::Poll();
  }

  // "finger phase x,y movement seconds" of each notice in this frame, in whole numbers and tenths of a second.
  std::vector<std::string> Notices() const {
    std::vector<std::string> notices;
    for (const Touch& touch : Input::Touches()) {
      const char* phase = touch.phase == Phase::Began ? "began" : touch.phase == Phase::Held ? "held" : "ended";
      char text[80];
      std::snprintf(text, sizeof text, "%d %s %.0f,%.0f %+.0f,%+.0f %.1f", touch.finger, phase, touch.position.x,
                    touch.position.y, touch.movement.x, touch.movement.y, touch.seconds);
      notices.push_back(text);
    }
    return notices;
  }

  // SDL_PushEvent calls event watchers at once on the calling thread, before any Poll; the tests
  // of pauses depend on it. The fields of SDL_Event share their memory, so the window field
  // matters for window events only.
  void Send(Uint32 type, Uint8 windowEvent = 0) {
    SDL_Event event{};
    event.type = type;
    event.window.event = windowEvent;
    SDL_PushEvent(&event);
  }
};

}  // namespace

// Fingers that began or ended in a frame come first, in the order of their events, and those
// merely held follow. Movements within a frame add up: from 100,200 over 110,200 to 130,190 is
// +30,-10.
TEST_F(InputTest, TellsWhatEachFingerDoes) {
  Input::SimulateTouchDown(0, {100, 200});
  Frame();
  EXPECT_THAT(Notices(), ElementsAre("0 began 100,200 +0,+0 0.0"));
  Frame();
  EXPECT_THAT(Notices(), ElementsAre("0 held 100,200 +0,+0 0.1"));

  Input::SimulateTouchMove(0, {110, 200});
  Input::SimulateTouchMove(0, {130, 190});
  Input::SimulateTouchDown(1, {640, 360});
  Frame();
  EXPECT_THAT(Notices(), ElementsAre("1 began 640,360 +0,+0 0.0", "0 held 130,190 +30,-10 0.2"));

  Input::SimulateTouchMove(0, {131, 190});
  // The place of lifting counts as movement as well: 130 to 131 to 132 makes +2.
  Input::SimulateTouchUp(0, {132, 190});
  Frame();
  EXPECT_THAT(Notices(), ElementsAre("0 ended 132,190 +2,+0 0.3", "1 held 640,360 +0,+0 0.1"));

  Input::SimulateTouchUp(1, {640, 360});
  // A tap within one frame yields two notices, so neither its beginning nor its end is lost.
  Input::SimulateTouchDown(0, {5, 5});  // a tap within one frame
  Input::SimulateTouchUp(0, {5, 5});
  Frame();
  EXPECT_THAT(Notices(), ElementsAre("1 ended 640,360 +0,+0 0.2", "0 began 5,5 +0,+0 0.0", "0 ended 5,5 +0,+0 0.0"));
  Frame();
  EXPECT_THAT(Notices(), ElementsAre());
}

// An inch has 25.4 millimetres: 508 / 25.4 = 20. A mouse gets 3.78, as at 96 dots per inch, though
// the screen has 508. Densities of 0, 1 and 10000 are not believed and give 12.6, as at 320.
TEST_F(InputTest, TellsHowManyPixelsAMillimetreHas) {
  struct Case {
    float dpi;
    SDL_TouchID hand;
    float pixels;
  };
  for (auto [dpi, hand, pixels] : {Case{508, 1, 20},
                                   {508, SDL_MOUSE_TOUCHID, 3.78f},
                                   {0, 1, 12.6f},  // nonsense, as some screens tell
                                   {1, 1, 12.6f},
                                   {10000, 1, 12.6f}}) {
    Device::Set({.dpi = dpi});
    // Down and up in the same frame leave two touches and no finger behind for the next case.
    for (Uint32 type : {SDL_FINGERDOWN, SDL_FINGERUP}) {
      SDL_Event event{};
      event.tfinger.type = type;
      event.tfinger.touchId = hand;
      SDL_PushEvent(&event);
    }
    Frame();
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_NEAR(Input::Touches()[0].pixelsPerMillimetre, pixels, 0.01f) << dpi;
  }
  Device::Set({});
}

TEST_F(InputTest, LiftsAllFingersWhenTheProgramLeavesTheScreen) {
  Input::SimulateTouchDown(0, {1, 1});
  Frame();
  Send(SDL_APP_WILLENTERBACKGROUND);
  // The program is back before the frame begins, yet the finger stays lifted.
  Send(SDL_APP_DIDENTERFOREGROUND);
  Frame();
  EXPECT_THAT(Notices(), ElementsAre("0 ended 1,1 +0,+0 0.1"));
}

// The pause between the two touches ends the first one where it was, though no finger was reported
// up. The second is thus a new touch and not a jump by 4,4.
TEST_F(InputTest, WhatIsSimulatedComesInItsOrder) {
  Input::SimulateTouchDown(0, {1, 1});
  Input::SimulatePause(true);
  Input::SimulatePause(false);
  Input::SimulateTouchDown(0, {5, 5});
  Frame();
  EXPECT_THAT(Notices(), ElementsAre("0 began 1,1 +0,+0 0.0", "0 ended 1,1 +0,+0 0.0", "0 began 5,5 +0,+0 0.0"));
  // Leaves no finger down for the next test.
  Input::SimulateTouchUp(0, {5, 5});
  Frame();
}

TEST_F(InputTest, PinchesWithTwoFingersOrTheWheel) {
  Input::SimulateTouchDown(0, {100, 100});
  Input::SimulateTouchDown(1, {200, 100});
  Frame();
  // Both fingers have only just come down, so there is no change of distance to tell yet.
  EXPECT_FALSE(Input::CurrentPinch());
  Input::SimulateTouchMove(1, {300, 100});
  Frame();
  ASSERT_TRUE(Input::CurrentPinch());
  // The distance grows from 100 to 200, a movement of 100, and the middle of 100 and 300 is 200.
  EXPECT_NEAR(Input::CurrentPinch()->movement, 100, 0.01);
  EXPECT_NEAR(Input::CurrentPinch()->position.x, 200, 0.01);
  Input::SimulateTouchUp(0, {100, 100});
  Input::SimulateTouchUp(1, {300, 100});
  Frame();
  EXPECT_FALSE(Input::CurrentPinch());

  Input::SimulateWheel(-2);
  Frame();
  ASSERT_TRUE(Input::CurrentPinch());
  EXPECT_EQ(Input::CurrentPinch()->wheel, -2);
  // Turning the wheel down counts as fingers closing.
  EXPECT_LT(Input::CurrentPinch()->movement, 0);
}

TEST_F(InputTest, TellsKeysByPlaceAndName) {
  EXPECT_EQ(Input::KeyNamed("W"), Key::W);
  EXPECT_EQ(Input::KeyNamed("Left Shift"), Key::LeftShift);
  EXPECT_EQ(Input::KeyNamed("F12"), Key::F12);
  EXPECT_EQ(Input::KeyNamed("Up"), Key::Up);
  EXPECT_THROW(Input::KeyNamed("Anything"), ArgumentError);

  Input::SimulateKeyDown(Key::W);
  Frame();
  EXPECT_TRUE(Input::WentDown(Key::W) && Input::IsHeld(Key::W));
  Frame();
  EXPECT_TRUE(!Input::WentDown(Key::W) && Input::IsHeld(Key::W));
  Input::SimulateKeyUp(Key::W);
  Input::SimulateKeyDown(Key::Space);  // down and up within one frame
  Input::SimulateKeyUp(Key::Space);
  // Space is no longer held, but its press must not be missed: WentDown tells of it all the same.
  Frame();
  EXPECT_FALSE(Input::IsHeld(Key::W) || Input::IsHeld(Key::Space));
  EXPECT_TRUE(Input::WentDown(Key::Space));
}

TEST_F(InputTest, GivesKeysToTheTextWhileOneIsTyped) {
  int escapes = 0;
  Subscription listening = Input::EscapePressed.Subscribe([&] { ++escapes; });
  Input::SimulateKeyDown(Key::W);
  Frame();
  // Held keys are let go at once, without waiting for a frame.
  Input::StartTyping();
  EXPECT_FALSE(Input::IsHeld(Key::W)) << "the player does not walk on";

  Input::SimulateText("h\xC3\xA9");
  Input::SimulateKeyDown(Key::Backspace);
  Input::SimulateText("i");
  Input::SimulateKeyDown(Key::Escape);
  Frame();
  std::string typed;
  // Text and keys come as one sequence, so that Backspace strikes out what was typed before it and
  // not the "i" after it. The é is two bytes and stays whole.
  for (const Typed& piece : Input::WhatWasTyped()) typed += piece.key == Key::Backspace ? "<" : piece.text;
  EXPECT_EQ(typed, "h\xC3\xA9<i");
  // While typing, Backspace belongs to the text alone; Escape still works as a key, so that a text
  // field can be left.
  EXPECT_FALSE(Input::WentDown(Key::Backspace));
  EXPECT_TRUE(Input::WentDown(Key::Escape));
  EXPECT_EQ(escapes, 1);

  Input::StopTyping();
  Input::SimulateKeyUp(Key::Escape);
  Input::SimulateKeyDown(Key(SDL_SCANCODE_AC_BACK));  // a phone's back key
  Input::SimulateText("x");
  Frame();
  EXPECT_EQ(escapes, 2);
  // Text that arrives after StopTyping is dropped.
  EXPECT_TRUE(Input::WhatWasTyped().empty());
}

TEST_F(InputTest, TellsOfAPauseBeforeTheSystemGoesOn) {
  std::string heard;
  Subscription pause = Input::PauseChanged.Subscribe([&](bool paused) { heard += paused ? "pause " : "resume "; });
  Subscription focus = Input::FocusChanged.Subscribe([&](bool focused) { heard += focused ? "focus " : "blur "; });
  Subscription memory = Input::MemoryRanLow.Subscribe([&] { heard += "memory "; });
  Subscription quit = Input::QuitAsked.Subscribe([&] { heard += "quit "; });

  Send(SDL_APP_WILLENTERBACKGROUND);
  EXPECT_EQ(heard, "pause ") << "a phone may not give the program another frame";
  Send(SDL_APP_DIDENTERFOREGROUND);
  Send(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST);
  Send(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_GAINED);
  Send(SDL_APP_LOWMEMORY);
  Send(SDL_QUIT);
  Frame();
  EXPECT_EQ(heard, "pause resume blur focus memory quit ");
}

// The system does not say when a finger goes up over another window.
TEST_F(InputTest, TheFingersOfAMinimizedWindowAreLifted) {
  Input::SimulateTouchDown(0, {100, 200});
  Frame();
  // The finger is reported as ended at its last known place, and the program counts as away until
  // the window is restored.
  Send(SDL_WINDOWEVENT, SDL_WINDOWEVENT_MINIMIZED);
  Frame();
  EXPECT_THAT(Notices(), ElementsAre("0 ended 100,200 +0,+0 0.1"));
  EXPECT_TRUE(Input::IsAway());
  Send(SDL_WINDOWEVENT, SDL_WINDOWEVENT_RESTORED);
  Frame();
  EXPECT_FALSE(Input::IsAway());
}

// A phone loads the program on the thread of its own interface, and tells of pauses there, too.
TEST_F(InputTest, TellsOfAPauseOnlyOnTheThreadOfTheGame) {
  std::vector<std::thread::id> heard;
  Subscription pause = Input::PauseChanged.Subscribe([&](bool) { heard.push_back(std::this_thread::get_id()); });
  // By calling Frame this thread becomes the game's, so the pause pushed next is heard here at
  // once, before another frame.
  std::thread game([&] {
    Frame();
    Send(SDL_APP_WILLENTERBACKGROUND);
    EXPECT_EQ(heard, std::vector{std::this_thread::get_id()});
    Send(SDL_APP_DIDENTERFOREGROUND);
    Frame();
  });
  game.join();
  // After the join no other thread touches the list. The test's own thread has not polled since
  // the game's did, so a pause pushed from it must stay unheard.
  heard.clear();
  Send(SDL_APP_WILLENTERBACKGROUND);
  EXPECT_TRUE(heard.empty());
  // Takes the pause back, and the frame makes this thread the polling one again for the tests that
  // follow.
  Send(SDL_APP_DIDENTERFOREGROUND);
  Frame();
}
