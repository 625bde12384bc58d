/*
 * Checks 2D and 3D integer boxes whose two corners both belong to them. A box is given by min and
 * max, or by a centre and a radius, and either way a max below the min is refused. The listing
 * methods replace what the list held and go through the last coordinate fastest.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "core/maths/Bounds2i.h"
#include "core/maths/Bounds3i.h"
#include "engine/Errors.h"

using testing::ElementsAre;

TEST(Bounds2i, IntersectsWithBothCornersIncluded) {
  Bounds2i box({0, 0}, {3, 2});
  // A pair with a plain number is centre and radius: {4, 0} with 1 runs from {3, -1} to {5, 1},
  // which leaves {3, 0} to {3, 1} in common. The last box starts at x = 4, one past the max.
  for (const auto& [other, common] : std::vector<std::pair<Bounds2i, Bounds2i>>{{{{4, 0}, 1}, {{3, 0}, {3, 1}}},
                                                                                {{{4, 2}, 1}, {{3, 1}, {3, 2}}},
                                                                                {{{1, 1}, {2, 1}}, {{1, 1}, {2, 1}}},
                                                                                {{{4, 0}, {4, 1}}, Bounds2i::Empty}}) {
    EXPECT_EQ(box.Intersect(other), common) << other.ToString();
  }
}

TEST(Bounds2i, ListsItsColumnsAndTheDifference) {
  // The old entry must be gone after the call.
  std::vector<Vector2i> list{{9, 9}};
  Bounds2i({0, 0}, {1, 1}).GetVectorsIntoList(list);
  EXPECT_THAT(list, ElementsAre(Vector2i(0, 0), Vector2i(0, 1), Vector2i(1, 0), Vector2i(1, 1)));
  // The box taken away may reach far outside; only its overlap, column {1, 0}, is removed.
  Bounds2i({0, 0}, {2, 0}).Substract({{1, -5}, {1, 5}}, list);
  EXPECT_THAT(list, ElementsAre(Vector2i(0, 0), Vector2i(2, 0)));
}

TEST(Bounds3i, ListsItsBlocksXByXThenYThenZ) {
  std::vector<Vector3i> list;
  Bounds3i box({0, 0, 0}, {1, 1, 1});
  box.GetVectorsIntoList(list);
  EXPECT_THAT(list, ElementsAre(Vector3i(0, 0, 0), Vector3i(0, 0, 1), Vector3i(0, 1, 0), Vector3i(0, 1, 1),
                                Vector3i(1, 0, 0), Vector3i(1, 0, 1), Vector3i(1, 1, 0), Vector3i(1, 1, 1)));
  box.Substract(Bounds3i({0, 0, 0}, {1, 1, 0}), list);
  EXPECT_THAT(list, ElementsAre(Vector3i(0, 0, 1), Vector3i(0, 1, 1), Vector3i(1, 0, 1), Vector3i(1, 1, 1)));
}

TEST(Bounds3i, CoversTheSameRoomInTheScene) {
  // The scene's x runs against the map's, so block 3 is centred at -3 and reaches half a unit to
  // each side.
  Box scene = Bounds3i::MapToSceneBounds(Bounds3i({3, 0, 0}, 0));
  EXPECT_EQ(scene.min, Vector3(-3.5f, -0.5f, -0.5f));
  EXPECT_EQ(scene.max, Vector3(-2.5f, 0.5f, 0.5f));
  // The mirrored x swaps min and max, and a half rounds up: 0.5 falls into block 1 in y and z and
  // into -1 in x.
  EXPECT_EQ(Bounds3i::SceneToMapBounds({Vector3(-0.5f), Vector3(0.5f)}), Bounds3i({-1, 0, 0}, {0, 1, 1}));
}

TEST(Bounds, RefuseAMaxBelowTheMin) {
  auto messageOf = [](auto make) -> std::string {
    try {
      make();
      return "no error";
    } catch (const ArgumentError& error) {
      return error.what();
    }
  };
  // One wrong axis is enough: x goes from 1 down to 0, although y is in order.
  EXPECT_EQ(messageOf([] { Bounds2i({1, 0}, {0, 5}); }), "Min point Vector2i(1, 0) greater then Max Vector2i(0, 5) ");
  EXPECT_EQ(messageOf([] {
              Bounds3i({0, 2, 0}, {0, 1, 0});
            }),
            "Min Vector3i(0, 2, 0) greater then Max Vector3i(0, 1, 0)");
  // A radius of -1 would put the min at 1 and the max at -1.
  EXPECT_THROW(Bounds2i({0, 0}, -1), ArgumentError);
}
