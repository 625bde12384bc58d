/*
 * Checks the order in which sections around a viewpoint are visited, and when a viewpoint has
 * changed enough to need a new order. The order must hold the whole view box without repeats and
 * begin with what lies ahead. Positions are given as sections of 16 blocks and turned into scene
 * points, where x runs the other way.
 */
#include "render/streaming/VisibilityOrder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <unordered_set>

namespace {

// Adds 8 to stand in the middle of the section, away from its borders.
Viewpoint At(Vector3i section, float yaw, float pitch) {
  return {Vector3i::Map2ScenePosition(section * 16 + Vector3i(8, 8, 8)), FromEuler({pitch, yaw, 0})};
}

TEST(VisibilityOrder, HoldsEachSectionOfTheViewOnce) {
  struct Case {
    const char* name;
    int height;
    float yaw, pitch;
    size_t sections;
  };
  // A radius of 4 spans 9 sections, and heights are cut to 0 to 7: height 4 reaches 0 to 8 and
  // keeps 8, height 7 keeps 3 to 7, which is 5. Above or below the world the nearest height
  // counts, so 11 gives 5 as well.
  for (const Case& look : {Case{"level", 4, 0, 0, 9 * 8 * 9},
                           {"sideways", 4, 130, 10, 9 * 8 * 9},
                           {"from a high place, looking up", 7, 90, -20, 9 * 5 * 9},
                           {"straight down", 7, 0, 89, 9 * 5 * 9},
                           {"straight up from the deep", 0, 0, -89, 9 * 5 * 9},
                           {"above the world", 11, 40, 30, 9 * 5 * 9},
                           {"below the world", -3, 40, 30, 9 * 5 * 9}}) {
    const Viewpoint from = At({-3, look.height, 5}, look.yaw, look.pitch);
    const std::vector<Vector3i> order = VisibilityOrder(from, 4);
    EXPECT_EQ(order.size(), look.sections) << look.name;
    // A set drops repeats, so equal sizes mean that no section comes twice.
    EXPECT_EQ(std::unordered_set<Vector3i>(order.begin(), order.end()).size(), look.sections) << look.name;
    EXPECT_TRUE(std::ranges::all_of(order, [&](Vector3i section) { return ViewBox(from, 4).Contains(section); }));
  }
}

TEST(VisibilityOrder, BeginsWithWhatThePlayerLooksAt) {
  // Looking along z: his own section, then ring by ring; the next plane follows before anything behind him.
  const Vector3i here(2, 3, -1);
  // The sections around `here` at radius 3 all lie in front, beside or behind along z, as yaw 0
  // looks along +z.
  const std::vector<Vector3i> order = VisibilityOrder(At(here, 0, 0), 3);
  // A section that is absent gets the size of the list as its place, behind all others.
  const auto placeOf = [&](Vector3i section) { return std::ranges::find(order, section) - order.begin(); };
  EXPECT_EQ(order.front(), here);
  EXPECT_LT(placeOf(here + Vector3i(0, 0, 1)), placeOf(here + Vector3i(0, 0, 2)));
  EXPECT_LT(placeOf(here + Vector3i(0, 0, 2)), placeOf(here + Vector3i(1, 0, 2)));
  EXPECT_LT(placeOf(here + Vector3i(1, 0, 2)), placeOf(here + Vector3i(0, 0, 3)));
  EXPECT_LT(placeOf(here + Vector3i(3, 0, 3)), placeOf(here + Vector3i(3, 0, 0)));
  EXPECT_LT(placeOf(here + Vector3i(3, 0, 0)), placeOf(here + Vector3i(0, 0, -1)));
  EXPECT_LT(placeOf(here + Vector3i(0, 0, -1)), placeOf(here + Vector3i(0, 0, -2)));

  // The map's x runs against the scene's.
  EXPECT_EQ(VisibilityOrder(At(here, 90, 0), 1)[9 + 9], here + Vector3i(1, 0, 0));
}

// The start is in section (0, 4, 0), which (-1, 65, 15) does not leave, while z = 16 or y = 80
// does. Turns count from somewhere between 29.5 and 30.5 degrees, in either direction: from 10 to
// -21 is 31.
TEST(Viewpoint, MovesOnWithSectionsAndTurns) {
  const Viewpoint start{{-8, 70, 8}, FromEuler({0, 10, 0})};
  for (auto [point, yaw, hasMoved] : std::vector<std::tuple<Vector3, float, bool>>{{{-1, 65, 15}, 10, false},
                                                                                   {{-8, 70, 16}, 10, true},
                                                                                   {{-8, 80, 8}, 10, true},
                                                                                   {{-8, 70, 8}, 39.5f, false},
                                                                                   {{-8, 70, 8}, 40.5f, true},
                                                                                   {{-8, 70, 8}, -21, true}}) {
    EXPECT_EQ((Viewpoint{point, FromEuler({0, yaw, 0})}.HasMovedOn(start)), hasMoved) << yaw;
  }
}

}  // namespace
