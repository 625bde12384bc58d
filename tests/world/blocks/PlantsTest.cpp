#include "world/blocks/Plants.h"

#include <gtest/gtest.h>

#include "engine/Random.h"
#include "support/Playground.h"

using namespace BlockSet;

namespace {

// A field of farmland round (3, 63, 5), as wet as asked for.
class Field : public Playground {
 public:
  explicit Field(int moisture) {
    Random::SetSeed(1);
    for (int x = -1; x <= 1; ++x)
      for (int z = -1; z <= 1; ++z) Put(plant + Vector3i(x, -1, z), FARMLAND_ID, moisture);
  }
  void Tick(Vector3i position, int times) {
    for (int i = 0; i < times; ++i) {
      if (const Block* block = map.GetBlock(position)) block->UpdateTick(map, position);
    }
  }
  const Vector3i plant{3, 64, 5};
};

}  // namespace

TEST(Plants, GrowFasterOnGoodSoilAndWithoutACrowd) {
  struct Case {
    uint8_t id;
    int moisture;
    std::vector<Vector3i> sameKind;
    float rate;
  };
  for (const Case& c : std::vector<Case>{{CROPS_BLOCK_ID, 7, {}, 10},
                                         {CROPS_BLOCK_ID, 0, {}, 4},
                                         {CROPS_BLOCK_ID, 7, {{1, 0, 1}}, 5},
                                         {CROPS_BLOCK_ID, 7, {{1, 0, 0}, {-1, 0, 0}}, 10},
                                         {CROPS_BLOCK_ID, 7, {{1, 0, 0}, {0, 0, 1}}, 5},
                                         {MelonStem, 7, {}, 10}}) {
    Field field(c.moisture);
    field.Put(field.plant, c.id);
    for (Vector3i way : c.sameKind) field.Put(field.plant + way, c.id);
    const auto& plant = dynamic_cast<const GrowingBlock&>(Get(c.id));
    EXPECT_FLOAT_EQ(plant.GetGrowRate(field.map, field.plant), c.rate);
  }
}

TEST(Plants, GrowInTheLightOnly) {
  for (bool isDay : {true, false}) {
    Field field(7);
    field.Put(field.plant, CROPS_BLOCK_ID);
    LightComputer::SetSkyLightOffset(isDay ? 0 : -11);
    field.Tick(field.plant, 5000);
    EXPECT_EQ(field.At(field.plant), isDay ? "154:7" : "154:0");
    LightComputer::SetSkyLightOffset(0);
  }
}

TEST(Plants, RipeStemsSetOneFruitOnSoil) {
  Field field(7);
  field.Put(field.plant, PumpkinStem, 7);
  field.Put(field.plant + Vector3i(1, -1, 0), STONE_ID);
  field.Put(field.plant + Vector3i(-1, 0, 0), GLASS_ID);
  field.Put(field.plant + Vector3i(0, -1, 1), GLASS_ID);
  field.Tick(field.plant, 5000);
  EXPECT_EQ(field.At(field.plant + Vector3i::Back), "86:0");  // the only place left
  EXPECT_EQ(field.At(field.plant), "195:7");
  const auto& stem = dynamic_cast<const StemBlock&>(Get(PumpkinStem));
  EXPECT_EQ(stem.GetState(field.map, field.plant), 2);
}

TEST(Soil, DriesWithoutWaterAndTurnsIntoDirtWithoutAPlant) {
  struct Case {
    Vector3i water;
    int above;
    std::string soil;
  };
  for (const Case& c : std::vector<Case>{{{4, 0, 4}, AIR_ID, "60:7"},
                                         {{-4, 1, 0}, AIR_ID, "60:7"},
                                         {{5, 0, 0}, AIR_ID, "3:0"},
                                         {{5, 0, 0}, CROPS_BLOCK_ID, "60:0"}}) {
    Field field(3);
    Vector3i soil = field.plant + Vector3i::Down;
    field.Put(soil + c.water, WATER_ID);
    if (c.above != AIR_ID) field.Put(field.plant, c.above);
    field.Tick(soil, 10000);
    EXPECT_EQ(field.At(soil), c.soil) << c.water.ToString() << " " << c.above;
  }
}

TEST(Soil, ListensToWhatLiesOnIt) {
  struct Case {
    int soil, above;
    std::string becomes;
  };
  for (const Case& c : std::vector<Case>{{DIRT_WITH_GRASS_ID, SnowId, "2:1"},
                                         {DIRT_WITH_GRASS_ID, SnowBlockId, "2:1"},
                                         {DIRT_WITH_GRASS_ID, STONE_ID, "2:0"},
                                         {FARMLAND_ID, STONE_ID, "3:0"},
                                         {FARMLAND_ID, FLOWER_ID, "60:0"}}) {
    Playground ground;
    ground.Put({3, 63, 5}, c.soil);
    ground.Put({3, 64, 5}, c.above);
    ground.map.NotifyBlockChange({3, 64, 5});
    EXPECT_EQ(ground.At({3, 63, 5}), c.becomes) << c.above;
  }
}

TEST(Ticks, ReachWhatGrows) {
  Field field(7);
  field.Put(field.plant, CARROT_BLOCK_ID);
  for (int i = 0; i < 60000; ++i) field.keeper.Tick();
  EXPECT_EQ(field.At(field.plant), "167:7");
}

// How many of each item fall from a block, over many tries.
TEST(Drops, KeepTheirLimits) {
  struct Case {
    uint8_t id;
    int metadata;
    std::map<int, std::pair<int, int>> counts;  // item: fewest and most
  };
  Random::SetSeed(1);
  for (const Case& c : std::vector<Case>{
           {STONE_ID, 0, {{COBBLE_ID, {1, 1}}}},
           {MARBLE_ID, 0, {{COBBLE_ID, {1, 1}}}},
           {COAL_ORE_ID, 0, {{Coal, {1, 1}}}},
           {LAPIS_LAZULI_ORE_ID, 0, {{LAPIS_LAZULI_ORE_ID, {4, 8}}}},
           {REDSTONE_ORE_ID, 0, {{REDSTONE_ORE_ID, {4, 5}}}},
           {GLOW_STONE_ID, 0, {{GLOW_STONE_ID, {2, 4}}}},
           {CLAY_ORE_ID, 0, {{CLAY_ORE_ID, {4, 4}}}},
           {GLASS_ID, 0, {}},
           {WATER_ID, 0, {}},
           {MOSS_STONE2_ID, 0, {}},  // has no item
           {FURNACE_ACTIVE_ID, 3, {{FURNACE_ID, {1, 1}}}},
           {DOUBLE_SLAB_ID, 4, {{SLAB_ID, {2, 2}}}},
           {FenceGateId, 6, {{FenceGateItem, {1, 1}}}},
           {MELON_ID, 0, {{MELON_ID, {3, 7}}}},
           {CROPS_BLOCK_ID, 6, {{Seeds, {1, 1}}}},
           {CROPS_BLOCK_ID, 7, {{Wheat, {1, 1}}, {Seeds, {0, 2}}}},
           {POTATO_BLOCK_ID, 7, {{Potato, {1, 3}}, {PoisonousPotato, {0, 1}}}},
           {PumpkinStem, 7, {{PumpkinSeeds, {0, 3}}}},
           {LEAVES_ID, 0, {{Apple, {0, 2}}}},
           {LEAVES_JUNGLE_ID, 0, {}},
           {GRASS_ID, 0, {{Seeds, {0, 1}}, {CocoaBeans, {0, 1}}, {Sugar, {0, 1}}, {Wheat, {0, 1}}}},
       }) {
    std::map<int, std::pair<int, int>> counts;
    for (const auto& [item, expected] : c.counts) counts[item] = {99, 0};
    for (int i = 0; i < 2000; ++i) {
      std::map<int, int> dropped;
      for (const ItemStack& stack : Get(c.id).GetDropBlocks(c.metadata)) dropped[stack.ItemId()] += stack.StackSize();
      for (const auto& [item, count] : dropped) counts.try_emplace(item, 99, 0);
      for (auto& [item, limits] : counts)
        limits = {std::min(limits.first, dropped[item]), std::max(limits.second, dropped[item])};
    }
    EXPECT_EQ(counts, c.counts) << +c.id << ":" << c.metadata;
  }
}
