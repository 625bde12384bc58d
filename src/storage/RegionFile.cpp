/*
 * Stores packed chunk records in sectors and keeps the table of their places in memory. The
 * constructors fill _locations from the disk and derive from it _users, which counts for each
 * sector the entries that claim it. Reads look up a location, and writes find free sectors through
 * _users, then change the disk first and the memory last. _mutex guards this state, while Read and
 * Write unpack and pack outside it.
 */
#include "storage/RegionFile.h"

#include <algorithm>
#include <chrono>
#include <string>

#include "core/log/SLogger.h"
#include "engine/Errors.h"

namespace {

constexpr uint32_t kSectorBytes = 4096;
constexpr uint32_t kMostSectors = 255;
constexpr uint32_t kRecordHeader = 5;
constexpr std::byte kZlib{2};
constexpr size_t kLargestRecord = 16 << 20;  // unpacked

// The first byte is the highest: 0, 0, 2, 1 gives 513, which as a location means one sector from
// sector 2 on.
uint32_t GetInt(std::span<const std::byte> bytes, size_t place) {
  uint32_t value = 0;
  for (size_t i = 0; i < 4; i++) value = value << 8 | std::to_integer<uint32_t>(bytes[place + i]);
  return value;
}

void PutInt(std::span<std::byte> bytes, size_t place, uint32_t value) {
  for (size_t i = 0; i < 4; i++) bytes[place + i] = static_cast<std::byte>(value >> (24 - 8 * i));
}

// The mask also suits negative chunks: for (-1, 2) it gives 31 and 2, so entry 31 + 32 * 2 = 95.
uint32_t EntryOf(Vector2i chunk) {
  return static_cast<uint32_t>((chunk.X & 31) + 32 * (chunk.Z & 31));
}
uint32_t FirstSector(uint32_t location) {
  return location >> 8;
}
uint32_t SectorCount(uint32_t location) {
  return location & 255;
}

// Counts one sector more than the whole ones: 4095 bytes take 1, but 4096 take 2. HasRoomFor and
// WritePacked must both use this count.
uint32_t SectorsFor(size_t recordBytes) {
  return static_cast<uint32_t>(recordBytes / kSectorBytes + 1);
}

uint32_t Now() {
  const auto time = std::chrono::system_clock::now().time_since_epoch();
  return static_cast<uint32_t>(std::chrono::duration_cast<std::chrono::seconds>(time).count());
}

}  // namespace

std::string RegionFile::GetFileName(Vector2i region) {
  return "r." + std::to_string(region.X) + "." + std::to_string(region.Z) + ".mcr";
}

// ---- Opening ----

RegionFile::RegionFile(std::filesystem::path path) : _path(std::move(path)) {
  try {
    Open();
  } catch (const IoError& error) {
    SLogger::LogException(LogComponents::Exceptions, error);
    // _canWrite stays false here, which makes the next WritePacked try Open again.
    _file = DiskFile::OpenForReading(_path);
  }
  ReadTables();
}

RegionFile::RegionFile(std::filesystem::path path, ReadOnly)
    : _path(std::move(path)), _isReadOnly(true), _file(DiskFile::OpenForReading(_path)) {
  ReadTables();
}

void RegionFile::Open() {
  DiskFile file = DiskFile::Open(_path);
  const uint64_t size = file.Size();
  // Rounds up to whole sectors, and to at least the two of the tables: 0 and 5000 bytes both
  // become 8192, 9000 become 12288.
  const uint64_t wholeSectors = std::max<uint64_t>((size + kSectorBytes - 1) / kSectorBytes, 2) * kSectorBytes;
  if (size != wholeSectors) file.Resize(wholeSectors);
  _file = std::move(file);
  _canWrite = true;
}

void RegionFile::ReadTables() {
  uint64_t sectors = 2;
  if (_file) {
    Bytes table(4 * kEntries);
    _file->ReadAt(0, table);
    for (size_t entry = 0; entry < kEntries; entry++) _locations[entry] = GetInt(table, 4 * entry);
    // Rounded up here as well, since a file opened only for reading was not resized and may end
    // within a sector.
    sectors = std::max((_file->Size() + kSectorBytes - 1) / kSectorBytes, sectors);
  }
  _users.assign(sectors, 0);
  // Must come before the damaged entries are dropped, so that these still count for the size.
  _maxChunkSize = GetMapSize();
  DropDamagedEntries();
}

void RegionFile::DropDamagedEntries() {
  // One bit that has flipped makes two entries share their sectors, and one of them is right. More share them only in a
  // file that was forged to unpack one record a thousand times.
  constexpr int kMostUsers = 2;
  // The sectors of the tables count as full from the start, so an entry that points into them is
  // refused.
  _users[0] = _users[1] = kMostUsers;
  for (uint32_t entry = 0; entry < kEntries; entry++) {
    uint32_t& location = _locations[entry];
    if (location == 0) continue;
    const uint32_t first = FirstSector(location), count = SectorCount(location);
    const bool isInFile = count > 0 && first + count <= _users.size();
    // An entry that is empty or reaches beyond the file is given sector 0 instead. That one is
    // full, so the search below refuses it too.
    const auto users = std::span(_users).subspan(isInFile ? first : 0, isInFile ? count : 1);
    if (std::ranges::find(users, kMostUsers) == users.end()) {
      for (uint16_t& user : users) user++;
    } else {
      location = 0;
      // Only the memory forgets the entry now; the disk keeps it until the next write.
      _dropped.push_back(entry);
    }
  }
  if (!_dropped.empty()) SLogger::LogError(_path.string() + " has damaged entries: " + std::to_string(_dropped.size()));
}

// The world is a square that begins at chunk (0, 0), so its last row tells its size.
Vector2i RegionFile::GetMapSize() const {
  for (int entry = kEntries - 1; entry >= 0; entry--) {
    // The row serves for both axes: if 1000 is the last entry used, 1000 / 32 gives (31, 31).
    // Locations with the highest bit set are negative here and do not count.
    if (static_cast<int32_t>(_locations[entry]) > 0) return {entry / 32, entry / 32};
  }
  return {0, 0};
}

// ---- Reading ----

std::optional<Bytes> RegionFile::Read(Vector2i chunk) {
  Bytes packed;
  {
    // Held only while the disk is read, so that several threads can unpack at the same time.
    std::lock_guard lock(_mutex);
    packed = ReadPacked(EntryOf(chunk));
  }
  if (packed.empty()) return std::nullopt;
  std::optional<Bytes> record = Unpack(packed);
  if (!record) SLogger::LogError("The record of chunk " + chunk.ToString() + " in " + _path.string() + " is damaged");
  return record;
}

Deflate::Extent RegionFile::Measure(Vector2i chunk) {
  std::lock_guard lock(_mutex);
  return Deflate::Measure(ReadPacked(EntryOf(chunk)), kLargestRecord);
}

bool RegionFile::Has(Vector2i chunk) {
  std::lock_guard lock(_mutex);
  return _locations[EntryOf(chunk)] != 0;
}

std::optional<Bytes> RegionFile::Unpack(std::span<const std::byte> packed) {
  try {
    return Deflate::Unpack(packed, kLargestRecord);
  } catch (const IoError&) {
    return std::nullopt;
  }
}

// Empty when there is none, or none that could be one.
Bytes RegionFile::ReadPacked(uint32_t entry) const {
  // Call it with the mutex held. A location other than 0 also means that _file is there, since
  // only an open file yields one.
  const uint32_t location = _locations[entry];
  if (location == 0) return {};
  const uint64_t place = uint64_t{FirstSector(location)} * kSectorBytes;
  std::array<std::byte, kRecordHeader> header{};
  _file->ReadAt(place, header);
  const uint32_t length = GetInt(header, 0);  // with the byte for the compression
  const bool isKnown = _isReadOnly || header[4] == std::byte{1} || header[4] == kZlib;
  // The length comes from the disk and decides how much memory is taken; this keeps it within the
  // sectors of the entry, at most 255 * 4096 bytes.
  if (!isKnown || length == 0 || length > SectorCount(location) * kSectorBytes) return {};
  Bytes packed(length - 1);
  // Keeps only what could be read, in case the file ends early.
  packed.resize(_file->ReadAt(place + kRecordHeader, packed));
  return packed;
}

// ---- Writing ----

Bytes RegionFile::Pack(std::span<const std::byte> record) {
  return Deflate::ToZlib(record, 9);
}

// At most 1044474 packed bytes fit: with the header that is 1044479, the last size that takes 255
// sectors.
bool RegionFile::HasRoomFor(std::span<const std::byte> packed) {
  return SectorsFor(packed.size() + kRecordHeader) <= kMostSectors;
}

void RegionFile::WritePacked(Vector2i chunk, std::span<const std::byte> packed) {
  SLogger::Log(LogComponents::IO, "NBT - Write - begin");
  if (!HasRoomFor(packed)) throw IoError("The record of chunk " + chunk.ToString() + " is too large to be stored");
  Bytes record(kRecordHeader);
  // The length includes the compression byte but not itself: 100 packed bytes store 101 and take
  // 105 in the file.
  PutInt(record, 0, static_cast<uint32_t>(packed.size() + 1));
  record[4] = kZlib;
  record.insert(record.end(), packed.begin(), packed.end());

  std::lock_guard lock(_mutex);
  if (!_canWrite) Open();
  // Set before anything is written, so that Flush still syncs after a write that failed halfway.
  _isSynced = false;
  EraseDroppedEntries();
  const uint32_t entry = EntryOf(chunk);
  // FindPlace works on a copy. If a step below throws, _users still agrees with _locations.
  std::vector<uint16_t> users = _users;
  const uint32_t location = FindPlace(_locations[entry], SectorsFor(record.size()), users);
  if (users.size() > _users.size()) _file->Resize(users.size() * kSectorBytes);
  // The data goes first, so the entry is not sent to a new place before the record has been
  // written there.
  _file->WriteAt(uint64_t{FirstSector(location)} * kSectorBytes, record);
  WriteInt(4 * entry, location);
  WriteInt(kSectorBytes + 4 * entry, Now());
  _locations[entry] = location;
  _users = std::move(users);
}

void RegionFile::WriteInt(uint64_t place, uint32_t value) {
  std::array<std::byte, 4> number;
  PutInt(number, 0, value);
  _file->WriteAt(place, number);
}

// Before the file grows: an entry that points beyond its end would come to point at the record of another chunk.
void RegionFile::EraseDroppedEntries() {
  if (_dropped.empty()) return;
  for (uint32_t entry : _dropped) WriteInt(4 * entry, 0);
  // If this throws, _dropped keeps its entries and the next write erases them again.
  _file->Sync();
  _dropped.clear();
}

// Gives back the old sectors of a record and takes new ones; tells where they are.
uint32_t RegionFile::FindPlace(uint32_t location, uint32_t count, std::vector<uint16_t>& users) const {
  // Without an old record the location is 0 and this range is empty, so nothing is given back.
  const auto old = users.begin() + FirstSector(location), oldEnd = old + SectorCount(location);
  // A record with a shared sector must move even if its size stays the same, or it would overwrite
  // the other one. That other one keeps the sector, whose count falls from 2 to 1.
  const bool isShared = std::any_of(old, oldEnd, [](uint16_t user) { return user > 1; });
  if (SectorCount(location) == count && !isShared) return location;
  for (auto sector = old; sector != oldEnd; sector++) --*sector;

  // The old sectors are free by now and may be part of the gap: a record in 5 and 6 that needs
  // three stays at 5 if 7 is free, with location 5 << 8 | 3 = 1283.
  auto place = std::search_n(users.begin(), users.end(), count, 0);
  if (place == users.end()) place = users.insert(users.end(), count, 0);
  std::fill_n(place, count, 1);
  return static_cast<uint32_t>(place - users.begin()) << 8 | count;
}

void RegionFile::Flush() {
  std::lock_guard lock(_mutex);
  // This also covers a RegionFile without any _file, as only a write clears the flag, and that
  // opens one first.
  if (_isSynced) return;
  _file->Sync();
  _isSynced = true;
}
