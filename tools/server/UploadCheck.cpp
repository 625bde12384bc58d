#include "server/UploadCheck.h"

#include <archive.h>
#include <archive_entry.h>
#include <zlib.h>

#include <array>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace {

constexpr int64_t kMaxLevel = 16 << 20;

// What is damaged ends where the damage begins, and what is not packed has no length.
int64_t UnpackedSize(std::vector<Bytef>& packed, int64_t limit) {
  constexpr int kGzipOrZlib = 15 + 32;
  z_stream stream{};
  stream.next_in = packed.data();
  stream.avail_in = uInt(packed.size());
  if (inflateInit2(&stream, kGzipOrZlib) != Z_OK) return limit;
  int64_t size = 0;
  std::array<Bytef, 64 << 10> piece;
  for (int result = Z_OK; result == Z_OK && size <= limit;) {
    stream.next_out = piece.data();
    stream.avail_out = uInt(piece.size());
    result = inflate(&stream, Z_NO_FLUSH);
    size += int64_t(piece.size() - stream.avail_out);
  }
  inflateEnd(&stream);
  return size;
}

bool CanGamesReadLevel(archive* reader, int64_t size) {
  if (size > kMaxLevel) return false;
  std::vector<Bytef> content(static_cast<size_t>(size));
  return archive_read_data(reader, content.data(), content.size()) == size &&
         UnpackedSize(content, kMaxLevel) <= kMaxLevel;
}

}  // namespace

bool IsWorldArchive(std::span<const std::byte> bytes) {
  const std::unique_ptr<archive, int (*)(archive*)> reader(archive_read_new(), archive_read_free);
  archive_read_support_filter_gzip(reader.get());
  archive_read_support_format_tar(reader.get());
  if (archive_read_open_memory(reader.get(), bytes.data(), bytes.size()) != ARCHIVE_OK) return false;
  if (archive_filter_count(reader.get()) != 2) return false;  // gzip once, over the plain bytes

  std::set<std::string> missing{"level.dat", "region/r.0.0.mcr"};
  int64_t bytesLeft = 128 << 20;
  archive_entry* entry = nullptr;
  int result = ARCHIVE_OK;
  while ((result = archive_read_next_header(reader.get(), &entry)) == ARCHIVE_OK) {
    const std::string name = archive_entry_pathname(entry) ? archive_entry_pathname(entry) : "";
    if (!missing.erase(name)) return false;
    if (archive_entry_filetype(entry) != AE_IFREG || archive_entry_hardlink(entry)) return false;
    const int64_t size = archive_entry_size(entry);
    if (size < 0 || size > bytesLeft) return false;
    if (name == "level.dat" && !CanGamesReadLevel(reader.get(), size)) return false;
    if (archive_read_data_skip(reader.get()) != ARCHIVE_OK) return false;
    bytesLeft -= size;
  }
  return result == ARCHIVE_EOF && missing.empty();
}
