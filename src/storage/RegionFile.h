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
// The program may end at any moment, and the device lose its power: afterwards each record is its old or its new one.
// For that, new records go to a journal beside the file first, and into the file only once the journal is safe. A
// journal that was left behind is finished when the file is opened, up to its first change that no RegionFile could
// have written. Whoever puts another file in its place from outside deletes the journal too.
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

#include "core/maths/Vector2i.h"
#include "engine/platform/Folders.h"
#include "storage/DiskFile.h"

class RegionFile {
 public:
  static constexpr Vector2i GetFileCoords(Vector2i chunk) { return {chunk.X >> 5, chunk.Z >> 5}; }
  static std::string GetFileName(Vector2i region);  // "r.-1.0.mcr"

  // Brings what journals were left behind in a world's region folder into their files, and deletes them: afterwards the
  // region files alone are the land, and can be copied. Makes no file and no folder. Throws an IoError when a journal
  // cannot be finished. None of the files may be open.
  static void FinishJournals(const std::filesystem::path& regionFolder);

  // Opens the file, or makes an empty one. One that cannot be written is only read until the next Write; where there is
  // none either, it has no records. Damaged entries are dropped and logged. Throws an IoError when the disk fails.
  explicit RegionFile(std::filesystem::path path);
  // Opens the file of an old build, only to read it; nothing on the disk changes. Those builds packed every record with
  // zlib, whatever its compression byte says.
  struct OfOldBuild {};
  RegionFile(std::filesystem::path path, OfOldBuild);
  // Brings everything into the file. What fails is logged, and done when the file is opened again.
  ~RegionFile();

  // The unpacked record of a chunk, or nothing when it was never stored or is damaged. Throws an IoError when the disk
  // fails: the record may be there all the same.
  std::optional<Bytes> Read(Vector2i chunk);
  // Whether the chunk has an entry, be its record damaged or not.
  bool Has(Vector2i chunk);

  // Packs and stores a record in place of the old one. It outlasts the program from then on, and a loss of power from
  // the next Flush on. Throws an IoError; the old record is then still there. A record of more than a million bytes,
  // packed, has no room in the format: that is an IoError too.
  void Write(Vector2i chunk, std::span<const std::byte> record) { WritePacked(chunk, Pack(record)); }
  void WritePacked(Vector2i chunk, std::span<const std::byte> packed);

  // Compression takes most of the time of a Write, and can be done beforehand. Damaged data unpacks to nothing.
  static Bytes Pack(std::span<const std::byte> record);
  static std::optional<Bytes> Unpack(std::span<const std::byte> packed);

  // Brings the new records from the journal into the file. Throws an IoError; they are then still in the journal.
  void Flush();

  // The size of a finite world, told by its region (0, 0) as it was opened: the last chunk on each axis.
  Vector2i MaxChunkSize() const { return _maxChunkSize; }

 private:
  static constexpr int kEntries = 1024;

  // A record on its way into the file, with its place there.
  struct Change {
    uint32_t entry, location, time;
    Bytes record;  // as the file holds it
  };

  void Open();
  void ReadTables();
  void ReadJournal();
  void DropDamagedEntries();
  Vector2i GetMapSize() const;
  uint32_t FindPlace(uint32_t location, uint32_t count, std::vector<uint16_t>& users) const;
  Bytes ReadPacked(uint32_t entry) const;
  void FlushChanges();
  void TryToFlush();

  const std::filesystem::path _path;
  const bool _isOfOldBuild = false;
  std::mutex _mutex;
  std::optional<DiskFile> _file;     // none when there is none and none can be made
  std::optional<DiskFile> _journal;  // none while the file cannot be written
  std::array<uint32_t, kEntries> _locations{};
  std::vector<uint16_t> _users;  // of each sector: more than one when the file is damaged
  std::vector<Change> _changes;  // what the journal holds, in the order of writing
  uint64_t _journalSize = 0;
  uint32_t _journalChecksum = 0;  // of its last change
  Vector2i _maxChunkSize;
};
