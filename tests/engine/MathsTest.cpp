/*
 * Pins down the conventions of the maths helpers: angles in degrees, stepped angles that are not
 * wrapped, and answers where the usual formulas break down. Rotations are judged by where they
 * take a vector, within 1e-4 per component. The helpers are called directly and share no state.
 */
#include "engine/Maths.h"

#include <gtest/gtest.h>

#include <glm/gtc/epsilon.hpp>
#include <vector>

static bool AreNear(Vector3 a, Vector3 b) {
  return glm::all(glm::epsilonEqual(a, b, 1e-4f));
}

TEST(Maths, AnglesTurnAsTheGameExpects) {
  EXPECT_TRUE(AreNear(FromEuler({0, 90, 0}) * Vector3(0, 0, 1), {1, 0, 0}));   // yaw grows clockwise from above
  EXPECT_TRUE(AreNear(FromEuler({90, 0, 0}) * Vector3(0, 0, 1), {0, -1, 0}));  // a positive pitch looks down
  EXPECT_TRUE(AreNear(FromEuler({0, 0, 90}) * Vector3(1, 0, 0), {0, 1, 0}));
  EXPECT_TRUE(AreNear(FromEuler({90, 90, 0}) * Vector3(0, 1, 0), {1, 0, 0}));  // x before y
}

TEST(Maths, EulerAnglesReadBackFromZeroTo360) {
  // At pitch 90 and 270 yaw and roll turn about one axis, so the whole turn must come back as yaw.
  for (Vector3 angles : std::vector<Vector3>{
           {0, 0, 0}, {30, 200, 40}, {300, 359, 359}, {89, 10, 0}, {90, 50, 0}, {270, 50, 0}, {0, 180, 0}}) {
    const Vector3 back = ToEuler(FromEuler(angles));
    EXPECT_TRUE(glm::all(glm::epsilonEqual(angles, back, 0.05f))) << back.x << ' ' << back.y << ' ' << back.z;
  }
  // Floats near 360 lie about 3e-5 apart, so adding 360 to -1e-6 would round to 360 itself.
  const Vector3 tiny = ToEuler(FromEuler({-1e-6f, -1e-6f, -1e-6f}));
  EXPECT_TRUE(tiny.x < 360 && tiny.y < 360 && tiny.z < 360);
}

TEST(Maths, LookRotationFacesAnyDirection) {
  EXPECT_EQ(LookRotation({0, 0, 0}), Quaternion(1, 0, 0, 0));
  for (Vector3 forward : std::vector<Vector3>{{0, 0, 1}, {1, 2, 3}, {0, 5, 0}, {0, -1, 0}, {-1, 0, -1}}) {
    EXPECT_TRUE(AreNear(LookRotation(forward) * Vector3(0, 0, 1), glm::normalize(forward)));
  }
}

TEST(Maths, StepAngleTakesTheShorterArc) {
  // The short way from 350 to 20 is up by 30; a step of 10 gives 360, not 0.
  EXPECT_FLOAT_EQ(StepAngle(350, 20, 10), 360);
  EXPECT_FLOAT_EQ(StepAngle(20, 350, 10), 10);
  EXPECT_FLOAT_EQ(StepAngle(20, 25, 10), 25);
  float angle = 350, velocity = 0;
  for (int i = 0; i < 120; ++i) angle = SmoothDampAngle(angle, 20, velocity, 0.1f, 250, 1 / 60.0f);
  EXPECT_NEAR(angle, 380, 0.01);
}

TEST(Maths, NearlyEqualAllowsForRoundingOnly) {
  EXPECT_TRUE(NearlyEqual(1, 1 + 5e-7f));
  EXPECT_FALSE(NearlyEqual(1, 1 + 5e-6f));
  EXPECT_TRUE(NearlyEqual(0, 0));
  // The margin shrinks with the values, so a fixed one would fail here.
  EXPECT_FALSE(NearlyEqual(0, 1e-30f));
}
