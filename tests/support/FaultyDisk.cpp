/*
 * Defines the C library's file functions anew, so that the program's own calls land here, and
 * hands them to the system by calls that go round these definitions. Expect arms one fault and a
 * countdown; FailsNow lowers it for changes and IsBlindNow for looks, and the function that
 * reaches the chosen one returns an error or ends the process. The fault stays armed until the
 * next Expect. Death and loss of power kill the caller, so they belong in a child process, whose
 * end HasSurvived reads.
 */
#include "support/FaultyDisk.h"

#include <dirent.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/uio.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <map>
#include <string>
#include <vector>

#include "core/maths/Randomizer.h"

namespace {

using FaultyDisk::Fault;

std::atomic<Fault> fault = Fault::None;
std::atomic<int> changesLeft = 0;
int partsSeed = 0;

// Every state of each file since it was last synced, only while the power is to fail.
std::map<int, std::vector<std::string>> states;

// The functions of the C library that read and write are below. These go past them; the system takes a place in a file
// in two halves, of which 64-bit machines fill only the first.
ssize_t ReadAt(off_t place, int file, void* bytes, size_t count) {
  const iovec part{bytes, count};
  return syscall(SYS_preadv, file, &part, 1, static_cast<long>(place), static_cast<long>(place >> 32));
}
ssize_t WriteAt(off_t place, int file, const void* bytes, size_t count) {
  // An iovec has no const pointer, though writing only reads from it.
  const iovec part{const_cast<void*>(bytes), count};
  return syscall(SYS_pwritev, file, &part, 1, static_cast<long>(place), static_cast<long>(place >> 32));
}
int Resize(int file, off_t size) {
  return static_cast<int>(syscall(SYS_ftruncate, file, static_cast<long>(size)));
}

std::string ContentOf(int file) {
  struct stat status;
  fstat(file, &status);
  std::string content(static_cast<size_t>(status.st_size), 0);
  ReadAt(0, file, content.data(), content.size());
  return content;
}

// Leaves each page of each file in any of its states.
[[noreturn]] void LosePower() {
  constexpr size_t kPage = 4096;
  Randomizer random(partsSeed);
  for (auto& [file, contents] : states) {
    // The present content may have reached the disk too, so it joins the states to draw from.
    contents.push_back(ContentOf(file));
    const auto any = [&random, &contents = contents]() -> const std::string& {
      return contents[random.Next(static_cast<int>(contents.size()))];
    };
    std::string left(any().size(), 0);
    for (size_t page = 0; page < left.size(); page += kPage) {
      // Drawn anew for each page, so old and new pages can stand side by side. A page past the end
      // of the drawn state stays zero.
      const std::string& state = any();
      if (page < state.size()) left.replace(page, std::min(kPage, left.size() - page), state.substr(page, kPage));
    }
    // Emptied first, so that nothing of a longer content remains behind a shorter one.
    Resize(file, 0);
    WriteAt(0, file, left.data(), left.size());
  }
  kill(getpid(), SIGKILL);
  // Nothing may return from here, even if the signal takes a moment to arrive.
  for (;;) pause();
}

// Whether the change that begins now fails.
bool FailsNow() {
  // Counts only under these two faults. With 3 changes the count goes 2, 1, 0: the third fails,
  // and so does each later one, as the count stays below zero.
  return (fault == Fault::Full || fault == Fault::Death) && --changesLeft <= 0;
}
bool FailsNow(int file) {
  if (fault != Fault::PowerLoss) return FailsNow();
  // Taken before the first change since the last sync, because that content may be what the disk
  // still holds.
  if (states[file].empty()) states[file].push_back(ContentOf(file));
  return --changesLeft <= 0;
}

// Whether the look that begins now fails.
bool IsBlindNow() {
  // Compares with zero exactly, so one look fails and later ones pass. The count goes on below
  // zero, by which WasBlind knows that the look came.
  if (fault != Fault::Blind || --changesLeft != 0) return false;
  errno = EIO;
  return true;
}

int Full() {
  errno = ENOSPC;
  return -1;
}

int Protected() {
  errno = EROFS;
  return -1;
}

}  // namespace

void FaultyDisk::Expect(int change, Fault expected, int seed) {
  fault = expected;
  changesLeft = change;
  partsSeed = seed;
  states.clear();
}

bool FaultyDisk::WasBlind() {
  return fault == Fault::Blind && changesLeft <= 0;
}

bool FaultyDisk::Survives(int change, const std::function<void()>& work) {
  const pid_t child = fork();
  if (child == 0) {
    Expect(change, Fault::Death);
    work();
    // Leaves without the exit handlers and buffered output inherited from the parent, which would
    // otherwise run twice.
    _exit(0);
  }
  return HasSurvived(child);
}

bool FaultyDisk::HasSurvived(int process) {
  int status = 0;
  waitpid(process, &status, 0);
  // Only SIGKILL is the planned death. Another signal or an exit code fails the expectation below,
  // but still answers true.
  const bool isKilled = WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
  EXPECT_TRUE(isKilled || status == 0) << "The process has failed, with status " << status;
  return !isKilled;
}

extern "C" {

ssize_t write(int file, const void* bytes, size_t count) {
  struct stat status;
  // FailsNow stands last, so output to pipes, sockets and terminals does not use up the count.
  const bool fails = fstat(file, &status) == 0 && S_ISREG(status.st_mode) && FailsNow();
  if (fails && fault == Fault::Full) return Full();
  // A death leaves the first half on the disk: 5 bytes of 10.
  const ssize_t written = syscall(SYS_write, file, bytes, fails ? count / 2 : count);
  if (fails) kill(getpid(), SIGKILL);
  return written;
}

int rename(const char* from, const char* to) noexcept {
  if (fault == Fault::Protected) return Protected();
  if (FailsNow()) {
    if (fault == Fault::Full) return Full();
    // Dies before the system is asked, so both names stay as they were.
    kill(getpid(), SIGKILL);
  }
  return static_cast<int>(syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
}

ssize_t pwrite(int file, const void* bytes, size_t count, off_t place) {
  const bool fails = FailsNow(file);
  if (fails && fault == Fault::Full) return Full();
  const ssize_t written = WriteAt(place, file, bytes, fails ? count / 2 : count);
  if (fails && fault == Fault::Death) kill(getpid(), SIGKILL);
  // The half just written is in the file by now, so LosePower takes it in as the latest state.
  if (fails) LosePower();
  if (fault == Fault::PowerLoss) states[file].push_back(ContentOf(file));
  return written;
}

int ftruncate(int file, off_t size) noexcept {
  const bool fails = FailsNow(file);
  if (fails && fault == Fault::Full) return Full();
  if (fails && fault == Fault::Death) kill(getpid(), SIGKILL);
  if (fails) LosePower();
  const int result = Resize(file, size);
  if (fault == Fault::PowerLoss) states[file].push_back(ContentOf(file));
  return result;
}

int fsync(int file) {
  // A sync counts as a change, but a full disk does not make it fail. Power lost here still finds
  // the unsynced states, as they are dropped only below.
  if (FailsNow(file) && fault != Fault::Full) {
    if (fault == Fault::Death) kill(getpid(), SIGKILL);
    LosePower();
  }
  if (fault == Fault::PowerLoss) states.erase(file);
  return 0;
}

int open(const char* path, int flags, ...) {
  if (fault == Fault::Protected && (flags & O_ACCMODE) != O_RDONLY) return Protected();
  if ((flags & O_ACCMODE) == O_RDONLY && IsBlindNow()) return -1;
  va_list arguments;
  va_start(arguments, flags);
  // The mode is passed only along with O_CREAT; reading it otherwise would fetch an argument that
  // is not there.
  const int mode = flags & O_CREAT ? va_arg(arguments, int) : 0;
  va_end(arguments);
  return static_cast<int>(syscall(SYS_openat, AT_FDCWD, path, flags | O_LARGEFILE, mode));
}

// ---- Looking ----

int openat(int folder, const char* path, int flags, ...) {
  if ((flags & O_ACCMODE) == O_RDONLY && IsBlindNow()) return -1;
  va_list arguments;
  va_start(arguments, flags);
  const int mode = flags & O_CREAT ? va_arg(arguments, int) : 0;
  va_end(arguments);
  return static_cast<int>(syscall(SYS_openat, folder, path, flags | O_LARGEFILE, mode));
}

int stat(const char* path, struct stat* status) noexcept {
  return IsBlindNow() ? -1 : fstatat(AT_FDCWD, path, status, 0);
}

int lstat(const char* path, struct stat* status) noexcept {
  return IsBlindNow() ? -1 : fstatat(AT_FDCWD, path, status, AT_SYMLINK_NOFOLLOW);
}

dirent* readdir(DIR* folder) {
  // A DIR belongs to the C library, so no bare system call can replace this one; the library's own
  // function is looked up behind ours.
  static const auto original = reinterpret_cast<dirent* (*)(DIR*)>(dlsym(RTLD_NEXT, "readdir"));
  // Null also means the end of the folder. The errno set by IsBlindNow tells the failure apart.
  return IsBlindNow() ? nullptr : original(folder);
}

ssize_t read(int file, void* bytes, size_t count) {
  struct stat status;
  const bool isFile = fault == Fault::Blind && fstat(file, &status) == 0 && S_ISREG(status.st_mode);
  return isFile && IsBlindNow() ? -1 : syscall(SYS_read, file, bytes, count);
}

ssize_t pread(int file, void* bytes, size_t count, off_t place) {
  return IsBlindNow() ? -1 : ReadAt(place, file, bytes, count);
}
}
