/*
 * Follows another player's avatar from the session's events to what is seen on the screen. Avatars
 * listens to a Multiplayer session and finds an Enemy by the player's number; the Enemy then
 * glides, turns and plays clips as frames pass. The first two tests cover Angles, which turns a
 * yaw into the direction that is sent and back.
 */
#include "game/room/Enemy.h"

#include <gtest/gtest.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/WorldText.h"
#include "entities/models/PersonModel.h"
#include "game/room/Angles.h"
#include "game/room/Avatars.h"
#include "net/Multiplayer.h"
#include "support/Screen.h"

namespace {

TEST(Angles, DirectionsGiveTheirAngles) {
  // Angles grow from +z over -x, so -x is a quarter turn and +z itself gives the full turn, not 0.
  // Zero is the answer to what is no direction: no length, a part above 1, or NAN.
  const struct {
    float x, z, angle;
  } cases[] = {{0, 1, 6.2831855f},       {-1, 0, 1.5707964f}, {0, -1, 3.1415927f}, {1, 0, 4.712389f},
               {-0.1f, 0.1f, 0.785398f}, {0, 0, 0},           {2, 0, 0},           {NAN, 1, 0}};
  for (const auto& one : cases) EXPECT_NEAR(Angles::GetAngle(one.x, one.z), one.angle, 1e-5f) << one.x << ' ' << one.z;
}

// Every hundredth from 0 to 6.27 must come back to within about half a hundredth. The zero vector
// is the answer to a yaw out of range, so no valid yaw may give it.
TEST(Angles, EveryYawSurvivesTheWire) {
  for (int hundredths = 0; hundredths < 628; hundredths++) {
    const Vector3 at = Angles::GetAt(float(hundredths) / 100);
    ASSERT_NE(at, Vector3(0)) << hundredths;
    ASSERT_NEAR(Angles::GetAngle(at.x, at.z), float(hundredths) / 100, 0.00501f);
  }
  EXPECT_NEAR(Angles::GetAt(0).z, 0.0099993f, 1e-6f);
  EXPECT_EQ(Angles::GetAt(6.28f), Angles::GetAt(0));
  for (const float none : {-0.1f, 6.3f, NAN}) EXPECT_EQ(Angles::GetAt(none), Vector3(0));
}

class EnemyTest : public testing::Test, protected Screen {
 protected:
  EnemyTest() { session.PlayerJoinedRoom.Raise({8, "Bob", 0, {8, {0, 70, 0}}}); }
  Enemy& Bob() { return *avatars.Find(8); }
  void MoveTo(float x, float yaw = 0) { session.EnemyMoved.Raise({8, {x, 70, 0}, Angles::GetAt(yaw)}); }
  float X() { return Bob().Object().Position().x; }
  bool Plays(std::string_view clip) { return Bob().Person().Clips().IsPlaying(clip); }

  Multiplayer session;
  Avatars& avatars = SceneObject::Create("Enemies").Add<Avatars>(session, SceneObject::Create("Eye"));
};

TEST_F(EnemyTest, GlidesWalkingAndStandsWhereItIsTold) {
  // The model hangs 1.6 below the position that is told: 70 becomes 68.4.
  EXPECT_NEAR(Bob().Person().Object().Position().y, 68.4f, 1e-4f);
  MoveTo(0.4f, 1.57f);
  EXPECT_NEAR(Bob().Object().Forward().x, 1, 0.001f);
  RunFrames(3);
  // At 4.65 blocks a second three frames cover about 0.23. The whole 0.4 takes some 5 frames, so
  // after 30 more it stands exactly there.
  EXPECT_NEAR(X(), 4.65f * 3 / 60, 0.001f);
  EXPECT_TRUE(Plays("Walk"));
  RunFrames(30);
  EXPECT_EQ(X(), 0.4f);
  EXPECT_TRUE(Plays("Idle"));
  EXPECT_FALSE(Plays("Walk"));
}

TEST_F(EnemyTest, ShowsNoNameThatLiesAcrossTheWorld) {
  session.PlayerInfoUpdated.Raise({8, std::string(9000, 'x'), 0});
  EXPECT_EQ(Bob().NickName().Text(), std::string(40, 'x'));
}

TEST_F(EnemyTest, KeepsThePaceOfAFastPlayerWithoutStopping) {
  for (int move = 1; move <= 40; move++) {
    MoveTo(float(move));  // ten blocks a second
    for (int frame = 0; frame < 6; frame++) {
      const float before = X();
      RunFrames();
      // The first twenty moves let the pace settle.
      if (move > 20) {
        ASSERT_NEAR((X() - before) * 60, 10, 0.5f);
      }
    }
  }
  // The last move told of 40, so at ten blocks a second the avatar runs about 0.2 s behind.
  EXPECT_NEAR(X(), 38, 0.1f);

  RunFrames(120);  // a pause leaves the average alone: three times 0.1 s
  MoveTo(40.5f);
  RunFrames(60);
  MoveTo(43.5f);
  RunFrames(9);
  // The 3 blocks from 40.5 take 0.3 s, so after 9 frames, or 0.15 s, half of them are done. Had
  // the pause entered the average, it would be further back.
  EXPECT_NEAR(X(), 42, 0.05f);
}

TEST_F(EnemyTest, JumpsFarWaysAndWalksNoMore) {
  MoveTo(0.4f);
  RunFrames();
  // The step from 3e38 to -3e38 is more than a float can hold, so the distance becomes infinite
  // and must still end in a plain jump.
  for (const float far : {30.0f, 3e38f, -3e38f, 0.0f}) {
    MoveTo(far);
    RunFrames(30);
    EXPECT_EQ(X(), far);
    EXPECT_FALSE(Plays("Walk"));
  }
}

TEST_F(EnemyTest, StrikesOnceOrUntilTheHoldEnds) {
  const auto digsAfter = [&](ActionType action, int frames) {
    session.EnemyActioned.Raise({8, action});
    RunFrames(frames);
    return Plays("Dig");
  };
  EXPECT_FALSE(digsAfter(ActionType(9), 1));
  EXPECT_TRUE(digsAfter(ActionType::Click, 5));
  // One strike is over within 60 frames, whereas a hold still digs after 600.
  EXPECT_FALSE(digsAfter(ActionType::Click, 60));
  EXPECT_TRUE(digsAfter(ActionType::HoldStart, 600));
  EXPECT_FALSE(digsAfter(ActionType::HoldFinish, 1));
}

TEST_F(EnemyTest, TheNextPlayerGetsTheAvatarOfOneWhoLeftAsNew) {
  Enemy& used = Bob();
  MoveTo(0.4f);
  session.EnemyActioned.Raise({8, ActionType::HoldStart});
  session.PlayerLeftRoom.Raise(8);
  EXPECT_FALSE(used.IsActive());
  MoveTo(5);  // of nobody

  session.PlayerJoinedRoom.Raise({9, "Cy", 0, {9, {1, 2, 3}}});
  // An empty list after the join must not take the new avatar away.
  session.PlayersListReceived.Raise({});
  RunFrames(5);
  EXPECT_EQ(avatars.Enemies(), (std::map<int, Enemy*>{{9, &used}}));
  EXPECT_EQ(used.Object().Name(), "Enemy Cy");
  EXPECT_EQ(used.Object().Position(), Vector3(1, 2, 3));
  // The hold of the player who left was never finished, so only the reuse itself can have ended
  // this clip.
  EXPECT_FALSE(used.Person().Clips().IsPlaying("Dig"));
}

}  // namespace
