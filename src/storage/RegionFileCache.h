// Reads and writes the chunk records of worlds, and keeps the region files that this needs open: five at most; the next
// one closes them all.
//
//   RegionFileCache cache;
//   cache.Write(world / "region", chunk, record);
//   cache.Flush();                                // now the record outlasts even a loss of power
//
// Any thread may use it.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <shared_mutex>
#include <span>

#include "core/containers/IndexedDictionary.h"
#include "storage/RegionFile.h"

class RegionFileCache {
 public:
  // As those of RegionFile. The folder is made if it is missing.
  std::optional<Bytes> Read(const std::filesystem::path& folder, Vector2i chunk);
  void Write(const std::filesystem::path& folder, Vector2i chunk, std::span<const std::byte> record) {
    WritePacked(folder, chunk, RegionFile::Pack(record));
  }
  void WritePacked(const std::filesystem::path& folder, Vector2i chunk, std::span<const std::byte> packed);

  // Of every open file. Throws the first IoError after all were tried.
  void Flush();

  // Closes all files: before anybody else reads, moves or deletes them.
  void Clear();

 private:
  template <typename Action>
  auto Use(const std::filesystem::path& folder, Vector2i chunk, Action action);
  void FlushAll();  // with the mutex held

  std::shared_mutex _mutex;  // shared while files are used, alone while they are opened and closed
  IndexedDictionary<std::filesystem::path, std::unique_ptr<RegionFile>> _regionsCache;
};
