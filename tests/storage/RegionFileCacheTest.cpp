/*
 * Checks that the cache of open region files limits how many it holds, keeps equal positions in
 * different folders apart and stands use by several threads. Records filled with a number are
 * written and read back, so a mix-up shows. Open files are counted through /proc, which ties that
 * test to Linux.
 */
#include "storage/RegionFileCache.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "support/TemporaryFolder.h"

namespace {

Bytes Record(int number) {
  return Bytes(100, static_cast<std::byte>(number));
}

}  // namespace

TEST(RegionFileCache, KeepsFiveFilesOpenAndClosesThemForTheSixth) {
  TemporaryFolder folder;
  const std::filesystem::path region = folder / "world/region";
  const auto countOpenFiles = [&] {
    int files = 0;
    for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) {
      std::error_code ignored;  // it may be closed by now
      files += std::filesystem::read_symlink(entry, ignored).parent_path() == region;
    }
    return files;
  };
  RegionFileCache cache;
  // Regions are 32 chunks wide, so each x has its own file. Using 0 again opens nothing; the sixth
  // file, 5, closes the other five, leaving 1, and 0 must then be reopened.
  for (auto [x, open] : {std::pair(0, 1), {1, 2}, {2, 3}, {3, 4}, {4, 5}, {0, 5}, {5, 1}, {0, 2}}) {
    cache.Write(region, {32 * x, -1}, Record(x));
    EXPECT_EQ(countOpenFiles(), open) << x;
  }
  for (int x = 0; x < 6; ++x) EXPECT_EQ(cache.Read(region, {32 * x, -1}), Record(x));
  cache.Clear();
  EXPECT_EQ(countOpenFiles(), 0);
}

TEST(RegionFileCache, TellsWorldsApart) {
  TemporaryFolder folder;
  RegionFileCache cache;
  cache.Write(folder / "a", {1, 1}, Record(1));
  cache.Write(folder / "b", {2, 2}, Record(2));
  EXPECT_EQ(cache.Read(folder / "b", {1, 1}), std::nullopt);
  EXPECT_EQ(cache.Read(folder / "b", {2, 2}), Record(2));
}

// Files are closed while others read and write.
TEST(RegionFileCache, IsForManyThreads) {
  TemporaryFolder folder;
  RegionFileCache cache;
  std::vector<std::thread> threads;
  for (int thread = 0; thread < 4; ++thread) {
    threads.emplace_back([&, thread] {
      for (int i = 0; i < 60; ++i) {
        // Cycles through seven regions, more than the cache holds, so files keep closing. The
        // thread number as z keeps threads off each other's records.
        const Vector2i chunk(32 * (i * 5 % 7), thread);
        cache.Write(folder.Path(), chunk, Record(i));
        if (i % 9 == 0) cache.Flush();
        EXPECT_EQ(cache.Read(folder.Path(), chunk), Record(i));
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
}
