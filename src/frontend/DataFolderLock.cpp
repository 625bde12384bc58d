#include "frontend/DataFolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "engine/Errors.h"

// On a disk that knows no locks, the game is played without one.
DataFolderLock::DataFolderLock(const std::filesystem::path& folder)
    : _number(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
  if (_number < 0 || flock(_number, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  close(_number);
  throw IoError("Another copy of the game is using " + folder.string() +
                ". Close it, or give this one a folder of its own with --data FOLDER.");
}

DataFolderLock::~DataFolderLock() {
  if (_number >= 0) close(_number);
}
