/*
 * Computes noise by skewing a point onto a grid, finding its cell and the corners of the simplex
 * around it, and adding up what each corner contributes. A corner's gradient is looked up by
 * hashing its grid coordinates through the permutation, so neighbouring cells agree about the
 * corners they share. The tables are built at compile time and nothing is written afterwards, so
 * calls do not affect each other.
 */
#include "terrain/PerlinSimplexNoise.h"

#include <array>
#include <cstdint>

namespace {

// Saved worlds depend on every bit of the results: constants, order and single precision stay as they are.
constexpr float F3 = 1 / 3.0f, G3 = 1 / 6.0f, G3x2 = 1 / 3.0f, G3x3 = 0.5f;
// F2 is (sqrt(3) - 1) / 2 and G2 is (3 - sqrt(3)) / 6: one skews a point onto the grid, the other
// takes it back.
constexpr float F2 = 0.36602542f, G2 = 0.21132487f, G2x2 = 2 * G2;

struct Gradient {
  float x, y, z;
};

// clang-format off
constexpr std::array<Gradient, 12> grad3 = {{
    {1, 1, 0}, {-1, 1, 0}, {1, -1, 0}, {-1, -1, 0},
    {1, 0, 1}, {-1, 0, 1}, {1, 0, -1}, {-1, 0, -1},
    {0, 1, 1}, {0, -1, 1}, {0, 1, -1}, {0, -1, -1}}};

// Perlin's reference permutation.
constexpr std::array<uint8_t, 256> p = {
    151, 160, 137,  91,  90,  15, 131,  13, 201,  95,  96,  53, 194, 233,   7, 225,
    140,  36, 103,  30,  69, 142,   8,  99,  37, 240,  21,  10,  23, 190,   6, 148,
    247, 120, 234,  75,   0,  26, 197,  62,  94, 252, 219, 203, 117,  35,  11,  32,
     57, 177,  33,  88, 237, 149,  56,  87, 174,  20, 125, 136, 171, 168,  68, 175,
     74, 165,  71, 134, 139,  48,  27, 166,  77, 146, 158, 231,  83, 111, 229, 122,
     60, 211, 133, 230, 220, 105,  92,  41,  55,  46, 245,  40, 244, 102, 143,  54,
     65,  25,  63, 161,   1, 216,  80,  73, 209,  76, 132, 187, 208,  89,  18, 169,
    200, 196, 135, 130, 116, 188, 159,  86, 164, 100, 109, 198, 173, 186,   3,  64,
     52, 217, 226, 250, 124, 123,   5, 202,  38, 147, 118, 126, 255,  82,  85, 212,
    207, 206,  59, 227,  47,  16,  58,  17, 182, 189,  28,  42, 223, 183, 170, 213,
    119, 248, 152,   2,  44, 154, 163,  70, 221, 153, 101, 155, 167,  43, 172,   9,
    129,  22,  39, 253,  19,  98, 108, 110,  79, 113, 224, 232, 178, 185, 112, 104,
    218, 246,  97, 228, 251,  34, 242, 193, 238, 210, 144,  12, 191, 179, 162, 241,
     81,  51, 145, 235, 249,  14, 239, 107,  49, 192, 214,  31, 181, 199, 106, 157,
    184,  84, 204, 176, 115, 121,  50,  45, 127,   4, 150, 254, 138, 236, 205,  93,
    222, 114,  67,  29,  24,  72, 243, 141, 128, 195,  78,  66, 215,  61, 156, 180};
// clang-format on

// The permutation twice over, so that the sum of an entry and a coordinate needs no wrapping.
constexpr auto perm = [] {
  std::array<uint8_t, 512> twice{};
  for (int i = 0; i < 512; i++) twice[i] = p[i & 255];
  return twice;
}();

// The largest index is 255 + 1 + 255 = 511: a masked coordinate, a corner step and a permutation
// entry. So 512 entries are just enough.
constexpr auto gradientAt = [] {
  std::array<Gradient, 512> gradients{};
  for (int i = 0; i < 512; i++) gradients[i] = grad3[perm[i] % 12];
  return gradients;
}();

// One below the floor for whole numbers up to 0, as in the published noise.
int FastFloor(float x) {
  // 2.5 gives 2, -2.5 gives -3, and 0 gives -1.
  return x > 0 ? static_cast<int>(x) : static_cast<int>(x) - 1;
}

// Fades with the fourth power of t, so it reaches zero smoothly at the edge of its reach. The z of
// the gradient is ignored here.
float Contribution(const Gradient& gradient, float x, float y) {
  float t = 0.5f - x * x - y * y;
  // Without this cut the even power would make a negative t positive, and far corners would count
  // again.
  if (t < 0) return 0;
  t *= t;
  return t * t * (gradient.x * x + gradient.y * y);
}

float Contribution(const Gradient& gradient, float x, float y, float z) {
  float t = 0.6f - x * x - y * y - z * z;
  if (t < 0) return 0;
  t *= t;
  return t * t * (gradient.x * x + gradient.y * y + gradient.z * z);
}

}  // namespace

float PerlinSimplexNoise::Noise(float x, float y) {
  const float skew = (x + y) * F2;
  const int i = FastFloor(x + skew), j = FastFloor(y + skew);
  const float unskew = static_cast<float>(i + j) * G2;
  // What is left is the way from the cell's first corner to the point, in unskewed coordinates.
  const float x0 = x - (static_cast<float>(i) - unskew), y0 = y - (static_cast<float>(j) - unskew);

  // The cell is split into two triangles; the middle corner is one step along the longer side, and
  // a tie steps along y.
  const int i1 = x0 > y0 ? 1 : 0, j1 = 1 - i1;
  // The mask also wraps negative cells: -1 becomes 255.
  const int ii = i & 255, jj = j & 255;
  const float n0 = Contribution(gradientAt[ii + perm[jj]], x0, y0);
  // One grid step along an axis, unskewed, is 1 - G2 on that axis and -G2 on the other, hence the
  // added G2.
  const float n1 = Contribution(gradientAt[ii + i1 + perm[jj + j1]], x0 - static_cast<float>(i1) + G2,
                                y0 - static_cast<float>(j1) + G2);
  const float n2 = Contribution(gradientAt[ii + 1 + perm[jj + 1]], x0 - 1 + G2x2, y0 - 1 + G2x2);
  // The factor 70 brings the sum to about -1 to 1, the rest moves it to 0 to 1. At the origin the
  // cell is -1, -1 and the point sits on its last corner: the products there are 0, the other
  // corners are out of reach, and the result is 0.5.
  return (70 * (n0 + n1 + n2) + 1) * 0.5f;
}

float PerlinSimplexNoise::Noise(float x, float y, float z) {
  const float skew = (x + y + z) * F3;
  const int i = FastFloor(x + skew), j = FastFloor(y + skew), k = FastFloor(z + skew);
  const float unskew = static_cast<float>(i + j + k) * G3;
  const float x0 = x - (static_cast<float>(i) - unskew);
  const float y0 = y - (static_cast<float>(j) - unskew);
  const float z0 = z - (static_cast<float>(k) - unskew);

  // The way from the first corner to the last goes along the longest side first, then the next.
  struct Corner {
    int i, j, k;
  };
  Corner second, third;
  if (x0 >= y0) {
    // With offsets 0.5, 0.1, 0.3 the order is x, z, y: second is {1, 0, 0} and third {1, 0, 1}.
    second = y0 >= z0 || x0 >= z0 ? Corner{1, 0, 0} : Corner{0, 0, 1};
    third = y0 >= z0 ? Corner{1, 1, 0} : Corner{1, 0, 1};
  } else {
    // With offsets 0.1, 0.5, 0.3 the order is y, z, x: second is {0, 1, 0} and third {0, 1, 1}.
    second = y0 < z0 ? Corner{0, 0, 1} : Corner{0, 1, 0};
    third = y0 < z0 || x0 < z0 ? Corner{0, 1, 1} : Corner{1, 1, 0};
  }

  const int ii = i & 255, jj = j & 255, kk = k & 255;
  // unskewed has to match the number of steps to the corner: 0, 1, 2 or 3 times G3.
  const auto contribution = [&](Corner corner, float unskewed) {
    return Contribution(gradientAt[ii + corner.i + perm[jj + corner.j + perm[kk + corner.k]]],
                        x0 - static_cast<float>(corner.i) + unskewed, y0 - static_cast<float>(corner.j) + unskewed,
                        z0 - static_cast<float>(corner.k) + unskewed);
  };
  return 32 * (contribution({0, 0, 0}, 0) + contribution(second, G3) + contribution(third, G3x2) +
               contribution({1, 1, 1}, G3x3));
}
