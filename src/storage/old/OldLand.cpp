#include "storage/old/OldLand.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <utility>

#include "core/log/SLogger.h"
#include "engine/Errors.h"
#include "storage/ChunkRecord.h"
#include "storage/RegionFile.h"
#include "storage/SavedGame.h"
#include "storage/old/ChunkProcessorOld.h"
#include "world/blocks/BlockIds.h"

namespace fs = std::filesystem;

namespace {

bool HasOldRecords(const Level& level) {
  return level.mapVersion < SavedGame::CurrentMapVersion;
}

// None when the record has no such slabs.
std::optional<Bytes> WithoutOldSlabs(const Bytes& record) {
  constexpr std::byte kOldId{BlockSet::SLAB_ID}, kNewId{BlockSet::DOUBLE_SLAB_ID};
  NbtCompound root = ReadNbt(record);
  NbtCompound level = root.Get<NbtCompound>("Level");
  Bytes blocks = level.Get<Bytes>("Blocks");
  if (std::ranges::find(blocks, kOldId) == blocks.end()) return std::nullopt;
  std::ranges::replace(blocks, kOldId, kNewId);
  level.Set("Blocks", std::move(blocks));
  root.Set("Level", std::move(level));
  return WriteNbt(root);
}

std::optional<Bytes> Renewed(const Bytes& record, const Level& level) {
  try {
    if (!HasOldRecords(level)) return WithoutOldSlabs(record);
    return ChunkRecord(ChunkProcessorOld::Read(record, level.version)).ToBytes();
  } catch (const Error& error) {
    SLogger::LogException(error);
    return std::nullopt;
  }
}

void Renew(RegionFile& file, Vector2i region, const Level& level, const std::function<void()>& checkpoint,
           WorldJournal::Chunks& renewed) {
  for (int x = region.X * 32; x < region.X * 32 + 32; ++x) {
    for (int z = region.Z * 32; z < region.Z * 32 + 32; ++z) {
      checkpoint();
      const std::optional<Bytes> record = file.Read({x, z});
      const std::optional<Bytes> now = record ? Renewed(*record, level) : std::nullopt;
      if (now) renewed.emplace_back(Vector2i(x, z), std::make_shared<const Bytes>(RegionFile::Pack(*now)));
    }
  }
}

// None for a file that is no part of the land, or lies beyond it.
std::optional<Vector2i> RegionOf(const fs::path& file) {
  constexpr int kFarthest = 1 << 21;
  Vector2i region;
  if (std::sscanf(file.filename().c_str(), "r.%d.%d", &region.X, &region.Z) != 2) return std::nullopt;
  const bool isRegion = file.filename() == RegionFile::GetFileName(region);
  return isRegion && std::max(std::abs(region.X), std::abs(region.Z)) < kFarthest ? std::optional(region)
                                                                                  : std::nullopt;
}

}  // namespace

bool HasOldLand(const Level& level) {
  return HasOldRecords(level) || level.version.HasOldSlabs();
}

WorldJournal::Chunks RenewOldLand(const fs::path& regionFolder, const Level& level,
                                  const std::function<void()>& checkpoint) {
  WorldJournal::Chunks renewed;
  for (const fs::path& path : Folders::EntriesOf(regionFolder)) {
    const std::optional<Vector2i> region = RegionOf(path);
    if (!region) continue;
    RegionFile file(path, RegionFile::ReadOnly());
    Renew(file, *region, level, checkpoint, renewed);
  }
  return renewed;
}
