/*
 * Casts rays through a grid of blocks to make a picture. Photograph sends one or more rays per
 * pixel through Look, which lets Trace find the next visible face, colours it with TexelAt,
 * Openness, sun and fog, and goes on behind water. Kinds, blocks and water must be set before, as
 * the threads read them without locks. The atlas is held by reference and has to outlive the
 * world.
 */
#include "Diorama.h"

#include <algorithm>
#include <cmath>
#include <future>

namespace {

using Vector = Diorama::Vector;

constexpr int kTile = 32;

Vector Normalized(Vector v) {
  const float length = std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z);
  return {v.x / length, v.y / length, v.z / length};
}

Vector Cross(Vector a, Vector b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

}  // namespace

// Where a ray enters a block: cell, the axis of the face it passes, and from which side.
struct Diorama::Hit {
  uint8_t kind = 0;  // 0: nothing was hit
  int cell[3];
  int axis;
  bool fromAbove;  // from the greater side of the axis
  float distance, point[3];
};

Diorama::Diorama(const Image& atlas, int width, int height, int depth)
    : _atlas(atlas), _width(width), _height(height), _depth(depth), _blocks((width + 2) * (height + 2) * (depth + 2)) {}

// The first kind gets 1, as entry 0 is there from the start; a byte leaves room for 255 of them.
uint8_t Diorama::Kind(Tile top, Tile side, Tile bottom) {
  _kinds.push_back({top, side, bottom});
  return uint8_t(_kinds.size() - 1);
}

bool Diorama::Contains(int x, int y, int z) const {
  return x >= 0 && y >= 0 && z >= 0 && x < _width && y < _height && z < _depth;
}

// The border shifts all coordinates by one, so -1 and the size itself are valid too. In a world of
// 32 x 16 x 32 a step in y moves the index by 1, in x by 18, in z by 612.
int Diorama::Index(int x, int y, int z) const {
  return ((z + 1) * (_width + 2) + x + 1) * (_height + 2) + y + 1;
}

uint8_t& Diorama::At(int x, int y, int z) {
  return _blocks[Index(x, y, z)];
}

bool Diorama::IsSolid(const int* cell) const {
  const uint8_t kind = _blocks[Index(cell[0], cell[1], cell[2])];
  return kind != 0 && kind != _water;
}

// Walks from cell border to cell border until a texel is hit that is not clear. `inside` is the kind of block that the
// ray is in at first; borders between blocks of one kind are not seen.
Diorama::Hit Diorama::Trace(Vector from, Vector direction, float reach, uint8_t inside) const {
  const float start[3] = {from.x, from.y, from.z}, along[3] = {direction.x, direction.y, direction.z};
  const int size[3] = {_width, _height, _depth};
  const int apart[3] = {Index(1, 0, 0) - Index(0, 0, 0), 1, Index(0, 0, 1) - Index(0, 0, 0)};
  Hit hit;
  float next[3], step[3];
  int way[3], last[3];
  // `next` is the way to the coming border on each axis, `step` the way from one border to the
  // following. From 2.25 with a direction of 0.5, `step` is 2 and the borders at 3 and 4 come
  // after 1.5 and 3.5.
  for (int i = 0; i < 3; i++) {
    hit.cell[i] = int(std::floor(start[i]));
    step[i] = along[i] == 0 ? 1e9f : std::abs(1 / along[i]);
    next[i] = (along[i] > 0 ? hit.cell[i] + 1 - start[i] : start[i] - hit.cell[i]) * step[i];
    way[i] = along[i] > 0 ? 1 : -1;
    last[i] = along[i] > 0 ? size[i] : -1;
  }
  int index = Index(hit.cell[0], hit.cell[1], hit.cell[2]);
  while (true) {
    const int axis = next[0] < next[1] ? (next[0] < next[2] ? 0 : 2) : (next[1] < next[2] ? 1 : 2);
    hit.distance = next[axis];
    hit.cell[axis] += way[axis];
    if (hit.distance > reach || (hit.cell[axis] - last[axis]) * way[axis] >= 0) return {};
    next[axis] += step[axis];
    index += way[axis] * apart[axis];

    hit.kind = _blocks[index];
    if (hit.kind == inside) continue;
    inside = hit.kind;
    if (hit.kind == 0) continue;
    hit.axis = axis;
    hit.fromAbove = way[axis] < 0;
    for (int i = 0; i < 3; i++) hit.point[i] = start[i] + along[i] * hit.distance;
    if (TexelAt(hit).alpha) return hit;
  }
}

Colour Diorama::TexelAt(const Hit& hit) const {
  const Tile tile = _kinds[hit.kind][hit.axis != 1 ? 1 : hit.fromAbove ? 0 : 2];
  const auto inTile = [](float place) { return std::clamp(int((place - std::floor(place)) * kTile), 0, kTile - 1); };
  const int u = inTile(hit.point[hit.axis == 0 ? 2 : 0]);
  // Picture rows run down while y runs up: a height of 0.75 in the block gives 24 and so row 7.
  const int v = hit.axis == 1 ? inTile(hit.point[2]) : kTile - 1 - inTile(hit.point[1]);
  return _atlas.At(tile.column * kTile + u, tile.row * kTile + v);
}

// 1 in the open, less in corners where blocks meet.
float Diorama::Openness(const Hit& hit) const {
  const int u = (hit.axis + 1) % 3, v = (hit.axis + 2) % 3;
  const float atU = hit.point[u] - hit.cell[u], atV = hit.point[v] - hit.cell[v];
  float shade = 0;
  for (int du = -1; du <= 1; du++) {
    for (int dv = -1; dv <= 1; dv++) {
      int cell[3] = {hit.cell[0], hit.cell[1], hit.cell[2]};
      cell[hit.axis] += hit.fromAbove ? 1 : -1;
      cell[u] += du;
      cell[v] += dv;
      if ((du == 0 && dv == 0) || !IsSolid(cell)) continue;
      const float nearU = du == 0 ? 1 : du < 0 ? 1 - atU : atU, nearV = dv == 0 ? 1 : dv < 0 ? 1 - atV : atV;
      // Squared nearness to a solid neighbour in the layer before the face; the greatest counts,
      // so that blocks side by side do not add up. At 0.1 from a wall it is 0.81, which leaves
      // 0.676 of the light.
      shade = std::max(shade, nearU * nearU * nearV * nearV);
    }
  }
  return 1 - 0.4f * shade;
}

// How far it is to the world for a ray from outside it. Rays that miss it go far.
float Diorama::WayTo(Vector from, Vector direction) const {
  const float start[3] = {from.x, from.y, from.z}, along[3] = {direction.x, direction.y, direction.z};
  const int size[3] = {_width, _height, _depth};
  float enter = 0, leave = 1e9f;
  for (int i = 0; i < 3; i++) {
    // From x = -10 with a direction of 0.5, a world 32 wide is entered at 20 and left at 84. The
    // ray is inside where the spans of all three axes overlap; for an eye in the world `enter`
    // stays 0.
    const float first = (0 - start[i]) / along[i], second = (size[i] - start[i]) / along[i];
    enter = std::max(enter, std::min(first, second));
    leave = std::min(leave, std::max(first, second));
  }
  return enter < leave ? enter : 1e9f;
}

// The colour seen in one direction, and how much of it is there.
std::array<float, 4> Diorama::Look(const Camera& camera, Vector direction) const {
  constexpr float kWaterClearness = 0.45f;
  const float light[3] = {camera.light.red / 255.0f, camera.light.green / 255.0f, camera.light.blue / 255.0f};
  const float horizon[3] = {1.0f * camera.horizon.red, 1.0f * camera.horizon.green, 1.0f * camera.horizon.blue};
  const float zenith[3] = {1.0f * camera.zenith.red, 1.0f * camera.zenith.green, 1.0f * camera.zenith.blue};
  const bool hasSun = camera.sun.x != 0 || camera.sun.y != 0 || camera.sun.z != 0;

  std::array<float, 4> seen = {0, 0, 0, 1};
  float share = 1;  // of what lies behind the water
  // Starting a little before the world lets Trace cross its outer face, as it never tests the cell
  // it starts in.
  float passed = std::max(0.0f, WayTo(camera.eye, direction) - 0.01f);
  Vector from = {camera.eye.x + direction.x * passed, camera.eye.y + direction.y * passed,
                 camera.eye.z + direction.z * passed};
  uint8_t inside = 0;
  while (true) {
    // Fog is full at `fogEnd`, so the ray may end beyond it. A ray that misses the world has
    // passed about 1e9, which leaves no reach.
    const float reach = camera.fogEnd * 1.2f - passed;
    const Hit hit = reach > 0 ? Trace(from, direction, reach, inside) : Hit{};
    if (hit.kind == 0) {
      const float height = std::clamp(direction.y * 2.4f, 0.0f, 1.0f);
      // The share is still 1 only if no water was passed; behind water the sky's colours are added
      // even without sky, as the pixel is not clear.
      if (!camera.hasSky && share == 1) return {0, 0, 0, 0};
      for (int i = 0; i < 3; i++) seen[i] += std::lerp(horizon[i], zenith[i], height) * share;
      return seen;
    }
    passed += hit.distance;
    const bool isWater = hit.kind == _water;
    const Colour texel = TexelAt(hit);
    const float texels[3] = {1.0f * texel.red, 1.0f * texel.green, 1.0f * texel.blue};
    float face = hit.axis == 1 ? (hit.fromAbove ? 1 : 0.8f) : hit.axis == 2 ? 0.9f : 0.8f;
    float shadow[3] = {1, 1, 1};
    if (hasSun) {
      const float sun[3] = {camera.sun.x, camera.sun.y, camera.sun.z};
      Vector outside = {hit.point[0], hit.point[1], hit.point[2]};
      (hit.axis == 0 ? outside.x : hit.axis == 1 ? outside.y : outside.z) += hit.fromAbove ? 0.01f : -0.01f;
      const bool isLit = (sun[hit.axis] > 0) == hit.fromAbove && !Trace(outside, camera.sun, 60, 0).kind;
      if (!isWater) face *= Openness(hit);
      if (!isLit) {
        shadow[0] = 0.56f;
        shadow[1] = 0.62f;
        shadow[2] = 0.78f;
      }
    }
    const float fog = camera.hasSky ? std::clamp(passed / camera.fogEnd * 1.4f - 0.4f, 0.0f, 1.0f) : 0;
    for (int i = 0; i < 3; i++) {
      const float lit = texels[i] * face * light[i] * shadow[i];
      // Water adds its own light in full and then lets through 0.45 of what lies behind: without
      // fog, 60 from the water and 100 from the ground make 105. Sums above 255 are cut in
      // Photograph.
      seen[i] += (isWater ? lit * (1 - fog) : std::lerp(lit, horizon[i], fog)) * share;
    }
    if (!isWater) return seen;
    share *= std::lerp(kWaterClearness, 1.0f, fog);
    inside = _water;
    // Just past the surface, so that the next walk starts in the water's cell.
    from = {hit.point[0] + direction.x * 0.001f, hit.point[1] + direction.y * 0.001f,
            hit.point[2] + direction.z * 0.001f};
  }
}

Image Diorama::Photograph(int width, int height, const Camera& camera, int smooth) const {
  const Vector forward =
      Normalized({camera.target.x - camera.eye.x, camera.target.y - camera.eye.y, camera.target.z - camera.eye.z});
  // Needs a view that is not straight up or down, where the cross product has no length.
  const Vector right = Normalized(Cross({0, 1, 0}, forward)), up = Cross(forward, right);
  const float reach = std::tan(camera.angle * 3.14159265f / 360);
  Image picture(width, height);
  const auto expose = [&](int y) {
    for (int x = 0; x < width; x++) {
      std::array<float, 4> sum{};
      for (int part = 0; part < smooth * smooth; part++) {
        const int column = part % smooth, row = part / smooth;
        const float px = x + (column + 0.5f) / smooth, py = y + (row + 0.5f) / smooth;
        // Both directions are measured in half heights, so pixels stay square and a wider picture
        // sees more at its sides.
        const float across = (px - width / 2.0f) / (height / 2.0f) * reach;
        const float above = (height / 2.0f - py) / (height / 2.0f) * reach;
        const std::array<float, 4> seen = Look(camera, Normalized({forward.x + right.x * across + up.x * above,
                                                                   forward.y + right.y * across + up.y * above,
                                                                   forward.z + right.z * across + up.z * above}));
        for (int i = 0; i < 4; i++) sum[i] += seen[i];
      }
      if (sum[3] == 0) continue;
      // Clear rays add neither colour nor weight, so edges do not darken: one hit among four keeps
      // its full colour and gets alpha 63.
      const auto mean = [&](int i) { return uint8_t(std::clamp(sum[i] / sum[3], 0.0f, 255.0f)); };
      picture.At(x, y) = {mean(0), mean(1), mean(2), uint8_t(255 * sum[3] / (smooth * smooth))};
    }
  };
  constexpr int kThreads = 4;
  std::vector<std::future<void>> bands;
  bands.reserve(kThreads);
  for (int band = 0; band < kThreads; band++) {
    // Each thread takes every fourth row and writes no other, so the picture needs no lock.
    bands.push_back(std::async(std::launch::async, [&, band] {
      for (int y = band; y < height; y += kThreads) expose(y);
    }));
  }
  for (auto& rows : bands) rows.get();
  return picture;
}
