// A file on the disk of the given folder that has no name, and so is gone with the last who holds it. Every failure is
// an IoError.
#pragma once

#include <string_view>

#include "engine/platform/Folders.h"

class UnnamedFile {
 public:
  explicit UnnamedFile(const std::filesystem::path& folder);
  ~UnnamedFile();
  UnnamedFile(const UnnamedFile&) = delete;
  UnnamedFile& operator=(const UnnamedFile&) = delete;

  size_t Size() const { return _size; }
  void Append(std::string_view bytes);
  Bytes ReadAll() const;

 private:
  int _file = -1;
  size_t _size = 0;
};
