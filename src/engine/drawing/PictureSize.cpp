#include "engine/drawing/PictureSize.h"

using enum PictureSize::Kind;

namespace {

// Big-endian; what lies past the end counts as 0.
uint32_t NumberAt(std::span<const std::byte> file, size_t at, size_t length) {
  uint32_t number = 0;
  for (size_t i = at; i < at + length; ++i) number = number << 8 | (i < file.size() ? uint32_t(file[i]) : 0);
  return number;
}

// A scan refines the picture, and a few bytes make the decoder go over all of it. Compressed data has no such marker.
bool HasEndlessScans(std::span<const std::byte> jpeg) {
  constexpr int kMost = 1000;  // real ones have ten
  int scans = 0;
  for (size_t at = 1; at < jpeg.size() && scans <= kMost; ++at) {
    scans += jpeg[at] == std::byte{0xDA} && jpeg[at - 1] == std::byte{0xFF};
  }
  return scans > kMost;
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
  if (NumberAt(file, 0, 2) == kJpeg) return HasEndlessScans(file) ? std::nullopt : SizeOfJpeg(file);
  if (NumberAt(file, 0, 4) != kPng || NumberAt(file, 12, 4) != kPngHeader) return std::nullopt;
  return PictureSize{Png, NumberAt(file, 16, 4), NumberAt(file, 20, 4)};
}

// A PNG is a row of chunks: length, type, content and checksum. A small letter begins the types of those that no
// picture needs, but for the one that tells which colours are clear.
Bytes ChunksOfPicture(std::span<const std::byte> png) {
  constexpr size_t kSignature = 8, kAround = 12;
  constexpr uint32_t kSmallLetter = 0x20000000, kClearColours = 0x74524E53, kEnd = 0x49454E44;
  Bytes chunks(png.begin(), png.begin() + kSignature);
  for (auto rest = png.subspan(kSignature); rest.size() >= kAround;) {
    const uint32_t length = NumberAt(rest, 0, 4), type = NumberAt(rest, 4, 4);
    if (length > rest.size() - kAround) break;
    const auto chunk = rest.first(kAround + length);
    if (!(type & kSmallLetter) || type == kClearColours) chunks.insert(chunks.end(), chunk.begin(), chunk.end());
    if (type == kEnd) return chunks;
    rest = rest.subspan(chunk.size());
  }
  return {};
}
