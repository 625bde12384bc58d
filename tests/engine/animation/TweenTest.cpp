/*
 * Drives tweens by hand, a tenth of a second per frame through Tweens::Advance, and checks where
 * the object stands, how often callbacks run and whether the handle still counts as running. No
 * scene phases run here, yet a tween depends on whether its object lives and is active. The easing
 * curves are tested apart, as plain functions of a part from 0 to 1.
 */
#include "engine/animation/Tween.h"

#include <gmock/gmock.h>

#include "engine/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTree.h"

namespace {

class TweenTest : public testing::Test {
 protected:
  ~TweenTest() override { SceneTree::DestroyAll(); }

  void RunFrames(int count) {
    for (int i = 0; i < count; ++i) {
      Time::BeginFrame(0.1);
      Tweens::Advance();
    }
  }

  SceneObject& _item = SceneObject::Create("Item");
};

}  // namespace

TEST_F(TweenTest, ReachesItsGoalExactlyAndTellsOnce) {
  int done = 0;
  _item.SetLocalPosition({1, 0, 0});
  const Tween tween = Tweens::Move(_item, {0, 0.7f, 0}, 0.45f, {.easing = Easing::QuadOut, .done = [&] { ++done; }});
  RunFrames(2);
  // After 0.2 of 0.45 seconds QuadOut has come 0.69 of the way, to y = 0.48; a linear move would
  // be at 0.31.
  EXPECT_GT(_item.LocalPosition().y, 0.4f);
  EXPECT_EQ(done, 0);
  // The fifth frame in all steps past 0.45, so the goal has to be set exactly and not overshot.
  RunFrames(5);
  EXPECT_EQ(_item.LocalPosition(), Vector3(0, 0.7f, 0));
  EXPECT_EQ(done, 1);
  EXPECT_FALSE(tween.IsRunning());
}

TEST_F(TweenTest, EndsWithItsObjectAndWaitsWhileThatIsOff) {
  int calls = 0;
  const Tween tween = Tweens::Run(_item, 1, [&](float) { ++calls; }, {.done = [&] { calls += 100; }});
  RunFrames(2);
  _item.SetActive(false);
  RunFrames(20);
  _item.SetActive(true);
  RunFrames(2);
  // Two calls before and two after: the 2 seconds switched off do not count, or done would have
  // added 100.
  EXPECT_EQ(calls, 4);
  _item.Destroy();
  EXPECT_FALSE(tween.IsRunning());
  RunFrames(20);
  EXPECT_EQ(calls, 4);
}

TEST_F(TweenTest, CanBeStoppedFinishedAndReplacedFromInside) {
  Tween tween;
  tween = Tweens::Run(_item, 1,
                      [&](float part) {
                        if (part < 1) tween.Finish();
                      },
                      {.done = [&] {
                        // Overwrites the handle of the tween that is just ending; a move of zero
                        // seconds must still reach its goal.
                        tween = Tweens::Move(_item, {3, 0, 0}, 0);
                      }});
  RunFrames(2);
  EXPECT_EQ(_item.LocalPosition().x, 3);
  EXPECT_FALSE(tween.IsRunning());
}

TEST(Easing, BeginsAtZeroAndEndsAtOne) {
  for (Easing easing : {Easing::Linear, Easing::QuadIn, Easing::QuadOut, Easing::QuadInOut, Easing::CubicOut,
                        Easing::SineInOut, Easing::BackOut, Easing::BounceOut}) {
    EXPECT_NEAR(Eased(easing, 0), 0, 1e-5) << int(easing);
    EXPECT_NEAR(Eased(easing, 1), 1, 1e-5) << int(easing);
    for (float part = 0; part < 1; part += 0.01f) {  // no jumps
      // Allows a slope of 9, enough for the steep parts of a bounce, but no break in the curve.
      EXPECT_NEAR(Eased(easing, part), Eased(easing, part + 0.01f), 0.09) << int(easing) << " at " << part;
    }
  }
}
