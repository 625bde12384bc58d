#include "player/FingerGesturesWrapper.h"

#include <gtest/gtest.h>

#include <utility>

#include "engine/Time.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"

TEST(FingerGesturesWrapper, AThumbMayRollALittleInATapHoweverLongItsFrameLasts) {
  auto& gestures = SceneObject::Create("Gestures").Add<FingerGesturesWrapper>();
  int taps = 0;
  const Subscription listening = gestures.Tap.Subscribe([&](int, Vector2) { ++taps; });
  const auto pass = [&](double seconds) {
    Time::BeginFrame(seconds);
    Input::Poll();
    gestures.OnInput();
  };
  constexpr float kFarthest = 1.5f * 320 / 25.4f;  // pixels
  for (const double frame : {1 / 120.0, 1 / 60.0, 1 / 30.0, 0.25}) {
    for (const float way : {kFarthest - 0.1f, kFarthest + 0.1f}) {
      const Vector2 place(300, 300);
      Input::SimulateTouchDown(0, place);
      pass(frame);
      Input::SimulateTouchUp(0, place + Vector2(way, 0));
      pass(frame);
      EXPECT_EQ(std::exchange(taps, 0), way < kFarthest) << way << " pixels in " << frame << " s";
    }
  }
  gestures.Object().Destroy();
}
