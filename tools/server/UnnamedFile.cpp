/*
 * Holds incoming bytes in a file that mkostemp makes and unlink at once strips of its name, so
 * that closing the descriptor gives its space on the disk back.
 */
#include "server/UnnamedFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdlib>

namespace {

[[noreturn]] void Fail(const char* what) {
  Folders::Fail(what, {errno, std::generic_category()});
}

}  // namespace

UnnamedFile::UnnamedFile(const std::filesystem::path& folder) {
  std::string name = folder / "incoming-XXXXXX";
  _file = mkostemp(name.data(), O_CLOEXEC);
  if (_file < 0) Fail("Cannot keep what comes in");
  unlink(name.c_str());
}

UnnamedFile::~UnnamedFile() {
  close(_file);
}

void UnnamedFile::Append(std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(_file, bytes.data(), bytes.size());
    if (written < 0 && errno != EINTR) Fail("Cannot keep what comes in");
    // An interrupted write returns -1, which counts as 0 here, so the same bytes are tried again.
    bytes.remove_prefix(size_t(std::max<ssize_t>(written, 0)));
    _size += size_t(std::max<ssize_t>(written, 0));
  }
}

Bytes UnnamedFile::ReadAll() const {
  Bytes content(_size);
  for (size_t place = 0; place < _size;) {
    const ssize_t length = pread(_file, content.data() + place, _size - place, off_t(place));
    // A length of 0 means that the file ends before _size; without this case the loop would never
    // end.
    if (length == 0 || (length < 0 && errno != EINTR)) Fail("Cannot read what came in");
    place += size_t(std::max<ssize_t>(length, 0));
  }
  return content;
}
