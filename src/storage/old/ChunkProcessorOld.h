// Reads the chunks of a world that an old build has saved, and changes nothing on the disk.
//
//   ChunkProcessorOld reader(world.RegionDirectory(), version);
//   for (const ChunkPtr& chunk : reader.LoadChunks(positions)) ...
//
// Entities come as the records that their chunk keeps until it is played. docs/saved-worlds.md tells how old records
// differ. Any thread, but one at a time.
#pragma once

#include <filesystem>
#include <optional>
#include <span>
#include <vector>

#include "core/maths/Vector2i.h"
#include "storage/Level.h"
#include "storage/RegionFile.h"
#include "world/Chunk.h"

class ChunkProcessorOld {
 public:
  ChunkProcessorOld(std::filesystem::path regionFolder, VersionPlatform version);

  // Region by region, and else in the order asked for. A position without a record gives no chunk. A missing region
  // file and a damaged record are an Error, but a bad entity is only logged and left out. The last region file stays
  // open.
  std::vector<ChunkPtr> LoadChunks(std::span<const Vector2i> coords);

  // One record, unpacked. A damaged one is an Error.
  static ChunkPtr Read(std::span<const std::byte> record, const VersionPlatform& version);

  // The positions of each region, in the order in which they came.
  static std::vector<std::vector<Vector2i>> GroupCoordsByRegion(std::span<const Vector2i> coords);

 private:
  RegionFile& LoadFile(Vector2i region);

  std::filesystem::path _regionFolder;
  VersionPlatform _version;
  std::optional<RegionFile> _file;
  Vector2i _region;  // of that file
};
