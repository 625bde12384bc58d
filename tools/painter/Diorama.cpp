#include "Diorama.h"

#include <algorithm>
#include <cmath>

Diorama::Diorama(const Image& atlas, int width, int height, int depth)
    : _atlas(atlas), _width(width), _height(height), _depth(depth), _blocks(width * height * depth) {}

uint8_t Diorama::Kind(Tile top, Tile side, Tile bottom) {
  _kinds.push_back({top, side, bottom});
  return static_cast<uint8_t>(_kinds.size() - 1);
}

bool Diorama::Contains(int x, int y, int z) const {
  return x >= 0 && y >= 0 && z >= 0 && x < _width && y < _height && z < _depth;
}

uint8_t& Diorama::At(int x, int y, int z) {
  return _blocks[(y * _depth + z) * _width + x];
}

static Diorama::Vector Normalized(Diorama::Vector v) {
  const float length = std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z);
  return {v.x / length, v.y / length, v.z / length};
}

static Diorama::Vector Cross(Diorama::Vector a, Diorama::Vector b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

Image Diorama::Photograph(int width, int height, const Camera& camera) const {
  const Vector forward =
      Normalized({camera.target.x - camera.eye.x, camera.target.y - camera.eye.y, camera.target.z - camera.eye.z});
  const Vector right = Normalized(Cross({0, 1, 0}, forward)), up = Cross(forward, right);
  const float reach = std::tan(camera.angle * 3.14159265f / 360);
  Image picture(width, height);
  for (int y = 0; y < height; y++) {
    for (int x = 0; x < width; x++) {
      const float across = (x + 0.5f - width / 2.0f) / (height / 2.0f) * reach;
      const float above = (height / 2.0f - y - 0.5f) / (height / 2.0f) * reach;
      const Vector direction = {forward.x + right.x * across + up.x * above,
                                forward.y + right.y * across + up.y * above,
                                forward.z + right.z * across + up.z * above};
      picture.At(x, y) = Look(camera, camera.eye, Normalized(direction));
    }
  }
  return picture;
}

// Walks along the ray from cell border to cell border until a texel is hit that is not clear.
Colour Diorama::Look(const Camera& camera, Vector from, Vector direction) const {
  const float position[3] = {from.x, from.y, from.z}, along[3] = {direction.x, direction.y, direction.z};
  int cell[3];
  float next[3], step[3];
  for (int i = 0; i < 3; i++) {
    cell[i] = static_cast<int>(std::floor(position[i]));
    step[i] = along[i] == 0 ? 1e9f : std::abs(1 / along[i]);
    next[i] = along[i] > 0 ? (cell[i] + 1 - position[i]) * step[i] : (position[i] - cell[i]) * step[i];
  }
  constexpr float kWaterClearness = 0.45f;
  float added[3] = {0, 0, 0}, below = 1;
  uint8_t last = 0;
  for (float distance = 0; distance < camera.fogEnd * 1.2f;) {
    const int axis = next[0] < next[1] ? (next[0] < next[2] ? 0 : 2) : (next[1] < next[2] ? 1 : 2);
    distance = next[axis];
    next[axis] += step[axis];
    cell[axis] += along[axis] > 0 ? 1 : -1;
    if (!Contains(cell[0], cell[1], cell[2])) continue;
    const uint8_t kind = _blocks[(cell[1] * _depth + cell[2]) * _width + cell[0]];
    if (kind == 0 || kind == last) {
      last = kind;
      continue;
    }
    last = kind;

    const bool isTop = axis == 1 && along[1] < 0;
    const Tile tile = _kinds[kind][axis != 1 ? 1 : isTop ? 0 : 2];
    const float hit[3] = {position[0] + along[0] * distance, position[1] + along[1] * distance,
                          position[2] + along[2] * distance};
    const auto inTile = [&](float value) { return std::clamp(int((value - std::floor(value)) * 32), 0, 31); };
    const int u = inTile(axis == 0 ? hit[2] : hit[0]);
    const int v = axis == 1 ? inTile(hit[2]) : 31 - inTile(hit[1]);
    const Colour texel = _atlas.At(tile.column * 32 + u, tile.row * 32 + v);
    if (texel.alpha == 0) continue;

    const float face = isTop ? 1 : axis == 2 ? 0.9f : 0.8f;
    const float fog = camera.isClear ? 0 : std::clamp(distance / camera.fogEnd * 1.4f - 0.4f, 0.0f, 1.0f);
    const float texels[3] = {1.0f * texel.red, 1.0f * texel.green, 1.0f * texel.blue};
    const float sky[3] = {1.0f * camera.sky.red, 1.0f * camera.sky.green, 1.0f * camera.sky.blue};
    if (kind == _water) {
      for (int i = 0; i < 3; i++) added[i] += texels[i] * face * camera.light[i] * (1 - fog) * below;
      below *= kWaterClearness;
      continue;
    }
    uint8_t seen[3];
    for (int i = 0; i < 3; i++)
      seen[i] = std::clamp(std::lerp(texels[i] * face * camera.light[i], sky[i], fog) * below + added[i], 0.0f, 255.0f);
    return {seen[0], seen[1], seen[2], 255};
  }
  return camera.isClear ? Colour{} : camera.sky;
}
