/*
 * Tests the layers that deal out biomes, from the mixing of seeds and the draws of a single cell
 * up to the full chain of layers. A single layer gets a Drawn as its parent, a small picture with
 * one value all around it, so that the expected result can be told by hand. Areas come back row by
 * row: cell (i, j) lies at i + width * j.
 */
#include "terrain/GenLayer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <limits>
#include <set>
#include <tuple>

namespace {

// The same cells wherever it is asked for: the given ones at (0, 0), anything else around them.
class Drawn : public GenLayer {
 public:
  Drawn(std::vector<std::vector<int>> rows, int around)
      : GenLayer(0, 0, nullptr), _rows(std::move(rows)), _around(around) {}

  std::vector<int> GetInts(int areaX, int areaY, int areaWidth, int areaHeight) const override {
    std::vector<int> cells;
    for (int y = areaY; y < areaY + areaHeight; ++y)
      for (int x = areaX; x < areaX + areaWidth; ++x) cells.push_back(At(x, y));
    return cells;
  }

 private:
  int At(int x, int y) const {
    // The width is taken from the first row, so there must be at least one row and all must be
    // equally long.
    const int height = static_cast<int>(_rows.size()), width = static_cast<int>(_rows[0].size());
    return x >= 0 && y >= 0 && x < width && y < height ? _rows[y][x] : _around;
  }

  std::vector<std::vector<int>> _rows;
  int _around;
};

}  // namespace

// Pins exact results, because another mix would deal other biomes for the same seed.
TEST(GenLayer, MixesItsSeed) {
  EXPECT_EQ(GenLayer::BaseSeed(1), 0x2B21A9C914E53925u);
  EXPECT_EQ(GenLayer::BaseSeed(3), 0x6957B26727512035u);
}

TEST(GenLayer, GivesAColumnTheSameBiomeWhicheverAreaIsAskedFor) {
  for (int64_t seed : {int64_t{0}, int64_t{5}, int64_t{-1234567}}) {
    const auto layer = GenLayer::InitAllBiomeGenerators(seed);
    constexpr int kX = -300, kY = -40, kWidth = 330, kHeight = 75;
    // One large area serves as the reference for all the parts below, which must lie within it.
    // They touch its corner, cross zero and have odd sizes and positions.
    const std::vector<int> all = layer->GetInts(kX, kY, kWidth, kHeight);
    for (auto [x, y, width, height] : std::vector<std::tuple<int, int, int, int>>{{-16, -16, 16, 16},
                                                                                  {0, 0, 16, 16},
                                                                                  {-300, -40, 1, 1},
                                                                                  {-1, -1, 1, 1},
                                                                                  {-2, -1, 3, 2},
                                                                                  {-257, 3, 31, 17}}) {
      const std::vector<int> part = layer->GetInts(x, y, width, height);
      for (int j = 0; j < height; ++j)
        for (int i = 0; i < width; ++i)
          ASSERT_EQ(part[i + width * j], all[x + i - kX + kWidth * (y + j - kY)]) << x + i << " " << y + j;
    }
  }
}

TEST(GenLayer, DealsAllFiveBiomesInLargeAreas) {
  const std::vector<int> ids = GenLayer::InitAllBiomeGenerators(7)->GetInts(-1500, -1500, 3000, 3000);
  std::array<int, 6> columns{};
  for (int id : ids) {
    // Checked before the id is used as an index. An id of 0 must not be left over in the finished
    // map.
    ASSERT_TRUE(id >= 1 && id <= 5) << id;
    ++columns[id];
  }
  for (int id = 1; id <= 5; ++id) EXPECT_GT(columns[id], 3000 * 3000 / 20) << id;

  // Borders are rare, so areas are large: most columns have the biome of their neighbour.
  int borders = 0;
  // The end of a row is also compared with the start of the next, which adds just 2999 pairs to
  // nine million.
  for (size_t i = 1; i < ids.size(); ++i) borders += ids[i] != ids[i - 1];
  EXPECT_LT(borders, 3000 * 3000 / 50);
}

TEST(GenLayerCell, DrawsWithinItsRange) {
  for (int n : {1, 2, 3, 5, 10}) {
    std::set<int> seen;
    // The seed has its highest bit set and would be negative as a signed number; the draws must
    // still begin at 0.
    for (int x = -200; x < 200; ++x) seen.insert(GenLayer::Cell(0x8000000000000001u, x, -x).NextInt(n));
    EXPECT_EQ(*seen.begin(), 0);
    EXPECT_EQ(*seen.rbegin(), n - 1);
    EXPECT_EQ(seen.size(), static_cast<size_t>(n));
  }
}

TEST(GenLayerCell, SelectsTheValueThatIsThereMostOften) {
  for (int code = 0; code < 256; ++code) {
    // Two bits for each value, so 256 codes cover all combinations of four values from 0 to 3.
    // Code 27 gives 3, 2, 1, 0, a tie of all four.
    const std::array<int, 4> values = {code & 3, code >> 2 & 3, code >> 4 & 3, code >> 6};
    const auto times = [&](int value) { return std::count(values.begin(), values.end(), value); };
    std::set<int> winners;
    for (int value : values) {
      // A value wins if no other occurs more often, so tied values all win.
      const bool isBeaten = std::any_of(values.begin(), values.end(), [&](int v) { return times(v) > times(value); });
      if (!isBeaten) winners.insert(value);
    }
    std::set<int> selected;
    // Sixty cells draw separately, enough for each of the tied values to be selected at least
    // once.
    for (int x = 0; x < 60; ++x) {
      selected.insert(GenLayer::Cell(5, x, 0).SelectModeOrRandom(values[0], values[1], values[2], values[3]));
    }
    EXPECT_EQ(selected, winners) << code;
  }
}

TEST(GenLayerZoom, KeepsTheParentsCellsAndFraysBetweenThem) {
  const GenLayerZoom zoom(9, 1000, std::make_unique<Drawn>(std::vector<std::vector<int>>{{1, 2}, {3, 4}}, 1));
  const std::vector<int> cells = zoom.GetInts(0, 0, 4, 4);
  // Cell (x, y) of the parent lands on (2x, 2y), which is index 0, 2, 8 and 10 in rows of four. A
  // cell between two of them takes the value of one or the other.
  EXPECT_EQ(cells[0], 1);
  EXPECT_EQ(cells[2], 2);
  EXPECT_EQ(cells[8], 3);
  EXPECT_EQ(cells[10], 4);
  EXPECT_TRUE(cells[1] == 1 || cells[1] == 2);
  EXPECT_TRUE(cells[4] == 1 || cells[4] == 3);
}

TEST(GenLayerAddIsland, ChangesLandOnlyWhereThereIsSea) {
  const auto over = [](std::vector<std::vector<int>> rows, int around) {
    return GenLayerAddIsland(3, 3, std::make_unique<Drawn>(std::move(rows), around)).GetInts(-20, -20, 40, 40);
  };
  // Without sea around it, even a lone differing cell stays as it is, and sea without land stays
  // sea.
  EXPECT_EQ(over({{5}}, 2), Drawn({{5}}, 2).GetInts(-20, -20, 40, 40));
  EXPECT_EQ(over({{0}}, 0), std::vector<int>(1600, 0));

  // Desert in the sea wears off and grows; a forest does not turn to sea, and grows further.
  const std::vector<std::vector<int>> desert(10, std::vector<int>(10, 2)), forest(10, std::vector<int>(10, 4));
  const auto count = [](const std::vector<int>& cells, int id) { return std::count(cells.begin(), cells.end(), id); };
  const std::vector<int> worn = over(desert, 0), grown = over(forest, 0);
  // Only desert and sea may occur, in whatever shares.
  EXPECT_EQ(count(worn, 2) + count(worn, 0), 1600);
  EXPECT_NE(worn, Drawn(desert, 0).GetInts(-20, -20, 40, 40));
  // The forest of 10 x 10 gains a full ring of one cell: 12 x 12 = 144.
  EXPECT_EQ(count(grown, 4), 144);
}

TEST(GenLayerIsland, HasLandInATenthOfItsCellsAndAtTheOrigin) {
  const std::vector<int> cells = GenLayerIsland(11, 1).GetInts(-50, -50, 100, 100);
  // The area begins at -50, so this index is the cell (0, 0).
  EXPECT_EQ(cells[50 + 100 * 50], 1);
  // A tenth of 10,000 cells is 1000, and the margin of 150 is five standard deviations.
  EXPECT_NEAR(static_cast<double>(std::count(cells.begin(), cells.end(), 1)), 1000, 150);
}
