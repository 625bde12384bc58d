/*
 * Checks resizing and rearranging of pictures by drawing them as rows of letters. Draw turns text
 * into pixels and Rows turns the result back, so expected pictures read like the input. Both flip
 * the rows, as pixels are stored from the bottom row up.
 */
#include "core/Picture.h"

#include <gtest/gtest.h>

#include <string>

namespace {

// A picture from text, the top row first, each letter a colour and a dot nothing; and back.
Picture Draw(std::vector<std::string> rows) {
  Picture picture{int(rows[0].size()), int(rows.size()), {}};
  for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
    for (char letter : *row)
      picture.pixels.push_back(letter == '.' ? Color{0, 0, 0, 0} : Color{uint8_t(letter), 0, 0, 255});
  }
  return picture;
}
std::vector<std::string> Rows(const Picture& picture) {
  std::vector<std::string> rows(size_t(picture.height));
  for (size_t i = 0; i < picture.pixels.size(); ++i) {
    // For a picture of two by two, pixel 3 lies in stored row 1 and goes to text row 2 - 1 - 1 =
    // 0, the top.
    size_t row = size_t(picture.height) - 1 - i / size_t(picture.width);
    rows[row] += picture.pixels[i].a == 0 ? '.' : char(picture.pixels[i].r);
  }
  return rows;
}
using Lines = std::vector<std::string>;

}  // namespace

TEST(Picture, ResizesToTheNearestPixels) {
  EXPECT_EQ(Rows(ResizeTexture(Draw({"ab", "cd"}), 2)), Lines({"aabb", "aabb", "ccdd", "ccdd"}));
  // Of each block of two by two the lower left pixel stays, hence "e" and "g".
  EXPECT_EQ(Rows(ResizeTexture(Draw({"abcd", "efgh"}), 0.5f)), Lines({"eg"}));
}

TEST(Picture, MovesAreasToANewLayout) {
  // Points count from the top left and both ends belong to the area: {0, 0} to {0, 1} is "a" and
  // "d".
  struct {
    std::vector<TextureArea> areas;
    Lines rows;
  } cases[]{
      {{}, {"abc", "def", "..."}},
      {{{.StartPoint = {0, 0}, .EndPoint = {0, 1}, .IsClear = true}}, {".bc", ".ef", "..."}},
      {{{.StartPoint = {0, 0}, .EndPoint = {0, 1}, .IsClear = true, .IsCopy = true}}, {".bc", ".ef", "..."}},
      {{{.StartPoint = {0, 0}, .EndPoint = {2, 0}, .Shift = {0, 2}}}, {"...", "def", "abc"}},
      {{{.StartPoint = {0, 0}, .EndPoint = {2, 0}, .Shift = {0, 2}, .IsCopy = true, .IsMirror = true}},
       {"abc", "def", "cba"}},
      // The first of two pixels on one place wins; what leaves the picture is gone.
      {{{.StartPoint = {0, 0}, .EndPoint = {0, 0}, .Shift = {0, 2}},
        {.StartPoint = {1, 0}, .EndPoint = {2, 0}, .Shift = {-1, 2}}},
       {"...", "def", "ac."}},
      {{{.StartPoint = {0, 0}, .EndPoint = {1, 0}, .Shift = {2, 2}}}, {"..c", "def", "..a"}},
  };
  for (const auto& [areas, rows] : cases) EXPECT_EQ(Rows(ReplaceTexture(Draw({"abc", "def"}), 3, 3, areas)), rows);
}
