// A folder of the test's own, in which the game also finds its persistent files. Gone with the test.
#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

#include "engine/Errors.h"
#include "engine/platform/Folders.h"

class TemporaryFolder {
 public:
  TemporaryFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "tarnwick-test-XXXXXX").string();
    if (!mkdtemp(name.data())) throw IoError("Cannot make a folder for the test");
    _path = name;
    Folders::SetPersistent(_path);
  }
  ~TemporaryFolder() { std::filesystem::remove_all(_path); }
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;

  const std::filesystem::path& Path() const { return _path; }
  std::filesystem::path operator/(const std::filesystem::path& name) const { return _path / name; }

 private:
  std::filesystem::path _path;
};
