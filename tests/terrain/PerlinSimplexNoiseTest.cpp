/*
 * Samples the noise in two and three dimensions and checks its neutral value, its range, its exact
 * bits and its smoothness. The plane gives 0 to 1, space gives -1 to 1.
 */
#include "terrain/PerlinSimplexNoise.h"

#include <gtest/gtest.h>

#include <bit>
#include <cstdint>

#include "core/maths/Randomizer.h"

using PerlinSimplexNoise::Noise;

TEST(PerlinSimplexNoise, IsNeutralAtTheOrigin) {
  EXPECT_EQ(Noise(0, 0), 0.5f);
  EXPECT_EQ(Noise(0, 0, 0), 0);
}

// A changed bit would change every world: what players dug into would no longer fit what is around it.
TEST(PerlinSimplexNoise, StaysInItsRangeAndNeverChanges) {
  // The fixed seed and the order of the draws, x before y before z, belong to the expected sums
  // below.
  Randomizer random(1);
  const auto coordinate = [&random] { return random.NextFloat() * 2000 - 1000; };
  uint32_t flat = 0, solid = 0;
  for (int i = 0; i < 100000; ++i) {
    const float x = coordinate(), y = coordinate(), z = coordinate();
    const float plane = Noise(x, y), space = Noise(x, y, z);
    ASSERT_TRUE(plane >= 0 && plane <= 1) << x << " " << y;
    ASSERT_TRUE(space >= -1 && space <= 1) << x << " " << y << " " << z;
    // Takes the float's bits, so even a difference in the last place shows. The sum wraps at 32
    // bits.
    flat = flat * 31 + std::bit_cast<uint32_t>(plane);
    solid = solid * 31 + std::bit_cast<uint32_t>(space);
  }
  EXPECT_EQ(flat, 134408849u);
  EXPECT_EQ(solid, 3867778523u);
}

TEST(PerlinSimplexNoise, IsSmooth) {
  for (float x = -20; x < 20; x += 0.01f) {
    // The limit in space is twice that in the plane, as its range is twice as wide.
    EXPECT_NEAR(Noise(x, 3.3f), Noise(x + 0.01f, 3.3f), 0.05f) << x;
    EXPECT_NEAR(Noise(x, 3.3f, -7.1f), Noise(x + 0.01f, 3.3f, -7.1f), 0.1f) << x;
  }
}
