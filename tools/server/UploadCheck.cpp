#include "server/UploadCheck.h"

#include <archive.h>
#include <archive_entry.h>

#include <memory>
#include <set>
#include <string>

bool IsWorldArchive(std::string_view bytes) {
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
    const char* name = archive_entry_pathname(entry);
    if (!name || !missing.erase(name)) return false;
    if (archive_entry_filetype(entry) != AE_IFREG || archive_entry_hardlink(entry)) return false;
    const int64_t size = archive_entry_size(entry);
    if (size < 0 || size > bytesLeft || archive_read_data_skip(reader.get()) != ARCHIVE_OK) return false;
    bytesLeft -= size;
  }
  return result == ARCHIVE_EOF && missing.empty();
}
