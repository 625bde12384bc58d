#include "storage/old/NbtFile.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "storage/old/TagQuery.h"

namespace OldFormat {
namespace {

NbtCompound ReadRoot(std::span<const std::byte> record) {
  if (record.empty() || record[0] != static_cast<std::byte>(NbtType::Compound)) {
    throw IoError("File format does not start with a TAG_Compound");
  }
  return ReadOldNbt(record);
}

std::vector<Vector2i> AllPositions() {
  std::vector<Vector2i> positions;
  for (int x = 0; x < 32; x++) {
    for (int z = 0; z < 32; z++) positions.emplace_back(x, z);
  }
  return positions;
}

}  // namespace

NbtFile::NbtFile(std::span<const std::byte> record)
    : RootTag(ReadRoot(record)),
      Coords(Require<int32_t>(RootTag, "//Level/xPos"), Require<int32_t>(RootTag, "//Level/zPos")) {}

std::vector<NbtFile> LoadFiles(RegionFile& region, std::span<const Vector2i> positions) {
  if (positions.empty()) return LoadFiles(region, AllPositions());
  std::vector<NbtFile> files;
  for (Vector2i position : positions) {
    if (!region.Has(position)) continue;
    const std::optional<Bytes> record = region.Read(position);
    if (!record) throw IoError("The record of chunk " + position.ToString() + " is damaged");
    NbtFile file(*record);
    const auto same = std::ranges::find(files, file.Coords, &NbtFile::Coords);
    if (same == files.end()) {
      files.push_back(std::move(file));
    } else {
      *same = std::move(file);
    }
  }
  return files;
}

}  // namespace OldFormat
