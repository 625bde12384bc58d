/*
 * Checks the figure of the player by measuring its model while the engine runs without graphics.
 * The fixture starts the engine and stops it again around a test, and the tests advance it frame
 * by frame. Between frames they read the model's angle or its bounds.
 */
#include "windows/base/PlayerIcon.h"

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/drawing/Body.h"
#include "engine/interface/Interface.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"

namespace {

class PlayerIconTest : public testing::Test {
 protected:
  PlayerIconTest() {
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    icon = &SceneObject::Create("Figure", &Interface::Root()).Add<PlayerIcon>(Vector2{100, 160});
  }
  ~PlayerIconTest() override { Engine::Stop(); }

  // From facing the player, after so many frames.
  float TurnAfter(int frames) {
    while (frames-- > 0) Engine::RunFrame();
    const Vector3 ahead = icon->Object().FindBelow("Model")->LocalRotation() * Vector3(0, 0, 1);
    // The model faces the player when its forward axis points along -z: (0, 0, -1) gives 0
    // degrees, (-1, 0, 0) gives 90.
    return glm::degrees(std::atan2(-ahead.x, -ahead.z));
  }

  PlayerIcon* icon = nullptr;
};

TEST_F(PlayerIconTest, SwaysFromSideToSideAndBeginsAnewWhenShown) {
  icon->Init(true);
  // The frames add up over the loop, so the angle is read after 180, 360 and 540 of them.
  for (float degrees : {20.0f, -20.0f, 20.0f}) EXPECT_NEAR(TurnAfter(180), degrees, 0.1f);
  icon->Object().SetActive(false);
  icon->Object().SetActive(true);
  EXPECT_NEAR(TurnAfter(0), 0, 0.1f);
}

TEST_F(PlayerIconTest, FollowsADragOnlyWhenAskedTo) {
  icon->Init(3, 200, false);
  // The refused drag comes first and must leave the model at 0, or the second one would not end at
  // -40. A frame runs after the touch and after the move, so that each is noticed on its own.
  for (bool isAsked : {false, true}) {
    icon->RotationByMouse(isAsked);
    Input::SimulateTouchDown(0, Interface::ToPixels({0, 0}));
    Engine::RunFrame();
    Input::SimulateTouchMove(0, Interface::ToPixels({30, 0}));
    Engine::RunFrame();
    Input::SimulateTouchUp(0, Interface::ToPixels({30, 0}));
    EXPECT_NEAR(TurnAfter(2), isAsked ? -40 : 0, 0.1f);
  }
}

TEST_F(PlayerIconTest, FillsItsWidgetWhileItWalks) {
  icon->SetSize({200, 300});
  for (int frame = 0; frame < 120; ++frame) {
    Engine::RunFrame();
    const Box bounds = icon->Object().FindInChildren<Body>()->Bounds();
    // The widget's middle is the origin, so its edges lie at 100 and 150 to either side. A figure
    // that kept its first height of 160 would miss the lower limit of 240.
    ASSERT_GT(bounds.Size().y, 240);
    ASSERT_TRUE(bounds.min.y > -150 && bounds.max.y < 150 && bounds.min.x > -100 && bounds.max.x < 100) << frame;
  }
}

}  // namespace
