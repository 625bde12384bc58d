// The world under all its threads at once. Worth most under the thread sanitizer.
#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <bit>
#include <set>
#include <thread>

#include "core/maths/Randomizer.h"
#include "support/World.h"
#include "world/RayBoxCollision.h"

namespace {

// How many blocks the main thread changes while the two others work.
constexpr int kRounds = 1500;

// Reads a section and its neighbours, as meshing does.
int CountFaces(const Map& map, const Chunklet& section) {
  int faces = 0;
  for (Vector3i position : section.Bounds()) {
    BlockData cell = map.GetBlockData(position);
    // The visible faces come as a bit mask, one bit a face, so the number of set bits is the
    // number of faces.
    if (!cell.IsEmpty()) faces += std::popcount(cell.Block()->GetVisibleFaces(cell, map.GetNeighbours(position)));
  }
  return faces;
}

// Three threads share the map: this one changes blocks and hands out dirty sections, the mesher
// counts their faces, and the lighter computes light over and over. Results come back here, so
// FinishBuild is called from this thread alone.
TEST(Threads, LightAndMeshWhatThePlayerBuilds) {
  World world({.radius = 1, .ground = 64, .caveFrom = 40, .caveTo = 50});
  Map& map = world.map;
  for (const ChunkPtr& chunk : map.Chunks())
    for (int y = 2; y < 5; ++y) chunk->GetChunklet(y).Enable();

  struct Result {
    // The job stays with its result because FinishBuild needs the build number it was taken with.
    DirtyChunklet job;
    int faces;
  };
  // Guards jobs and results. The flag isOver is read outside the lock and is atomic for that
  // reason.
  std::mutex mutex;
  std::vector<DirtyChunklet> jobs;
  std::vector<Result> results;
  std::atomic<bool> isOver = false;

  std::thread mesher([&] {
    while (!isOver) {
      DirtyChunklet job;
      {
        // The lock ends with this block, before the faces are counted. Held any longer, it would
        // make the builder wait and the two would hardly run at once.
        std::lock_guard lock(mutex);
        if (jobs.empty()) continue;
        job = jobs.back();
        jobs.pop_back();
      }
      Result result{job, CountFaces(map, *job.chunklet)};
      std::lock_guard lock(mutex);
      results.push_back(std::move(result));
    }
  });
  std::thread lighter([&] {
    while (!isOver) {
      for (const ChunkPtr& chunk : map.Chunks()) {
        chunk->LightCalculated = false;
        LightComputer::ComputeLightForChunk(chunk->Position(), Chunklet::DirtyStatus::LightDirty);
      }
    }
  });

  Randomizer random(11);
  const int ids[] = {BlockSet::STONE_ID, BlockSet::GLASS_ID, BlockSet::TORCH_ID, BlockSet::LEAVES_ID};
  std::vector<DirtyChunklet> dirty;
  for (int i = 0; i < kRounds; ++i) {
    Vector3i position(random.Next(-10, 26), random.Next(38, 70), random.Next(-10, 26));
    // Air gets a block and anything else becomes air, so each round really changes the cell.
    int id = map.GetBlockData(position).IsAir() ? ids[random.Next(4)] : BlockSet::AIR_ID;
    if (id == BlockSet::AIR_ID) {
      map.RemoveBlock(position);
    } else {
      map.SetBlockAndRecompute(Cell(id), position, Announce::Yes);
    }
    // No other thread places blocks, so this one must read back its own change at once.
    EXPECT_EQ(map.GetBlockData(position).Id(), id);

    Chunklet::TakeDirty(dirty);
    std::lock_guard lock(mutex);
    jobs.insert(jobs.end(), dirty.begin(), dirty.end());
    for (const Result& result : results) result.job.chunklet->FinishBuild(result.job.build, result.faces == 0);
    results.clear();
  }
  // Must come before the joins, as both loops run until they see it. Recount waits for both
  // threads to end, so that nothing changes while it counts.
  isOver = true;
  mesher.join();
  lighter.join();
  world.Recount();
}

TEST(Threads, ReadWhileTheWindowMoves) {
  World world({.radius = 2});
  Map& map = world.map;
  std::atomic<bool> isOver = false;
  std::vector<std::thread> readers;
  for (int i = 0; i < 3; ++i) {
    readers.emplace_back([&, i] {
      Randomizer random(i);
      while (!isOver) {
        Vector3i position(random.Next(-40, 80), 63, random.Next(-40, 40));
        int id = map.GetBlockData(position).Id();
        // Row 63 is the top of the ground: stone where a chunk is loaded, the stub where none is.
        // Any other id means that a reader saw a chunk half made.
        EXPECT_TRUE(id == BlockSet::STONE_ID || id == BlockSet::StubBlockId) << id;
        RayBoxCollision::Cast(map, {Vector3i::Map2ScenePosition(position + Vector3i::Up * 5), Vector3(0, -1, 0)}, 8);
      }
    });
  }
  for (int i = 1; i < 200; ++i) {
    // The centre goes 1, 2, 0 and round again, so chunks keep leaving and coming back at the
    // edges. The new places are filled only after Update, which leaves the readers time to meet
    // them empty.
    auto moved = map.Resize(Bounds2i({i % 3, 0}, 2));
    map.Update();
    for (Vector2i position : moved.New) map.SetChunk(World::MakeChunk(position, {}));
  }
  isOver = true;
  for (std::thread& reader : readers) reader.join();
}

// A save asks for the window first, and then lets come to rest what has left it.
TEST(Threads, NoChunkIsBetweenTheWindowAndThoseThatLeft) {
  World world({.radius = 5});
  Map& map = world.map;
  const std::vector<ChunkPtr> all = map.Chunks();
  std::set<ChunkPtr> left;
  // The set has no lock, so this handler has to run on the thread that calls Update and not on the
  // streamer.
  const Subscription leaving = map.ChunkLeft.Subscribe([&](const ChunkPtr& chunk) { left.insert(chunk); });
  for (int round = 0; round < 30; ++round) {
    std::thread streamer([&] { map.Resize(Bounds2i({100, 0}, 5)); });
    size_t fewest = all.size();
    while (left.size() < all.size()) {
      // The window is read before Update. The other way round, a chunk leaving between the two
      // calls would be in neither set and look lost.
      const std::vector<ChunkPtr> here = map.Chunks();
      map.Update();
      std::set<ChunkPtr> found = left;
      found.insert(here.begin(), here.end());
      fewest = std::min(fewest, found.size());
    }
    streamer.join();
    ASSERT_EQ(fewest, all.size()) << "in round " << round;
    map.Resize(Bounds2i({0, 0}, 5));
    // The very same chunks go back in, since the sets compare pointers. The set of those that left
    // is cleared after Update, so that the next round starts empty.
    for (const ChunkPtr& chunk : all) map.SetChunk(chunk);
    map.Update();
    left.clear();
  }
}

}  // namespace
