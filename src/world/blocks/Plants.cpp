/*
 * Decides where plants may stand, how they grow, what they drop, and how the soil under them
 * changes. Growth comes from ticks: IsTimeToGrow weighs light, soil and crowding and leaves the
 * rest to chance, then Grow adds one stage to the metadata. Ripe crops stop there, while a ripe
 * stem sets a fruit beside itself instead. Farmland keeps its moisture in its metadata, which the
 * growth rate reads, so wet fields yield sooner.
 */
#include "world/blocks/Plants.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/Random.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/items/ItemStack.h"

using namespace BlockSet;

namespace {

// A whole number from the least to the greatest.
int Draw(int least, int greatest) {
  // Random::Int leaves out its upper bound, hence the 1.
  return Random::Int(least, greatest + 1);
}
bool OneIn(int chances) {
  return Draw(1, chances) == 1;
}

void TurnIntoDirt(Map& map, Vector3i position) {
  map.SetBlockForAll(BlockData(DIRT_ID, 0, 1, 1), position);
}

// GetState returns an index into this, so the order matters to its callers: 0 and 1 lie along x, 2
// and 3 along z.
constexpr Vector3i kBeside[] = {{-1, 0, 0}, {1, 0, 0}, {0, 0, -1}, {0, 0, 1}};

}  // namespace

// ---- Plants and flowers ----

bool PlantBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const {
  const Block* soil = map.GetBlock(hitPosition + Vector3i(side) + Vector3i::Down);
  return soil && soil->Material() == BlockMaterial::Ground && Block::CanBePlaced(map, side, hitPosition, facing);
}

void PlantBlock::OnNeighborBlockChange(Map& map, Vector3i position) const {
  FallWithout(map, position, Vector3i::Down);
}

// Each find is equally likely. Together with QuantityDropped, one grass in ten yields something,
// so a given find turns up once in 40.
uint8_t GrassBlock::IdDropped(int) const {
  static constexpr uint8_t kFinds[] = {Seeds, CocoaBeans, Sugar, Wheat};
  return kFinds[Draw(0, 3)];
}

int GrassBlock::QuantityDropped() const {
  return OneIn(10) ? 1 : 0;
}

// ---- Growth ----

bool GrowingBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition,
                               CardinalDirections facing) const {
  // On the Top side the block hit is itself the soil that PlantBlock then checks.
  return side == CardinalDirections::Top && map.GetBlockData(hitPosition).Id() == FARMLAND_ID &&
         PlantBlock::CanBePlaced(map, side, hitPosition, facing);
}

bool GrowingBlock::GrowsOn(uint8_t soil) const {
  return soil == FARMLAND_ID;
}

// Starts at 1; the soil right below counts in full, the eight round it a quarter each. All moist
// farmland gives 1 + 3 + 8 * 0.75 = 10, all dry 1 + 1 + 8 * 0.25 = 4. Crowding halves the result.
float GrowingBlock::GetGrowRate(const Map& map, Vector3i position) const {
  float rate = 1;
  for (int x = -1; x <= 1; ++x) {
    for (int z = -1; z <= 1; ++z) {
      BlockData soil = map.GetBlockData(position + Vector3i(x, -1, z));
      if (!GrowsOn(static_cast<uint8_t>(soil.Id()))) continue;
      bool isFertile = soil.Id() == FARMLAND_ID && soil.Data() != 0;
      rate += (isFertile ? 3.0f : 1.0f) * (x == 0 && z == 0 ? 1.0f : 0.25f);
    }
  }

  auto isSame = [&](int x, int z) { return map.GetBlockData(position + Vector3i(x, 0, z)).Id() == Id(); };
  // A plant of the same kind at a corner crowds, and so do neighbours along both axes. A single
  // straight row does not, so rows with gaps between them grow at the full rate.
  bool isCrowded = isSame(-1, -1) || isSame(1, -1) || isSame(1, 1) || isSame(-1, 1) ||
                   ((isSame(0, -1) || isSame(0, 1)) && (isSame(-1, 0) || isSame(1, 0)));
  return isCrowded ? rate / 2 : rate;
}

bool GrowingBlock::IsTimeToGrow(const Map& map, Vector3i position) const {
  BlockData cell = map.GetBlockData(position);
  int light = std::max({1, LightComputer::SkyLightOffset() + cell.SkyLight(), cell.BlockLight()});
  // The cheap draw goes first, so most calls never read the soil and neighbours.
  if (light < 9 || !OneIn(25)) return false;
  // A rate of 10 gives 25 / 10 = 2.5, cut to 2, plus 1: one in 3, or one in 75 with the draw
  // above. A rate of 4 gives one in 7, or one in 175.
  return OneIn(static_cast<int>(25 / GetGrowRate(map, position)) + 1);
}

// Adds a stage without looking at the limit, so callers must first see that the plant is not ripe.
void GrowingBlock::Grow(Map& map, Vector3i position) const {
  BlockData cell = map.GetBlockData(position);
  cell.SetData(cell.Data() + 1);
  map.SetBlockAndRecompute(cell, position, Announce::No);
}

// ---- Crops ----

const CropsBlock::Stage& CropsBlock::GetStage(int metadata) const {
  // Height, offset and tile for each stage. The offset puts the foot of the box on the floor of
  // the cell: 0.4 / 2 - 0.5 = -0.3.
  static constexpr Stage kWheat[] = {
      {0.15f, -0.4375f, {8, 5}}, {0.2f, -0.4f, {9, 5}},    {0.4f, -0.3f, {10, 5}},  {0.5f, -0.25f, {11, 5}},
      {0.7f, -0.15f, {12, 5}},   {0.88f, -0.06f, {13, 5}}, {0.9f, -0.05f, {14, 5}}, {0.98f, -0.01f, {15, 5}},
  };
  return kWheat[std::clamp(metadata, 0, kRipe)];
}

Vector3 CropsBlock::GetSize(BlockData cell) const {
  return {0.9f, GetStage(cell.Data()).height, 0.9f};
}

Vector3 CropsBlock::GetCenterOffset(BlockData cell) const {
  return {0, GetStage(cell.Data()).offset, 0};
}

Rectangle CropsBlock::GetFace(CubeFace, CardinalDirections, int metadata) const {
  return TileRectangle(GetStage(metadata).tile);
}

uint8_t CropsBlock::IdDropped(int metadata) const {
  return metadata == kRipe ? Wheat : Seeds;
}

std::vector<ItemStack> CropsBlock::GetDropBlocks(int metadata) const {
  std::vector<ItemStack> drops{ItemStack(IdDropped(metadata))};
  // Two ripe plants in three add one or two seeds to the wheat; an unripe one gives back a single
  // seed.
  if (metadata == kRipe && !OneIn(3)) drops.emplace_back(Seeds, static_cast<uint8_t>(Draw(1, 2)));
  return drops;
}

void CropsBlock::UpdateTick(Map& map, Vector3i position) const {
  if (map.GetBlockData(position).Data() < kRipe && IsTimeToGrow(map, position)) Grow(map, position);
}

// ---- Carrots and potatoes ----

const CropsBlock::Stage& RootCropsBlock::GetStage(int metadata) const {
  static constexpr Stage kYoung[] = {{0.22f, -0.39f, {8, 12}}, {0.38f, -0.31f, {9, 12}}, {0.55f, -0.225f, {10, 12}}};
  static constexpr Stage kPotato{0.95f, -0.025f, {12, 12}}, kCarrot{0.78f, -0.11f, {11, 12}};
  if (metadata >= kRipe) return Id() == POTATO_BLOCK_ID ? kPotato : kCarrot;
  // Two stages share a look: 0 and 1 the first, 2 and 3 the second, and the rest up to ripeness
  // the third.
  return kYoung[std::min(metadata / 2, 2)];
}

bool RootCropsBlock::GrowsOn(uint8_t soil) const {
  // Widens the soils that GetGrowRate counts. Dirt and grass add only the dry share, since just
  // farmland can be fertile there.
  return soil == FARMLAND_ID || soil == DIRT_ID || soil == DIRT_WITH_GRASS_ID;
}

uint8_t RootCropsBlock::IdDropped(int) const {
  return Id() == POTATO_BLOCK_ID ? Potato : Carrot;
}

std::vector<ItemStack> RootCropsBlock::GetDropBlocks(int metadata) const {
  std::vector<ItemStack> drops{ItemStack(IdDropped(metadata))};
  // The draw may be 0 and leave an empty stack in the list, so whoever uses the list has to skip
  // those, as the explosion does.
  if (metadata == kRipe) drops.emplace_back(IdDropped(metadata), static_cast<uint8_t>(Draw(0, 2)));
  if (Id() == POTATO_BLOCK_ID && OneIn(50)) drops.emplace_back(PoisonousPotato);
  return drops;
}

// ---- Stems ----

uint8_t StemBlock::Fruit() const {
  return Id() == PumpkinStem ? PUMPKIN_ID : MELON_ID;
}

uint8_t StemBlock::Seeds() const {
  return Id() == PumpkinStem ? PumpkinSeeds : MelonSeeds;
}

std::vector<ItemStack> StemBlock::GetDropBlocks(int metadata) const {
  std::vector<ItemStack> drops;
  for (int attempt = 0; attempt < 3; ++attempt) {
    // Each of three attempts succeeds with (metadata + 1) chances in 15: 1 in 15 for a new stem, 8
    // in 15 at metadata 7.
    if (metadata >= Draw(0, 14)) drops.emplace_back(Seeds());
  }
  return drops;
}

// The index in kBeside of the first fruit found, or -1 when there is none or the stem is not ripe
// yet. Any fruit of the right kind counts, whichever stem it came from.
int StemBlock::GetState(const Map& map, Vector3i position) const {
  if (map.GetBlockData(position).Data() < kRipe) return -1;
  auto hasFruit = [&](Vector3i way) { return map.GetBlockData(position + way).Id() == Fruit(); };
  auto found = std::find_if(std::begin(kBeside), std::end(kBeside), hasFruit);
  return found == std::end(kBeside) ? -1 : static_cast<int>(found - kBeside);
}

void StemBlock::UpdateTick(Map& map, Vector3i position) const {
  if (!IsTimeToGrow(map, position)) return;
  if (map.GetBlockData(position).Data() < kRipe) return Grow(map, position);
  // A stem with a fruit beside it makes no other until that one is gone.
  if (GetState(map, position) != -1) return;

  // One side is drawn per attempt. If it is taken or has no soil below, nothing happens until the
  // next lucky tick.
  Vector3i place = position + kBeside[Draw(0, 3)];
  int soil = map.GetBlockData(place + Vector3i::Down).Id();
  bool isSoil = soil == DIRT_WITH_GRASS_ID || soil == DIRT_ID || soil == FARMLAND_ID;
  if (!isSoil || !map.GetBlockData(place).IsAir()) return;
  map.SetBlockAndRecompute(BlockData(Fruit(), 0, 1, 1), place, Announce::Yes);
}

void StemBlock::FertilizeStem(Map& map, Vector3i position) const {
  // Skips two to four stages at once but stops at ripe, so no fruit comes of it directly.
  int stage = std::min(kRipe, map.GetBlockData(position).Data() + Draw(2, 4));
  map.SetBlockAndRecompute(BlockData(Id(), stage, 1, 1), position, Announce::Yes);
}

// ---- Leaves and soil ----

std::vector<ItemStack> LeavesBlock::GetDropBlocks(int) const {
  // A row without a dropped id yields nothing; otherwise one block in ten gives one or two.
  if (_row.droppedId == 0 || !OneIn(10)) return {};
  return {ItemStack(_row.droppedId, static_cast<uint8_t>(Draw(1, 2)))};
}

Rectangle DirtWithGrassBlock::GetFace(CubeFace face, CardinalDirections direction, int metadata) const {
  static constexpr Tile kSnowSide{4, 4};
  return metadata == 1 && face < CubeFace::Top ? TileRectangle(kSnowSide) : Block::GetFace(face, direction, metadata);
}

void DirtWithGrassBlock::OnNeighborBlockChange(Map& map, Vector3i position) const {
  const Block* above = map.GetBlock(position + Vector3i::Up);
  bool isSnowy = above && (above->Material() == BlockMaterial::Snow || above->Material() == BlockMaterial::CraftedSnow);
  BlockData cell = map.GetBlockData(position);
  // The metadata is 0 or 1 here, so it compares with the bool. Without this return every change
  // nearby would write the cell again.
  if (cell.Data() == isSnowy) return;
  cell.SetData(isSnowy);
  map.SetBlockForAll(cell, position);
}

Rectangle FarmlandBlock::GetFace(CubeFace face, CardinalDirections direction, int metadata) const {
  static constexpr Tile kWetTop{6, 5};
  bool isWet = metadata > 1;
  return isWet && face == CubeFace::Top ? TileRectangle(kWetTop) : Block::GetFace(face, direction, metadata);
}

void FarmlandBlock::OnNeighborBlockChange(Map& map, Vector3i position) const {
  const Block* above = map.GetBlock(position + Vector3i::Up);
  // Plants are left out, so a crop does not spoil its own field.
  if (above && above->Material().Solid() && above->Material() != BlockMaterial::Plants) TurnIntoDirt(map, position);
}

// Looks through 9 x 9 columns, level with the soil and one higher, at up to 162 cells; water lying
// deeper does not count.
bool FarmlandBlock::IsWaterNearby(const Map& map, Vector3i position) {
  for (int x = -4; x <= 4; ++x) {
    for (int z = -4; z <= 4; ++z) {
      for (int y = 0; y <= 1; ++y) {
        int id = map.GetBlockData(position + Vector3i(x, y, z)).Id();
        if (id == WATER_ID || id == STILL_WATER_ID) return true;
      }
    }
  }
  return false;
}

void FarmlandBlock::UpdateTick(Map& map, Vector3i position) const {
  if (!OneIn(500)) return;
  BlockData cell = map.GetBlockData(position);
  // Water fills it to 7 at once; without water it loses 1 per lucky tick. From 7 it takes seven of
  // them to reach 0, and an eighth gives -1, which turns it into dirt.
  int moisture = IsWaterNearby(map, position) ? 7 : cell.Data() - 1;
  if (moisture == cell.Data()) return;
  if (moisture >= 0) {
    cell.SetData(moisture);
    map.SetBlockAndRecompute(cell, position, Announce::No);
    return;
  }
  const Block* above = map.GetBlock(position + Vector3i::Up);
  // A plant on top holds dry farmland at 0 for as long as it stands.
  if (!above || above->Material() != BlockMaterial::Plants) TurnIntoDirt(map, position);
}
