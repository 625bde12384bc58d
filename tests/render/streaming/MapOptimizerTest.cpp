/*
 * Runs the streaming of a world around a moving eye and checks what is loaded, shown and left to
 * do. The fixture puts a ThreadProcessor, ChunkletViews and a MapOptimizer into a scene; Land
 * makes the columns on request, and three events fill `spawn`, `progress` and `isOpen`. The eye is
 * set before each frame, and the work advances as frames are run. The first tests use a simulated
 * engine and count frames, while the last two run in real time with worker threads.
 */
#include "render/streaming/MapOptimizer.h"

#include <gmock/gmock.h>

#include <atomic>
#include <thread>
#include <unordered_map>

#include "core/ThreadProcessor.h"
#include "core/TimeController.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "render/sky/SunLightController.h"
#include "render/streaming/VisibilityOrder.h"
#include "support/WaitFor.h"
#include "support/World.h"

using testing::ElementsAre;

namespace {

// Shows 5 by 5 columns around the eye. One ring more is loaded, which makes 7 by 7 = 49.
constexpr int kRadius = 2;

// Flat land with a cave below it, or a small room in the rock.
class Land : public ChunkProvider {
 public:
  // Leaves out the missing column, so the answer can be shorter than the request.
  std::vector<ChunkPtr> GetChunks(std::span<const Vector2i> positions) override {
    std::vector<ChunkPtr> chunks;
    for (Vector2i position : positions) {
      // Counted before the waiting and before the check for the missing column, so `loads` is the
      // number of columns begun, not of those delivered.
      ++loads;
      while (isHeavy && !ThreadProcessor::IsEnding()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
      if (position == missing) continue;
      // With a room the cave runs from 20 to 20 and is empty, so that nothing but rock surrounds
      // the room.
      chunks.push_back(World::MakeChunk(position, {.caveFrom = 20, .caveTo = room ? 20 : 30}));
      if (!room || position != Chunk::ToChunkPosition(*room)) continue;
      // Two cells high, the given one and the one above it.
      for (Vector3i cell : {*room, *room + Vector3i::Up})
        chunks.back()->SetBlock(BlockData(), Chunk::ToLocalPosition(cell));
    }
    return chunks;
  }

  // Atomic because worker threads count up while the test reads.
  std::atomic<int> loads = 0;
  bool isHeavy = false;  // a column takes until the scene is left
  std::optional<Vector2i> missing;
  std::optional<Vector3i> room;
};

class MapOptimizerTest : public testing::Test {
 protected:
  explicit MapOptimizerTest(bool isSimulated = true) {
    OptionsStorage::ChunkletLookRadius.Hold(kRadius);
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = isSimulated});
    SceneObject& world = SceneObject::Create("World");
    world.Add<ThreadProcessor>();
    views = &world.Add<ChunkletViews>();
    streamer = &world.Add<MapOptimizer>(map, *views);
    // The eye moves to the point that was found, as the player would. `found` is empty when the
    // test named a starting point and set when the streamer had to look for one.
    started = streamer->StartFound.Subscribe([this](Vector3 point, std::optional<Vector3i> found) {
      eye.position = point;
      spawn = found;
    });
    progressed = streamer->InitialBuildProgressChanged.Subscribe([this](int percent) { progress.push_back(percent); });
    completed = streamer->InitialBuildCompleted.Subscribe([this] { isOpen = true; });
  }
  ~MapOptimizerTest() override {
    // Must come first: the scene objects refer to `map` and `land`, which are destroyed after this
    // body. The look radius is static and is set again for the tests that follow.
    Engine::Stop();
    OptionsStorage::ChunkletLookRadius.Hold(4);
  }

  // Gives the world 130 frames to open. A failed ASSERT in here returns from Open but not from the
  // test that called it.
  void Open(std::optional<Vector3> start, const Bounds2i& limits = Bounds2i::Infinite) {
    streamer->Init(land, 0, start, limits);
    Run(130);
    ASSERT_TRUE(isOpen);
  }
  void Run(int frames) {
    for (int i = 0; i < frames; ++i) {
      streamer->SetViewpoint(eye);
      Engine::RunFrame();
    }
  }
  void LookFrom(Vector3i block, float yaw = 0) {
    eye = {Vector3i::Map2ScenePosition(block), FromEuler({0, yaw, 0})};
    Run(3);
  }
  // Counts the sections marked as near in all loaded columns, so one that kept its mark after the
  // player left is found too.
  size_t NearCount() const {
    size_t count = 0;
    for (const ChunkPtr& chunk : map.Chunks())
      for (int y = 0; y < Map::MaxChunkletY; ++y) count += chunk->GetChunklet(y).IsNearPlayer();
    return count;
  }

  Map map;
  Land land;
  ChunkletViews* views = nullptr;
  MapOptimizer* streamer = nullptr;
  Viewpoint eye;
  std::optional<Vector3i> spawn;
  std::vector<int> progress;
  bool isOpen = false;
  // Declared last and therefore destroyed first, before the members that their handlers write to.
  Subscription started, progressed, completed;
};

TEST_F(MapOptimizerTest, ShowsTheFirstViewBeforeThePlayerMoves) {
  Open(Vector3(-100, 64, 100));
  EXPECT_THAT(progress, ElementsAre(20, 95, 100));
  EXPECT_EQ(land.loads, 49);
  EXPECT_FALSE(spawn);
  EXPECT_EQ(eye.position, Vector3(-100, 64, 100));
  EXPECT_EQ(streamer->CountMissing(), 0);
  // The ground and the cave's floor and roof; nothing is above the ground, and solid rock shows nothing.
  EXPECT_EQ(views->ShownCount(), 25u);
}

// The places lie several columns apart, and two are above and below the world. For block (60, 70,
// 90) the column is (3, 5), so the loaded square must begin at (0, 2).
TEST_F(MapOptimizerTest, FollowsThePlayerWithoutAHole) {
  Open({});
  EXPECT_TRUE(spawn);
  for (const Vector3i& block :
       {Vector3i(60, 70, 90), {200, 70, 90}, {200, 20, 90}, {216, 300, 106}, {-1, -40, -1}, {60, 66, 60}}) {
    for (float yaw : {0, 180}) {
      LookFrom(block, yaw);
      EXPECT_EQ(streamer->CountMissing(), 0) << block.ToString();
      EXPECT_EQ(map.MinChunk(), Chunk::ToChunkPosition(block) - Vector2i(3, 3));
      const ChunkletsBounds3i box = ViewBox(eye, kRadius);
      EXPECT_EQ(NearCount(), static_cast<size_t>(25 * (box.Max.y - box.Min.y + 1))) << "what is far rests";
    }
  }
}

// The limits include both ends, so 5 by 6 = 30 columns exist. The count stays at 30 after the
// move: none was loaded twice and none outside.
TEST_F(MapOptimizerTest, StaysWithinTheLimitsOfTheWorld) {
  Open(Vector3(-10, 64, 10), Bounds2i({0, 0}, {4, 5}));
  LookFrom({70, 70, 90});
  EXPECT_EQ(land.loads, 30);
  EXPECT_EQ(map.Chunks().size(), 30u);
  EXPECT_EQ(streamer->CountMissing(), 0);
}

TEST_F(MapOptimizerTest, ShowsTheWallsOfASealedRoomToWhoeverIsInside) {
  // Has to be set before Open, since Land carves the room while it makes the column.
  land.room = Vector3i(8, 24, 8);
  const Vector3i section = Chunklet::ToChunkletPosition(*land.room);
  Open(Vector3i::Map2ScenePosition(*land.room));
  EXPECT_TRUE(views->IsShown(section)) << "as the world opens";
  LookFrom({8, 70, 200});
  // Above the room again, but with rock in between, so its section must stay hidden.
  LookFrom({8, 70, 8});
  EXPECT_FALSE(views->IsShown(section));
  LookFrom(*land.room);
  EXPECT_TRUE(views->IsShown(section)) << "as he comes back";
}

TEST_F(MapOptimizerTest, AsksAgainForLandThatCouldNotBeLoaded) {
  Open(Vector3(-8, 64, 8));
  // Column 4 lies just outside the first square, which ends at 3, so it is not loaded yet. Moving
  // to x = 40, column 2, makes the square reach to 5 and asks for it.
  land.missing = Vector2i(4, 0);
  LookFrom({40, 64, 8});
  EXPECT_GT(streamer->CountMissing(), 0);
  land.missing = {};
  Run(150);
  EXPECT_EQ(streamer->CountMissing(), 0);
}

TEST_F(MapOptimizerTest, ShowsAChangeInTheNextFrameOrTheOneAfter) {
  Open(Vector3(-8, 64, 8));
  // y = 80 is in section 5, which is empty air until the stone is set, so it has nothing to show
  // before and after.
  const Vector3i block(8, 80, 8), section = Chunklet::ToChunkletPosition(block);
  ASSERT_FALSE(views->IsShown(section));
  map.SetBlockAndRecompute(Cell(BlockSet::STONE_ID), block, Announce::No);
  Run(2);
  EXPECT_TRUE(views->IsShown(section));
  map.RemoveBlock(block);
  Run(2);
  EXPECT_FALSE(views->IsShown(section));
}

TEST_F(MapOptimizerTest, LosesNothingWhenTheSchedulerIsCleared) {
  Open(Vector3(-8, 64, 8));
  const Vector3i block(8, 80, 8);
  map.SetBlockAndRecompute(Cell(BlockSet::STONE_ID), block, Announce::No);
  Run(1);
  // Drops the tasks that were queued in the frame before. The change must still appear, so the
  // streamer may not take queued work for finished.
  ThreadProcessor::Clear();
  Run(2);
  EXPECT_TRUE(views->IsShown(Chunklet::ToChunkletPosition(block)));

  eye.position = {-100, 64, 8};
  Run(1);
  ThreadProcessor::Clear();
  Run(3);
  // Scene x = -100 is map x = 100, column 6, and 6 - 3 = 3.
  EXPECT_EQ(map.MinChunk(), Vector2i(3, -3));
  EXPECT_EQ(streamer->CountMissing(), 0);
}

TEST_F(MapOptimizerTest, LeavesNothingToTheNextWorld) {
  Open(Vector3(-8, 64, 8));
  map.GetChunkletData({0, 3, 0})->SetDirty();
  Scenes::Find("World")->Destroy();
  std::vector<DirtyChunklet> dirty;
  // The list of dirty sections is static and would otherwise pass on entries of a destroyed world.
  Chunklet::TakeDirty(dirty);
  EXPECT_TRUE(dirty.empty());
}

// Column 31 is far outside the square around the starting point. The land there must be in place
// before the eye moves and must stay while the square follows.
TEST_F(MapOptimizerTest, LoadsThePlaceWhereThePlayerComesBack) {
  Open(Vector3(-8, 64, 8));
  const Vector3i bed(500, 64, 500);
  bool isRestored = false;
  streamer->LoadRespawnChunks(bed, [&] { isRestored = true; });
  for (int frame = 0; frame < 10 && !isRestored; ++frame) Run(1);  // meanwhile he lies where he fell
  ASSERT_TRUE(isRestored);
  eye.position = Vector3i::Map2ScenePosition(bed);
  for (int frame = 0; frame < 3; ++frame) {
    Run(1);
    EXPECT_TRUE(map.IsLoaded(bed)) << "or he falls";
  }
  EXPECT_EQ(streamer->CountMissing(), 0);
}

TEST_F(MapOptimizerTest, DarkensWhatIsShownAtNight) {
  TimeController clock;
  Open(Vector3(-8, 64, 8));
  // Reads the red of the first vertex in a ground section, y = 3 being blocks 48 to 63. Such a
  // section has to be shown already.
  const auto brightness = [&] {
    const auto views = Scenes::Find("World")->FindAllInChildren<ChunkletGO>();
    const auto ground = std::ranges::find_if(
        views, [](const ChunkletGO* view) { return view->Chunklet() && view->Chunklet()->Position().y == 3; });
    return int{(*ground)->SharedMesh()->Content().colors.front().r};
  };
  const int day = brightness();
  {
    // The block ends the controller's life, after which the offset must be 0 again. At 18000 it is
    // -11, which takes full sky light of 15 down to the 4 used below.
    SunLightController sunLight(*views, clock);
    clock.Init(18000);
    clock.Advance(0.05f);
    Run(3);
    EXPECT_NEAR(brightness(), day * LightComputer::LightCoef(4), 1);
  }
  EXPECT_EQ(LightComputer::SkyLightOffset(), 0);
}

// ---- In real time ----

class BusyMapOptimizerTest : public MapOptimizerTest {
 protected:
  BusyMapOptimizerTest() : MapOptimizerTest(false) {}
};

TEST_F(BusyMapOptimizerTest, ALoadThatIsCancelledBeginsNoMoreColumns) {
  land.isHeavy = true;
  // Offers 32 by 32 columns, far more than there are cores, so a load that went on after the
  // cancelling would exceed the limit.
  streamer->Init(land, 0, Vector3(-8, 64, 8), {{0, 0}, {31, 31}});
  // Waits until a column is really being made; otherwise the cancelling might come before any
  // work.
  ASSERT_TRUE(WaitFor([&] { return land.loads > 0; }));
  Scenes::Leaving.Raise();
  EXPECT_LE(land.loads, int(std::thread::hardware_concurrency())) << "one on each core";
}

TEST_F(BusyMapOptimizerTest, CatchesUpWithAPlayerWhoFliesAndBuilds) {
  OptionsStorage::ChunkletLookRadius.Hold(kRadius);
  streamer->Init(land, 0, Vector3(-8, 64, 8), Bounds2i::Infinite);
  while (!isOpen) Run(1);
  for (int frame = 0; frame < 1500; ++frame) {
    // One block along x per frame, up through 90 heights and back down at once, and turning by 7
    // degrees, so sections change faster than they can be finished.
    eye = {Vector3(-frame, 66 + frame % 90, frame / 3), FromEuler({0, float(frame * 7 % 360), 0})};
    Run(1);
    const Vector3i block = eye.Cell() + Vector3i(frame % 7, 0, 5);
    // Every second frame changes a block near the eye, so sections are rebuilt while others are
    // still arriving.
    if (frame % 2) map.SetBlockAndRecompute(Cell(BlockSet::TORCH_ID), block, Announce::No);
    std::this_thread::sleep_for(std::chrono::microseconds(100));
  }
  // Frames must go on during the wait, as the streamer moves its work forward in them. The check
  // after it reports a wait that ran out of time.
  WaitFor([&] {
    Run(1);
    return streamer->CountMissing() == 0 && ThreadProcessor::UnfinishedTasksCount() == 0;
  });
  EXPECT_EQ(streamer->CountMissing(), 0);
}

}  // namespace
