#include "storage/RegionFile.h"

#include <zlib.h>

#include <algorithm>
#include <chrono>
#include <string>

#include "core/Deflate.h"
#include "core/log/SLogger.h"
#include "engine/Errors.h"

namespace {

constexpr uint32_t kSectorBytes = 4096;
constexpr uint32_t kMostSectors = 255;
constexpr uint32_t kRecordHeader = 5;
constexpr std::byte kZlib{2};
constexpr size_t kLargestRecord = 16 << 20;     // unpacked
constexpr uint64_t kFullJournal = 4 << 20;      // is brought into the file
constexpr uint64_t kLargestJournal = 16 << 20;  // while that fails; no more is ever written or read

// A change in the journal: checksum, entry, location, time, length of the record, record. The checksum goes on from
// that of the change before, so what is left of an older journal never passes for more of a new one.
constexpr size_t kChangeHeader = 20;

uint32_t GetInt(std::span<const std::byte> bytes, size_t place) {
  uint32_t value = 0;
  for (size_t i = 0; i < 4; i++) value = value << 8 | std::to_integer<uint32_t>(bytes[place + i]);
  return value;
}

void PutInt(std::span<std::byte> bytes, size_t place, uint32_t value) {
  for (size_t i = 0; i < 4; i++) bytes[place + i] = static_cast<std::byte>(value >> (24 - 8 * i));
}

uint32_t Checksum(uint32_t before, std::span<const std::byte> bytes) {
  return static_cast<uint32_t>(
      crc32(before, reinterpret_cast<const Bytef*>(bytes.data()), static_cast<uInt>(bytes.size())));
}

uint32_t EntryOf(Vector2i chunk) {
  return static_cast<uint32_t>((chunk.X & 31) + 32 * (chunk.Z & 31));
}
uint32_t FirstSector(uint32_t location) {
  return location >> 8;
}
uint32_t SectorCount(uint32_t location) {
  return location & 255;
}

uint32_t SectorsFor(size_t recordBytes) {
  return static_cast<uint32_t>(recordBytes / kSectorBytes + 1);
}

// As FindPlace gives it: behind the tables, in the file or right at its end, and as long as the record needs.
bool IsPlaceFor(uint32_t location, size_t recordBytes, size_t sectorsOfFile) {
  const uint32_t first = FirstSector(location);
  return first >= 2 && first <= sectorsOfFile && SectorCount(location) == SectorsFor(recordBytes);
}

std::filesystem::path JournalOf(const std::filesystem::path& file) {
  return file.string() + ".journal";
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

void RegionFile::FinishJournals(const std::filesystem::path& regionFolder) {
  std::vector<std::filesystem::path> unfinished;
  std::error_code error;
  for (std::filesystem::directory_iterator entry(regionFolder, error), end; entry != end; entry.increment(error)) {
    const std::filesystem::path& path = entry->path();
    if (path.extension() == ".mcr" && DiskFile::OpenForReading(JournalOf(path))) unfinished.push_back(path);
  }
  if (error && error != std::errc::no_such_file_or_directory)
    Folders::Fail("Cannot list " + regionFolder.string(), error);
  for (const std::filesystem::path& path : unfinished) {
    RegionFile file(path);
    if (!file._changes.empty() && !file._journal) file.Open();  // throws why it can only be read
    file.Flush();
  }
}

RegionFile::RegionFile(std::filesystem::path path) : _path(std::move(path)) {
  try {
    Open();
  } catch (const IoError& error) {
    SLogger::LogException(LogComponents::Exceptions, error);
    _file = DiskFile::OpenForReading(_path);
  }
  ReadTables();
  ReadJournal();
  _maxChunkSize = GetMapSize();
  DropDamagedEntries();
  TryToFlush();
}

RegionFile::RegionFile(std::filesystem::path path, OfOldBuild)
    : _path(std::move(path)), _isOfOldBuild(true), _file(DiskFile::OpenForReading(_path)) {
  ReadTables();
}

RegionFile::~RegionFile() {
  TryToFlush();
  std::error_code ignored;
  if (_journal && _changes.empty()) std::filesystem::remove(JournalOf(_path), ignored);
}

void RegionFile::Open() {
  DiskFile file = DiskFile::Open(_path);
  const uint64_t size = file.Size();
  const uint64_t wholeSectors = std::max<uint64_t>((size + kSectorBytes - 1) / kSectorBytes, 2) * kSectorBytes;
  if (size != wholeSectors) file.Resize(wholeSectors);
  _journal = DiskFile::Open(JournalOf(_path));
  _file = std::move(file);
}

void RegionFile::ReadTables() {
  uint64_t sectors = 2;
  if (_file) {
    Bytes table(4 * kEntries);
    _file->ReadAt(0, table);
    for (size_t entry = 0; entry < kEntries; entry++) _locations[entry] = GetInt(table, 4 * entry);
    sectors = std::max((_file->Size() + kSectorBytes - 1) / kSectorBytes, sectors);
  }
  _users.assign(sectors, 0);
}

// Takes over the changes up to the first that was not written to its end. They hold whole places, so it does no harm
// when some of them are in the file already.
void RegionFile::ReadJournal() {
  const std::optional<DiskFile> journal = DiskFile::OpenForReading(JournalOf(_path));
  if (!journal) return;
  Bytes all(std::min(journal->Size(), kLargestJournal));
  all.resize(journal->ReadAt(0, all));
  const std::span<const std::byte> bytes = all;
  // Gaps are filled first, so the file grows by a sector for each entry, and beyond that only with large records.
  const size_t mostSectors = _users.size() + kEntries + 4 * bytes.size() / kSectorBytes;
  while (_journalSize + kChangeHeader <= bytes.size()) {
    const auto header = bytes.subspan(_journalSize, kChangeHeader);
    const uint32_t length = GetInt(header, 16);
    if (length < kRecordHeader || length > bytes.size() - _journalSize - kChangeHeader) break;
    const auto record = bytes.subspan(_journalSize + kChangeHeader, length);
    const Change change{GetInt(header, 4), GetInt(header, 8), GetInt(header, 12), {record.begin(), record.end()}};
    const auto checked = bytes.subspan(_journalSize + 4, kChangeHeader - 4 + length);
    if (Checksum(_journalChecksum, checked) != GetInt(header, 0) || change.entry >= kEntries) break;
    const size_t end = FirstSector(change.location) + SectorCount(change.location);
    if (!IsPlaceFor(change.location, length, _users.size()) || end > mostSectors) {
      SLogger::LogError("The journal of " + _path.string() + " is damaged");
      break;
    }
    _locations[change.entry] = change.location;
    if (end > _users.size()) _users.resize(end);
    _changes.push_back(change);
    _journalSize += kChangeHeader + length;
    _journalChecksum = GetInt(header, 0);
  }
}

void RegionFile::DropDamagedEntries() {
  _users[0] = _users[1] = 1;
  for (uint32_t entry = 0; entry < kEntries; entry++) {
    uint32_t& location = _locations[entry];
    if (location == 0) continue;
    const uint32_t first = FirstSector(location), count = SectorCount(location);
    if (first < 2 || count == 0 || first + count > _users.size()) {
      location = 0;
      _dropped.push_back(entry);
    }
    for (uint32_t sector = first; location != 0 && sector < first + count; sector++) _users[sector]++;
  }
  if (!_dropped.empty()) SLogger::LogError(_path.string() + " has damaged entries: " + std::to_string(_dropped.size()));
}

// The world is a square that begins at chunk (0, 0), so its last row tells its size.
Vector2i RegionFile::GetMapSize() const {
  for (int entry = kEntries - 1; entry >= 0; entry--) {
    if (static_cast<int32_t>(_locations[entry]) > 0) return {entry / 32, entry / 32};
  }
  return {0, 0};
}

// ---- Reading ----

std::optional<Bytes> RegionFile::Read(Vector2i chunk) {
  Bytes packed;
  {
    std::lock_guard lock(_mutex);
    packed = ReadPacked(EntryOf(chunk));
  }
  if (packed.empty()) return std::nullopt;
  std::optional<Bytes> record = Unpack(packed);
  if (!record) SLogger::LogError("The record of chunk " + chunk.ToString() + " in " + _path.string() + " is damaged");
  return record;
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
  const uint32_t location = _locations[entry];
  if (location == 0) return {};
  const auto change = std::find_if(_changes.rbegin(), _changes.rend(), [=](auto& c) { return c.entry == entry; });
  if (change != _changes.rend()) return {change->record.begin() + kRecordHeader, change->record.end()};

  const uint64_t place = uint64_t{FirstSector(location)} * kSectorBytes;
  std::array<std::byte, kRecordHeader> header{};
  _file->ReadAt(place, header);
  const uint32_t length = GetInt(header, 0);  // with the byte for the compression
  const bool isKnown = _isOfOldBuild || header[4] == std::byte{1} || header[4] == kZlib;
  if (!isKnown || length == 0 || length > SectorCount(location) * kSectorBytes) return {};
  Bytes packed(length - 1);
  packed.resize(_file->ReadAt(place + kRecordHeader, packed));
  return packed;
}

// ---- Writing ----

Bytes RegionFile::Pack(std::span<const std::byte> record) {
  return Deflate::ToZlib(record, 9);
}

void RegionFile::WritePacked(Vector2i chunk, std::span<const std::byte> packed) {
  SLogger::Log(LogComponents::IO, "NBT - Write - begin");
  const uint32_t length = static_cast<uint32_t>(packed.size());
  const uint32_t count = SectorsFor(packed.size() + kRecordHeader);
  if (count > kMostSectors) throw IoError("The record of chunk " + chunk.ToString() + " is too large to be stored");

  std::lock_guard lock(_mutex);
  if (!_journal) Open();
  EraseDroppedEntries();
  if (_journalSize + kChangeHeader + kRecordHeader + length > kLargestJournal) FlushChanges();
  const uint32_t entry = EntryOf(chunk);
  std::vector<uint16_t> users = _users;
  const uint32_t location = FindPlace(_locations[entry], count, users);

  Bytes change(kChangeHeader + kRecordHeader);
  PutInt(change, 4, entry);
  PutInt(change, 8, location);
  PutInt(change, 12, Now());
  PutInt(change, 16, length + kRecordHeader);
  PutInt(change, kChangeHeader, length + 1);
  change[kChangeHeader + 4] = kZlib;
  change.insert(change.end(), packed.begin(), packed.end());
  PutInt(change, 0, Checksum(_journalChecksum, std::span(change).subspan(4)));
  _journal->WriteAt(_journalSize, change);

  _journalSize += change.size();
  _journalChecksum = GetInt(change, 0);
  _changes.push_back({entry, location, GetInt(change, 12), {change.begin() + kChangeHeader, change.end()}});
  _locations[entry] = location;
  _users = std::move(users);
  if (_journalSize > kFullJournal) TryToFlush();
}

// Before the file grows: an entry that points beyond its end would come to point at the record of another chunk.
void RegionFile::EraseDroppedEntries() {
  if (_dropped.empty()) return;
  for (uint32_t entry : _dropped) _file->WriteAt(4 * entry, std::array<std::byte, 4>{});
  _file->Sync();
  _dropped.clear();
}

// Gives back the old sectors of a record and takes new ones; tells where they are.
uint32_t RegionFile::FindPlace(uint32_t location, uint32_t count, std::vector<uint16_t>& users) const {
  const auto old = users.begin() + FirstSector(location), oldEnd = old + SectorCount(location);
  const bool isShared = std::any_of(old, oldEnd, [](uint16_t user) { return user > 1; });
  if (SectorCount(location) == count && !isShared) return location;
  for (auto sector = old; sector != oldEnd; sector++) --*sector;

  auto place = std::search_n(users.begin(), users.end(), count, 0);
  if (place == users.end()) place = users.insert(users.end(), count, 0);
  std::fill_n(place, count, 1);
  return static_cast<uint32_t>(place - users.begin()) << 8 | count;
}

void RegionFile::Flush() {
  std::lock_guard lock(_mutex);
  FlushChanges();
}

void RegionFile::FlushChanges() {
  if (_changes.empty() || !_journal) return;
  _journal->Sync();
  _file->Resize(_users.size() * kSectorBytes);
  for (const Change& change : _changes) {
    std::array<std::byte, 4> number;
    _file->WriteAt(uint64_t{FirstSector(change.location)} * kSectorBytes, change.record);
    PutInt(number, 0, change.location);
    _file->WriteAt(4 * change.entry, number);
    PutInt(number, 0, change.time);
    _file->WriteAt(kSectorBytes + 4 * change.entry, number);
  }
  _file->Sync();
  _journal->Resize(0);
  _journalSize = 0;
  _journalChecksum = 0;
  _changes.clear();
}

void RegionFile::TryToFlush() {
  try {
    FlushChanges();
  } catch (const IoError& error) {
    SLogger::LogException(LogComponents::Exceptions, error);
  }
}
