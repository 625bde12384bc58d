/*
 * Checks how chunk records lie in a region file, through RegionFile's own methods and through the
 * raw bytes on disk. As the expected bytes show, the file consists of 4096 byte sectors: two
 * tables of four byte numbers, then the records. An entry of the first table has the first sector
 * above its lowest byte and the count of sectors in that byte. The tests write with RegionFile and
 * look at the disk, or forge the disk and open it anew. The faults of the disk and of memory hold
 * for the whole process, so they have to be taken back.
 */
#include "storage/RegionFile.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <zlib.h>

#include <algorithm>
#include <new>
#include <thread>

#include "core/Deflate.h"
#include "core/maths/Randomizer.h"
#include "engine/Errors.h"
#include "support/FaultyDisk.h"
#include "support/TemporaryFolder.h"

namespace {

using FaultyDisk::Fault;

// They cannot be packed, so their length decides how many sectors they take.
Bytes RandomBytes(size_t length, int seed = 1) {
  Randomizer random(seed);
  Bytes bytes(length);
  for (std::byte& byte : bytes) byte = static_cast<std::byte>(random.Next(256));
  return bytes;
}

// The highest byte comes first: 00 00 02 02 gives 0x202. The caller sees to it that four bytes are
// there.
uint32_t Number(const Bytes& file, size_t place) {
  uint32_t value = 0;
  for (size_t i = 0; i < 4; ++i) value = value << 8 | std::to_integer<uint32_t>(file[place + i]);
  return value;
}
void PutNumber(Bytes& file, size_t place, uint32_t value) {
  for (size_t i = 0; i < 4; ++i) file[place + i] = static_cast<std::byte>(value >> (24 - 8 * i));
}

// Whether unpacking finds no memory.
bool isMemoryFull = false;

struct RegionFileTest : testing::Test {
  // A test that stops at a failed assertion would otherwise leave its fault to the next one.
  ~RegionFileTest() override { FaultyDisk::Expect(0, Fault::None); }

  // Takes coordinates within the region, 0 to 31, so {1, 0} is at byte 4 and {0, 1} at byte 128.
  // It reads the disk and not what an open RegionFile remembers.
  uint32_t Entry(Vector2i chunk) const { return Number(Folders::ReadFile(path), 4 * (chunk.X + 32 * chunk.Z)); }
  void Change(size_t place, uint32_t value) const {
    Bytes content = Folders::ReadFile(path);
    PutNumber(content, place, value);
    Folders::ReplaceFile(path, content);
  }

  TemporaryFolder folder;
  std::filesystem::path path = folder / "r.0.0.mcr";
};

}  // namespace

// In place of zlib's own.
extern "C" int inflateInit2_(z_streamp stream, int windowBits, const char* version, int size) {
  // RTLD_NEXT finds the definition after this one, which is zlib's; a plain call by name would
  // come back here without end.
  static const auto original = reinterpret_cast<decltype(&inflateInit2_)>(dlsym(RTLD_NEXT, "inflateInit2_"));
  return isMemoryFull ? Z_MEM_ERROR : original(stream, windowBits, version, size);
}

TEST_F(RegionFileTest, IsNamedAfterTheChunksItHolds) {
  // Regions are 32 chunks wide and the division rounds down: -33 is in region -2, where one that
  // cuts off would give -1.
  for (auto [chunk, name] :
       {std::pair(Vector2i(-1, 0), "r.-1.0.mcr"), {{32, 33}, "r.1.1.mcr"}, {{31, -33}, "r.0.-2.mcr"}}) {
    EXPECT_EQ(RegionFile::GetFileName(RegionFile::GetFileCoords(chunk)), name);
  }
}

TEST_F(RegionFileTest, BeginsWithTwoEmptyTables) {
  EXPECT_EQ(RegionFile(path).Read({0, 0}), std::nullopt);
  EXPECT_EQ(Folders::ReadFile(path), Bytes(8192));
}

TEST_F(RegionFileTest, KeepsRecordsInTheirFormat) {
  const Bytes record = RandomBytes(5000);
  const time_t start = time(nullptr);
  RegionFile(path).Write({-1, 65}, record);  // x 31, z 1
  const Bytes file = Folders::ReadFile(path);
  ASSERT_EQ(file.size(), 4 * 4096u);
  // Sector 2, for 2 sectors, as 5000 bytes that cannot be packed need more than 4096.
  EXPECT_EQ(Number(file, 4 * (31 + 32)), 0x202u);
  const time_t written = Number(file, 4096 + 4 * (31 + 32));
  EXPECT_GE(written, start);
  EXPECT_LE(written, time(nullptr) + 1);  // that clock may lag by a tick
  // The length counts the byte after it, which tells the kind of packing, so the packed bytes are
  // one fewer and begin 5 bytes into the sector.
  const uint32_t length = Number(file, 2 * 4096);
  EXPECT_EQ(file[2 * 4096 + 4], std::byte{2});
  EXPECT_EQ(Deflate::Unpack(std::span(file).subspan(2 * 4096 + 5, length - 1), 10000), record);

  EXPECT_EQ(RegionFile(path).Read({-1, 65}), record);
}

TEST_F(RegionFileTest, ReusesTheSectorsOfRecordsThatMoved) {
  RegionFile file(path);
  // A record that needs as many sectors as before stays, like the 6000 bytes after 5000. Otherwise
  // it goes to the first gap that is large enough, its own sectors not counted: 9000 bytes go to
  // sector 5, behind the record in 4, and free 2 and 3 for the two small ones. The last write
  // takes sector 4, which {1, 0} left when it moved to 8.
  for (auto [chunk, length, entry] : std::vector<std::tuple<Vector2i, int, uint32_t>>{{{0, 0}, 5000, 0x202},
                                                                                      {{1, 0}, 100, 0x401},
                                                                                      {{0, 0}, 6000, 0x202},
                                                                                      {{0, 0}, 9000, 0x503},
                                                                                      {{2, 0}, 1, 0x201},
                                                                                      {{3, 0}, 1, 0x301},
                                                                                      {{1, 0}, 5000, 0x802},
                                                                                      {{0, 0}, 1, 0x401}}) {
    file.Write(chunk, RandomBytes(length));
    EXPECT_EQ(file.Read(chunk), RandomBytes(length));
    file.Flush();
    EXPECT_EQ(Entry(chunk), entry);
    EXPECT_EQ(file.Read(chunk), RandomBytes(length));
  }
}

TEST_F(RegionFileTest, TakesOneSectorMoreWhenTheLastIsFull) {
  RegionFile file(path);
  // With the 5 bytes before the packed data these are 4095 and 4096 bytes. The count is that
  // divided by 4096, plus 1, so a sector filled to its last byte is followed by another.
  for (auto [packed, sectors] : {std::pair(4090u, 1u), {4091u, 2u}}) {
    size_t length = 4000;
    while (Deflate::ToZlib(RandomBytes(length), 9).size() < packed) ++length;
    file.Write({0, 0}, RandomBytes(length));
    file.Flush();
    EXPECT_EQ(Entry({0, 0}) & 255, sectors);
  }
}

TEST_F(RegionFileTest, KeepsTheOldRecordWhenTheNewOneHasNoRoom) {
  RegionFile file(path);
  file.Write({0, 0}, RandomBytes(10));
  // The length is 255 * 4096. The bytes before the data make that 256 sectors, one more than the
  // lowest byte of an entry can count.
  EXPECT_THROW(file.Write({0, 0}, RandomBytes(1044480)), IoError);
  EXPECT_EQ(file.Read({0, 0}), RandomBytes(10));
}

TEST_F(RegionFileTest, TellsTheSizeOfAFiniteWorldAsItWasOpened) {
  {
    RegionFile file(path);
    file.Write({1, 1}, RandomBytes(10));
    // Still the size from the opening, when the file was empty.
    EXPECT_EQ(file.MaxChunkSize(), Vector2i(0, 0));
  }
  EXPECT_EQ(RegionFile(path).MaxChunkSize(), Vector2i(1, 1));
}

TEST_F(RegionFileTest, ReadsGzipToo) {
  const Bytes record = RandomBytes(100), packed = Deflate::ToGzip(record);
  Bytes content(3 * 4096);
  PutNumber(content, 0, 0x201);
  PutNumber(content, 2 * 4096, static_cast<uint32_t>(packed.size() + 1));
  content[2 * 4096 + 4] = std::byte{1};
  std::copy(packed.begin(), packed.end(), content.begin() + 2 * 4096 + 5);
  Folders::ReplaceFile(path, content);
  EXPECT_EQ(RegionFile(path).Read({0, 0}), record);
}

TEST_F(RegionFileTest, DropsDamagedEntriesAndKeepsTheOthers) {
  const Bytes good = RandomBytes(5000, 7);
  // The file has 4 sectors, with the good record in 2 and 3. In turn these entries touch the
  // second table, touch the first, have no sectors, begin past the end and run past the end. The
  // last two lie far beyond it and have the highest bit set, so they would be negative as signed
  // numbers.
  for (uint32_t entry : {0x102u, 0x001u, 0x200u, 0x501u, 0x2FFu, 0xFFFFFFFFu, 0x80000001u}) {
    std::filesystem::remove(path);
    RegionFile(path).Write({1, 0}, good);
    Change(0, entry);
    RegionFile file(path);
    EXPECT_EQ(file.Read({0, 0}), std::nullopt) << std::hex << entry;
    file.Write({0, 0}, RandomBytes(9000));
    file.Flush();
    EXPECT_EQ(file.Read({0, 0}), RandomBytes(9000)) << std::hex << entry;
    EXPECT_EQ(file.Read({1, 0}), good) << std::hex << entry;
  }
}

TEST_F(RegionFileTest, AnEntryBeyondTheEndDoesNotGetTheRecordThatComesToLieThere) {
  RegionFile(path).Write({0, 0}, RandomBytes(10));
  // Only the tables are left, and the entry of {0, 0} still names sector 2, where the next record
  // goes. If it were kept, {0, 0} would get the record of {1, 0}.
  std::filesystem::resize_file(path, 2 * 4096);
  RegionFile(path).Write({1, 0}, RandomBytes(20));
  RegionFile file(path);
  EXPECT_EQ(file.Read({0, 0}), std::nullopt);
  EXPECT_EQ(file.Read({1, 0}), RandomBytes(20));
}

// What passes for damaged is made anew, and written over.
TEST_F(RegionFileTest, DoesNotTakeWantOfMemoryForDamage) {
  RegionFile file(path);
  file.Write({0, 0}, RandomBytes(100));
  isMemoryFull = true;
  EXPECT_THROW(file.Read({0, 0}), std::bad_alloc);
  isMemoryFull = false;
  EXPECT_EQ(file.Read({0, 0}), RandomBytes(100));
}

TEST_F(RegionFileTest, UnpacksARecordThatAllEntriesClaimNoMoreThanTwice) {
  RegionFile(path).Write({0, 0}, RandomBytes(5000));
  Bytes forged = Folders::ReadFile(path);
  for (size_t entry = 0; entry < 1024; ++entry) PutNumber(forged, 4 * entry, 0x202);
  Folders::ReplaceFile(path, forged);
  RegionFile file(path), readOnly(path, RegionFile::ReadOnly());
  for (RegionFile* each : {&file, &readOnly}) {
    int records = 0;
    for (int chunk = 0; chunk < 1024; ++chunk) records += each->Read({chunk % 32, chunk / 32}).has_value();
    EXPECT_EQ(records, 2);
  }
}

// Two records that claim the same sectors: one of them is right, and writing the other must not spoil it.
TEST_F(RegionFileTest, MovesARecordAwayFromSectorsThatAnotherClaims) {
  const Bytes good = RandomBytes(5000, 7);
  RegionFile(path).Write({1, 0}, good);
  Change(0, 0x202);
  RegionFile file(path);
  // It would fit into the two sectors of its entry, but {1, 0} claims them too. The record of one
  // sector written next would land there if the move had wrongly freed them.
  file.Write({0, 0}, RandomBytes(5000));
  file.Write({2, 0}, RandomBytes(1));
  file.Flush();
  EXPECT_EQ(file.Read({0, 0}), RandomBytes(5000));
  EXPECT_EQ(file.Read({1, 0}), good);
}

TEST_F(RegionFileTest, SurvivesFilesOfAnyContent) {
  RegionFile(path).Write({5, 5}, RandomBytes(20000));
  const Bytes original = Folders::ReadFile(path);
  // The seed is fixed, so a failing round can be repeated. Odd rounds change only the tables, even
  // ones the whole file, and every fifth is also cut.
  Randomizer random(1);
  for (int i = 0; i < 400; ++i) {
    Bytes content = original;
    for (int changes = random.Next(1, 200); changes > 0; --changes) {
      const int end = i % 2 ? 8192 : static_cast<int>(content.size());
      content[random.Next(end)] = static_cast<std::byte>(random.Next(256));
    }
    if (i % 5 == 0) content.resize(random.Next(static_cast<int>(content.size())));
    Folders::ReplaceFile(path, content);

    RegionFile file(path);
    for (int chunk = 0; chunk < 1024; ++chunk) file.Read({chunk % 32, chunk / 32});
    const Vector2i chunk(random.Next(32), random.Next(32));
    file.Write(chunk, RandomBytes(6000));
    file.Flush();
    ASSERT_EQ(file.Read(chunk), RandomBytes(6000));
  }
}

TEST_F(RegionFileTest, GoesOnWhenAFullDiskHasRoomAgain) {
  RegionFile file(path);
  file.Write({0, 0}, RandomBytes(5000, 1));
  file.Flush();

  FaultyDisk::Expect(1, Fault::Full);
  EXPECT_THROW(file.Write({0, 0}, RandomBytes(9000, 2)), DiskFullError);
  EXPECT_EQ(file.Read({0, 0}), RandomBytes(5000, 1));

  FaultyDisk::Expect(0, Fault::None);
  file.Write({0, 0}, RandomBytes(9000, 3));
  // Sectors 2 and 3 hold the old record until the new one is written, so that begins at 4. The
  // failed attempt has used up no sectors, or the number would be higher.
  EXPECT_EQ(Entry({0, 0}), 0x403u);
  EXPECT_EQ(file.Read({0, 0}), RandomBytes(9000, 3));
}

TEST_F(RegionFileTest, ReadsWhatItCannotWriteAndWritesOnceItCan) {
  RegionFile(path).Write({0, 0}, RandomBytes(5000));
  FaultyDisk::Expect(0, Fault::Protected);
  RegionFile file(path), missing(folder / "r.1.0.mcr");
  EXPECT_EQ(file.Read({0, 0}), RandomBytes(5000));
  EXPECT_EQ(missing.Read({32, 0}), std::nullopt);
  EXPECT_THROW(file.Write({1, 0}, RandomBytes(10)), IoError);
  EXPECT_THROW(missing.Write({32, 0}, RandomBytes(10)), IoError);

  FaultyDisk::Expect(0, Fault::None);
  for (RegionFile* each : {&file, &missing}) {
    each->Write({1, 0}, RandomBytes(10));
    each->Flush();
    EXPECT_EQ(each->Read({1, 0}), RandomBytes(10));
  }
  EXPECT_EQ(file.Read({0, 0}), RandomBytes(5000));
}

TEST_F(RegionFileTest, IsForManyThreads) {
  RegionFile file(path);
  std::vector<std::thread> threads;
  for (int thread = 0; thread < 4; ++thread) {
    threads.emplace_back([&file, thread] {
      for (int i = 0; i < 40; ++i) {
        // Each thread has chunks of its own, by x, while all share the sectors. Lengths repeat
        // after 9 rounds and chunks after 8, so the chunk at z 0 gets 100 bytes, then 8076, and
        // its count of sectors changes.
        const Bytes record = RandomBytes(100 + 997 * (i % 9), thread);
        file.Write({thread, i % 8}, record);
        if (i % 10 == 0) file.Flush();
        EXPECT_EQ(file.Read({thread, i % 8}), record);
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
}
