// A file that is read and written at places. Every failure is an IoError that names the file.
#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>

class DiskFile {
 public:
  // For reading and writing; made when it is missing.
  static DiskFile Open(const std::filesystem::path& path);
  // None when there is no such file.
  static std::optional<DiskFile> OpenForReading(const std::filesystem::path& path);

  DiskFile(DiskFile&& other) noexcept;
  DiskFile& operator=(DiskFile&& other) noexcept;
  ~DiskFile();

  uint64_t Size() const;
  // Cuts it, or lengthens it with zeros.
  void Resize(uint64_t size);

  // Fills the bytes as far as the file goes, and tells how many there were.
  size_t ReadAt(uint64_t place, std::span<std::byte> bytes) const;
  void WriteAt(uint64_t place, std::span<const std::byte> bytes);

  // Returns once all that was written is safe even if the device loses power. In a file that was deleted nothing is.
  void Sync();

 private:
  DiskFile(const std::filesystem::path& path, int number) : _path(path), _number(number) {}

  std::filesystem::path _path;
  int _number;  // the system's, or -1
};
