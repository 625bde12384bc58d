/*
 * Pins down the random numbers and the sine and cosine that world generation relies on. Some tests
 * compare exact values and bits, so a change that is merely as good still fails; others check
 * spread, ranges and closeness to the standard library.
 */
#include "core/maths/Randomizer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "core/maths/FixedMath.h"

// Worlds that players have saved depend on these numbers: never change them.
TEST(Randomizer, GivesTheSameSequenceForGood) {
  Randomizer random(42);
  for (uint64_t number :
       {uint64_t{6332618229526065668u}, uint64_t{17630415256238047317u}, uint64_t{8971565426155258802u}})
    EXPECT_EQ(random.Next64(), number);
  Randomizer draws(-7);
  std::array<int, 8> numbers;
  // All draws advance the same generator, so the float and the double below also depend on these
  // eight coming first.
  std::ranges::generate(numbers, [&] { return draws.Next(-5, 100); });
  EXPECT_EQ(numbers, (std::array{3, 33, 13, 73, 46, 50, 10, 10}));
  // Hexadecimal literals state the exact bits, without decimal rounding.
  EXPECT_EQ(draws.NextFloat(), 0x1.1cbb960000000p-1f);
  EXPECT_EQ(draws.NextDouble(), 0x1.2016f55d86818p-4);
}

TEST(Randomizer, NeighbouringSeedsAreUnrelated) {
  constexpr int kSeeds = 100'000, kSides = 10;
  std::array<int, kSides> firstDraws{}, pairs{};
  int before = 0;
  for (int seed = 0; seed < kSeeds; ++seed) {
    int draw = Randomizer(seed).Next(kSides);
    ++firstDraws[static_cast<size_t>(draw)];
    // Counts the step from the draw of the seed before; adding kSides keeps the index from going
    // negative, so 2 after 7 gives (2 - 7 + 10) % 10 = 5.
    ++pairs[static_cast<size_t>((draw - before + kSides) % kSides)];
    before = draw;
  }
  // Each count should be near 10,000. Its standard deviation is about 95, so 500 leaves ample room
  // for chance.
  for (int count : firstDraws) EXPECT_NEAR(count, kSeeds / kSides, 500);
  for (int count : pairs) EXPECT_NEAR(count, kSeeds / kSides, 500);
}

TEST(Randomizer, StaysInItsRanges) {
  Randomizer random(1);
  float largest = 0;
  for (int i = 0; i < 100'000; ++i) {
    int number = random.Next(3, 5);
    ASSERT_TRUE(number == 3 || number == 4);
    float fraction = random.NextFloat();
    ASSERT_TRUE(fraction >= 0 && fraction < 1);
    largest = std::max(largest, fraction);
  }
  EXPECT_GT(largest, 0.999f);
  // An empty range gives 0 and does not throw.
  EXPECT_EQ(random.Next(0), 0);
}

TEST(FixedMath, IsAsExactAsDoublesAllow) {
  for (int i = -200'000; i <= 200'000; ++i) {
    double angle = i * 0.137;
    ASSERT_NEAR(FixedMath::Sin(angle), std::sin(angle), 1e-15) << angle;
    ASSERT_NEAR(FixedMath::Cos(angle), std::cos(angle), 1e-15) << angle;
  }
  EXPECT_EQ(FixedMath::Sin(0.0), 0);
  EXPECT_EQ(FixedMath::Cos(std::numbers::pi), -1);
}

// Worlds depend on these bits too.
TEST(FixedMath, GivesTheSameBitsForGood) {
  uint64_t hash = 0;
  for (int i = -5000; i < 5000; ++i) {
    // Unsigned arithmetic wraps, and as 31 is odd, a change in a single result cannot vanish from
    // the hash. Sin is taken as a double and Cos as a float.
    hash = hash * 31 + std::bit_cast<uint64_t>(FixedMath::Sin(i * 0.37));
    hash = hash * 31 + std::bit_cast<uint32_t>(FixedMath::Cos(static_cast<float>(i) * 0.01f));
  }
  EXPECT_EQ(hash, 4569812247893888572u);
}
