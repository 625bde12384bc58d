// The 3 x 3 chunks round one, fetched once: for work that reads many cells of a chunk and some beyond its border. Holds
// them for as long as it lives.
//
//   ChunkArea area(map, chunk);
//   for (ChunkArea::Place place = ChunkArea::At(16, 0, 16); ...; place += ChunkArea::kUp) area.Get(place)
//
// A place packs three coordinates, counted from the corner of the area: x << 13 | z << 7 | y. Its neighbours are a sum
// away; the caller sees to it that they stay inside the area.
#pragma once

#include <array>
#include <cstdint>

#include "core/maths/Vector2i.h"
#include "world/Chunk.h"

class Map;

class ChunkArea {
 public:
  using Place = uint32_t;
  static constexpr Place kUp = 1, kForward = 1 << 7, kLeft = 1 << 13;  // +y, +z, +x
  static constexpr Place kEnd = 48 << 13;                              // all places are below
  static constexpr Place At(int x, int y, int z) { return static_cast<Place>(x << 13 | z << 7 | y); }

  static constexpr int X(Place place) { return static_cast<int>(place >> 13); }
  static constexpr int Y(Place place) { return static_cast<int>(place & 127); }
  static constexpr int Z(Place place) { return static_cast<int>(place >> 7 & 63); }

  ChunkArea(const Map& map, Vector2i middle);

  // Stub cells where nothing is loaded.
  BlockData Get(Place place) const {
    const ChunkContent* content = _contents[ChunkOf(place)];
    return content ? content->GetBlock(IndexIn(place)) : BlockData::Stub();
  }
  // 128 where nothing is loaded: no sky there.
  int Height(Place place) const {
    const ChunkContent* content = _contents[ChunkOf(place)];
    return content ? content->Height(X(place) & 15, Z(place) & 15) : 128;
  }

  // None where nothing is loaded.
  Chunk* GetChunk(Place place) const { return _chunks[ChunkOf(place)].get(); }
  ChunkContent* GetContent(Place place) const { return _contents[ChunkOf(place)]; }
  static constexpr int IndexIn(Place place) { return ChunkContent::IndexOf(X(place) & 15, Y(place), Z(place) & 15); }

 private:
  // x in the upper two bits, z in the lower.
  static constexpr size_t ChunkOf(Place place) { return place >> 17 << 2 | (place >> 11 & 3); }

  std::array<ChunkPtr, 12> _chunks;
  std::array<ChunkContent*, 12> _contents{};
};
