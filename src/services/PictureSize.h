// The size of a PNG or JPEG, read from its header. A small file can unpack to gigabytes, so ask before decoding one
// that was downloaded.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

struct PictureSize {
  uint32_t width, height;
};

// Nothing for any other kind of file.
std::optional<PictureSize> SizeOfPicture(std::span<const std::byte> file);
