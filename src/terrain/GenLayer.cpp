/*
 * Computes biome ids through a chain of layers, each of which owns the one below. A request enters
 * at the top, and each zoom or coast layer asks its parent for a slightly wider area than it
 * strictly covers, because its cells depend on their neighbours. Randomness comes from a Cell
 * seeded with the layer's seed and the absolute place, so areas computed separately fit together
 * at their edges. Changing a seed, a constant or the order of draws changes the worlds that come
 * out.
 */
#include "terrain/GenLayer.h"

#include <algorithm>
#include <array>

#include "terrain/BiomeGenBase.h"

namespace {

// Every seed goes through x * (x * a + c) + salt, modulo 2^64.
uint64_t Stir(uint64_t value, uint64_t salt) {
  // Unsigned arithmetic wraps around by definition, where signed overflow would be undefined.
  return value * (value * 6364136223846793005u + 1442695040888963407u) + salt;
}

template <typename Choose>
std::vector<int> EachCell(int width, int height, Choose choose) {
  std::vector<int> cells;
  cells.reserve(static_cast<size_t>(width) * height);
  // Rows outside, columns inside: this order puts cell (i, j) at i + width * j, as GetInts
  // promises.
  for (int j = 0; j < height; j++)
    for (int i = 0; i < width; i++) cells.push_back(choose(i, j));
  return cells;
}

}  // namespace

// Eight zooms in all (2, 1 and 5) double the resolution each time, so one cell of the biome layer
// ends up 2^8 = 256 columns wide. The coast layer works after three of them, on cells 32 columns
// wide.
std::unique_ptr<GenLayer> GenLayer::InitAllBiomeGenerators(int64_t worldSeed) {
  std::unique_ptr<GenLayer> layer = std::make_unique<GenLayerIsland>(worldSeed, 1);
  layer = std::make_unique<GenLayerBiome>(worldSeed, 200, std::move(layer));
  layer = GenLayerZoom::Magnify(worldSeed, 1000, std::move(layer), 2);
  layer = std::make_unique<GenLayerZoom>(worldSeed, 1000, std::move(layer));
  layer = std::make_unique<GenLayerAddIsland>(worldSeed, 3, std::move(layer));
  return GenLayerZoom::Magnify(worldSeed, 1001, std::move(layer), 5);
}

// Mixes the layer's own mark into the world seed three times, so that layers with different seeds
// draw differently in the same world.
GenLayer::GenLayer(int64_t worldSeed, int64_t seed, std::unique_ptr<GenLayer> parent)
    : _parent(std::move(parent)), _worldGenSeed(static_cast<uint64_t>(worldSeed)) {
  const uint64_t baseSeed = BaseSeed(seed);
  for (int i = 0; i < 3; i++) _worldGenSeed = Stir(_worldGenSeed, baseSeed);
}

uint64_t GenLayer::BaseSeed(int64_t seed) {
  const uint64_t salt = static_cast<uint64_t>(seed);
  uint64_t mixed = salt;
  for (int i = 0; i < 3; i++) mixed = Stir(mixed, salt);
  return mixed;
}

// Stirs in x before z, so (1, 2) and (2, 1) get different seeds. Negative coordinates widen to 64
// bits with their sign before they become unsigned.
GenLayer::Cell::Cell(uint64_t layerSeed, int x, int z) : _layerSeed(layerSeed), _state(layerSeed) {
  for (int i = 0; i < 2; i++) {
    _state = Stir(_state, static_cast<uint64_t>(int64_t{x}));
    _state = Stir(_state, static_cast<uint64_t>(int64_t{z}));
  }
}

int GenLayer::Cell::NextInt(int n) {
  // Leaves out the lowest 24 bits, which repeat soonest in a generator modulo a power of two. The
  // signed remainder may be negative: -7 % 5 is -2, which the return turns into 3. n must be above
  // 0.
  const int rest = static_cast<int>((static_cast<int64_t>(_state) >> 24) % n);
  _state = Stir(_state, _layerSeed);
  return rest < 0 ? rest + n : rest;
}

int GenLayer::Cell::SelectModeOrRandom(int a, int b, int c, int d) {
  if (b == c && c == d) return b;
  // A pair wins only when the other two differ: 3, 3, 5, 7 gives 3, but 3, 3, 5, 5 is a tie and
  // falls through to the random choice. The lines below test the other pairs in the same way.
  if (a == b && (a == c || a == d || c != d)) return a;
  if (a == c && (a == d || b != d)) return a;
  if (a == d && b != c) return a;
  if (b == c && a != d) return b;
  if (b == d && a != c) return b;
  if (c == d && a != b) return c;
  return SelectRandom({a, b, c, d});
}

std::vector<int> GenLayerIsland::GetInts(int areaX, int areaY, int areaWidth, int areaHeight) const {
  return EachCell(areaWidth, areaHeight, [&](int i, int j) {
    const int x = areaX + i, y = areaY + j;
    return (x == 0 && y == 0) || InitChunkSeed(x, y).NextInt(10) == 0 ? 1 : 0;
  });
}

std::vector<int> GenLayerBiome::GetInts(int areaX, int areaY, int areaWidth, int areaHeight) const {
  // The draw is an index into this list, so reordering it would change the biomes of existing
  // seeds.
  static const std::array<int, 5> biomes = {BiomeGenBase::Savana.biomeId, BiomeGenBase::Plains.biomeId,
                                            BiomeGenBase::Desert.biomeId, BiomeGenBase::Forest.biomeId,
                                            BiomeGenBase::Taiga.biomeId};
  return EachCell(areaWidth, areaHeight,
                  [&](int i, int j) { return biomes[InitChunkSeed(areaX + i, areaY + j).NextInt(5)]; });
}

std::unique_ptr<GenLayer> GenLayerZoom::Magnify(int64_t worldSeed, int64_t seed, std::unique_ptr<GenLayer> layer,
                                                int count) {
  for (int i = 0; i < count; i++) layer = std::make_unique<GenLayerZoom>(worldSeed, seed + i, std::move(layer));
  return layer;
}

std::vector<int> GenLayerZoom::GetInts(int areaX, int areaY, int areaWidth, int areaHeight) const {
  // The shift rounds down for negative places too: -3 >> 1 is -2, where -3 / 2 would give -1 and
  // miss a cell.
  const int parentX = areaX >> 1, parentY = areaY >> 1;
  // One extra cell covers an odd start, the other serves as right or lower neighbour. From -3 with
  // width 4, the parent cells -2 to 1 yield the columns -4 to 1, and put drops those outside the
  // area.
  const int parentWidth = (areaWidth >> 1) + 2, parentHeight = (areaHeight >> 1) + 2;
  const std::vector<int> parent = _parent->GetInts(parentX, parentY, parentWidth, parentHeight);

  std::vector<int> cells(static_cast<size_t>(areaWidth) * areaHeight);
  const auto put = [&](int x, int y, int value) {
    const int i = x - areaX, j = y - areaY;
    if (i >= 0 && i < areaWidth && j >= 0 && j < areaHeight) cells[i + areaWidth * j] = value;
  };
  // Stops one short of the last row and column, which only serve as neighbours.
  for (int row = 0; row < parentHeight - 1; row++) {
    for (int column = 0; column < parentWidth - 1; column++) {
      const int* corner = &parent[column + parentWidth * row];
      const int here = corner[0], right = corner[1], below = corner[parentWidth], diagonal = corner[parentWidth + 1];
      const int x = 2 * (parentX + column), y = 2 * (parentY + row);
      int belowHere = here, rightHere = here, middle = here;  // as they are, whatever is drawn, inside a biome
      if (here != right || here != below || here != diagonal) {
        // Seeded with the absolute place of the block's first cell, not with its index in the
        // area, so each request gives the same border.
        Cell cell = InitChunkSeed(x, y);
        belowHere = cell.SelectRandom({here, below});
        rightHere = cell.SelectRandom({here, right});
        middle = cell.SelectModeOrRandom(here, right, below, diagonal);
      }
      put(x, y, here);
      put(x, y + 1, belowHere);
      put(x + 1, y, rightHere);
      put(x + 1, y + 1, middle);
    }
  }
  return cells;
}

std::vector<int> GenLayerAddIsland::GetInts(int areaX, int areaY, int areaWidth, int areaHeight) const {
  const int parentWidth = areaWidth + 2;
  const std::vector<int> parent = _parent->GetInts(areaX - 1, areaY - 1, parentWidth, areaHeight + 2);

  // A coast of forest stays forest where other land turns to sea.
  const auto sea = [](int land) { return land == BiomeGenBase::Forest.biomeId ? land : 0; };
  return EachCell(areaWidth, areaHeight, [&](int i, int j) {
    // The parent's area begins one cell further up and left, so this points to the upper left
    // neighbour and the centre lies one row and one column on.
    const int* corner = &parent[i + parentWidth * j];
    const int centre = corner[parentWidth + 1];
    const std::array corners = {corner[0], corner[2], corner[2 * parentWidth], corner[2 * parentWidth + 2]};
    const auto seaCorners = std::count(corners.begin(), corners.end(), 0);
    const bool isInland = centre < 0 || (centre > 0 && seaCorners == 0), isOpenSea = centre == 0 && seaCorners == 4;
    if (isInland || isOpenSea) return centre;

    Cell cell = InitChunkSeed(areaX + i, areaY + j);
    // Land with sea at a corner wears off in one of five cases, except forest.
    if (centre != 0) return cell.NextInt(5) == 0 ? sea(centre) : centre;
    int land = 1, seen = 1;
    // Chooses evenly among the land corners in one pass: the first is always taken, the second
    // replaces it with chance 1/2, the third with 1/3. At least one corner is land here, so the
    // initial 1 never remains.
    for (int candidate : corners)
      if (candidate != 0 && cell.NextInt(seen++) == 0) land = candidate;
    // Sea becomes the chosen land in one of three cases and otherwise stays sea, but next to a
    // chosen forest it becomes forest either way.
    return cell.NextInt(3) == 0 ? land : sea(land);
  });
}
