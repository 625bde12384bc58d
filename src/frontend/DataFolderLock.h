// Keeps other copies of the game out of a data folder for as long as it lives: two would destroy each other's land. The
// system lets go of it however the program ends, and nothing is written, so a full disk does not matter.
#pragma once

#include <filesystem>

class DataFolderLock {
 public:
  // Throws an IoError that tells the player what to do when another copy has the folder.
  explicit DataFolderLock(const std::filesystem::path& folder);
  ~DataFolderLock();
  DataFolderLock(const DataFolderLock&) = delete;
  DataFolderLock& operator=(const DataFolderLock&) = delete;

 private:
  int _number;  // the system's, or -1
};
