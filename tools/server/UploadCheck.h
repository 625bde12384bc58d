#pragma once

#include <cstddef>
#include <span>

// Whether the bytes are a gzipped tar archive of exactly the files level.dat and region/r.0.0.mcr, of at most 128 MB
// together, and games take such a level.dat: one that is larger than 16 MB, packed or unpacked, would keep everybody
// out of the room. Nothing is written.
bool IsWorldArchive(std::span<const std::byte> bytes);
