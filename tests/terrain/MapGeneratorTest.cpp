/*
 * Generates chunks through MapGenerator and compares what comes out with stored checksums, with a
 * second run on several threads, or with rules about wood, flags and positions. The fixture owns
 * the Map, and Start has to run before a generator is constructed, because the constructor throws
 * when there is no map. GenerateChunk makes one chunk and GetChunks a list of them; both are
 * driven with CavesAndWood and with Flat. The two kinds treat the map's window differently:
 * CavesAndWood makes chunks far outside it, Flat does not.
 */
#include "terrain/MapGenerator.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "core/ThreadProcessor.h"
#include "engine/Errors.h"
#include "engine/scene/SceneObject.h"
#include "terrain/BiomeGenBase.h"
#include "world/Map.h"

namespace {

using GeneratorType = MapGenerator::GeneratorType;

// Of blocks, heights and biomes. Light is computed anew.
uint64_t Checksum(const Chunk& chunk) {
  // Xor followed by a multiplication that wraps makes the sum depend on order, so two swapped
  // blocks change it as surely as a wrong one. The order of the loops is therefore part of the
  // stored numbers.
  uint64_t sum = 14695981039346656037u;
  const auto add = [&sum](int value) { sum = (sum ^ static_cast<uint64_t>(value)) * 1099511628211u; };
  for (int x = 0; x < 16; ++x) {
    for (int z = 0; z < 16; ++z) {
      add(chunk.Height(x, z));
      add(chunk.Biome(x, z));
      // The shift binds tighter than the or: id 3 with data 2 is added as 3 * 256 + 2 = 770.
      for (int y = 0; y < 128; ++y) add(chunk.GetBlock(x, y, z).Id() << 8 | chunk.GetBlock(x, y, z).Data());
    }
  }
  return sum;
}

struct MapGeneratorTest : testing::Test {
  // The window is given by centre and radius and includes its rim: chunks -4 to 4 on both axes.
  // The world itself has no end.
  void Start(int32_t seed) { map.Init(Bounds2i({0, 0}, 4), Bounds2i::Infinite, seed); }
  Map map;
};

}  // namespace

// Players' worlds store only what they changed; the rest is made again. If this test fails, the change that made it
// fail would tear every world that exists. Never adapt the numbers.
TEST_F(MapGeneratorTest, MakesTheSameLandForGood) {
  struct Known {
    int32_t seed;
    Vector2i chunk;
    uint64_t checksum;
  };
  // Most of these chunks lie outside the window of -4 to 4, on both sides of zero, and one lies
  // thousands of chunks away. The land must not depend on where the window is.
  for (auto [seed, chunk, checksum] : {
           Known{1, {0, 0}, 0x8330d8e3713a5bb4},
           Known{5, {12, -13}, 0xf755b39bbc34c9b7},
           Known{5, {-14, -18}, 0xe6f4d2bcd447c367},
           Known{5, {-22, -23}, 0xd67ee7e8b5885837},
           Known{5, {12, 16}, 0x24e05e2e7bbbc2ea},
           Known{77, {-1, -1}, 0xd7fa0ed144edb483},
           Known{1023, {1000, -2000}, 0x787694605286d479},
           Known{-123456, {-7, 3}, 0x7a56ea50c613c092},
       }) {
    // The same map is initialised again for each case, with the seed that the generator gets too.
    Start(seed);
    const ChunkPtr made = MapGenerator(GeneratorType::CavesAndWood, seed, false).GenerateChunk(chunk);
    EXPECT_EQ(Checksum(*made), checksum) << seed << " " << chunk.ToString() << std::hex << " 0x" << Checksum(*made);
  }
}

TEST_F(MapGeneratorTest, MakesTheSameLandOnManyThreads) {
  Start(5);
  const MapGenerator generator(GeneratorType::CavesAndWood, 5, false);
  constexpr int kChunks = 40;
  std::vector<uint64_t> alone;
  // The expected sums are made on this thread before the others start. Afterwards the vector is
  // only read, so it needs no lock.
  for (int i = 0; i < kChunks; ++i) alone.push_back(Checksum(*generator.GenerateChunk({i * 7, i})));

  std::atomic<int> different = 0;
  std::vector<std::thread> threads;
  // Each thread makes the same 40 chunks but begins elsewhere, so different chunks are in work at
  // the same time. The one that starts at 39 goes on with (1 + 39) % 40 = 0.
  for (int start : {0, 13, 27, 39}) {
    threads.emplace_back([&, start] {
      for (int i = 0; i < kChunks; ++i) {
        const int chunk = (i + start) % kChunks;
        // The comparison comes before the addition, so a wrong chunk adds 1. The threads share one
        // generator and only count; the check follows once they are joined.
        different += Checksum(*generator.GenerateChunk({chunk * 7, chunk})) != alone[chunk];
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
  EXPECT_EQ(different, 0);
}

// Firs stand on snow only, and only in chunks whose deciding column is taiga.
TEST_F(MapGeneratorTest, LetsAnotherColumnOfEachChunkDecideWhatGrows) {
  Start(5);
  const MapGenerator generator(GeneratorType::CavesAndWood, 5, false);
  int withFirs = 0, onlyByThatColumn = 0;
  for (int x = -10; x < 25; ++x) {
    for (int z = -5; z < 25; ++z) {
      const ChunkPtr chunk = generator.GenerateChunk({x, z});
      const auto isTaiga = [&chunk](int i, int j) { return chunk->Biome(i, j) == BiomeGenBase::Taiga.biomeId; };
      bool hasFirs = false;
      // Wood counts as a fir only if the column it stands in is taiga, so trees of other biomes in
      // a mixed chunk are passed over.
      for (int i = 4; i < 12; ++i)
        for (int j = 4; j < 12; ++j)
          for (int y = 50; y < 90; ++y) hasFirs |= isTaiga(i, j) && chunk->GetBlock(i, y, j).Id() == BlockSet::WOOD_ID;
      if (!hasFirs) continue;
      ++withFirs;
      // The deciding column comes from the chunk's own position: chunk {17, -5} asks column (1,
      // 11), since -5 & 15 is 11. The mask keeps negative chunks within 0 to 15, which % would
      // not.
      EXPECT_TRUE(isTaiga(x & 15, z & 15)) << x << " " << z;
      // Counts chunks that would have no firs if column (0, 0) decided for all of them.
      onlyByThatColumn += !isTaiga(0, 0);
    }
  }
  // Without these two counts the test would also pass on land with no firs at all, or with a
  // deciding column that never moves.
  EXPECT_GT(withFirs, 20);
  EXPECT_GT(onlyByThatColumn, 0);
}

TEST_F(MapGeneratorTest, MarksChunksThatAreToBeStoredAnyway) {
  Start(5);
  for (bool isCreative : {false, true}) {
    const std::vector<Vector2i> positions = {{1, 2}, {-1, -1}};
    // The generator is a temporary that is gone after this statement, while the chunks are used
    // further on.
    const auto chunks = MapGenerator(GeneratorType::CavesAndWood, 5, isCreative).GetChunks(positions);
    ASSERT_EQ(chunks.size(), 2u);
    for (int i : {0, 1}) {
      EXPECT_EQ(chunks[i]->Position(), positions[i]);
      // A creative world marks its chunks as changed from the start; otherwise a new chunk counts
      // as unchanged.
      EXPECT_EQ(chunks[i]->WasChanged, isCreative);
      EXPECT_EQ(chunks[i]->Seed(), Chunk::GenerateChunkSeed(5, positions[i]));
    }
  }
}

TEST_F(MapGeneratorTest, LeavesOutFlatChunksThatTheWindowHasLeft) {
  Start(0);
  const MapGenerator generator(GeneratorType::Flat, 0, false);
  // {9, 0} is beyond the window's rim at 4, while {4, -4} is its very corner and still inside. The
  // list closes up, so a result's index need not match that of its position.
  const auto chunks = generator.GetChunks(std::vector<Vector2i>{{0, 0}, {9, 0}, {4, -4}});
  ASSERT_EQ(chunks.size(), 2u);
  EXPECT_EQ(chunks[1]->Position(), Vector2i(4, -4));
  // Asked for singly, the same chunk comes back as null instead of being left out.
  EXPECT_EQ(generator.GenerateChunk({9, 0}), nullptr);
  // The top block lies at y 49, and Height is the first y above it.
  for (int x = 0; x < 16; ++x)
    for (int z = 0; z < 16; ++z) EXPECT_EQ(chunks[0]->Height(x, z), 50) << "nothing grows there";
}

TEST_F(MapGeneratorTest, TellsOfEachNewChunkForItsAnimals) {
  Start(5);
  std::vector<ChunkPtr> told;
  const MapGenerator generator(GeneratorType::CavesAndWood, 5, false,
                               [&](const ChunkPtr& chunk) { told.push_back(chunk); });
  // {20, 0} is outside the window, yet it is made and told of like the others.
  const std::vector<ChunkPtr> made = generator.GetChunks(std::vector<Vector2i>{{0, 0}, {20, 0}, {1, 1}});
  EXPECT_EQ(made.size(), 3u);
  // One call for each chunk, in the order of the returned list.
  EXPECT_EQ(told, made);
}

// A plain TEST, because the fixture would bring a map along.
TEST(MapGenerator, NeedsAMap) {
  EXPECT_THROW(MapGenerator(GeneratorType::Flat, 0, false), InvalidOperationError);
}
