/*
 * Copies a folder tree by recursion, one call for each folder, and filters files by the ends of
 * their names.
 */
#include "core/Tools.h"

#include <algorithm>

#include "engine/Folders.h"

namespace fs = std::filesystem;

void Tools::CopyTo(const fs::path& source, const fs::path& destination,
                   std::initializer_list<std::string_view> including) {
  try {
    // Emptied first because copy_file fails on a file that already exists.
    fs::remove_all(destination);
    fs::create_directories(destination);
    for (const fs::directory_entry& entry : fs::directory_iterator(source)) {
      std::string name = entry.path().filename().string();
      if (entry.is_directory()) {
        // Folders aren't filtered, so one without a matching file still arrives, empty.
        CopyTo(entry.path(), destination / name, including);
      } else if (std::any_of(including.begin(), including.end(), [&](auto ending) { return name.ends_with(ending); })) {
        fs::copy_file(entry.path(), destination / name);
      }
    }
  } catch (const fs::filesystem_error& error) {
    Folders::Fail("Cannot copy " + source.string() + " to " + destination.string(), error.code());
  }
}
