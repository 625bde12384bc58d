/*
 * Decides cell by cell where a cloud is, then turns the filled cells into flat faces. Both
 * functions index the cells as x * size + z, so RenderCloud needs the same size that GenerateCloud
 * was given.
 */
#include "render/sky/CloudGenerator.h"

#include <algorithm>

#include "engine/Random.h"
#include "terrain/PerlinSimplexNoise.h"

std::vector<uint8_t> CloudGenerator::GenerateCloud(int size, float density) {
  constexpr float kNoiseScale = 5;
  const int offset = Random::Int(-10000, 10000), half = size / 2;
  std::vector<uint8_t> cloud;
  for (int x = 0; x < size; ++x) {
    for (int z = 0; z < size; ++z) {
      const float noise = PerlinSimplexNoise::Noise(static_cast<float>(offset + x) / kNoiseScale,
                                                    static_cast<float>(offset + z) / kNoiseScale);
      const int distance = (x - half) * (x - half) + (z - half) * (z - half);
      // Noise counts for more towards the rim. At a density of 0.5, a cell at a distance of half
      // is filled if its noise is below 0.25; halfway there, anything below 1 will do.
      const float value = noise * (static_cast<float>(distance) / static_cast<float>(half * half)) * 2;
      cloud.push_back(std::clamp(value, 0.0f, 1.0f) < density);
    }
  }
  return cloud;
}

MeshContent CloudGenerator::RenderCloud(const std::vector<uint8_t>& cloud, int size) {
  MeshContent mesh;
  // Without the check of z, a run at the end of one x would go on into the first cell of the next.
  const auto isCloud = [&](int x, int z) { return z < size && cloud[static_cast<size_t>(x * size + z)]; };
  for (int x = 0; x < size; ++x) {
    for (int z = 0; z < size; ++z) {
      if (!isCloud(x, z)) continue;
      // Taken before the loop moves z on: cells 3 to 6 become one face from 2.5 to 6.5.
      const float left = static_cast<float>(x) - 0.5f, back = static_cast<float>(z) - 0.5f;
      while (isCloud(x, z + 1)) ++z;  // a row is one face
      const float right = left + 1, front = static_cast<float>(z) + 0.5f;
      mesh.AddFace({{{left, -0.5f, back}, {left, -0.5f, front}, {right, -0.5f, front}, {right, -0.5f, back}}}, {});
    }
  }
  return mesh;
}
