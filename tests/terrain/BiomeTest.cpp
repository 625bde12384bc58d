/*
 * Tests the table of biomes, the weighted choice of creatures and the decoration of whole chunks.
 * The decorator tests start from a Meadow, decorate it with fixed seeds and look at the block ids
 * found afterwards. Because chance decides where things land, they judge sets or extremes gathered
 * over many seeds instead of a single result.
 */
#include <gtest/gtest.h>

#include <array>
#include <map>
#include <set>
#include <string>

#include "terrain/BiomeDecorator.h"
#include "terrain/BiomeGenBase.h"
#include "terrain/Meadow.h"

namespace {

std::map<int, int> CountBlocks(const ChunkContent& content) {
  std::map<int, int> counts;
  for (uint32_t bits : content.Blocks) ++counts[BlockData::FromBits(bits).Id()];
  return counts;
}

}  // namespace

TEST(BiomeGenBase, FindsBiomesByTheIdsThatFilesHold) {
  const std::array names = {"None", "Plains", "Desert", "Savanna", "Forest", "Taiga"};
  for (int id = 0; id < 6; ++id) {
    EXPECT_EQ(BiomeGenBase::Get(id).biomeId, id);
    EXPECT_EQ(BiomeGenBase::Get(id).biomeName, names[id]);
  }
  // Ids past the table fall back to Plains. Addresses are compared, so it has to be the very same
  // object and not a copy.
  EXPECT_EQ(&BiomeGenBase::Get(6), &BiomeGenBase::Plains);
  EXPECT_EQ(&BiomeGenBase::Get(255), &BiomeGenBase::Plains);
}

TEST(BiomeGenBase, KnowsWhoLivesThere) {
  for (int id = 0; id < 6; ++id) {
    const BiomeGenBase& biome = BiomeGenBase::Get(id);
    // None is the one biome in which neither creatures nor monsters appear.
    const bool isInhabited = id != BiomeGenBase::None.biomeId;
    for (CreatureType type : {CreatureType::Creature, CreatureType::Monster})
      EXPECT_EQ(biome.GetSpawnableList(type).TotalWeight() > 0, isInhabited) << biome.biomeName;
    for (CreatureType type : {CreatureType::Ambient, CreatureType::WaterCreature})
      EXPECT_EQ(biome.GetSpawnableList(type).TotalWeight(), 0) << biome.biomeName;
  }
}

TEST(SpawnList, PicksEachEntryAsOftenAsItsWeightSays) {
  // The weights add up to 70, so 7000 picks give 100 for each unit of weight: 25 becomes 2500. The
  // margin of 200 is more than four standard deviations.
  static constexpr SpawnListEntry entries[] = {{"Goat", 25, 4, 4}, {"Camel", 35, 4, 4}, {"Ostrich", 10, 3, 4}};
  const SpawnList list(entries);
  std::map<std::string_view, int> picks;
  Randomizer random(3);
  for (int i = 0; i < 7000; ++i) ++picks[list.GetRandomItemWeighted(random).mob];
  EXPECT_NEAR(picks["Goat"], 2500, 200);
  EXPECT_NEAR(picks["Camel"], 3500, 200);
  EXPECT_NEAR(picks["Ostrich"], 1000, 200);
}

TEST(BiomeDecorator, PutsOresEverywhereAndPlantsOnItsOwnColumns) {
  std::set<int> inStrangeLand;
  for (int seed = 0; seed < 100; ++seed) {
    ChunkContentPtr content = Meadow(BiomeGenBase::Plains);
    // Half of the chunk belongs to another biome than the one being decorated. Ores must reach
    // that half, plants must not.
    for (int x = 8; x < 16; ++x)
      for (int z = 0; z < 16; ++z) content->SetBiome(x, z, BiomeGenBase::Forest.biomeId);
    Randomizer random(seed);
    BiomeDecorator::Decorate(BiomeGenBase::Plains, *content, random);
    for (int x = 8; x < 16; ++x)
      for (int y = 0; y < 128; ++y)
        for (int z = 0; z < 16; ++z) inStrangeLand.insert(content->GetBlock(x, y, z).Id());
  }
  // Equality works both ways: every ore has to turn up at least once in the hundred chunks, and no
  // plant or wood may.
  EXPECT_EQ(inStrangeLand,
            (std::set<int>{BlockSet::AIR_ID, BlockSet::STONE_ID, BlockSet::DIRT_WITH_GRASS_ID, BlockSet::DIRT_ID,
                           BlockSet::BEDROCK_ID, BlockSet::SAND_ID, BlockSet::GRAVEL_ID, BlockSet::GOLD_ORE_ID,
                           BlockSet::IRON_ORE_ID, BlockSet::COAL_ORE_ID, BlockSet::DIAMOND_ORE_ID}));
}

TEST(BiomeDecorator, TriesEachPlantATenthMoreOrLessOften) {
  // No two tries of 40 or 10 on even ground cover all their columns, but the largest counts come near.
  int mostGrass = 0, mostTrees = 0, withoutTree = 0;
  for (int seed = 0; seed < 600; ++seed) {
    ChunkContentPtr savanna = Meadow(BiomeGenBase::Savana);
    Randomizer random(seed);
    BiomeDecorator::Decorate(BiomeGenBase::Savana, *savanna, random);
    std::map<int, int> counts = CountBlocks(*savanna);
    mostGrass = std::max(mostGrass, counts[BlockSet::GRASS_ID]);
    // Reading an id that the chunk lacks yields 0 from the map, so a chunk without wood is counted
    // here.
    withoutTree += counts[BlockSet::WOOD_ID] == 0;
    mostTrees = std::max(mostTrees, counts[BlockSet::WOOD_ID]);
  }
  // 44 is 40 tries and a tenth more. No chunk may exceed it, and at least one must reach 40.
  EXPECT_LE(mostGrass, 44);
  EXPECT_GE(mostGrass, 40);
  // This counts blocks of wood, not trees, so it bounds the total length of the trunks in one
  // chunk.
  EXPECT_LE(mostTrees, 20);
  EXPECT_GT(withoutTree, 600 / 3);
}

TEST(BiomeDecorator, LeavesFlatWorldsAlone) {
  ChunkContentPtr content = Meadow(BiomeGenBase::None);
  const std::map<int, int> before = CountBlocks(*content);
  Randomizer random(1);
  BiomeDecorator::Decorate(BiomeGenBase::None, *content, random);
  EXPECT_EQ(CountBlocks(*content), before);
}
