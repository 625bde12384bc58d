/*
 * Checks the box that collisions are computed with: contact tests, limits on a movement along one
 * axis, boxes derived from others, and the point where a segment enters. Nearly all cases use the
 * unit box, as the mover or as the target. Faces count as outside for contact, yet a segment that
 * ends exactly on a face still hits it.
 */
#include "core/maths/AABB.h"

#include <gtest/gtest.h>

#include <optional>
#include <vector>

namespace {

constexpr AABB kUnit(0, 0, 0, 1, 1, 1);

}  // namespace

TEST(AABB, TouchingIsNoContact) {
  EXPECT_FALSE(kUnit.IntersectWith({1, 0, 0, 2, 1, 1}));
  EXPECT_TRUE(kUnit.IntersectWith({0.9f, 0.9f, 0.9f, 2, 2, 2}));
  EXPECT_FALSE(kUnit.IsVec3Inside({0, 0.5f, 0.5f}));
  EXPECT_TRUE(kUnit.IsVec3Inside({0.1f, 0.5f, 0.5f}));
}

TEST(AABB, StopsMovementsAtItsSides) {
  // The obstacle is asked how far the unit box may go. In the first row the gap in x is 2 - 1 = 1,
  // so 5 becomes 1; a movement away from the obstacle stays whole. In the rows with the block at x
  // = 5, going up is cut to 0.5, the height of its top over the mover's bottom, although the two
  // do not overlap in x.
  struct {
    AABB obstacle;
    char axis;
    float offset, clipped;
  } cases[]{
      {{2, 0, 0, 3, 1, 1}, 'x', 5, 1},
      {{2, 0, 0, 3, 1, 1}, 'x', -5, -5},
      {{2, 1, 0, 3, 2, 1}, 'x', 5, 5},  // touches only
      {{-3, 0, 0, -1, 1, 1}, 'x', -5, -1},
      {{0, 0, 4, 1, 1, 5}, 'z', 9, 3},
      {{0, -2, 0, 1, -1, 1}, 'y', -5, -1},
      // Also a block beside the mover ends its way up.
      {{5, 0, 0, 6, 0.5f, 1}, 'y', 2, 0.5f},
      {{5, 0, 0, 6, 0.5f, 1}, 'y', 0.3f, 0.3f},
      {{5, 0, 0, 6, 0.5f, 1}, 'y', -2, -2},
      {{5, 0, 0, 6, 0.5f, 1}, 'x', 5, 4},
      {{5, 0, 0, 6, 0.5f, 1}, 'z', 5, 5},
  };
  for (const auto& [obstacle, axis, offset, clipped] : cases) {
    float result = axis == 'x'   ? obstacle.CalculateXOffset(kUnit, offset)
                   : axis == 'y' ? obstacle.CalculateYOffset(kUnit, offset)
                                 : obstacle.CalculateZOffset(kUnit, offset);
    EXPECT_EQ(result, clipped) << obstacle.ToString() << " " << axis << " " << offset;
  }
}

TEST(AABB, DerivesBoxesForMovement) {
  // Only the side that a movement goes towards is pushed out: -1 lowers the min in x and 2 raises
  // the max in z. Expand moves both sides of an axis.
  EXPECT_EQ(kUnit.AddCoord(-1, 0, 2), AABB(-1, 0, 0, 1, 1, 3));
  EXPECT_EQ(kUnit.Expand(1, 0, 2), AABB(-1, 0, -2, 2, 1, 3));
  AABB body(0, 0, 0, 0.5f, 1.75f, 0.5f);
  // The position is the middle of the bottom: x runs from 5 - 0.25 to 5 + 0.25, while y starts at
  // 64 and ends at 64 + 1.75.
  EXPECT_EQ(body.TranslateEntityBB(5, 64, 5), AABB(4.75f, 64, 4.75f, 5.25f, 65.75f, 5.25f));
  EXPECT_EQ(kUnit.ToString(), "box[0, 0, 0 -> 1, 1, 1]");
}

TEST(AABB, TellsWhereASegmentEnters) {
  struct {
    Vector3 from, to;
    std::optional<Vector3> point;
    // In these rows 0 and 1 are the lower and upper face in y, 2 the lower in z, 4 and 5 the lower
    // and upper in x. Through the edge both x and y are entered at once, and the y face is
    // reported.
    int side;
  } cases[]{
      {{-1, 0.5f, 0.5f}, {2, 0.5f, 0.5f}, Vector3(0, 0.5f, 0.5f), 4},
      {{2, 0.5f, 0.5f}, {-1, 0.5f, 0.5f}, Vector3(1, 0.5f, 0.5f), 5},
      {{0.5f, 2, 0.5f}, {0.5f, -1, 0.5f}, Vector3(0.5f, 1, 0.5f), 1},
      {{0.5f, 0.5f, -2}, {0.5f, 0.5f, 0}, Vector3(0.5f, 0.5f, 0), 2},
      {{-1, -1, 0.5f}, {1, 1, 0.5f}, Vector3(0, 0, 0.5f), 0},  // through an edge
      {{-1, 0.5f, 0.5f}, {-0.1f, 0.5f, 0.5f}, std::nullopt, 0},
      {{-1, 3, 0.5f}, {2, 3, 0.5f}, std::nullopt, 0},
  };
  for (const auto& [from, to, point, side] : cases) {
    std::optional<AABB::Intercept> hit = kUnit.CalculateIntercept(from, to);
    ASSERT_EQ(hit.has_value(), point.has_value());
    if (!hit) continue;
    EXPECT_EQ(hit->point, *point);
    EXPECT_EQ(hit->side, side);
  }
}
