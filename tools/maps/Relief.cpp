#include "Relief.h"

#include <algorithm>

#include "core/maths/MathUtils.h"
#include "terrain/PerlinSimplexNoise.h"

namespace {

// From -1 to 1.
float Waves(Vector2 point, float width) {
  return 2 * PerlinSimplexNoise::Noise(point.x / width + 17, point.y / width + 31) - 1;
}

}  // namespace

template <typename Change>
void Relief::ChangeAll(Change change) {
  for (int x = 0; x < kSide; ++x)
    for (int z = 0; z < kSide; ++z) _heights[x][z] = change(Vector2(x - Site::kHalf, z - Site::kHalf), _heights[x][z]);
}

void Relief::Roughen(float height, float width) {
  ChangeAll([=](Vector2 point, float y) { return y + height * Waves(point, width); });
}

void Relief::AddHill(Vector2 middle, float radius, float height) {
  constexpr float kWobble = 0.1f;  // no hill is a circle
  ChangeAll([=](Vector2 point, float y) {
    const float distance = glm::distance(point, middle) / radius + kWobble * Waves(point, radius);
    return y + height * (1 - glm::smoothstep(0.0f, 1.0f, distance));
  });
}

void Relief::Level(Vector2 from, Vector2 to, float wanted) {
  constexpr float kSlope = 9;  // blocks wide
  ChangeAll([=](Vector2 point, float y) {
    const float distance = glm::distance(point, glm::clamp(point, from, to));
    return glm::mix(wanted, y, glm::smoothstep(0.0f, kSlope, distance));
  });
}

int Relief::HeightAt(int x, int z) const {
  const auto index = [](int part) { return std::clamp(part + Site::kHalf, 0, kSide - 1); };
  return MathUtils::RoundToInt(_heights[index(x)][index(z)]);
}
