// The chunk records of old builds, as tags.
//
//   RegionFile region(path, RegionFile::ReadOnly());
//   for (const NbtFile& file : LoadFiles(region, positions)) Query<Bytes>(file.RootTag, "//Level/Blocks") ...
//
// The game only reads them. tests/support/OldWorld.h writes them.
#pragma once

#include <span>
#include <vector>

#include "core/Nbt.h"
#include "core/maths/Vector2i.h"
#include "storage/RegionFile.h"

namespace OldFormat {

struct NbtFile {
  // From unpacked bytes. A damaged record, and one that does not tell its position, are an Error.
  explicit NbtFile(std::span<const std::byte> record);

  NbtCompound RootTag;
  Vector2i Coords;  // as the record tells them, wherever in its file it lay
};

// The records at these chunk positions, in their order; without positions, all of the file. Positions without a record
// are left out. Of records with the same Coords the last takes the place of the first. A damaged one is an Error.
std::vector<NbtFile> LoadFiles(RegionFile& region, std::span<const Vector2i> positions);

}  // namespace OldFormat
