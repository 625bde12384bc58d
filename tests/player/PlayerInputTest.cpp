#include "player/PlayerInput.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "core/settings/OptionsStorage.h"
#include "engine/drawing/Graphics.h"
#include "engine/platform/Input.h"
#include "player/FingerGesturesWrapper.h"
#include "support/Camp.h"

using namespace BlockSet;
using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

class PlayerInputTest : public testing::Test {
 protected:
  PlayerInputTest()
      : input(SceneObject::Create("Input").Add<PlayerInput>(
            camp.player, SceneObject::Create("Gestures").Add<FingerGesturesWrapper>())) {
    input.SetBorders({0, 0}, 50, {float(Graphics::Width()), 0}, float(Graphics::Height()), {});
    camp.player.Look(FromEuler({70, 0, 0}));  // at the ground
    subscriptions.push_back(input.FingerDown.Subscribe([this] { Note("down"); }));
    subscriptions.push_back(input.FingerUp.Subscribe([this](const Ray&) { Note("up"); }));
    subscriptions.push_back(input.Build.Subscribe([this](const Ray&) { Note("build"); }));
    subscriptions.push_back(input.DigStart.Subscribe([this](const Ray&) { Note("start"); }));
    subscriptions.push_back(input.Dig.Subscribe([this](const Ray&) { Note("dig"); }));
    subscriptions.push_back(input.DigStop.Subscribe([this](const Ray*) { Note("stop"); }));
    subscriptions.push_back(input.Look.Subscribe([this](Quaternion rotation, int) { camp.player.Look(rotation); }));
  }

  ~PlayerInputTest() override { Up(); }

  void Note(const std::string& what) { told.push_back(fmt::format("{} {:.1f}", what, float(frame) / 60)); }
  std::vector<std::string> Told() { return std::exchange(told, {}); }

  void Frames(float seconds) {
    for (int i = 0; i < int(seconds * 60); ++i) {
      camp.Frame();
      ++frame;
    }
  }
  void Down(Vector2 way = {}) {
    frame = 0;
    point = Graphics::Size() * 0.5f + way;
    Input::SimulateTouchDown(0, point);
  }
  void Drag(Vector2 way, int frames) {
    for (int i = 0; i < frames; ++i) {
      point += way / float(frames);
      Input::SimulateTouchMove(0, point);
      Frames(1 / 59.0f);
    }
  }
  void Up() {
    Input::SimulateTouchUp(0, point);
    Frames(0.05f);
  }

  Camp camp;
  PlayerInput& input;
  std::vector<Subscription> subscriptions;
  std::vector<std::string> told;
  int frame = 0;
  Vector2 point{0};
};

}  // namespace

TEST_F(PlayerInputTest, DigsOneBlockAfterAnotherWhileAFingerRests) {
  camp.Hold(WOOD_PICK_ID);  // 0.84 s
  Down();
  Frames(3.1f);
  Up();
  EXPECT_THAT(Told(), ElementsAre("down 0.3", "start 0.8", "dig 1.6", "start 2.1", "dig 2.9", "stop 3.1", "up 3.1"));
}

TEST_F(PlayerInputTest, GoesOnWithTheNextBlockWhileTheFingerThatDigsSlides) {
  camp.Hold(WOOD_PICK_ID);
  for (float speed : {13, 38}) {  // one and three millimetres a second
    input.SetRotationAngle({0, 70});
    Down();
    Frames(0.9f);
    Drag({2.5f * speed, 0}, 150);
    Up();
    EXPECT_THAT(Told(), Contains(StartsWith("dig")).Times(2)) << speed;
  }
}

TEST_F(PlayerInputTest, StartsAnewWhenAnotherBlockIsChosen) {
  camp.Hold(WOOD_PICK_ID);
  Down();
  Frames(0.55f);
  input.SetNewBlockSelected();
  Frames(0.6f);
  EXPECT_THAT(Told(), ElementsAre("down 0.3", "start 1.0"));
}

TEST_F(PlayerInputTest, BuildsAtATap) {
  Down();
  Frames(0.1f);
  Up();
  EXPECT_THAT(Told(), ElementsAre("build 0.1", "stop 0.1"));
  Down({0, 100 - float(Graphics::Height()) / 2 - 60});  // on the hot bar
  Frames(0.1f);
  Up();
  EXPECT_THAT(Told(), ElementsAre("stop 0.1"));
}

TEST_F(PlayerInputTest, DigsWhatHasNoHardnessAtOnceAndBedrockNever) {
  camp.player.IsGravity = false;
  camp.player.Look(FromEuler({89.9f, 0, 0}));  // at what he hovers over
  for (auto [block, last] : {std::pair{int(TORCH_ID), "dig 0.8"}, {int(BEDROCK_ID), "stop 0.9"}}) {
    camp.map().RemoveBlock({0, 63, 0});
    camp.Put({0, 63, 0}, block);
    Down();
    Frames(0.9f);
    Up();
    EXPECT_EQ(Told().at(2), last) << block;
  }
}

TEST_F(PlayerInputTest, EatsInTheAirOnlyWhenHungry) {
  camp.Hold(Bread);
  camp.player.Look(FromEuler({-60, 0, 0}));
  for (int food : {20, 19}) {
    camp.player.SetFoodLevel(food);
    Down();
    Frames(3);
    Up();
    EXPECT_EQ(Told().size(), food == 20 ? 3u : 5u);  // with a start, and a bite after two seconds
  }
}

TEST_F(PlayerInputTest, LooksRoundAndNeverOver) {
  input.SetRotationAngle({0, 0});
  Down();
  Drag({200, 0}, 20);
  EXPECT_NEAR(camp.player.Yaw(), 90, 0.1f);  // half a degree for each pixel but those of the first frame
  Drag({0, -400}, 40);
  EXPECT_NEAR(ToEuler(camp.player.HeadRotation()).x, 89, 0.1f);
  Frames(2);  // rests now, but it was a drag
  Up();
  EXPECT_THAT(Told(), testing::Not(Contains(StartsWith("start"))));
}

TEST_F(PlayerInputTest, AThumbThatRollsStillTapsAndDigsButOneThatWentFartherLooks) {
  camp.Hold(WOOD_PICK_ID);
  struct Case {
    float there, back;  // pixels; a millimetre has 12.6
    bool isMeant;
  };
  for (auto [there, back, isMeant] : {Case{10, 0, true}, {25, 0, false}, {25, 25, false}}) {
    const auto touch = [&](float seconds) {
      input.SetRotationAngle({0, 70});
      Down();
      Drag({there, 0}, 3);
      Drag({-back, 0}, 3);
      Frames(seconds);
    };
    touch(0.1f);
    Up();
    EXPECT_EQ(testing::Value(Told(), Contains(StartsWith("build"))), isMeant) << there << " and " << back;
    touch(0.8f);
    Drag({10, 0}, 5);  // while it digs
    Frames(1);
    Up();
    EXPECT_EQ(testing::Value(Told(), Contains(StartsWith("dig"))), isMeant) << there << " and " << back;
  }
}

TEST_F(PlayerInputTest, LooksRoundWithoutDiggingHoweverSlowly) {
  struct Case {
    float way;  // pixels
    int frames;
    float pause;       // seconds
    bool comesToRest;  // as it does to draw a bow
  };
  for (auto [way, frames, pause, comesToRest] : {Case{48, 240, 0, true},  // a millimetre a second
                                                 {40, 60, 1.5f, true},
                                                 {240, 60, 0, false}}) {
    input.SetRotationAngle({0, 70});
    Down();
    Drag({way, 0}, frames);
    Frames(pause);
    Up();
    EXPECT_GT(camp.player.Yaw(), 10) << way;
    const std::vector<std::string> told = Told();
    EXPECT_EQ(testing::Value(told, Contains(StartsWith("down"))), comesToRest) << way;
    EXPECT_THAT(told, testing::Not(Contains(StartsWith("start")))) << way;
  }
}

TEST_F(PlayerInputTest, KeepsTheViewWhenItIsInvertedAndAWindowWasOpen) {
  OptionsStorage::InvertYAxis.Set(true);
  input.SetRotationAngle({30, 20});  // as the head looks
  EXPECT_EQ(input.RotationAngle(), Vector2(30, 20));
  Down();
  Drag({0, 40}, 4);
  EXPECT_GT(ToEuler(camp.player.HeadRotation()).x, 20);  // up looks down
  EXPECT_LT(ToEuler(camp.player.HeadRotation()).x, 35);
  OptionsStorage::InvertYAxis.Set(false);
}

TEST_F(PlayerInputTest, ForgetsFingersThatAreLiftedWhileItIsOff) {
  camp.Hold(WOOD_PICK_ID);
  Down();
  Drag({100, 0}, 2);  // too far to dig
  input.SetInputEnabled(false);
  Up();
  Frames(0.1f);
  input.SetInputEnabled(true);
  Told();
  Down();
  Frames(2);
  EXPECT_THAT(Told(), ElementsAre("down 0.3", "start 0.8", "dig 1.6"));
}
