#include "storage/ChunkStore.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "core/maths/Randomizer.h"
#include "engine/Errors.h"
#include "support/FaultyDisk.h"
#include "support/TemporaryFolder.h"
#include "terrain/MapGenerator.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/ChestTileEntity.h"

namespace {

using FaultyDisk::Fault;

constexpr Bounds2i kHere({0, 0}, {3, 3}), kFarAway({100, 0}, {103, 3});

struct ChunkStoreTest : testing::Test {
  ChunkStoreTest() {
    map.Init(kHere, Bounds2i::Infinite, 1);
    Open();
  }
  ~ChunkStoreTest() override { FaultyDisk::Expect(0, Fault::None); }

  void Open() {
    store.reset();  // before the next one opens the files
    store = std::make_unique<ChunkStore>(map, folder.Path(), NewGenerator());
  }
  static std::unique_ptr<MapGenerator> NewGenerator() {
    return std::make_unique<MapGenerator>(MapGenerator::GeneratorType::Flat, 1, false);
  }

  ChunkPtr Get(Vector2i position) const {
    std::vector<ChunkPtr> chunks = store->GetChunks({&position, 1});
    return chunks.empty() ? nullptr : chunks.front();
  }
  // In the window, with a sponge in the air.
  ChunkPtr Build(Vector2i position) {
    ChunkPtr chunk = Get(position);
    map.SetChunk(chunk);
    map.Update();
    chunk->SetBlock(kSponge, kPlace);
    return chunk;
  }
  static bool HasSponge(const ChunkPtr& chunk) { return chunk && chunk->GetBlock(kPlace) == kSponge; }
  void MoveAwayAndBack() {
    map.Resize(kFarAway);
    map.Update();
    map.Resize(kHere);
  }
  void SaveAll() const { store->Save(ChunkStore::Which::NeedsSaving, {}).get(); }
  bool IsOnDisk(Vector2i position) const { return RegionFileCache().Read(region, position).has_value(); }

  inline static const BlockData kSponge{BlockSet::SPONGE_ID, 0, 15, 0};
  static constexpr Vector3i kPlace{5, 100, 5};

  TemporaryFolder folder;
  std::filesystem::path region = folder / "region";
  Map map;
  std::unique_ptr<ChunkStore> store;
};

}  // namespace

TEST_F(ChunkStoreTest, GivesStoredChunksBeforeNewOnes) {
  Build({1, 0});
  map.Clear();
  map.Update();
  SaveAll();
  Open();
  const std::vector<Vector2i> positions = {{0, 0}, {1, 0}, {2, 0}};
  const std::vector<ChunkPtr> chunks = store->GetChunks(positions);
  ASSERT_EQ(chunks.size(), 3u);
  EXPECT_EQ(chunks[0]->Position(), Vector2i(1, 0));
  EXPECT_TRUE(HasSponge(chunks[0]));
  EXPECT_FALSE(chunks[0]->WasChanged);
  EXPECT_EQ(chunks[1]->Position(), Vector2i(0, 0));
  EXPECT_EQ(chunks[2]->Position(), Vector2i(2, 0));
}

TEST_F(ChunkStoreTest, TakesBackWhatLeavesTheWindow) {
  ChunkPtr chunk = Build({1, 1});
  map.Resize(kFarAway);
  EXPECT_EQ(Get({1, 1}), chunk);  // still alive
  map.Update();
  EXPECT_EQ(Get({1, 1}), chunk);  // at rest
  EXPECT_TRUE(chunk->EntityRecords().empty());
  chunk = nullptr;
  EXPECT_TRUE(HasSponge(Get({1, 1})));  // on its way to disk
  SaveAll();
  EXPECT_TRUE(HasSponge(Get({1, 1})));
}

TEST_F(ChunkStoreTest, StoresWhatNeedsSaving) {
  Build({0, 0});
  for (int x = 1; x < 4; x++) map.SetChunk(Get({x, 0}));
  map.GetChunk({1, 0})->KeepEntities({std::make_shared<NbtCompound>()});
  const ChunkPtr withChest = map.GetChunk({2, 0});
  withChest->SetBlock(BlockData(BlockSet::CHEST_ID, 0, 0, 0), kPlace);
  withChest->AddTileEntity(std::make_shared<ChestTileEntity>(), Chunk::ToWorldPosition({2, 0}, kPlace));
  withChest->WasChanged = false;
  map.GetChunkInstance({0, 1})->SetBlock(kSponge, kPlace);  // of air, as nobody had loaded the real one
  SaveAll();
  for (int x = 0; x < 4; x++) {
    EXPECT_EQ(IsOnDisk({x, 0}), x != 3) << x;
    EXPECT_FALSE(map.GetChunk({x, 0})->WasChanged) << x;
  }
  EXPECT_FALSE(IsOnDisk({0, 1}));

  store->Save(ChunkStore::Which::All, {}).get();
  EXPECT_TRUE(IsOnDisk({3, 0}));
  EXPECT_FALSE(IsOnDisk({0, 1}));
}

TEST_F(ChunkStoreTest, WhatLeavesTheWindowGoesToTheDiskWithTheNextSave) {
  Build({0, 0});
  MoveAwayAndBack();
  EXPECT_TRUE(HasSponge(Get({0, 0})));
  Open();
  EXPECT_FALSE(HasSponge(Get({0, 0}))) << "it belongs to no save";

  Build({0, 0});
  MoveAwayAndBack();
  SaveAll();
  Open();
  EXPECT_TRUE(HasSponge(Get({0, 0})));
}

// The streamer moves the window from a thread of its own.
TEST_F(ChunkStoreTest, WhatLeavesTheWindowWhileASaveBeginsBelongsToIt) {
  Build({0, 0});
  Build({3, 3});
  map.Resize(Bounds2i({1, 0}, {4, 3}));
  const Subscription moving = map.ChunkLeft.Subscribe([this](const ChunkPtr&) { map.Resize(kFarAway); });
  SaveAll();
  EXPECT_TRUE(IsOnDisk({0, 0}));
  EXPECT_TRUE(IsOnDisk({3, 3}));
}

TEST_F(ChunkStoreTest, WhatComesBackWhileASaveBeginsBelongsToItToo) {
  Build({0, 0});
  const ChunkPtr chunk = Build({3, 3});
  map.Resize(Bounds2i({1, 0}, {4, 3}));
  map.Resize(kFarAway);
  const Subscription moving = map.ChunkLeft.Subscribe([&](const ChunkPtr&) {
    map.Resize(kHere);
    map.SetChunk(chunk);
  });
  SaveAll();
  EXPECT_TRUE(IsOnDisk({3, 3}));
}

// What is built while a save is still being packed and written belongs to the next one, also in chunks that leave.
TEST_F(ChunkStoreTest, EverySaveHoldsItsOwnMoment) {
  const auto fill = [](const ChunkPtr& chunk, int number) {
    for (int y = 60; y < 70; y++) chunk->SetBlock(BlockData(BlockSet::SPONGE_ID, number, 0, 0), {5, y, 5});
  };
  for (int round = 1; round <= 10; round++) {
    for (int x = 0; x < 4; x++) {
      for (int z = 0; z < 4; z++) fill(Build({x, z}), round);
    }
    const auto saved = store->Save(ChunkStore::Which::NeedsSaving, {});
    for (const ChunkPtr& chunk : map.Chunks()) fill(chunk, 100);
    map.Clear();
    map.Update();
    saved.get();
    Open();
    for (int x = 0; x < 4; x++) {
      for (int z = 0; z < 4; z++) {
        for (int y = 60; y < 70; y++) ASSERT_EQ(Get({x, z})->GetBlock(5, y, 5).Data(), round);
      }
    }
  }
}

TEST_F(ChunkStoreTest, AChunkThatIsTooLargeHoldsBackNothingElse) {
  Randomizer random(1);
  Bytes noise(1'100'000);  // cannot be packed
  for (std::byte& byte : noise) byte = static_cast<std::byte>(random.Next(256));
  NbtCompound entity;
  entity.Add<Bytes>("Noise", noise);
  Build({0, 0});
  Build({1, 0})->KeepEntities({std::make_shared<NbtCompound>(std::move(entity))});
  EXPECT_THROW(SaveAll(), IoError) << "a failure is told";
  EXPECT_TRUE(IsOnDisk({0, 0}));
  EXPECT_FALSE(IsOnDisk({1, 0}));
  MoveAwayAndBack();
  EXPECT_TRUE(HasSponge(Get({1, 0}))) << "it is still there to be played";
}

TEST_F(ChunkStoreTest, LosesNothingWhileTheDiskIsFull) {
  for (Fault fault : {Fault::Full, Fault::Protected}) {
    const Vector2i first(0, fault == Fault::Full), second(1, fault == Fault::Full);
    Build(first);
    Open();
    FaultyDisk::Expect(1, fault);
    EXPECT_THROW(SaveAll(), IoError);

    // Play goes on: both leave the window and come back.
    Build(second);
    MoveAwayAndBack();
    EXPECT_THROW(SaveAll(), IoError);
    EXPECT_TRUE(HasSponge(Get(first)));
    EXPECT_TRUE(HasSponge(Get(second)));
    EXPECT_FALSE(IsOnDisk(second));

    FaultyDisk::Expect(0, Fault::None);
    SaveAll();
    EXPECT_TRUE(IsOnDisk(first));
    EXPECT_TRUE(IsOnDisk(second));
  }
}

// Else new land would replace what is there.
TEST_F(ChunkStoreTest, GivesNothingWhereTheDiskFails) {
  store.reset();
  std::filesystem::create_directories(region / "r.0.0.mcr");  // can be opened, but not read
  Open();
  EXPECT_EQ(Get({0, 0}), nullptr);
  std::filesystem::remove(region / "r.0.0.mcr");
  EXPECT_NE(Get({0, 0}), nullptr);
}

TEST_F(ChunkStoreTest, MakesNewLandOfDamagedRecords) {
  RegionFileCache().Write(region, {0, 0}, Bytes(50, std::byte{10}));
  const ChunkPtr chunk = Get({0, 0});
  ASSERT_NE(chunk, nullptr);
  EXPECT_EQ(chunk->GetBlock(5, 0, 5).Id(), BlockSet::BEDROCK_ID);
}

TEST_F(ChunkStoreTest, GivesAirInRoomsAndStoresNoneOfIt) {
  store.reset();
  store = std::make_unique<ChunkStore>(map, folder.Path(), nullptr);
  const ChunkPtr chunk = Build({0, 0});
  EXPECT_EQ(chunk->GetBlock(0, 0, 0), BlockData());
  store->Save(ChunkStore::Which::All, {}).get();
  map.Clear();
  map.Update();
  SaveAll();
  EXPECT_FALSE(IsOnDisk({0, 0}));
}

TEST_F(ChunkStoreTest, GoesOnWhereItsFilesMove) {
  Build({0, 0});
  SaveAll();
  store->MoveTo(folder / "elsewhere", [&] { Folders::MoveTree(region, folder / "elsewhere/region"); });
  Build({1, 0});
  SaveAll();
  region = folder / "elsewhere/region";
  EXPECT_TRUE(IsOnDisk({0, 0}));
  EXPECT_TRUE(IsOnDisk({1, 0}));
  EXPECT_FALSE(std::filesystem::exists(folder / "region"));
}

// The player runs about and builds, while chunks come and go and are stored: every block is there at the end.
TEST_F(ChunkStoreTest, LosesNothingBetweenItsThreads) {
  constexpr int kSteps = 300, kSize = 12;
  std::atomic<int> place = 0;
  std::atomic<bool> isDone = false;
  const auto load = [&](bool isStreamer) {
    while (!isDone) {
      if (isStreamer) map.Resize(Bounds2i({place, 0}, 4, 4));
      for (int x = map.MinChunk().X; x <= map.MaxChunk().X; x++) {
        const Vector2i position(x, 1);
        if (ChunkPtr chunk = map.IsChunkPresent(position) ? nullptr : Get(position)) map.SetChunk(chunk);
      }
    }
  };
  std::thread streamer(load, true), light(load, false);

  Randomizer random(1);
  std::vector<int> built(kSize);
  for (int step = 1; step <= kSteps; step++) {
    place = random.Next(kSize - 3);
    map.Update();
    for (const ChunkPtr& chunk : map.Chunks()) {
      if (!chunk->IsPlaced()) continue;
      // Each chunk counts what was built in it.
      int& count = built[static_cast<size_t>(chunk->Position().X)];
      ASSERT_EQ(chunk->GetBlock(kPlace).Data(), count % 256) << "in step " << step;
      chunk->SetBlock(BlockData(BlockSet::SPONGE_ID, ++count, 0, 0), kPlace);
    }
    if (step % 20 == 0) store->Save(ChunkStore::Which::NeedsSaving, {});
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  isDone = true;
  streamer.join();
  light.join();
  map.Clear();
  map.Update();
  SaveAll();
  Open();
  for (int x = 0; x < kSize; x++) {
    const ChunkPtr chunk = Get({x, 1});  // none where nobody has been
    EXPECT_EQ(chunk ? chunk->GetBlock(kPlace).Data() : 0, built[static_cast<size_t>(x)] % 256) << x;
  }
}
