// The world of a room travels as a gzipped tar archive of two files, in this order:
//   level.dat           at most 16 MiB
//   region/r.0.0.mcr    at most 1.1 GB; the land of chunks 0 to 31 on both axes
//
// Any thread. Every failure is an IoError.
#pragma once

#include <filesystem>
#include <functional>

namespace WorldArchive {

// Called all along the way. What it throws ends the work.
using Checkpoint = std::function<void()>;

// In place of an earlier archive. A world that lacks one of the two files cannot be packed.
void Pack(const std::filesystem::path& world, const std::filesystem::path& archive, const Checkpoint& checkpoint);

// The archive may come from anybody. Nothing but the two files is ever written, and only as regular files; other
// entries are passed over. It fails when one of the two is missing or too large, when more comes out than the entries
// tell of, and when any name leads out of the folder.
void Unpack(const std::filesystem::path& archive, const std::filesystem::path& world, const Checkpoint& checkpoint,
            const std::function<void()>& fileUnpacked);

}  // namespace WorldArchive
