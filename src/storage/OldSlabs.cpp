/*
 * Goes through each .mcr file of a folder and gives the half slabs in its records the id of double
 * slabs. A record is unpacked, changed and written back only when its blocks hold the old id, so a
 * second pass leaves renewed records alone.
 */
#include "storage/OldSlabs.h"

#include <algorithm>
#include <optional>
#include <system_error>
#include <utility>

#include "core/Nbt.h"
#include "core/log/SLogger.h"
#include "engine/Errors.h"
#include "storage/RegionFile.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/BlockSet.h"

namespace {

// None when the record has no such slabs, or is damaged.
std::optional<Bytes> Renewed(const Bytes& record) {
  constexpr std::byte kOldId{BlockSet::SLAB_ID}, kNewId{BlockSet::DOUBLE_SLAB_ID};
  try {
    const NbtCompound root = ReadNbt(record);
    const auto& level = root.Get<NbtCompound>("Level");
    Bytes blocks = level.Get<Bytes>("Blocks");
    if (std::ranges::find(blocks, kOldId) == blocks.end()) return std::nullopt;
    std::ranges::replace(blocks, kOldId, kNewId);

    NbtCompound newLevel, newRoot;
    // The tags keep their order and values; only Blocks is exchanged for the changed copy.
    for (const NbtTag& tag : level.Tags()) newLevel.Add(tag.name, tag.name == "Blocks" ? NbtValue(blocks) : tag.value);
    newRoot.Add<NbtCompound>("Level", std::move(newLevel));
    return WriteNbt(newRoot);
  } catch (const IoError& error) {
    SLogger::LogException(error);
    // A damaged record counts as one without slabs: it stays on the disk as it is, and the others
    // still get their turn.
    return std::nullopt;
  }
}

void Renew(RegionFile& file) {
  for (int x = 0; x < 32; ++x) {
    for (int z = 0; z < 32; ++z) {
      // Coordinates within the region are enough, because RegionFile takes them modulo 32.
      const std::optional<Bytes> record = file.Read({x, z});
      const std::optional<Bytes> renewed = record ? Renewed(*record) : std::nullopt;
      if (renewed) file.Write({x, z}, *renewed);
    }
  }
  // One sync for the whole file, after up to 1024 writes; without any write it does nothing.
  file.Flush();
}

}  // namespace

void RenewOldSlabs(const std::filesystem::path& regionFolder) {
  std::error_code ignored;  // there may be no land yet
  for (const auto& entry : std::filesystem::directory_iterator(regionFolder, ignored)) {
    if (entry.path().extension() != ".mcr") continue;
    RegionFile file(entry.path());
    Renew(file);
  }
}
