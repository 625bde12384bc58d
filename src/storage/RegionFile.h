// A region file holds up to 32 x 32 chunk records in sectors of 4096 bytes:
//   sector 0   location of each record: first sector << 8 | sector count; 0 for none
//   sector 1   time of each record, in seconds since 1970
//   then       records: length of what follows, compression (1 gzip, 2 zlib), data
// Numbers have 32 bits and are big-endian. The record of chunk (x, z) is entry x + 32 * z, both taken modulo 32.
//
//   RegionFile file(folder / RegionFile::GetFileName(RegionFile::GetFileCoords(chunk)));
//   file.Write(chunk, record);
//   if (auto record = file.Read(chunk)) ...
//
// A record that keeps its sector count stays in its place. Any other moves to the first gap that is large enough, or to
// the end, and its old sectors are free again.
//
// A program that ends in the middle of a Write may leave that record damaged, but no other: see WorldJournal.
//
// Any thread may use a RegionFile; calls wait for each other. There must not be two for the same file.
#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <mutex>
#include <optional>
#include <span>
#include <vector>

#include "core/Deflate.h"
#include "core/maths/Vector2i.h"
#include "engine/platform/Folders.h"
#include "storage/DiskFile.h"

class RegionFile {
 public:
  static constexpr Vector2i GetFileCoords(Vector2i chunk) { return {chunk.X >> 5, chunk.Z >> 5}; }
  static std::string GetFileName(Vector2i region);  // "r.-1.0.mcr"

  // Opens the file, or makes an empty one. One that cannot be written is only read until the next Write; where there is
  // none either, it has no records. Damaged entries are dropped and logged. Throws an IoError when the disk fails.
  explicit RegionFile(std::filesystem::path path);
  // Opens the file only to read it, whatever build wrote it; nothing on the disk changes. Without a file it has no
  // records. Old builds packed every record with zlib, whatever its compression byte says.
  struct ReadOnly {};
  RegionFile(std::filesystem::path path, ReadOnly);

  // The unpacked record of a chunk, or nothing when it was never stored or is damaged. Throws an IoError when the disk
  // fails: the record may be there all the same.
  std::optional<Bytes> Read(Vector2i chunk);
  // What Read would unpack; nothing without a record.
  Deflate::Extent Measure(Vector2i chunk);
  // Whether the chunk has an entry, be its record damaged or not.
  bool Has(Vector2i chunk);

  // Packs and stores a record in place of the old one. It outlasts the program from then on, and a loss of power from
  // the next Flush on. Throws an IoError, after which that record may be damaged, but no other.
  void Write(Vector2i chunk, std::span<const std::byte> record) { WritePacked(chunk, Pack(record)); }
  void WritePacked(Vector2i chunk, std::span<const std::byte> packed);
  void Flush();
  // The format has none for records of more than a million bytes, packed. Such a one is an IoError.
  static bool HasRoomFor(std::span<const std::byte> packed);

  // Compression takes most of the time of a Write, and can be done beforehand. Damaged data unpacks to nothing.
  static Bytes Pack(std::span<const std::byte> record);
  static std::optional<Bytes> Unpack(std::span<const std::byte> packed);

  // The size of a finite world, told by its region (0, 0) as it was opened: the last chunk on each axis.
  Vector2i MaxChunkSize() const { return _maxChunkSize; }

 private:
  static constexpr int kEntries = 1024;

  void Open();
  void ReadTables();
  void DropDamagedEntries();
  Vector2i GetMapSize() const;
  void EraseDroppedEntries();
  void WriteInt(uint64_t place, uint32_t value);
  uint32_t FindPlace(uint32_t location, uint32_t count, std::vector<uint16_t>& users) const;
  Bytes ReadPacked(uint32_t entry) const;

  const std::filesystem::path _path;
  const bool _isReadOnly = false;
  std::mutex _mutex;
  std::optional<DiskFile> _file;  // none when there is none and none can be made
  bool _canWrite = false;
  bool _isSynced = true;
  std::array<uint32_t, kEntries> _locations{};
  std::vector<uint16_t> _users;    // of each sector: two when the file is damaged
  std::vector<uint32_t> _dropped;  // damaged entries that the file still holds
  Vector2i _maxChunkSize;
};
