// One light, of the sky or of blocks, on its way through the chunks round one. It works on a copy of the levels it
// touches and writes them at the end, so that nobody ever sees light that flickers on its way:
//
//   ChunkArea area(map, chunk);
//   LightSpread<BlockLight> spread(area);
//   spread.Change(place, levelBefore);        // a block that is another now
//   spread.Offer(place, 14);                  // a cell that light reaches from outside
//   spread.Finish(sections);                  // sections whose faces look different now
//
// Light that came from a changed cell is taken back first: level by level away from it, as long as the levels fall.
// What stops this shines by light of its own and fills the dark again.
//
// An area holds all light that comes from its middle chunk. When blocks change in several chunks, each takes its light
// back by GoDark; what it tells is then given to Resume, in an area round the chunk of that cell.
#pragma once

#include <algorithm>
#include <array>
#include <bitset>
#include <cstdint>
#include <vector>

#include "world/ChunkArea.h"
#include "world/LightComputer.h"

struct SkyLight {
  // What a cell has without its neighbours.
  static int Own(const ChunkArea& area, ChunkArea::Place place, BlockData) {
    return ChunkArea::Y(place) >= area.Height(place) ? LightComputer::MAX_LIGHT : 0;
  }
  static int Stored(BlockData cell) { return cell.SkyLight(); }
  static void Store(Chunk& chunk, int index, BlockData cell, int level) {
    chunk.Content()->SetSkyLight(level, cell, index);
  }
};

// Sky light after a block has changed. A stored chunk is never lit anew, so it has to be stored again.
struct ChangedSkyLight : SkyLight {
  static void Store(Chunk& chunk, int index, BlockData cell, int level) {
    SkyLight::Store(chunk, index, cell, level);
    chunk.WasChanged = true;
  }
};

struct BlockLight {
  static int Own(const ChunkArea&, ChunkArea::Place, BlockData cell) { return cell.Luminous(); }
  static int Stored(BlockData cell) { return cell.BlockLight(); }
  static void Store(Chunk& chunk, int index, BlockData cell, int level) {
    chunk.Content()->SetBlockLight(level, cell, index);
    chunk.WasChanged = true;
  }
};

// Sections of a ChunkArea.
class AreaSections {
 public:
  void Add(ChunkArea::Place place) { _found.set(place >> 17 << 5 | (place >> 11 & 3) << 3 | (place >> 4 & 7)); }

  template <typename Action>
  void ForEach(const ChunkArea& area, Action action) const {
    for (size_t i = 0; i < _found.size(); ++i) {
      if (_found[i])
        action(area.GetChunk(static_cast<ChunkArea::Place>(i >> 5 << 17 | (i >> 3 & 3) << 11))->GetChunklet(i & 7));
    }
  }

 private:
  std::bitset<96> _found;
};

// What a spread works with. Each thread keeps one, clean between two spreads.
struct LightWork {
  static constexpr uint8_t kUntouched = 0xFF;

  std::vector<uint8_t> levels = std::vector<uint8_t>(ChunkArea::kEnd, kUntouched);
  std::vector<ChunkArea::Place> touched, slabs;
  std::array<std::vector<ChunkArea::Place>, 16> shining;  // by level

  struct Darkened {
    ChunkArea::Place place;
    uint8_t levelBefore;
    uint8_t steps;  // from the change
  };
  std::vector<Darkened> darkened;

  static LightWork& OfThisThread() {
    thread_local LightWork work;
    return work;
  }
};

template <typename Light>
class LightSpread {
 public:
  using Place = ChunkArea::Place;

  explicit LightSpread(const ChunkArea& area) : _area(area), _work(LightWork::OfThisThread()) {}

  // The cell has another block, or another view of the sky, than when it had that level.
  void Change(Place place, int levelBefore) {
    BlockData cell = _area.Get(place);
    int own = Light::Own(_area, place, cell);
    if (cell.IsTransparent()) SetLevel(place, std::max(own, LightComputer::MIN_LIGHT));
    if (cell.IsPartlyTransparent()) _work.slabs.push_back(place);
    if (own > LightComputer::MIN_LIGHT) _work.shining[own].push_back(place);
    _work.darkened.push_back({place, static_cast<uint8_t>(levelBefore), 0});
  }

  void Offer(Place place, int level) {
    BlockData cell = _area.Get(place);
    if (cell.IsStub()) return;
    if (!cell.IsTransparent()) {
      if (cell.IsPartlyTransparent()) _work.slabs.push_back(place);
      return;
    }
    if (Level(place, cell) >= level) return;
    SetLevel(place, level);
    _work.shining[level].push_back(place);
  }

  void Finish(AreaSections& sections) {
    Darken();
    Shine();
    Write(sections);
    FillSlabs(sections);
  }

  // Tells each cell from which light will fill the dark again, with its level, and with 0 each half slab in the dark.
  template <typename Action>
  void GoDark(AreaSections& sections, Action tell) {
    Darken();
    Write(sections);
    for (int level = 0; level <= LightComputer::MAX_LIGHT; ++level) {
      std::vector<Place>& places = level == 0 ? _work.slabs : _work.shining[level];
      for (Place place : places) tell(place, level);
      places.clear();
    }
  }
  void Resume(Place place, int level) { (level == 0 ? _work.slabs : _work.shining[level]).push_back(place); }

 private:
  static constexpr uint8_t kUntouched = LightWork::kUntouched;
  static constexpr int kFarthest = 15;

  int Level(Place place, BlockData cell) const {
    if (uint8_t known = _work.levels[place]; known != kUntouched) return known;
    return std::max(Light::Own(_area, place, cell), Light::Stored(cell));
  }

  void SetLevel(Place place, int level) {
    if (_work.levels[place] == kUntouched) _work.touched.push_back(place);
    _work.levels[place] = static_cast<uint8_t>(level);
  }

  template <typename Action>
  static void ForEachNeighbour(Place place, Action action) {
    int x = ChunkArea::X(place), y = ChunkArea::Y(place), z = ChunkArea::Z(place);
    if (x == 0 || x == 47 || z == 0 || z == 47) return;  // no light comes as far
    action(place + ChunkArea::kForward);
    action(place - ChunkArea::kForward);
    action(place - ChunkArea::kLeft);
    action(place + ChunkArea::kLeft);
    if (y < 127) action(place + ChunkArea::kUp);
    if (y > 0) action(place - ChunkArea::kUp);
  }

  // Takes back the light that came from the changed cells. Cells that were never computed are, on the way.
  void Darken() {
    for (size_t i = 0; i < _work.darkened.size(); ++i) {
      auto [from, levelBefore, steps] = _work.darkened[i];
      ForEachNeighbour(from, [&, levelBefore = levelBefore, steps = steps](Place place) {
        BlockData cell = _area.Get(place);
        if (cell.IsStub()) return;
        int own = Light::Own(_area, place, cell);
        if (!cell.IsTransparent()) {
          if (cell.IsPartlyTransparent()) _work.slabs.push_back(place);
          if (own > LightComputer::MIN_LIGHT) _work.shining[own].push_back(place);
          return;
        }
        int level = Level(place, cell);
        bool isUnknown = level == LightComputer::UNKNOWN_LIGHT && steps < kFarthest;
        bool cameFromThere = level < levelBefore && level > std::max(own, LightComputer::MIN_LIGHT);
        if (isUnknown || cameFromThere) {
          SetLevel(place, std::max(own, LightComputer::MIN_LIGHT));
          _work.darkened.push_back({place, static_cast<uint8_t>(level), static_cast<uint8_t>(steps + 1)});
          level = own;
        }
        if (level > LightComputer::MIN_LIGHT) _work.shining[level].push_back(place);
      });
    }
    _work.darkened.clear();
  }

  void Shine() {
    for (int level = LightComputer::MAX_LIGHT; level > LightComputer::MIN_LIGHT; --level) {
      std::vector<Place>& shining = _work.shining[level];
      for (Place place : shining) {
        BlockData cell = _area.Get(place);
        int now = cell.IsTransparent() ? Level(place, cell) : Light::Own(_area, place, cell);
        if (now != level) continue;  // darkened or outshone meanwhile
        if (level - 1 > LightComputer::MIN_LIGHT)
          ForEachNeighbour(place, [&](Place neighbour) { Offer(neighbour, level - 1); });
      }
      shining.clear();
    }
  }

  void Write(AreaSections& sections) {
    for (Place place : _work.touched) {
      BlockData cell = _area.Get(place);
      int level = std::exchange(_work.levels[place], kUntouched);
      if (Light::Stored(cell) == level) continue;
      Light::Store(*_area.GetChunk(place), ChunkArea::IndexIn(place), cell, level);
      auto showsIn = [&](Place neighbour) {
        BlockData lit = _area.Get(neighbour);
        if (!lit.IsAir() && !lit.IsStub()) sections.Add(neighbour);
      };
      showsIn(place);
      ForEachNeighbour(place, showsIn);
    }
    _work.touched.clear();
  }

  // A half slab has the light of its brightest neighbour, but not of the one below, and passes none on.
  void FillSlabs(AreaSections& sections) {
    for (Place place : _work.slabs) {
      BlockData slab = _area.Get(place);
      int level = LightComputer::MIN_LIGHT;
      ForEachNeighbour(place, [&](Place neighbour) {
        BlockData cell = _area.Get(neighbour);
        if (neighbour != place - ChunkArea::kUp && cell.IsTransparent() && !cell.IsStub())
          level = std::max(level, Light::Stored(cell));
      });
      if (Light::Stored(slab) == level) continue;
      Light::Store(*_area.GetChunk(place), ChunkArea::IndexIn(place), slab, level);
      sections.Add(place);
    }
    _work.slabs.clear();
  }

  const ChunkArea& _area;
  LightWork& _work;
};
