// The phone's photo gallery, which shows the pictures in Folders::Pictures().
#pragma once

#include <filesystem>

class IGallery {
 public:
  virtual ~IGallery() = default;

  // Asks the gallery to take a new file in. True once it has; until then, ask again.
  virtual bool ScanMedia(const std::filesystem::path& picture) = 0;

  virtual void Open() = 0;
};
