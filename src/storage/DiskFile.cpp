/*
 * Wraps a POSIX file descriptor for reading and writing at offsets, and turns failures into
 * exceptions that name the path. The object owns its descriptor; moving passes it on and leaves -1
 * in a newly moved-from object. Reads and writes loop, since the system may handle fewer bytes
 * than asked or be interrupted by a signal.
 */
#include "storage/DiskFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <utility>

#include "engine/Errors.h"
#include "engine/platform/Folders.h"

namespace {

[[noreturn]] void Fail(const char* what, const std::filesystem::path& path) {
  Folders::Fail(what + path.string(), {errno, std::generic_category()});
}

}  // namespace

DiskFile DiskFile::Open(const std::filesystem::path& path) {
  const int number = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
  if (number < 0) Fail("Cannot open ", path);
  return {path, number};
}

std::optional<DiskFile> DiskFile::OpenForReading(const std::filesystem::path& path) {
  const int number = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (number < 0 && errno == ENOENT) return std::nullopt;
  if (number < 0) Fail("Cannot open ", path);
  return DiskFile(path, number);
}

DiskFile::DiskFile(DiskFile&& other) noexcept
    : _path(std::move(other._path)), _number(std::exchange(other._number, -1)) {}

DiskFile& DiskFile::operator=(DiskFile&& other) noexcept {
  // The old descriptor goes to the other object, whose destructor closes it.
  std::swap(_path, other._path);
  std::swap(_number, other._number);
  return *this;
}

DiskFile::~DiskFile() {
  if (_number >= 0) close(_number);
}

uint64_t DiskFile::Size() const {
  struct stat status;
  if (fstat(_number, &status) != 0) Fail("Cannot measure ", _path);
  return static_cast<uint64_t>(status.st_size);
}

void DiskFile::Resize(uint64_t size) {
  if (ftruncate(_number, static_cast<off_t>(size)) != 0) Fail("Cannot resize ", _path);
}

size_t DiskFile::ReadAt(uint64_t place, std::span<std::byte> bytes) const {
  size_t done = 0;
  while (done < bytes.size()) {
    const ssize_t read = pread(_number, bytes.data() + done, bytes.size() - done, static_cast<off_t>(place + done));
    // The end of the file: reading 20 bytes at place 4 of a file of 10 returns 6.
    if (read == 0) break;
    if (read > 0) {
      done += static_cast<size_t>(read);
    } else if (errno != EINTR) {
      Fail("Cannot read ", _path);
    }
  }
  return done;
}

void DiskFile::WriteAt(uint64_t place, std::span<const std::byte> bytes) {
  while (!bytes.empty()) {
    const ssize_t written = pwrite(_number, bytes.data(), bytes.size(), static_cast<off_t>(place));
    if (written >= 0) {
      bytes = bytes.subspan(static_cast<size_t>(written));
      place += static_cast<uint64_t>(written);
    } else if (errno != EINTR) {
      Fail("Cannot write ", _path);
    }
  }
}

void DiskFile::Sync() {
  struct stat status;
  if (fsync(_number) != 0 || fstat(_number, &status) != 0) Fail("Cannot write ", _path);
  // On a file without a name, writing and syncing still succeed through the open descriptor, but
  // its content vanishes once it is closed; hence the look at the link count.
  if (status.st_nlink == 0) throw IoError("Somebody has deleted " + _path.string());
}
