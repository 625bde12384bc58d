// The kind and size of a picture file, read from its header. A small file can unpack to gigabytes, and the decoder
// would guess at any kind that it knows: Texture::FromPicture asks first.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

struct PictureSize {
  enum class Kind { Png, Jpeg } kind;
  uint32_t width, height;
};

// Nothing for any other kind of file.
std::optional<PictureSize> SizeOfPicture(std::span<const std::byte> file);
