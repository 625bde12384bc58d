/*
 * Checks that converting an old world ends with either the whole new one or the old one byte for
 * byte. MakeOld builds a world and remembers its files; after a conversion, whether finished,
 * cancelled, failed or killed, ExpectOld or ExpectConverted compares what is on disk. A conversion
 * keeps the old world beside the new one under a name ending in _temp, and both carry a file named
 * converting. Listing the worlds is part of the recovery, as it brings back the backup of a
 * conversion that was cut short.
 */
#include "storage/old/WorldConverter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <thread>

#include "engine/Completions.h"
#include "storage/ChunkRecord.h"
#include "storage/old/WorldBackup.h"
#include "support/FaultyDisk.h"
#include "support/OldWorld.h"
#include "support/TemporaryFolder.h"
#include "support/WaitFor.h"

namespace fs = std::filesystem;
using FaultyDisk::Fault;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

using Files = std::map<std::string, Bytes>;

Files FilesIn(const fs::path& folder) {
  Files files;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) files[entry.path().lexically_relative(folder)] = Folders::ReadFile(entry.path());
  }
  return files;
}

// More than a look: a world whose conversion was killed is put back by this call, so the tests
// list before they compare files.
std::vector<std::string> ListedWorlds() {
  std::vector<std::string> names;
  for (const SavedGame& game : GetSavedGames()) names.push_back(game.GameName());
  return names;
}

ConvertMapState Convert(const fs::path& world) {
  return ConvertWorld(world, [](int) {});
}

// The first line there, rchar, counts the bytes that read calls have returned, from the disk or
// from its cache.
uint64_t BytesReadSoFar() {
  std::string name;
  uint64_t count = 0;
  std::ifstream("/proc/self/io") >> name >> count;
  return count;
}

struct WorldConverterTest : testing::Test {
  ~WorldConverterTest() override { FaultyDisk::Expect(0, Fault::None); }

  SavedGame MakeOld(int chunks = 4) {
    fs::remove_all(world);
    fs::remove_all(backup);
    const SavedGame game = OldWorld::Make(world, chunks);
    std::ofstream(game.Screenshot()) << "a picture";
    // Taken last, so that the picture is among the files to be found again.
    oldFiles = FilesIn(world);
    return game;
  }

  void ExpectOld(const std::string& when = "") const {
    Files files = FilesIn(world);
    // A conversion that failed may leave its mark behind, which is no part of the old world.
    std::erase_if(files, [](const auto& file) { return file.first.starts_with("converting"); });
    EXPECT_TRUE(files == oldFiles) << when;
    EXPECT_FALSE(fs::exists(backup)) << when;
  }

  void ExpectConverted(const std::string& when = "", int chunks = 4) const {
    const SavedGame game(world, "");
    EXPECT_FALSE(game.NeedsConverting()) << when;
    EXPECT_EQ(Level::Load(game.LevelFile()).value().player.health, 15) << when;
    EXPECT_EQ(Folders::ReadFile(game.Screenshot()), oldFiles.at("screen.png")) << when;
    RegionFileCache files;
    for (Vector2i position : OldWorld::PositionsOf(chunks)) {
      const ChunkPtr chunk = ChunkRecord::Load(position, files.Read(game.RegionDirectory(), position).value(), 0);
      EXPECT_EQ(chunk->GetBlock(0, OldWorld::kFloor - 1, 0).Id(), BlockSet::GOLD_BLOCK_ID) << when;
      EXPECT_TRUE(chunk->LightCalculated) << when;
      EXPECT_EQ(chunk->EntityRecords().size(), position == Vector2i(0, 0) ? 2u : 0u) << when;
      EXPECT_EQ(chunk->TileEntities()->size(), position == Vector2i(0, 0) ? 3u : 0u) << when;
    }
  }

  TemporaryFolder folder;
  const fs::path world = folder / "Saved/Survival/Farm", backup = folder / "Saved/Survival/Farm_temp";
  Files oldFiles;
};

}  // namespace

TEST_F(WorldConverterTest, ConvertsInTheBackgroundAndKeepsABackupUntilTheWorldHasOpened) {
  const SavedGame game = MakeOld(34);
  EXPECT_TRUE(game.NeedsConverting());
  std::vector<int> progress;
  std::optional<ConvertMapState> result;
  {
    WorldConverter converter;
    const Subscription moved = converter.ProgressChanged.Subscribe([&](int now) { progress.push_back(now); });
    const Subscription finished = converter.Finished.Subscribe([&](ConvertMapState state) { result = state; });
    converter.Start(game);
    ASSERT_TRUE(WaitFor([&] { return result.has_value(); }));
  }
  EXPECT_EQ(result, ConvertMapState::Ok);
  ASSERT_EQ(progress.size(), 34u);
  // The chunks make up 85 percent, and each step is rounded down: 1 * 85 / 34 is 2, then 5, then
  // 7, and the last of the 34 gives 85.
  EXPECT_THAT((std::array{progress[0], progress[1], progress[2], progress[33]}), ElementsAre(2, 5, 7, 85));
  ExpectConverted("", 34);
  EXPECT_THAT(ListedWorlds(), ElementsAre("Farm"));
  // The failed second attempt must not touch the backup either, which is compared next.
  EXPECT_EQ(Convert(world), ConvertMapState::Error) << "never twice";

  Files kept = FilesIn(backup);
  EXPECT_EQ(kept.erase("converting"), 1u);
  EXPECT_TRUE(kept == oldFiles);
  game.DeleteBackup();
  EXPECT_FALSE(fs::exists(backup));
  EXPECT_FALSE(fs::exists(world / "converting"));
  ExpectConverted("", 34);
}

TEST_F(WorldConverterTest, CancelledItLeavesTheOldWorldAndSaysNoMore) {
  const SavedGame game = MakeOld(30);
  // Cancelled at once, with the first files of the new world there, and with its level there. The
  // backup is asked for as well, since the old world has a level of its own.
  const std::function<bool()> moments[] = {
      [] { return true; }, [&] { return fs::exists(world / "region/r.-1.0.mcr") && fs::exists(backup); },
      [&] { return fs::exists(backup) && fs::exists(game.LevelFile()); }};
  for (const auto& hasCome : moments) {
    WorldConverter converter;
    const Subscription moved = converter.ProgressChanged.Subscribe([](int) { ADD_FAILURE(); });
    const Subscription finished = converter.Finished.Subscribe([](ConvertMapState) { ADD_FAILURE(); });
    converter.Start(game);
    // This only sleeps and delivers nothing, for a minute at least if the moment does not come.
    // Whatever the converter has to say is still waiting when it is cancelled.
    for (int i = 0; i < 60'000 && !hasCome(); i++) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    converter.Cancel();
    // Would bring any call that is still waiting, and the subscriptions above would fail the test.
    Completions::Deliver();
    ExpectOld();
  }
  EXPECT_EQ(Convert(world), ConvertMapState::Ok);
}

TEST_F(WorldConverterTest, ADamagedWorldIsBackAtOnce) {
  const std::function<void(const SavedGame&)> damages[] = {
      [](const SavedGame& game) { OldWorld::Damage(game, 4); },
      [](const SavedGame& game) { fs::remove(game.SavedChunks()); },
      [](const SavedGame& game) { std::ofstream(game.SavedChunks()) << "no list"; },
      [](const SavedGame& game) {
        // A list in good form that does not match the four chunks of the world.
        OldWorld::WriteSavedChunks(game.SavedChunks(), {{0, 0}, {5, 5}});
      },
      [](const SavedGame& game) { fs::remove(game.RegionDirectory() / "r.0.0.mcr"); },
      [](const SavedGame& game) { fs::resize_file(game.RegionDirectory() / "r.0.0.mcr", 8200); },
      [](const SavedGame& game) { std::ofstream(game.LevelFile()) << "no level"; },
  };
  for (const auto& damage : damages) {
    damage(MakeOld());
    // What has to come back is the damaged world just as it was, so the files are taken again
    // after the damage.
    oldFiles = FilesIn(world);
    EXPECT_EQ(Convert(world), ConvertMapState::Error) << &damage - damages;
    ExpectOld(std::to_string(&damage - damages));
  }
}

TEST_F(WorldConverterTest, AFullDiskAtAnyWriteCostsNothing) {
  MakeOld();
  int change = 1;
  for (;; change++) {
    FaultyDisk::Expect(change, Fault::Full);
    const ConvertMapState state = Convert(world);
    // Must come before the checks, as putting the old world back changes the disk too.
    FaultyDisk::Expect(0, Fault::None);
    if (state == ConvertMapState::Ok) break;
    const std::string when = "at change " + std::to_string(change);
    ASSERT_EQ(state, ConvertMapState::DiskFull) << when;
    // After odd changes the listing puts the world back first. After even ones the next conversion
    // has to cope with the remains by itself.
    if (change % 2 == 0) continue;  // straight into the next conversion
    EXPECT_THAT(ListedWorlds(), ElementsAre("Farm")) << when;
    ExpectOld(when);
  }
  // The loop would also end if no fault were ever met, and would then have shown nothing.
  EXPECT_GT(change, 40);
  ExpectConverted();
}

TEST_F(WorldConverterTest, KilledAtAnyWriteItIsTheOldWorldOrTheNew) {
  MakeOld();
  int change = 1;
  for (; !FaultyDisk::Survives(change, [&] { Convert(world); }); change++) {
    const std::string when = "at change " + std::to_string(change);
    FaultyDisk::Survives(1, [] { GetSavedGames(); });  // killed again, while the backup comes back
    ASSERT_THAT(ListedWorlds(), ElementsAre("Farm")) << when;
    if (SavedGame(world, "").NeedsConverting()) {
      ExpectOld(when);
    } else {
      ExpectConverted(when);
      // A world that is converted cannot be converted again, so the next round needs an old one.
      // An old world that came back is used as it is.
      MakeOld();
    }
  }
  EXPECT_GT(change, 40);
  ExpectConverted();
}

TEST_F(WorldConverterTest, LeavesAWorldWithTheNameOfItsBackupAlone) {
  const SavedGame game = MakeOld();
  OldWorld::Make(backup, 4);
  const Files other = FilesIn(backup);
  // The folder for the backup is taken by a world without a mark, so the conversion stops before
  // it changes anything.
  EXPECT_EQ(Convert(world), ConvertMapState::Error);
  game.DeleteBackup();
  EXPECT_THAT(ListedWorlds(), UnorderedElementsAre("Farm", "Farm_temp"));
  EXPECT_TRUE(FilesIn(world) == oldFiles);
  EXPECT_TRUE(FilesIn(backup) == other);

  ASSERT_EQ(Convert(backup), ConvertMapState::Ok);  // now it is marked, but as itself
  game.DeleteBackup();
  EXPECT_THAT(ListedWorlds(), UnorderedElementsAre("Farm", "Farm_temp"));
  EXPECT_TRUE(FilesIn(world) == oldFiles);
}

TEST_F(WorldConverterTest, ADeletedWorldDoesNotComeBackFromItsBackup) {
  SavedGame game = MakeOld();
  ASSERT_EQ(Convert(world), ConvertMapState::Ok);
  // The backup is still there at this point, and the listing must not take it for one that has to
  // be put back.
  game.Delete();
  EXPECT_THAT(ListedWorlds(), ElementsAre());
}

TEST_F(WorldConverterTest, MemoryStaysLevelAndEachFileIsReadOnce) {
  // Bytes in use in the heap, and those of large blocks that malloc has mapped on their own.
  const auto heap = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
  // The 8 MiB are alive while the heap is asked. If they do not show, another allocator is at work
  // and the numbers below would mean nothing.
  if (const Bytes probe(8 << 20); heap() < probe.size()) GTEST_SKIP() << "a sanitizer keeps the heap";
  OldWorld::Make(world, 5000);
  uint64_t size = 0;
  for (const auto& entry : fs::directory_iterator(world / "region")) size += entry.file_size();
  size_t early = 0, most = 0;
  const uint64_t readBefore = BytesReadSoFar();
  const ConvertMapState state = ConvertWorld(world, [&](int progress) {
    most = std::max(most, heap());
    // The most that was in use up to 20 percent. From there on it may grow by less than 1 MiB,
    // though most of the 5000 chunks are still to come.
    if (progress <= 20) early = most;
  });
  EXPECT_EQ(state, ConvertMapState::Ok);
  EXPECT_GT(early, 0u);
  EXPECT_LT(most, early + (1 << 20));
  // At least a byte for each chunk, which shows that the count works, but less than the region
  // files together, so they cannot have been read over again.
  EXPECT_THAT(BytesReadSoFar() - readBefore, testing::AllOf(testing::Gt(5000u), testing::Lt(size)));
}
