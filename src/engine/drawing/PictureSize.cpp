#include "engine/drawing/PictureSize.h"

using enum PictureSize::Kind;

namespace {

// Big-endian; what lies past the end counts as 0.
uint32_t NumberAt(std::span<const std::byte> file, size_t at, size_t length) {
  uint32_t number = 0;
  for (size_t i = at; i < at + length; ++i) number = number << 8 | (i < file.size() ? uint32_t(file[i]) : 0);
  return number;
}

// A JPEG is a row of segments, each a marker and a length. The one that begins the frame has the size.
std::optional<PictureSize> SizeOfJpeg(std::span<const std::byte> file) {
  for (size_t at = 2; NumberAt(file, at, 1) == 0xFF;) {
    const uint32_t marker = NumberAt(file, at + 1, 1);
    const bool beginsFrame = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
    if (beginsFrame) return PictureSize{Jpeg, NumberAt(file, at + 7, 2), NumberAt(file, at + 5, 2)};
    if (marker < 0xC0 || (marker >= 0xD0 && marker <= 0xDA)) break;  // these have no length, or end the header
    at += marker == 0xFF ? 1 : 2 + NumberAt(file, at + 2, 2);
  }
  return std::nullopt;
}

}  // namespace

std::optional<PictureSize> SizeOfPicture(std::span<const std::byte> file) {
  constexpr uint32_t kPng = 0x89504E47, kPngHeader = 0x49484452, kJpeg = 0xFFD8;
  if (NumberAt(file, 0, 2) == kJpeg) return SizeOfJpeg(file);
  if (NumberAt(file, 0, 4) != kPng || NumberAt(file, 12, 4) != kPngHeader) return std::nullopt;
  return PictureSize{Png, NumberAt(file, 16, 4), NumberAt(file, 20, 4)};
}
