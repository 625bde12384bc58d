/*
 * Checks that a save of several chunks and the level takes effect as a whole, whatever stops it.
 * Store writes a journal before it changes the files of the world, and Finish carries out a
 * journal that was left behind. Save and RecordOf derive all contents from the number of the save,
 * so WhatIsThere can tell from the disk alone which save is present, or that two are mixed. The
 * last tests build journals in older forms by hand and let Finish carry them out.
 */
#include "storage/WorldJournal.h"

#include <gtest/gtest.h>
#include <unistd.h>
#include <zlib.h>

#include <filesystem>
#include <fstream>

#include "core/Deflate.h"
#include "core/maths/Randomizer.h"
#include "engine/Errors.h"
#include "storage/Level.h"
#include "storage/RegionFileCache.h"
#include "support/FaultyDisk.h"
#include "support/TemporaryFolder.h"

namespace {

using FaultyDisk::Fault;

// They cannot be packed, so their length decides how many sectors they take.
Bytes RandomBytes(size_t length, int seed) {
  Randomizer random(seed);
  Bytes bytes(length);
  for (std::byte& byte : bytes) byte = static_cast<std::byte>(random.Next(256));
  return bytes;
}

struct WorldJournalTest : testing::Test {
  ~WorldJournalTest() override { FaultyDisk::Expect(0, Fault::None); }

  // Chunks in two regions, of lengths that make records move into the gaps of others.
  static constexpr int kSaves = 3, kChunks = 4;
  // Gives {0, 0}, {40, 0}, {0, 1} and {40, 1}; x 40 is beyond the 32 chunks of the first region.
  static Vector2i PositionOf(int chunk) { return {chunk % 2 * 40, chunk / 2}; }
  Bytes RecordOf(int save, int chunk) const {
    constexpr size_t kLengths[] = {5000, 100, 9000, 5100, 13000, 50};
    // The lengths move on by one with each save: chunk 0 has 100 bytes in save 1, 9000 in save 2
    // and 5100 in save 3. The seeds differ for every save and chunk, so no record passes for
    // another.
    return RandomBytes(kLengths[(save + chunk) % 6] / shrinkage, 10 * save + chunk);
  }
  WorldJournal::Save Save(int number) const {
    WorldJournal::Save save;
    for (int chunk = 0; chunk < kChunks; ++chunk) {
      const Bytes packed = RegionFile::Pack(RecordOf(number, chunk));
      save.chunks.emplace_back(PositionOf(chunk), std::make_shared<const Bytes>(packed));
    }
    Level level;
    level.time = number;
    save.level = level.ToBytes();
    return save;
  }

  // The number of the save that is there, land and level; 0 for none, and -1 for a mixture.
  int WhatIsThere() const {
    const auto level = Level::Load(world / "level.dat");
    const int save = level ? static_cast<int>(level->time) : 0;
    // Opened anew, so that it sees the disk and not what the cache used for saving may still hold.
    RegionFileCache files;
    for (int chunk = 0; chunk < kChunks; ++chunk) {
      const std::optional<Bytes> record = files.Read(world / "region", PositionOf(chunk));
      if (record != (save > 0 ? std::optional(RecordOf(save, chunk)) : std::nullopt)) return -1;
    }
    return save;
  }

  // A journal of the second save, whose first change elsewhere has failed. The first one is in its place.
  Bytes LeaveAJournal() const {
    RegionFileCache files;
    WorldJournal::Store(world, Save(1), files);
    // The first tries fail while the journal itself is made. The first that leaves one has got
    // past that, and its changes to the world are still to be done.
    for (int change = 1; !std::filesystem::exists(journal); ++change) {
      FaultyDisk::Expect(change, Fault::Full);
      EXPECT_THROW(WorldJournal::Store(world, Save(2), files), DiskFullError);
    }
    FaultyDisk::Expect(0, Fault::None);
    return Folders::ReadFile(journal);
  }

  size_t shrinkage = 1;
  TemporaryFolder folder;
  const std::filesystem::path world = folder / "world", journal = world / "journal";
};

}  // namespace

TEST_F(WorldJournalTest, ASaveTakesEffectAsAWholeOrNotAtAll) {
  for (Fault fault : {Fault::Death, Fault::PowerLoss}) {
    bool isDone = false;
    for (int change = 1; !isDone; ++change) {
      for (int seed = 0; seed < (fault == Fault::PowerLoss ? 2 : 1) && !isDone; ++seed) {
        std::filesystem::remove_all(world);
        int progress[2];
        ASSERT_EQ(pipe(progress), 0);
        const pid_t child = fork();
        if (child == 0) {
          FaultyDisk::Expect(change, fault, seed);
          RegionFileCache files;
          for (int save = 1; save <= kSaves; ++save) {
            WorldJournal::Store(world, Save(save), files);
            // Sent only after Store has returned, so every byte the parent counts stands for a
            // save that must not be lost.
            if (write(progress[1], "", 1) != 1) _exit(2);
          }
          // Ends at once, without the destructors of the copied test, which would remove the
          // folder the parent still needs.
          _exit(0);
        }
        // While the parent held this end open, its reading below would never come to an end.
        close(progress[1]);
        int saves = 0;
        for (char byte; read(progress[0], &byte, 1) == 1;) ++saves;
        close(progress[0]);
        isDone = FaultyDisk::HasSurvived(child);

        FaultyDisk::Survives(change % 20, [this] { WorldJournal::Finish(world); });  // it may end again meanwhile
        WorldJournal::Finish(world);
        const int save = WhatIsThere();
        // The child may die when a save has taken effect but its byte is not sent yet: after 1
        // byte, save 1 or save 2 is right. A mixture is -1 and matches neither.
        EXPECT_TRUE(save == saves || save == saves + 1) << save << " after " << saves << " at change " << change;
        EXPECT_FALSE(std::filesystem::exists(world / "journal"));
      }
    }
  }
}

TEST_F(WorldJournalTest, WhatAFullDiskStoppedIsMadeUpForByTheNextSave) {
  RegionFileCache files;
  WorldJournal::Store(world, Save(1), files);
  for (int change = 1, save = 0; save == 0; ++change) {
    FaultyDisk::Expect(change, Fault::Full);
    try {
      // Save 3 and save 2 take turns, so each try differs from what the one before has left
      // waiting.
      WorldJournal::Store(world, Save(2 + change % 2), files);
      save = 2 + change % 2;  // there was room for all of it
    } catch (const DiskFullError&) {
    }
    FaultyDisk::Expect(0, Fault::None);
    WorldJournal::Store(world, {}, files);  // nothing but what waits
    // After a failure any whole save will do, but no mixture. Once there was room, it must be at
    // least the one just stored.
    EXPECT_GT(WhatIsThere(), save == 0 ? 0 : save - 1) << change;
  }
  WorldJournal::Store(world, Save(4), files);
  EXPECT_EQ(WhatIsThere(), 4);
}

TEST_F(WorldJournalTest, ADamagedJournalCostsItsSaveAndNoMore) {
  // Has to be set before the journal is made, and keeps it short, as each of its bytes costs two
  // rounds. The 50 bytes of chunk 3 in save 2 become 0, so an empty record is tried too.
  shrinkage = 100;
  const Bytes whole = LeaveAJournal();
  int replayed = 0;
  const auto finish = [&](const Bytes& damaged, const std::string& damage) {
    std::ofstream(journal, std::ios::binary).write(reinterpret_cast<const char*>(damaged.data()), std::ssize(damaged));
    WorldJournal::Finish(world);
    const int save = WhatIsThere();
    ASSERT_TRUE(save == 1 || save == 2) << damage;
    EXPECT_FALSE(std::filesystem::exists(journal)) << damage;
    if (save == 1) return;
    ++replayed;  // nothing that counts was damaged
    RegionFileCache files;
    // The journal was carried out, so save 1 is put back for the next round to start from.
    WorldJournal::Store(world, Save(1), files);
  };
  // An ASSERT in the lambda leaves only the lambda, so the loop has to ask for itself whether to
  // go on.
  for (size_t at = 0; at < whole.size() && !HasFatalFailure(); ++at) {
    Bytes damaged = whole;
    // The bit moves on with the byte: bit 0 of byte 0, bit 1 of byte 1, and bit 0 again of byte 8.
    damaged[at] ^= std::byte(1 << at % 8);
    finish(damaged, "a bit of byte " + std::to_string(at));
    finish(Bytes(whole.begin(), whole.begin() + std::ptrdiff_t(at)), "cut to " + std::to_string(at));
  }
  EXPECT_LT(replayed, 10);
  finish(RandomBytes(300, 1), "noise");
  finish(whole, "none");
  EXPECT_GT(replayed, 0);
}

TEST_F(WorldJournalTest, MakesNothingWhereThereIsNoWorld) {
  WorldJournal::Finish(world);
  EXPECT_FALSE(std::filesystem::exists(world));
}

// ---- Journals of older builds ----

TEST_F(WorldJournalTest, FinishesAJournalWithoutChecksum) {
  const Bytes packed = LeaveAJournal();
  // Unpacking takes off the wrapping that has the checksum. The packed size is enough as a limit,
  // as most of the content are records that do not shrink.
  Folders::ReplaceFile(journal, Deflate::Unpack(packed, packed.size()));
  WorldJournal::Finish(world);
  EXPECT_EQ(WhatIsThere(), 2);
  EXPECT_FALSE(std::filesystem::exists(journal));
}

// Still older ones had one for each region file.

namespace {

void Put(Bytes& bytes, size_t place, uint32_t value) {
  for (size_t i = 0; i < 4; ++i) bytes[place + i] = static_cast<std::byte>(value >> (24 - 8 * i));
}

// Adds a record for an entry, with its checksum, and returns that for the next.
uint32_t AddChange(Bytes& journal, uint32_t checksum, uint32_t entry, const Bytes& record) {
  const Bytes packed = RegionFile::Pack(record);
  Bytes change(25);
  Put(change, 4, entry);
  Put(change, 8, 0x201);
  // Counts the length field, the byte for the kind and the packed data, 4 + 1 + packed. The next
  // number leaves out its own 4 bytes.
  Put(change, 16, static_cast<uint32_t>(packed.size() + 5));
  Put(change, 20, static_cast<uint32_t>(packed.size() + 1));
  change[24] = std::byte{2};
  change.insert(change.end(), packed.begin(), packed.end());
  // Covers everything behind the checksum itself and starts from that of the change before, so a
  // change is valid only right after its predecessor.
  checksum = static_cast<uint32_t>(
      crc32(checksum, reinterpret_cast<const Bytef*>(change.data()) + 4, static_cast<uInt>(change.size() - 4)));
  Put(change, 0, checksum);
  journal.insert(journal.end(), change.begin(), change.end());
  return checksum;
}

}  // namespace

TEST_F(WorldJournalTest, FinishesTheJournalsOfRegionFiles) {
  const std::filesystem::path region = world / "region";
  RegionFileCache().Write(region, {-32, 0}, RandomBytes(10, 1));
  RegionFileCache().Write(region, {-31, 0}, RandomBytes(20, 2));
  Bytes journal;
  uint32_t checksum = AddChange(journal, 0, 0, RandomBytes(30, 3));
  checksum = AddChange(journal, checksum, 2, RandomBytes(40, 4));
  // Entry 0 comes a second time, and the later record must win. In region -1 the entries 0, 1 and
  // 2 are the chunks at x -32, -31 and -30.
  checksum = AddChange(journal, checksum, 0, RandomBytes(5000, 5));
  // Its checksum starts from 0 and not from the one before, so the journal ends ahead of it and
  // chunk {-31, 0} keeps its 20 bytes.
  AddChange(journal, 0, 1, RandomBytes(50, 6));  // the rest of an older journal
  Folders::ReplaceFile(region / "r.-1.0.mcr.journal", journal);

  FaultyDisk::Expect(1, Fault::Full);
  // The failure must leave the journal in place, since the second call has nothing else to work
  // from.
  EXPECT_THROW(WorldJournal::Finish(world), IoError);
  FaultyDisk::Expect(0, Fault::None);
  WorldJournal::Finish(world);
  RegionFileCache files;
  EXPECT_EQ(files.Read(region, {-32, 0}), RandomBytes(5000, 5));
  EXPECT_EQ(files.Read(region, {-31, 0}), RandomBytes(20, 2));
  EXPECT_EQ(files.Read(region, {-30, 0}), RandomBytes(40, 4));
  EXPECT_FALSE(std::filesystem::exists(region / "r.-1.0.mcr.journal"));
}
