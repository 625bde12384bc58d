// Compression: packing bytes the way region files and level files hold them.
#pragma once

#include <cstddef>
#include <span>

#include "engine/platform/Folders.h"

namespace Deflate {

// A higher level, up to 9, packs tighter and takes longer.
Bytes ToZlib(std::span<const std::byte> data, int level = 6);
Bytes ToGzip(std::span<const std::byte> data, int level = 6);

// Unpacks either kind. Damaged data, and data that would grow beyond the limit, are an IoError.
Bytes Unpack(std::span<const std::byte> packed, size_t limit);

// What Unpack would do, without the memory for it: how many bytes come out, up to the damage if there is any. It counts
// little farther than the limit.
struct Extent {
  size_t bytes = 0;
  bool isWhole = false;  // neither damaged nor too large
};
Extent Measure(std::span<const std::byte> packed, size_t limit);

}  // namespace Deflate
