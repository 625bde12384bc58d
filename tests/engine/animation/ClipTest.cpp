/*
 * Plays short clips on a small body of named objects and checks poses, calls and states after a
 * set number of frames. Text becomes a ClipSet; a ClipPlayer, or a StateMachine that follows the
 * rules in the same text, then moves the objects whose names the channels bear. Time passes only
 * in Run, 0.05 seconds a frame, so the expected poses can be worked out from the keys. The tests
 * of Clip alone need no scene and read the channels directly.
 */
#include "engine/animation/Clip.h"

#include <gmock/gmock.h>

#include "engine/Errors.h"
#include "engine/Time.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateMachine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTree.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// The order counts: tests reach Walk's Leg channel as clips[1].channels[0]. Wave alone is on layer
// 1, where it can run beside a clip of layer 0.
const ClipSet kClips = ClipSet::FromText(R"(
  clip Idle 2 loop
    Head  turn  0: 0 0 0   1: 20 0 0   2: 0 0 0
  clip Walk 1 loop
    Leg   turn  0: 30 0 0  0.5: -30 0 0  1: 30 0 0
    call Step at 0
    call Step at 0.5
  clip Jump 0.4            # once
    .     move  0: 0 0 0  0.2: 0 1 0  0.4: 0 0 0
    call Land at 0.4
  clip Bow 0.5 pingpong
    Arm   size  0: 1 1 1   0.5: 1 2 1
  clip Wave 1 layer 1
    Leg   turn  0: 0 0 0   0.25: 0 90 0   1: 0 90 0

  start -> Idle
  Idle  -> Walk  if Moving
  Walk  -> Idle  unless Moving
  any   -> Jump  on Jump
  Jump  -> Idle
  any   -> Wave  on Wave
)");

class ClipTest : public testing::Test {
 protected:
  // _body is declared further down but already made when this body runs, since members are
  // initialised first.
  ClipTest() {
    for (const char* name : {"Head", "Leg", "Arm"}) SceneObject::Create(name, &_body);
  }
  ~ClipTest() override { SceneTree::DestroyAll(); }

  void Run(float seconds) {
    // Subtracting 0.05 leaves rounding remainders; the margin keeps them from adding a frame, so
    // 0.2 gives four.
    for (; seconds > 0.0001f; seconds -= 0.05f) {
      Time::BeginFrame(0.05);
      SceneTree::StartNewComponents();
      SceneTree::RunPhase(FramePhase::LateFrame);
    }
  }

  Vector3 Angles(const char* name) { return ToEuler(_body.FindBelow(name)->LocalRotation()); }

  // Empties the list as well, so a check sees only the names called since the one before.
  std::vector<std::string> Calls() { return std::exchange(_calls, {}); }

  SceneObject& _body = SceneObject::Create("Sheep");
  std::vector<std::string> _calls;
};

class ClipPlayerTest : public ClipTest {
 protected:
  ClipPlayer& _player = _body.Add<ClipPlayer>(kClips);
  // Ends before ~ClipTest destroys the scene and the player with it, as members of the derived
  // class go first.
  Subscription _called = _player.Called.Subscribe([this](const std::string& name) { _calls.push_back(name); });
};

}  // namespace

TEST(Clip, ShortFormsBecomeKeys) {
  const ClipSet set = ClipSet::FromText(R"(
use moves
clip Walk 2 loop with Trot 0.5 Wag
  Ear*  turn  swing 0 0 8 around 5 0 -20 times 2 late 0.25
  Neck  turn  reach 40 0 0 in 0.5)");
  const auto turn = [&](std::string_view object, float seconds) {
    std::vector<Vector3> values;
    // Collects every Turn channel of the object, so a single expected value also shows that there
    // is only one.
    for (const Clip::Channel& channel : set.clips[0].channels) {
      if (channel.object == object && channel.part == Clip::Part::Turn)
        values.push_back(glm::round(channel.At(seconds)));
    }
    return values;
  };
  using testing::ElementsAre;
  EXPECT_THAT(turn("LegFrontRight", 0.5f), ElementsAre(Vector3(14, 0, 0)));  // half as far, twice as slowly
  EXPECT_THAT(turn("Tail", 0.125f), ElementsAre(Vector3(0, 32, 0)));         // the later one only
  // Two swings in 2 seconds take 1 second each, and 0.25 late puts time 0 at the low end: -20 - 8
  // = -28. At 1.5 the swing is at the high end, -20 + 8 = -12, which the left ear mirrors to 12.
  EXPECT_THAT(turn("EarRight", 0), ElementsAre(Vector3(5, 0, -28)));
  EXPECT_THAT(turn("EarLeft", 1.5f), ElementsAre(Vector3(5, 0, 12)));
  EXPECT_THAT(turn("Neck", 1.5f), ElementsAre(Vector3(40, 0, 0)));
  EXPECT_THAT(turn("Neck", 2), ElementsAre(Vector3(0)));
  EXPECT_THROW(ClipSet::FromText("clip Walk 1 with Trot"), ArgumentError);
}

TEST(Clip, SaysWhichLineIsWrong) {
  for (const auto& [text, message] : std::vector<std::pair<std::string, std::string>>{
           {"clip Walk 0", "Line 1: A clip needs a length"},
           {"clip Walk 1\n  Leg bend 0: 1 2 3", "Line 2: An object can turn, move or size, not \"bend\""},
           {"clip Walk 1\n  Leg turn 0: 1 2", "Line 2: One of three values is missing"},
           {"clip Walk 1\n\n  Leg turn 0.5: 1 2 3  0.5: 1 2 3", "Line 3: The times must rise"},
           {"clip Walk 1\nWalk -> Run", "no clip for the rule \"Walk -> Run\""}}) {
    EXPECT_THAT([&text = text] { ClipSet::FromText(text); }, ThrowsMessage<ArgumentError>(HasSubstr(message)));
  }
}

TEST(Clip, PassesThroughItsKeysWithoutOvershooting) {
  const Clip::Channel& turn = kClips.clips[1].channels[0];
  EXPECT_FLOAT_EQ(turn.At(0.25f).x, 0);
  // Just above the first key's 30, so that the strict fall is checked from the first value on.
  float last = 31;
  for (int i = 0; i <= 10; ++i) {
    const float angle = turn.At(float(i) * 0.05f).x;
    EXPECT_LT(angle, last);
    last = angle;
  }
  EXPECT_FLOAT_EQ(last, -30);
}

TEST_F(ClipPlayerTest, PlaysOnceTellsAndReturnsToTheOwnPose) {
  _body.SetLocalPosition({5, 0, 0});
  EXPECT_FLOAT_EQ(_player.Play("Jump"), 0.4f);
  Run(0.2f);
  EXPECT_NEAR(_body.LocalPosition().y, 1, 1e-4);
  Run(0.2f);
  EXPECT_FALSE(_player.IsPlaying("Jump"));
  EXPECT_THAT(Calls(), ElementsAre("Land"));
  Run(0.5f);
  EXPECT_EQ(_body.LocalPosition(), Vector3(5, 0, 0));
  EXPECT_THROW(_player.Play("Swim"), ArgumentError);
}

TEST_F(ClipPlayerTest, LoopsUntilItIsSwitchedToOnce) {
  _player.Play("Walk");
  Run(2.2f);
  // Steps fall at 0, 0.5, 1, 1.5 and 2: the call at 0 counts in the first round too.
  EXPECT_THAT(Calls(), ElementsAre("Step", "Step", "Step", "Step", "Step"));
  EXPECT_NEAR(_player.NormalizedTime("Walk"), 2.2f, 1e-3);
  _player.SetMode("Walk", Clip::Mode::Once);
  // Once lets the round under way run out: 2.2 + 0.75 = 2.95 still plays, 3.05 is past its end at
  // 3.
  Run(0.75f);
  EXPECT_TRUE(_player.IsPlaying("Walk"));
  Run(0.1f);
  EXPECT_FALSE(_player.IsPlaying("Walk"));
}

TEST_F(ClipPlayerTest, PingPongGoesThereAndBack) {
  _player.SetSpeed("Bow", 2);
  EXPECT_FLOAT_EQ(_player.Play("Bow"), 0.25f);
  // Half a second at double speed takes 0.25, so the three stops are there, back, and there again.
  for (float size : {2.0f, 1.0f, 2.0f}) {
    Run(0.25f);
    EXPECT_NEAR(_body.FindBelow("Arm")->LocalScale().y, size, 1e-4);
  }
}

TEST_F(ClipPlayerTest, QueuedClipsFollowWhenTheOthersAreOver) {
  EXPECT_FLOAT_EQ(_player.Queue("Jump") + _player.Queue("Jump") + _player.Queue("Walk"), 1.8f);
  // The two jumps last until 0.8, so 0.75 lies in the second and 0.85 in Walk.
  Run(0.75f);
  EXPECT_TRUE(_player.IsPlaying("Jump"));
  Run(0.1f);
  EXPECT_TRUE(_player.IsPlaying("Walk"));
  EXPECT_FALSE(_player.IsPlaying("Jump"));
  _player.Queue("Jump");
  // Must drop the queued Jump as well, or it would start during the next two seconds.
  _player.StopAll();
  Run(2);
  EXPECT_FALSE(_player.IsPlaying());
}

TEST_F(ClipPlayerTest, CrossFadesSmoothlyAndHigherLayersCoverLowerOnes) {
  _player.Play("Walk");
  Run(0.5f);
  EXPECT_NEAR(Angles("Leg").x, 330, 0.1);
  _player.CrossFade("Idle", 0.4f);
  Run(0.2f);
  // Idle has no keys for Leg, so half way through the fade Walk weighs half against the own angle
  // of 0. Walk runs on meanwhile, from 0.5 to 0.7.
  EXPECT_NEAR(Angles("Leg").x, 360 - 0.5f * -kClips.clips[1].channels[0].At(0.7f).x, 0.2);
  _player.Play("Walk");
  _player.Play("Wave");
  Run(0.5f);
  // Wave has held its last angle since 0.25 and covers Walk's x completely, though Walk goes on
  // below it.
  EXPECT_NEAR(Angles("Leg").x, 0, 0.1);
  EXPECT_NEAR(Angles("Leg").y, 90, 0.1);
  EXPECT_TRUE(_player.IsPlaying("Walk"));
}

TEST_F(ClipTest, StateMachineFollowsItsRules) {
  StateMachine& states = _body.Add<StateMachine>(kClips);
  Run(0.1f);
  EXPECT_EQ(states.State(0), "Idle");
  states.SetFlag("Moving", true);
  Run(0.1f);
  EXPECT_EQ(states.State(0), "Walk");
  states.Fire("Jump");
  states.Fire("Wave");
  Run(0.1f);
  EXPECT_EQ(states.State(0), "Jump");
  EXPECT_TRUE(states.IsIn("Wave"));
  Run(0.5f);
  EXPECT_EQ(states.State(0), "Walk");  // over to idle, and on because the flag still stands
  states.ClearFlags();
  Run(1);
  EXPECT_EQ(states.State(0), "Idle");
  // No rule leads on from Wave, so its layer is empty once the clip is over.
  EXPECT_EQ(states.State(1), "");
  // HasFlag asks whether the rules know such a flag, not whether it is set: ClearFlags has just
  // cleared it.
  EXPECT_TRUE(states.HasFlag("Moving") && states.HasTrigger("Jump") && !states.HasFlag("Jump"));
  EXPECT_THROW(states.Fire("Moving"), ArgumentError);
}
