// Many pictures of the screen, smaller and side by side in one file.
#pragma once

#include <filesystem>
#include <vector>

#include "core/Picture.h"

class Texture;

class ContactSheet {
 public:
  ContactSheet(int columns, int timesSmaller) : _columns(columns), _timesSmaller(timesSmaller) {}

  void Add(const Texture& picture);  // all of one size
  size_t Count() const { return _pictures.size(); }
  void Save(const std::filesystem::path& file) const;

 private:
  int _columns, _timesSmaller;
  std::vector<Picture> _pictures;
};
