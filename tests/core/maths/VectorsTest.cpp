/*
 * Checks the integer vectors, the conversion between map blocks and scene points, and small float
 * helpers. The scene's x is the map's x negated, which shows in the positions as well as in the
 * directions, where East is -1. Blocks are centred on whole numbers, so conversion rounds to the
 * nearest and a half goes up before x is negated.
 */
#include <gtest/gtest.h>

#include <tuple>
#include <vector>

#include "core/maths/Vector2i.h"
#include "core/maths/Vector3Extension.h"
#include "core/maths/Vector3i.h"
#include "engine/Errors.h"

TEST(Vector3i, FindsTheBlockOfAScenePointAndItsCentre) {
  // For the first point, 0.5 rounds up to 1 on each axis and x then becomes -1; -0.5 rounds up to
  // 0.
  for (auto [point, block] : std::vector<std::pair<Vector3, Vector3i>>{{{0.5f, 0.5f, 0.5f}, {-1, 1, 1}},
                                                                       {{-0.5f, -0.5f, -0.5f}, {0, 0, 0}},
                                                                       {{0.4999f, 0, 0}, {0, 0, 0}},
                                                                       {{2.5f, 64, -3.2f}, {-3, 64, -3}}}) {
    EXPECT_EQ(Vector3i::Scene2MapPosition(point), block);
    // A block's centre must lead back to the same block.
    EXPECT_EQ(Vector3i::Scene2MapPosition(Vector3i::Map2ScenePosition(block)), block);
  }
  // The plain constructor neither mirrors nor rounds: it cuts off the fraction, so -0.7 becomes 0.
  EXPECT_EQ(Vector3i(Vector3(2.9f, -0.7f, 5)), Vector3i(2, 0, 5));
  EXPECT_EQ(Vector2i::Scene2MapPosition({2.5f, -0.5f}), Vector2i(-3, 0));
  EXPECT_EQ(Vector2i::Map2ScenePosition({3, 4}), Vector2(-3, 4));
}

TEST(Vector3i, DirectionsAndFacesShareTheirNumbers) {
  EXPECT_EQ(Vector3i(CardinalDirections::North), Vector3i(0, 0, 1));
  EXPECT_EQ(Vector3i(CardinalDirections::East), Vector3i(-1, 0, 0));
  EXPECT_EQ(Vector3i(CubeFace::Left), Vector3i(CardinalDirections::West));
  EXPECT_EQ(Vector3i(CardinalDirections::None), Vector3i::Zero);
  // The longer component decides, so {-3, 1} is East. On a tie the second one wins: {2, -2} is
  // South and {3, 3} is North.
  for (auto [column, direction] :
       std::vector<std::pair<Vector2i, CardinalDirections>>{{{0, 0}, CardinalDirections::None},
                                                            {{2, -2}, CardinalDirections::South},
                                                            {{-3, 1}, CardinalDirections::East},
                                                            {{3, 3}, CardinalDirections::North},
                                                            {Vector2i::Right, CardinalDirections::West}}) {
    EXPECT_EQ(CardinalDirections(column), direction) << column.ToString();
  }
}

TEST(Vector3i, TurnsUnitVectorsByQuarters) {
  // Positive angles turn Forward to Right, and whole turns are dropped, so -720 changes nothing.
  // Up lies on the axis and accepts even 45, and an angle of 0 returns a longer vector as it is.
  for (auto [vector, angle, turned] :
       std::vector<std::tuple<Vector3i, int, Vector3i>>{{Vector3i::Forward, 90, Vector3i::Right},
                                                        {Vector3i::Forward, -90, Vector3i::Left},
                                                        {Vector3i::Left, 180, Vector3i::Right},
                                                        {Vector3i::Back, 270, Vector3i::Right},
                                                        {Vector3i::Forward, -720, Vector3i::Forward},
                                                        {Vector3i::Up, 45, Vector3i::Up},
                                                        {{2, 0, 0}, 0, {2, 0, 0}}}) {
    EXPECT_EQ(vector.RotateAroundYAxis(angle), turned) << vector.ToString() << " by " << angle;
  }
  // Two different refusals: an angle that is no quarter turn is a bad argument, while a vector
  // longer than one unit cannot be turned at all.
  EXPECT_THROW(Vector3i::Forward.RotateAroundYAxis(45), ArgumentError);
  EXPECT_THROW(Vector3i(2, 0, 0).RotateAroundYAxis(90), InvalidOperationError);
  EXPECT_THROW(Vector3i::Zero[3], IndexOutOfRangeError);
}

TEST(Vector3Extension, FindsWhereASegmentCrossesAPlane) {
  using namespace Vector3Extension;
  // The plane x = 1 lies halfway from 0 to 2, so y is half of 4. The end point still counts, but x
  // = 3 is beyond it.
  EXPECT_EQ(GetIntermediateWithXValue({0, 0, 0}, {2, 4, 0}, 1), Vector3(1, 2, 0));
  EXPECT_EQ(GetIntermediateWithXValue({0, 0, 0}, {2, 4, 0}, 2), Vector3(2, 4, 0));
  EXPECT_EQ(GetIntermediateWithXValue({0, 0, 0}, {2, 4, 0}, 3), std::nullopt);
  // A segment that hardly moves in x has no usable crossing, even though it starts on the plane;
  // dividing by so small a distance would be inexact.
  EXPECT_EQ(GetIntermediateWithXValue({0, 0, 0}, {0.0001f, 5, 0}, 0), std::nullopt);
  EXPECT_EQ(GetIntermediateWithZValue({0, 0, -1}, {0, 4, 1}, 0), Vector3(0, 2, 0));
}

TEST(MathUtils, RoundsDownAndWrapsAngles) {
  // A plain cast to int would turn -0.1 into 0 instead of -1.
  for (auto [value, floor] : {std::pair(-0.1f, -1), {-1.0f, -1}, {-0.0f, 0}, {3.0f, 3}, {2.9f, 2}}) {
    EXPECT_EQ(MathUtils::FastFloor(value), floor);
  }
  // Halves go up, also below zero; std::round would give -3 for -2.5.
  for (auto [value, rounded] : {std::pair(2.5f, 3), {-2.5f, -2}, {-0.5f, 0}}) {
    EXPECT_EQ(MathUtils::RoundToInt(value), rounded);
  }
  // The angle is wrapped, not cut off at the ends, and 360 itself becomes 0.
  for (auto [angle, wrapped] : {std::pair(370.0f, 10.0f), {360.0f, 0.0f}, {-10.0f, 350.0f}, {-360.0f, 0.0f}}) {
    EXPECT_EQ(MathUtils::Clamp0360(angle), wrapped);
  }
}
