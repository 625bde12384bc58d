/*
 * Checks a grid that holds items for the columns of a 2D area, both corners included. Resize may
 * move the area but not change its size: items on columns that the old and new place share stay at
 * their coordinates, and columns that are new read as null. Get and Set throw outside the area,
 * and iteration runs along x first.
 */
#include "core/containers/Grid.h"

#include <gtest/gtest.h>

#include <memory>
#include <vector>

#include "engine/Errors.h"

TEST(Grid, KeepsWhatStaysInsideWhenItMoves) {
  Bounds2i start({-2, 3}, {1, 8});
  // The start spans 4 by 6 columns, so {2, -1} keeps two of them in x, while {4, 0} just leaves
  // none in common.
  for (Vector2i shift : {Vector2i(1, 0), {-1, -1}, {2, -1}, {-3, 4}, {0, 0}, {4, 0}, {-100, 100}}) {
    Grid<std::shared_ptr<Vector2i>> grid(start.Min, start.Max);
    std::vector<Vector2i> columns;
    start.GetVectorsIntoList(columns);
    for (Vector2i column : columns) grid.Set(std::make_shared<Vector2i>(column), column);

    Bounds2i moved(start.Min + shift, start.Max + shift);
    grid.Resize(moved);
    EXPECT_EQ(grid.Bounds(), moved);
    moved.GetVectorsIntoList(columns);
    for (Vector2i column : columns) {
      std::shared_ptr<Vector2i> item = grid.Get(column);
      ASSERT_EQ(item != nullptr, start.Contains(column)) << column.ToString() << " after " << shift.ToString();
      EXPECT_TRUE(!item || *item == column);
    }
  }
}

TEST(Grid, RefusesOtherSizesAndColumnsOutside) {
  int item = 1;
  Grid<int*> grid({0, 0}, {2, 2});
  grid.Set(&item, {1, 1});
  // This asks for 4 by 3 columns in place of 3 by 3; the refused call must leave the stored item
  // alone.
  EXPECT_THROW(grid.Resize(Bounds2i({0, 0}, {3, 2})), NotSupportedError);
  EXPECT_EQ(grid.Get(1, 1), &item);
  EXPECT_THROW(grid.Get(3, 0), IndexOutOfRangeError);
  EXPECT_THROW(grid.Set(&item, {0, -1}), IndexOutOfRangeError);
  grid.Clear();
  EXPECT_EQ(grid.Get(1, 1), nullptr);
}

TEST(Grid, GoesThroughItsCellsRowByRow) {
  int items[4];
  Grid<int*> grid({0, 0}, {1, 1});
  grid.Set(&items[0], {0, 0});
  grid.Set(&items[1], {1, 0});
  grid.Set(&items[2], {0, 1});
  grid.Set(&items[3], {1, 1});
  int next = 0;
  for (int* item : grid) EXPECT_EQ(item, &items[next++]);
}
