// The biomes of a world, from its seed alone: every block column gets an id, whichever area it is asked for with and
// whatever was asked before.
//
//   std::unique_ptr<GenLayer> biomes = GenLayer::InitAllBiomeGenerators(worldSeed);
//   std::vector<int> ids = biomes->GetInts(16 * chunk.X, 16 * chunk.Z, 16, 16);   // column (x, z) at x + 16 * z
//
// Layers lie on each other. The lowest deals one biome to each 256 x 256 columns; every zoom above asks the layer below
// for half as many cells and frays their borders. Layers never change, so any thread may ask.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <vector>

class GenLayer {
 public:
  static std::unique_ptr<GenLayer> InitAllBiomeGenerators(int64_t worldSeed);

  virtual ~GenLayer() = default;

  // The cells of an area, row by row: column x + i and row y + j at i + areaWidth * j.
  virtual std::vector<int> GetInts(int areaX, int areaY, int areaWidth, int areaHeight) const = 0;

  // The random numbers of one cell. They depend on the cell's place only, so no cell minds which others are computed.
  class Cell {
   public:
    Cell(uint64_t layerSeed, int x, int z);

    // From 0 to below n.
    int NextInt(int n);
    int SelectRandom(std::initializer_list<int> values) {
      return values.begin()[NextInt(static_cast<int>(values.size()))];
    }
    // The value that is there most often, or any of them when there is no such value.
    int SelectModeOrRandom(int a, int b, int c, int d);

   private:
    uint64_t _layerSeed, _state;
  };

  // `seed` tells the layers of a world apart.
  GenLayer(int64_t worldSeed, int64_t seed, std::unique_ptr<GenLayer> parent);

  // The layer's own mark on every world.
  static uint64_t BaseSeed(int64_t seed);

 protected:
  Cell InitChunkSeed(int x, int z) const { return {_worldGenSeed, x, z}; }

  const std::unique_ptr<GenLayer> _parent;

 private:
  uint64_t _worldGenSeed;
};

// Land (1) in a tenth of the cells and at (0, 0), sea (0) elsewhere.
class GenLayerIsland : public GenLayer {
 public:
  GenLayerIsland(int64_t worldSeed, int64_t seed) : GenLayer(worldSeed, seed, nullptr) {}
  std::vector<int> GetInts(int areaX, int areaY, int areaWidth, int areaHeight) const override;
};

// One of the five biomes for each cell. Whatever lies below, no world has sea yet.
class GenLayerBiome : public GenLayer {
 public:
  using GenLayer::GenLayer;
  std::vector<int> GetInts(int areaX, int areaY, int areaWidth, int areaHeight) const override;
};

// The parent's cells at twice the resolution, with frayed borders.
class GenLayerZoom : public GenLayer {
 public:
  using GenLayer::GenLayer;
  std::vector<int> GetInts(int areaX, int areaY, int areaWidth, int areaHeight) const override;

  // Several zooms over a layer, the first with the given seed, each further one with the next.
  static std::unique_ptr<GenLayer> Magnify(int64_t worldSeed, int64_t seed, std::unique_ptr<GenLayer> layer, int count);
};

// Coasts that grow and wear off; cells without sea (0) at a corner stay as they are.
class GenLayerAddIsland : public GenLayer {
 public:
  using GenLayer::GenLayer;
  std::vector<int> GetInts(int areaX, int areaY, int areaWidth, int areaHeight) const override;
};
