/*
 * Finds the region file of a chunk, opens it if needed, and runs the action on it. The shared lock
 * lets several threads use open files at once, while opening and closing take the mutex alone.
 */
#include "storage/RegionFileCache.h"

#include <exception>
#include <mutex>

namespace {

constexpr size_t kMostFiles = 5;

}  // namespace

template <typename Action>
auto RegionFileCache::Use(const std::filesystem::path& folder, Vector2i chunk, Action action) {
  const std::filesystem::path path = folder / RegionFile::GetFileName(RegionFile::GetFileCoords(chunk));
  // After opening, the loop starts over to take the shared lock, because another thread may have
  // emptied the cache in between.
  for (;;) {
    {
      std::shared_lock using_(_mutex);
      if (_regionsCache.ContainsKey(path)) return action(*_regionsCache[path]);
    }
    std::lock_guard opening(_mutex);
    // Another thread may have opened this file during the wait, and there must not be two for one
    // path.
    if (_regionsCache.ContainsKey(path)) continue;
    if (_regionsCache.Count() == kMostFiles) {
      // If it throws, all files stay in the cache and can be flushed again.
      FlushAll();  // throws: nobody could tell later that something is missing
      _regionsCache.Clear();
    }
    std::error_code ignored;  // the file tells what is wrong
    std::filesystem::create_directories(folder, ignored);
    _regionsCache.AddFirst(path, std::make_unique<RegionFile>(path));
  }
}

std::optional<Bytes> RegionFileCache::Read(const std::filesystem::path& folder, Vector2i chunk) {
  return Use(folder, chunk, [&](RegionFile& file) { return file.Read(chunk); });
}

void RegionFileCache::WritePacked(const std::filesystem::path& folder, Vector2i chunk,
                                  std::span<const std::byte> packed) {
  Use(folder, chunk, [&](RegionFile& file) { file.WritePacked(chunk, packed); });
}

void RegionFileCache::Flush() {
  std::shared_lock lock(_mutex);
  FlushAll();
}

void RegionFileCache::FlushAll() {
  std::exception_ptr failure;
  for (const auto& [path, file] : _regionsCache.All()) {
    try {
      file->Flush();
    } catch (const IoError&) {
      if (!failure) failure = std::current_exception();
    }
  }
  if (failure) std::rethrow_exception(failure);
}

void RegionFileCache::Clear() {
  // Waits until running actions are done, so no file is closed under them. It does not flush.
  std::lock_guard lock(_mutex);
  _regionsCache.Clear();
}
