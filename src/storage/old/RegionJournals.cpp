#include "storage/old/RegionJournals.h"

#include <zlib.h>

#include <algorithm>
#include <map>
#include <optional>
#include <span>
#include <vector>

#include "core/log/SLogger.h"
#include "storage/DiskFile.h"
#include "storage/RegionFile.h"

namespace {

namespace fs = std::filesystem;

constexpr uint64_t kLargestJournal = 16 << 20;

// Each record follows its checksum, entry, place, time and length, and has a header of its own: length and compression.
constexpr size_t kChangeHeader = 20, kRecordHeader = 5;

uint32_t GetInt(std::span<const std::byte> bytes, size_t place) {
  uint32_t value = 0;
  for (size_t i = 0; i < 4; i++) value = value << 8 | std::to_integer<uint32_t>(bytes[place + i]);
  return value;
}

// The newest record of each entry, up to the first that was not written to its end. A checksum goes on from that
// before, so what is left of an older journal never passes for more of a new one.
std::map<uint32_t, Bytes> ReadJournal(const DiskFile& journal) {
  Bytes all(std::min(journal.Size(), kLargestJournal));
  all.resize(journal.ReadAt(0, all));
  std::map<uint32_t, Bytes> records;
  uint32_t checksum = 0;
  for (std::span<const std::byte> rest = all; rest.size() >= kChangeHeader + kRecordHeader;) {
    const uint32_t entry = GetInt(rest, 4), length = GetInt(rest, 16);
    if (length < kRecordHeader || length > rest.size() - kChangeHeader || entry >= 1024) break;
    checksum = static_cast<uint32_t>(crc32(checksum, reinterpret_cast<const Bytef*>(rest.data()) + 4,
                                           static_cast<uInt>(kChangeHeader - 4 + length)));
    if (checksum != GetInt(rest, 0)) break;
    const auto record = rest.subspan(kChangeHeader, length).subspan(kRecordHeader);
    if (!RegionFile::HasRoomFor(record)) break;
    records[entry].assign(record.begin(), record.end());
    rest = rest.subspan(kChangeHeader + length);
  }
  return records;
}

}  // namespace

void FinishRegionJournals(const fs::path& regionFolder) {
  for (const fs::path& path : Folders::EntriesOf(regionFolder)) {
    if (path.extension() != ".journal") continue;
    RegionFile region(path.parent_path() / path.stem());
    const std::optional<DiskFile> journal = DiskFile::OpenForReading(path);
    for (const auto& [entry, record] : ReadJournal(journal.value())) {
      region.WritePacked(Vector2i(static_cast<int>(entry % 32), static_cast<int>(entry / 32)), record);
    }
    region.Flush();
    Folders::DeleteTree(path);
  }
}
