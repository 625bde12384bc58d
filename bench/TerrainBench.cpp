// How long new land takes, beside the noise that it cannot do without.
#include <benchmark/benchmark.h>

#include "terrain/MapGenerator.h"
#include "terrain/PerlinSimplexNoise.h"
#include "world/Map.h"

namespace {

constexpr int kSeed = 5;

// Whole chunks of all biomes, with ores, trees and plants, ready for the window. Threads share one generator.
void NaturalChunk(benchmark::State& state) {
  static Map map;
  static const MapGenerator generator(MapGenerator::GeneratorType::CavesAndWood, kSeed, false);
  Vector2i position(state.thread_index() * 1000, 0);
  for (auto _ : state) {
    benchmark::DoNotOptimize(generator.GenerateChunk(position));
    position += {1, 1};
  }
}
BENCHMARK(NaturalChunk)->ThreadRange(1, 4)->UseRealTime();

// The noise of such a chunk alone: the height of each column, and six levels of rock at four corners.
void NoiseOfAChunk(benchmark::State& state) {
  float x = 0;
  for (auto _ : state) {
    x += 0.2f;
    for (int column = 0; column < 256; column++) {
      benchmark::DoNotOptimize(PerlinSimplexNoise::Noise(x, static_cast<float>(column) / 80));
    }
    for (int sample = 0; sample < 24; sample++) {
      benchmark::DoNotOptimize(PerlinSimplexNoise::Noise(x, 0, static_cast<float>(sample)));
    }
  }
}
BENCHMARK(NoiseOfAChunk);

}  // namespace
