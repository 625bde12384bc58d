#include "world/LightComputer.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <iterator>
#include <vector>

#include "world/ChunkArea.h"
#include "world/LightSpread.h"
#include "world/Map.h"

namespace {

using Place = ChunkArea::Place;

// One light pass or change of blocks at a time: two that cross would leave light that comes from nowhere.
std::mutex lightMutex;

constexpr int kFirst = 16, kLast = 31;  // columns of the middle chunk

std::array<Place, 4> Beside(Place place) {
  return {place + ChunkArea::kForward, place - ChunkArea::kForward, place - ChunkArea::kLeft, place + ChunkArea::kLeft};
}

// Lights what lies beside and below the open sky over the middle chunk. Cells whose neighbours see the sky themselves
// have nothing to give; so only the steps between columns of different height count.
void SpreadFromSky(const ChunkArea& area, LightSpread<SkyLight>& spread) {
  constexpr int kLight = LightComputer::MAX_LIGHT - 1;
  for (int x = kFirst; x <= kLast; ++x) {
    for (int z = kFirst; z <= kLast; ++z) {
      Place ground = ChunkArea::At(x, 0, z);
      int height = area.Height(ground);
      if (height > 0) spread.Offer(ground + static_cast<Place>(height - 1), kLight);
      for (Place side : Beside(ground)) {
        if (!area.GetContent(side)) continue;
        for (int y = height; y < area.Height(side); ++y) spread.Offer(side + static_cast<Place>(y), kLight);
      }
    }
  }
}

// Lets in the light of the chunks beside, which may have been lit long ago and will not be again.
void TakeFromNeighbours(const ChunkArea& area, LightSpread<SkyLight>& spread) {
  for (int x = kFirst; x <= kLast; ++x) {
    for (int z = kFirst; z <= kLast; ++z) {
      if (x != kFirst && x != kLast && z != kFirst && z != kLast) continue;
      Place ground = ChunkArea::At(x, 0, z);
      for (Place side : Beside(ground)) {
        if (!area.GetContent(side) || area.GetContent(side) == area.GetContent(ground)) continue;
        for (int y = 0; y < area.Height(ground); ++y) {
          BlockData outside = area.Get(side + static_cast<Place>(y));
          if (!outside.IsTransparent()) continue;
          int light = y >= area.Height(side) ? LightComputer::MAX_LIGHT : outside.SkyLight();
          if (light - 1 > LightComputer::MIN_LIGHT) spread.Offer(ground + static_cast<Place>(y), light - 1);
        }
      }
    }
  }
}

}  // namespace

namespace LightComputer {

// ---- Whole chunks ----

void ComputeLightForChunk(Vector2i position, Chunklet::DirtyStatus mark) {
  const Map* map = Map::Instance();
  if (!map) return;
  ChunkPtr chunk = map->GetChunk(position);
  if (chunk->IsStub() || chunk->LightCalculated) return;

  ChunkArea area(*map, position);
  AreaSections sections;
  {
    std::lock_guard lock(lightMutex);
    LightSpread<SkyLight> spread(area);
    SpreadFromSky(area, spread);
    TakeFromNeighbours(area, spread);
    spread.Finish(sections);
    chunk->LightCalculated = true;
  }
  sections.ForEach(area, [mark](Chunklet& section) {
    if (mark == Chunklet::DirtyStatus::LightDirty) {
      section.SetLightDirty();
    } else {
      section.SetDirty();
    }
  });
}

// ---- Changed blocks ----

std::unique_lock<std::mutex> HoldLight() {
  return std::unique_lock(lightMutex);
}

namespace {

// One block in place of another that let as much light through and shed as much changes nothing, unless its column has
// another height by now: only this change may still know the old one.
bool NeedsLight(const Map& map, const Change& change) {
  BlockData now = map.GetBlockData(change.position);
  bool isAlike = now.IsTransparent() == change.before.IsTransparent() && now.Luminous() == change.before.Luminous();
  const Vector3i local = Chunk::ToLocalPosition(change.position);
  const int height = map.GetChunk(Chunk::ToChunkPosition(change.position))->Height(local.x, local.z);
  return !isAlike || now.IsPartlyTransparent() || height != change.heightBefore;
}

Place PlaceOf(Vector3i position) {
  return ChunkArea::At(kFirst + (position.x & 15), position.y, kFirst + (position.z & 15));
}

void ChangeSkyLight(const ChunkArea& area, const Change& change, LightSpread<ChangedSkyLight>& sky) {
  Place place = PlaceOf(change.position), ground = place - static_cast<Place>(change.position.y);
  int height = area.Height(place);
  bool sawTheSky = change.position.y >= change.heightBefore;
  sky.Change(place, sawTheSky ? MAX_LIGHT : change.before.SkyLight());
  // Below a new roof, or an old one that is gone.
  auto [from, to] = std::minmax(height, change.heightBefore);
  for (int y = from; y < to; ++y) {
    Place other = ground + static_cast<Place>(y);
    if (other != place) sky.Change(other, y >= change.heightBefore ? MAX_LIGHT : area.Get(other).SkyLight());
  }
}

void ChangeBlockLight(const ChunkArea&, const Change& change, LightSpread<BlockLight>& blocks) {
  blocks.Change(PlaceOf(change.position), std::max(change.before.BlockLight(), change.before.Luminous()));
}

// A cell from which light spreads once all changes are dark.
struct Source {
  Vector3i position;
  int level;
};

// One after the other, the chunks in which some of the items lie: action(area, spread, its items, sections).
template <typename Light, typename Item, typename Action>
void SpreadByChunks(const Map& map, std::vector<Item>& items, Action action) {
  auto chunkOf = [](const Item& item) { return Chunk::ToChunkPosition(item.position); };
  std::ranges::stable_sort(items, {}, [&](const Item& item) { return std::pair(chunkOf(item).X, chunkOf(item).Z); });
  for (auto first = items.begin(), last = first; first != items.end(); first = last) {
    last = std::find_if(first, items.end(), [&](const Item& other) { return chunkOf(other) != chunkOf(*first); });
    const ChunkArea area(map, chunkOf(*first));
    if (!area.GetContent(PlaceOf({}))) continue;  // has left the window
    LightSpread<Light> spread(area);
    AreaSections sections;
    action(area, spread, std::span(first, last), sections);
    sections.ForEach(area, [](Chunklet& section) { section.SetLightDirty(); });
  }
}

template <typename Light>
void Relight(const Map& map, std::vector<Change>& changes,
             void (*change)(const ChunkArea&, const Change&, LightSpread<Light>&)) {
  std::vector<Source> sources;
  SpreadByChunks<Light>(map, changes, [&](const ChunkArea& area, auto& spread, auto own, AreaSections& sections) {
    for (const Change& one : own) change(area, one, spread);
    if (own.size() == changes.size()) return spread.Finish(sections);
    const Vector3i corner = own.front().position - Chunk::ToLocalPosition(own.front().position);
    spread.GoDark(sections, [&](Place place, int level) {
      const Vector3i inArea(ChunkArea::X(place) - kFirst, ChunkArea::Y(place), ChunkArea::Z(place) - kFirst);
      sources.push_back({Vector3i(corner.x, 0, corner.z) + inArea, level});
    });
  });
  SpreadByChunks<Light>(map, sources, [](const ChunkArea&, auto& spread, auto own, AreaSections& sections) {
    for (const Source& source : own) spread.Resume(PlaceOf(source.position), source.level);
    spread.Finish(sections);
  });
}

}  // namespace

void ComputeLightOfChanges(std::span<const Change> changes) {
  const Map* map = Map::Instance();
  if (!map || changes.empty()) return;
  // A cell that has changed more than once has lost the light that it had, whatever it is now.
  std::vector<Change> sorted(changes.begin(), changes.end()), relevant;
  auto order = [](const Change& change) { return std::tuple(change.position.x, change.position.z, change.position.y); };
  std::ranges::stable_sort(sorted, {}, order);
  for (auto first = sorted.begin(), last = first; first != sorted.end(); first = last) {
    last = std::find_if(first, sorted.end(), [&](const Change& other) { return other.position != first->position; });
    if (last - first > 1 || NeedsLight(*map, *first)) relevant.insert(relevant.end(), first, last);
  }
  std::lock_guard lock(lightMutex);
  Relight(*map, relevant, ChangeSkyLight);
  Relight(*map, relevant, ChangeBlockLight);
}

// ---- Questions about a place ----

namespace {
std::atomic<int> skyLightOffset = 0;
}

int SkyLightOffset() {
  return skyLightOffset;
}
void SetSkyLightOffset(int offset) {
  skyLightOffset = offset;
}

bool IsSunLight(Vector3i position) {
  const Map* map = Map::Instance();
  return map && map->IsLoaded(position) && map->CanBlockSeeTheSky(position);
}

int GetBlockLightLevel(Vector3i position) {
  if (SkyLightOffset() == 0 && IsSunLight(position)) return MAX_LIGHT;
  const Map* map = Map::Instance();
  BlockData cell = map ? map->GetBlockData(position) : BlockData::Stub();
  return std::max({MIN_LIGHT, SkyLightOffset() + cell.SkyLight(), cell.BlockLight()});
}

int GetAlphaBlockLightLevel(Vector3i position) {
  if (SkyLightOffset() == 0 && IsSunLight(position)) return MAX_LIGHT;
  const Map* map = Map::Instance();
  BlockData cell = map ? map->GetBlockData(position) : BlockData::Stub();
  if (!cell.IsTransparent()) return AlphaBlockLight_SolidCase;
  if (cell.SkyLight() == UNKNOWN_LIGHT) return UNKNOWN_LIGHT;
  return std::max({MIN_LIGHT, SkyLightOffset() + cell.SkyLight(), cell.BlockLight()});
}

// ---- How bright a level looks ----

namespace {

// By level, in the usual dark.
constexpr float kUsualDark = 0.835f;
constexpr std::array kUsual = {0.582183f, 0.23f, 0.285f, 0.34f, 0.395f, 0.45f, 0.505f, 0.56f,
                               0.615f,    0.67f, 0.725f, 0.78f, 0.835f, 0.89f, 0.945f, 1.0f};

// Meshing reads these while the player may choose another dark.
std::atomic<float> dark = kUsualDark;
std::atomic<int> unknownLooksLike = UNKNOWN_LIGHT;

}  // namespace

void SetLightCoef(float factor) {
  dark = factor;
}

float LightCoef(int level) {
  if (level == UNKNOWN_LIGHT) level = unknownLooksLike;
  const float change = std::pow(dark / kUsualDark, static_cast<float>(MAX_LIGHT - level));
  return std::min(1.0f, kUsual[static_cast<size_t>(level)] * change);
}

Color LightLevelToColor(int level) {
  auto grey = static_cast<uint8_t>(LightCoef(level) * 255 + 0.5f);
  return {grey, grey, grey, 255};
}

float GetLightIntensity(int offset) {
  return LightCoef(std::clamp(offset + MAX_LIGHT, 0, MAX_LIGHT));
}

void SetUnknownLightIntensity(int offset) {
  unknownLooksLike = std::max(MIN_LIGHT, offset + 13);
}

}  // namespace LightComputer
