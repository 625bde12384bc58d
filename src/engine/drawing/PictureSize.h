// The kind and size of a picture file, read from its header. A small file can unpack to gigabytes, and the decoder
// would guess at any kind that it knows: Texture::FromPicture asks first.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

#include "engine/platform/Folders.h"

struct PictureSize {
  enum class Kind { Png, Jpeg } kind;
  uint32_t width, height;
};

// Nothing for any other kind of file, and for a JPEG that would keep the decoder busy for minutes.
std::optional<PictureSize> SizeOfPicture(std::span<const std::byte> file);

// A PNG without the texts and profiles beside its pixels, which the decoder would unpack: up to 8 MB from each few
// thousand bytes. Empty when the file breaks off: the decoder might read on for ever.
Bytes ChunksOfPicture(std::span<const std::byte> png);
