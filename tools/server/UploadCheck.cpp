#include "server/UploadCheck.h"

#include <archive.h>
#include <archive_entry.h>

#include <algorithm>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/Deflate.h"

namespace {

constexpr int64_t kMaxLevel = 16 << 20, kMaxTogether = 128 << 20, kMaxHeaders = 1 << 20;

struct Source {
  std::span<const std::byte> rest;
  int64_t maxUnpacked = kMaxHeaders;
};

// Gives libarchive its next bytes, as long as no more has come out of them than the entries have said: a sparse one can
// hold gigabytes that it does not tell of, and so can a header.
la_ssize_t NextPiece(archive* reader, void* from, const void** piece) {
  constexpr size_t kPieceBytes = 4 << 10;  // unpacks to 4 MB at most
  auto& source = *static_cast<Source*>(from);
  if (archive_filter_bytes(reader, 0) > source.maxUnpacked) return ARCHIVE_FATAL;
  const auto next = source.rest.first(std::min(kPieceBytes, source.rest.size()));
  source.rest = source.rest.subspan(next.size());
  *piece = next.data();
  return std::ssize(next);
}

bool CanGamesReadLevel(archive* reader, int64_t size) {
  if (size > kMaxLevel) return false;
  std::vector<std::byte> content(static_cast<size_t>(size));
  return archive_read_data(reader, content.data(), content.size()) == size &&
         Deflate::Measure(content, kMaxLevel).bytes <= kMaxLevel;
}

}  // namespace

bool IsWorldArchive(std::span<const std::byte> bytes) {
  const std::unique_ptr<archive, int (*)(archive*)> reader(archive_read_new(), archive_read_free);
  archive_read_support_filter_gzip(reader.get());
  archive_read_support_format_tar(reader.get());
  Source source{bytes};
  if (archive_read_open(reader.get(), &source, nullptr, NextPiece, nullptr) != ARCHIVE_OK) return false;
  if (archive_filter_count(reader.get()) != 2) return false;  // gzip once, over the plain bytes

  std::set<std::string> missing{"level.dat", "region/r.0.0.mcr"};
  int64_t bytesLeft = kMaxTogether;
  archive_entry* entry = nullptr;
  int result = ARCHIVE_OK;
  while ((result = archive_read_next_header(reader.get(), &entry)) == ARCHIVE_OK) {
    const std::string name = archive_entry_pathname(entry) ? archive_entry_pathname(entry) : "";
    if (!missing.erase(name)) return false;
    if (archive_entry_filetype(entry) != AE_IFREG || archive_entry_hardlink(entry)) return false;
    const int64_t size = archive_entry_size(entry);
    if (size < 0 || size > bytesLeft) return false;
    bytesLeft -= size;
    source.maxUnpacked += size;
    if (name == "level.dat" && !CanGamesReadLevel(reader.get(), size)) return false;
    if (archive_read_data_skip(reader.get()) != ARCHIVE_OK) return false;
  }
  return result == ARCHIVE_EOF && missing.empty();
}
