/*
 * Holds the constant table of biomes and the lists they point to, and finds a biome by its id or
 * its mobs by their type. The biomes keep only views of the decoration arrays, which have static
 * storage and so last as long as the biomes do. Fields that a biome leaves out take the defaults
 * of the struct.
 */
#include "terrain/BiomeGenBase.h"

#include <array>

namespace {

// clang-format off
constexpr SpawnListEntry creatures[] = {
    // mob        weight  group
    {"Sheep",         25, 4, 4},
    {"Cow",           35, 4, 4},
    {"Pig",           25, 2, 4},
    {"Turkey",        10, 3, 4},
    {"Chicken",       10, 3, 4},
    {"Dog",            5, 1, 4},
    {"Cat",            5, 1, 1},
    {"Horse",         10, 2, 4},
    {"Rabbit",        25, 2, 3},
    {"Ocelot",         5, 1, 1},
};
// Shared by all biomes with mobs except the desert. The weights add up to 439, so they are no
// percentages.
constexpr SpawnListEntry monsters[] = {
    {"Wolf",              2, 2, 3},
    {"Spider",            2, 1, 3},
    {"Zombie",          150, 1, 2},
    {"PumpkinHead",      75, 1, 1},
    {"Enderman",         10, 1, 2},
    {"Slime",            10, 1, 2},
    {"ZombieBaby",       10, 1, 2},
    {"ZombiePigman",     10, 1, 2},
    {"ZombiePigmanBaby", 10, 1, 2},
    {"MagmaCube",        10, 1, 2},
    {"Skeleton",        100, 4, 4},
    {"Creeper",          25, 1, 3},
    {"Blaze",            10, 1, 2},
    {"Witch",             5, 1, 2},
    {"Ghast",            10, 1, 2},
};
constexpr SpawnListEntry desertCreatures[] = {
    {"Goat",          25, 4, 4},
    {"Camel",         35, 4, 4},
    {"Ostrich",       10, 3, 4},
};
constexpr SpawnListEntry desertMonsters[] = {
    {"Scorpion",       2, 1, 3},
    {"Zombie",       100, 4, 4},
    {"Skeleton",     100, 4, 4},
    {"Witch",          5, 1, 2},
    {"Creeper",       25, 1, 3},
};

// The counts are tries per chunk, varied by DrawTries: 4 becomes 3 to 5, since 3.6 is cut to 3 and
// 4.4 rounded up to 5. A try whose place does not suit plants nothing.
constexpr DecoratorsPerChunk onPlains[] = {{10, Decorators::Grass}, {4, Decorators::Flower}};
constexpr DecoratorsPerChunk inDesert[] = {{5, Decorators::Cactus}, {2, Decorators::Flower}};
constexpr DecoratorsPerChunk inSavanna[] = {{1, Decorators::SavannaTree}, {4, Decorators::Flower}, {40, Decorators::Grass}};
// Decorations run in the order of the list, so flowers look for their ground after the trees have
// raised the heights.
constexpr DecoratorsPerChunk inForest[] = {{5, Decorators::HighTree}, {5, Decorators::StandardTree}, {2, Decorators::Flower}};
constexpr DecoratorsPerChunk inTaiga[] = {{5, Decorators::FirTree}};
// clang-format on

constexpr std::array biomes = {&BiomeGenBase::None,   &BiomeGenBase::Plains, &BiomeGenBase::Desert,
                               &BiomeGenBase::Savana, &BiomeGenBase::Forest, &BiomeGenBase::Taiga};

}  // namespace

// Its decorations and both spawn lists stay empty by default. The id 0 makes it the first entry of
// the table.
constexpr BiomeGenBase BiomeGenBase::None = {
    .biomeId = 0,
    .biomeName = "None",
};

// The colour 0x8DB360 splits into red 141, green 179 and blue 96.
constexpr BiomeGenBase BiomeGenBase::Plains = {
    .biomeId = 1,
    .biomeName = "Plains",
    .color = 0x8DB360,
    .temperature = 0.8f,
    .rainfall = 0.4f,
    .decorations = onPlains,
    .spawnableMonsterList = monsters,
    .spawnableCreatureList = creatures,
};

// Cacti and flowers grow only on the biome's top block, here sand, so changing topBlock also
// changes where they can stand.
constexpr BiomeGenBase BiomeGenBase::Desert = {
    .biomeId = 2,
    .biomeName = "Desert",
    .color = 0xFA9418,
    .temperature = 2,
    .rainfall = 0,
    .maxHeight = 0.2f,
    .enableRain = false,
    .topBlock = BlockSet::SAND_ID,
    .fillerBlock = BlockSet::SAND_ID,
    .decorations = inDesert,
    .spawnableMonsterList = desertMonsters,
    .spawnableCreatureList = desertCreatures,
};

// Only the top block needs naming, as the filler is dirt by default. Trees, flowers and grass look
// for this bare dirt, not for dirt with grass.
constexpr BiomeGenBase BiomeGenBase::Savana = {
    .biomeId = 3,
    .biomeName = "Savanna",
    .enableRain = false,
    .topBlock = BlockSet::DIRT_ID,
    .decorations = inSavanna,
    .spawnableMonsterList = monsters,
    .spawnableCreatureList = creatures,
};

constexpr BiomeGenBase BiomeGenBase::Forest = {
    .biomeId = 4,
    .biomeName = "Forest",
    .temperature = 0.7f,
    .rainfall = 0.8f,
    .decorations = inForest,
    .spawnableMonsterList = monsters,
    .spawnableCreatureList = creatures,
};

// Fir trees stand on the snow block because it is the top block here. Rain stays enabled beside
// snow, as its default is true.
constexpr BiomeGenBase BiomeGenBase::Taiga = {
    .biomeId = 5,
    .biomeName = "Taiga",
    .color = 0x0B6659,
    .temperature = 0.05f,
    .rainfall = 0.8f,
    .maxHeight = 0.4f,
    .enableSnow = true,
    .topBlock = BlockSet::SnowBlockId,
    .decorations = inTaiga,
    .spawnableMonsterList = monsters,
    .spawnableCreatureList = creatures,
};

// The id is the index into the table, so a new biome must be added at the position of its biomeId.
// The range is checked before the access: with six entries, -1 and 6 both give plains, while 0
// gives None.
const BiomeGenBase& BiomeGenBase::Get(int id) {
  return id >= 0 && id < static_cast<int>(biomes.size()) ? *biomes[id] : Plains;
}

const SpawnList& BiomeGenBase::GetSpawnableList(CreatureType type) const {
  // Static, because the function returns a reference that must outlive the call.
  static constexpr SpawnList nobody;
  switch (type) {
    case CreatureType::Monster:
      return spawnableMonsterList;
    case CreatureType::Creature:
      return spawnableCreatureList;
    default:
      return nobody;
  }
}
