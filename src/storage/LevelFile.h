// The file level.dat of a world: packed tags, never half written and never missing. Beside it lies level.dat_old, the
// one before.
#pragma once

#include <filesystem>
#include <optional>
#include <span>

#include "core/Nbt.h"

namespace LevelFile {

// Its root, or none where no level file has ever been. One that is missing or damaged is first replaced by the newest
// good one beside it; without any, an IoError. One that does not say where the player is cannot be played,
// and is the answer only when there is no better one.
std::optional<NbtCompound> Read(const std::filesystem::path& path);

// Any thread, but one at a time for a world. Throws an IoError; the old file is then still there.
void Write(const std::filesystem::path& path, std::span<const std::byte> root);

}  // namespace LevelFile
