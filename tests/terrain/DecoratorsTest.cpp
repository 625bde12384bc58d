/*
 * Tests the decorators that grow trees, cacti and small plants, and the veins of WorldGenMinable,
 * on the flat ground that Meadow makes. The tests grow something in a chunk with a known seed,
 * then look at its blocks, heights or sky light. Where the order of random draws matters, a second
 * generator with the same seed repeats the draws beside the tested code, so that an added or
 * dropped draw shows up as a difference.
 */
#include "terrain/Decorators.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <string>

#include "terrain/Meadow.h"
#include "terrain/WorldGenMinable.h"

namespace {

int Count(const ChunkContent& content, int id) {
  return static_cast<int>(std::count_if(content.Blocks.begin(), content.Blocks.end(),
                                        [id](uint32_t bits) { return BlockData::FromBits(bits).Id() == id; }));
}

// Compares blocks and heights only; the biomes of the columns are left out.
bool IsSame(const ChunkContent& a, const ChunkContent& b) {
  return std::equal(a.Blocks.begin(), a.Blocks.end(), b.Blocks.begin()) &&
         std::equal(a.HeightMap.begin(), a.HeightMap.end(), b.HeightMap.begin());
}

// Every opaque cell lies below its column's height, and the highest one just below it.
void ExpectHeightsFit(const ChunkContent& content) {
  for (int x = 0; x < 16; ++x) {
    for (int z = 0; z < 16; ++z) {
      int height = 128;
      while (height > 0 && content.GetBlock(x, height - 1, z).IsTransparent()) --height;
      // A column without opaque cells has height 0. A failed ASSERT leaves only this helper, and
      // the test that called it goes on.
      ASSERT_EQ(content.Height(x, z), height) << x << " " << z;
    }
  }
}

// The tree from the side, through its trunk: a row for each height.
std::string Outline(const ChunkContent& content, int z) {
  std::string outline;
  for (int y = 127; y >= 64; --y) {
    std::string row;
    for (int x = 0; x < 16; ++x) {
      const int id = content.GetBlock(x, y, z).Id();
      row += id == BlockSet::WOOD_ID ? '#' : id == BlockSet::LEAVES_ID ? 'o' : ' ';
    }
    // In a blank row nothing is found, and npos + 1 wraps to 0, so the whole row is erased and
    // then left out of the outline.
    row.erase(row.find_last_not_of(' ') + 1);
    if (!row.empty()) outline += row + "\n";
  }
  return outline;
}

// `border` is the least distance from the chunk's edge at which the tree still grows: 3 allows x
// and z from 3 to 12. The biome is held by reference and must outlive the entry.
struct Tree {
  const char* name;
  Decorator grow;
  const BiomeGenBase& biome;
  int border;
};
const Tree trees[] = {{"high", Decorators::HighTree, BiomeGenBase::Forest, 3},
                      {"standard", Decorators::StandardTree, BiomeGenBase::Forest, 4},
                      {"fir", Decorators::FirTree, BiomeGenBase::Taiga, 4},
                      {"savanna", Decorators::SavannaTree, BiomeGenBase::Savana, 4}};

}  // namespace

TEST(Decorators, GrowTreesOfTheirShapes) {
  // In the same order as `trees`. Each raw string begins with a line break, which is why one is
  // put before the outline in the comparison.
  const char* outlines[] = {
      R"(
       o
      o#o
      o#o
      o#o
     oo#oo
     oo#oo
     oo#oo
    ooo#ooo
    ooo#ooo
    ooo#ooo
     oo#oo
     oo#oo
       #
       #
       #
       #
       #
       #
       #
)",
      R"(
       o
     ooooo
    ooooooo
    ooooooo
   oooo#oooo
    ooo#ooo
    ooo#ooo
     oo#oo
       #
       #
       #
       #
)",
      R"(
       o
       o
      ooo
      ooo
     ooooo
     ooooo
    ooooooo
    ooooooo
   ooooooooo
   ooooooooo
       #
       #
       #
       #
       #
)",
      R"(
      ooo
     ooooo
    ooooooo
       #
       #
       #
       #
       #
       #
       #
       #
)"};
  for (int i = 0; i < 4; ++i) {
    ChunkContentPtr content = Meadow(trees[i].biome);
    Randomizer random(1);
    // The trunk stands at x = 7, hence the seven spaces before each '#', and the slice is taken at
    // its own z. The seed fixes the height, so a change in the order of draws changes these
    // pictures.
    trees[i].grow(*content, random, 7, 64, 8);
    EXPECT_EQ("\n" + Outline(*content, 8), outlines[i]) << trees[i].name;
  }
}

TEST(Decorators, KeepTreesInTheirChunkWithHeightsAndShade) {
  for (const Tree& tree : trees) {
    // Both x values and the z are the outermost places allowed, where the crown comes closest to
    // the edge of the chunk.
    for (int x : {tree.border, 15 - tree.border}) {
      ChunkContentPtr content = Meadow(tree.biome);
      Randomizer random(x);
      tree.grow(*content, random, x, 64, 15 - tree.border);
      EXPECT_GT(Count(*content, BlockSet::LEAVES_ID), 20) << tree.name;
      ExpectHeightsFit(*content);
      const int crown = content->Height(x + 1, 15 - tree.border);
      // The cell beside the foot of the trunk lies under the crown, so the tree must have taken
      // its sky light away.
      EXPECT_EQ(content->GetBlock(x + 1, 64, 15 - tree.border).SkyLight(), 0) << tree.name << " up to " << crown;
    }
  }
}

TEST(Decorators, GrowTreesOnlyWhereTheyFit) {
  struct Place {
    int x, y, z;
    int ground;
  };
  for (const Tree& tree : trees) {
    const int border = tree.border, top = tree.biome.topBlock;
    // One reason to refuse for each place: too close to the edge in x, then in z, too low, too
    // high, and two kinds of wrong ground.
    for (Place place :
         {Place{border - 1, 64, 8, top}, Place{8, 64, 16 - border, top}, Place{8, 1, 8, top}, Place{8, 108, 8, top},
          Place{8, 64, 8, BlockSet::GRAVEL_ID}, Place{8, 64, 8, BlockSet::WOOD_ID}}) {
      ChunkContentPtr content = Meadow(tree.biome, place.y);
      content->SetBlock(BlockData(place.ground, 0, 1, 1), place.x, place.y - 1, place.z);
      // Counted before growing, because the last place puts a block of wood into the ground
      // itself.
      const int trunks = Count(*content, BlockSet::WOOD_ID);
      Randomizer random(1);
      tree.grow(*content, random, place.x, place.y, place.z);
      EXPECT_EQ(Count(*content, BlockSet::WOOD_ID), trunks) << tree.name << " " << place.x << " " << place.y;
    }
  }
}

TEST(Decorators, LeaveRoomForHighAndStandardTrees) {
  for (const Tree& tree : {trees[0], trees[1]}) {
    // The highest level above the foot that must be free: 19 for the high tree, 7 for the standard
    // one. For the high tree, stone at 64 + 19 = 83 stops it and stone at 84 does not; leaves at
    // 83 do not either.
    const int room = tree.border == 3 ? 19 : 7;
    for (auto [above, id, grows] : {std::tuple(room, BlockSet::STONE_ID, false),
                                    {room + 1, BlockSet::STONE_ID, true},
                                    {room, BlockSet::LEAVES_ID, true}}) {
      ChunkContentPtr content = Meadow(tree.biome);
      // Two cells off the trunk in both directions, so the test covers the space for the crown and
      // not just the trunk's own column.
      content->SetBlock(BlockData(id, 0, 1, 1), 6, 64 + above, 10);
      Randomizer random(1);
      tree.grow(*content, random, 8, 64, 8);
      EXPECT_EQ(Count(*content, BlockSet::WOOD_ID) > 0, grows) << tree.name << " " << above;
    }
  }
}

TEST(Decorators, PutPlantsOnTheTopBlockOfTheirBiome) {
  struct Plant {
    Decorator grow;
    int id;
    const BiomeGenBase& biome;
  };
  for (const auto& [grow, id, biome] : {Plant{Decorators::Flower, BlockSet::FLOWER_ID, BiomeGenBase::Desert},
                                        Plant{Decorators::Grass, BlockSet::GRASS_ID, BiomeGenBase::Savana}}) {
    ChunkContentPtr content = Meadow(biome);
    Randomizer random(1);
    // A corner of the chunk: unlike trees, these plants need no distance from the edge.
    grow(*content, random, 0, 64, 15);
    EXPECT_EQ(content->GetBlock(0, 64, 15), BlockData(id, 0, 15, 0));
    // The plant is transparent, so the column keeps the height of its ground.
    EXPECT_EQ(content->Height(0, 15), 64);

    // Only the biome of the column changes while its ground stays the same, and that alone has to
    // stop the plant. The first plant is removed so that it cannot be taken for a new one.
    content->SetBiome(0, 15, BiomeGenBase::Taiga.biomeId);
    content->SetBlock({}, 0, 64, 15);
    grow(*content, random, 0, 64, 15);
    EXPECT_TRUE(content->GetBlock(0, 64, 15).IsAir()) << "it does not grow on snow";
  }
}

TEST(Decorators, DrawTheLengthOfACactusBeforeLookingAtTheGround) {
  std::array<int, 4> lengths{};
  Randomizer random(4), draws(4);
  for (int i = 0; i < 200; ++i) {
    ChunkContentPtr content = Meadow(i % 2 ? BiomeGenBase::Desert : BiomeGenBase::Plains);
    content->SetBiome(3, 3, BiomeGenBase::Desert.biomeId);
    Decorators::Cactus(*content, random, 3, 64, 3);
    // Repeats the one draw that Cactus makes, even on the grass of even rounds where nothing
    // grows. If it skipped the draw there, the two generators would drift apart and later lengths
    // would not match.
    const int length = draws.Next(4);
    ++lengths[length];
    EXPECT_EQ(Count(*content, BlockSet::CACTUS_ID), i % 2 ? length : 0);
  }
  // Four lengths, from 0 to 3, share 200 draws, about 50 each.
  EXPECT_GT(*std::min_element(lengths.begin(), lengths.end()), 20);
}

// Cells above the world would be those of the next column.
TEST(Decorators, WriteNothingAboveTheWorld) {
  for (Decorator plant : {Decorators::Flower, Decorators::Grass, Decorators::Cactus}) {
    const ChunkContentPtr before = Meadow(BiomeGenBase::Desert, 128);
    ChunkContentPtr content = Meadow(BiomeGenBase::Desert, 128);
    // Several seeds are needed, as a cactus of length 0 would write nothing in any case.
    for (int seed = 0; seed < 8; ++seed) {
      Randomizer random(seed);
      plant(*content, random, 3, 128, 3);
    }
    EXPECT_TRUE(IsSame(*content, *before));
  }
  for (int seed = 0; seed < 20; ++seed) {
    ChunkContentPtr content = Meadow(BiomeGenBase::Forest, 107);
    Randomizer random(seed);
    Decorators::HighTree(*content, random, 8, 107, 8);
    EXPECT_GT(Count(*content, BlockSet::WOOD_ID), 0);
    // The floor has 16 x 16 = 256 cells of bedrock. A crown written past the top would land at the
    // bottom of another column and replace some of them.
    EXPECT_EQ(Count(*content, BlockSet::BEDROCK_ID), 256);
    ExpectHeightsFit(*content);
  }
}

TEST(WorldGenMinable, ReplacesRockBelowTheTopBlockAndWrapsRoundTheChunk) {
  ChunkContentPtr content = Meadow(BiomeGenBase::Plains, 20);
  // A layer of air within the rock, which has to stay empty because veins replace only rock.
  for (int x = 0; x < 16; ++x)
    for (int z = 0; z < 16; ++z) content->SetBlock({}, x, 9, z);
  Randomizer random(1);
  const WorldGenMinable dirt(BlockSet::DIRT_ID, 32);
  // So many veins that layer 12 turns to dirt in every column. Those at the edge get their share
  // from veins that leave the chunk on the opposite side.
  for (int i = 0; i < 400; ++i) {
    const int x = random.Next(16), z = random.Next(16), y = random.Next(21);
    dirt.Decorate(*content, random, x, y, z);
  }
  for (int x = 0; x < 16; ++x) {
    for (int z = 0; z < 16; ++z) {
      EXPECT_EQ(content->GetBlock(x, 0, z).Id(), BlockSet::BEDROCK_ID);
      EXPECT_TRUE(content->GetBlock(x, 9, z).IsAir());
      EXPECT_EQ(content->GetBlock(x, 19, z).Id(), BlockSet::DIRT_WITH_GRASS_ID);
      EXPECT_EQ(content->GetBlock(x, 12, z), BlockData(BlockSet::DIRT_ID, 0, 1, 1)) << x << " " << z;
    }
  }
}

// Its shape as it is defined, cell by cell; the real one works out whole columns. They may round a cell at the skin of
// a ball in two ways.
TEST(WorldGenMinable, FillsARowOfBallsThatSwellTowardsItsMiddle) {
  int cells = 0, different = 0;
  for (int seed = 0; seed < 300; ++seed) {
    const int size = std::array{32, 24, 16, 8, 7}[seed % 5];
    ChunkContentPtr content = Meadow(BiomeGenBase::Plains), expected = Meadow(BiomeGenBase::Plains);
    Randomizer random(seed), draws(seed);
    WorldGenMinable(BlockSet::COAL_ORE_ID, size).Decorate(*content, random, 3, 30, 14);

    // The draws follow the order of the tested code: the angle, the heights of both ends, then one
    // radius for each ball.
    const double angle = draws.NextDouble() * M_PI;
    const double reachX = std::sin(angle) * size / 8, reachZ = std::cos(angle) * size / 8;
    const int beginY = 30 + draws.Next(3) - 2, endY = 30 + draws.Next(3) - 2;
    // Both ends are included, so a vein of size 32 is made of 33 balls.
    for (int i = 0; i <= size; ++i) {
      const double part = static_cast<double>(i) / size;
      // The row is centred 8 cells beyond the given corner: z = 14 + 8 = 22, which `& 15` below
      // turns into column 6.
      const double middleX = 3 + 8 + reachX * (1 - 2 * part), middleZ = 14 + 8 + reachZ * (1 - 2 * part);
      const double middleY = beginY + (endY - beginY) * part;
      // With size 32 and a draw close to 1, the radius is about (2 * 1 + 1) / 2 = 1.5 at the ends
      // and (2 * 2 + 1) / 2 = 2.5 in the middle.
      const double radius = (draws.NextDouble() * size / 16 * (std::sin(M_PI * part) + 1) + 1) / 2;
      for (int x = 0; x < 32; ++x)
        for (int y = 20; y < 40; ++y)
          for (int z = 0; z < 32; ++z)
            if (std::hypot(x + 0.5 - middleX, y + 0.5 - middleY, z + 0.5 - middleZ) < radius) {
              expected->SetBlock(BlockData(BlockSet::COAL_ORE_ID, 0, 1, 1), x & 15, y, z & 15);
            }
    }
    cells += Count(*expected, BlockSet::COAL_ORE_ID);
    for (int i = 0; i < ChunkContent::BLOCKS_COUNT; ++i) different += content->GetBlock(i) != expected->GetBlock(i);
    // Equal next numbers mean that both made equally many draws. One more or fewer would shift
    // everything generated after this vein.
    EXPECT_EQ(random.Next64(), draws.Next64()) << "the next vein would be another";
  }
  // Makes sure that there was plenty to compare, so that the small number of differences means
  // something.
  EXPECT_GT(cells, 300 * 30);
  EXPECT_LE(different, 3);
}
