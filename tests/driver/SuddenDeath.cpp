#include "driver/SuddenDeath.h"

#include <dlfcn.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "driver/Journey.h"

namespace {

std::string chosenOperation;
std::atomic<bool> isCounting = false;
std::atomic<int> changes = 0, changesLeft = 0;
std::atomic<bool> areRegionsFull = false;

void BeforeChange(const char* call) {
  ++changes;
  if (!isCounting || --changesLeft > 0) return;
  std::fprintf(stderr, "\nKilled before %s\n", call);
  kill(getpid(), SIGKILL);
  for (;;) pause();
}

// On 32-bit machines the functions that take a place in a file beyond 2 GB have names of their own.
constexpr bool kHasLongPlaces = sizeof(off_t) > sizeof(long);

// The function of that name in the C library, or in a sanitizer that stands before it.
template <typename Function>
Function* Behind(Function&, const char* name) {
  BeforeChange(name);
  return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

const Journey::Steps kSteps([] {
  Journey::AddStep("die at disk change", [](Journey::Words& words) {
    changesLeft = words.NextInt();
    chosenOperation = words.Take("of") ? words.Next() : "";
    isCounting = chosenOperation.empty();
  });
  Journey::AddStep("let region files fail", [](Journey::Words&) { areRegionsFull = true; });
  Journey::AddStep("let region files work", [](Journey::Words&) { areRegionsFull = false; });
});

}  // namespace

void SuddenDeath::During(const std::string& operation, const std::function<void()>& work) {
  const bool isChosen = operation == chosenOperation;
  std::fprintf(stderr, "Begun: %s\n", operation.c_str());
  const int before = changes;
  if (isChosen) isCounting = true;
  work();
  BeforeChange("anything else");
  if (isChosen) isCounting = false;
  std::fprintf(stderr, "Ended: %s, with %d changes\n", operation.c_str(), changes - before);
}

// These stand in front of the C library's. A plain `write` is left out: the game syncs each file that it fills so.
extern "C" {

int mkdir(const char* path, mode_t mode) noexcept {
  return Behind(mkdir, "mkdir")(path, mode);
}
int rename(const char* from, const char* to) noexcept {
  return Behind(rename, "rename")(from, to);
}
int remove(const char* path) noexcept {
  return Behind(remove, "remove")(path);
}
int unlink(const char* path) noexcept {
  return Behind(unlink, "unlink")(path);
}
int unlinkat(int folder, const char* path, int flags) noexcept {
  return Behind(unlinkat, "unlinkat")(folder, path, flags);
}
int ftruncate(int file, off_t size) noexcept {
  return Behind(ftruncate, kHasLongPlaces ? "ftruncate64" : "ftruncate")(file, size);
}
ssize_t pwrite(int file, const void* bytes, size_t count, off_t place) {
  if (areRegionsFull) {  // nothing else is written at places
    errno = ENOSPC;
    return -1;
  }
  return Behind(pwrite, kHasLongPlaces ? "pwrite64" : "pwrite")(file, bytes, count, place);
}
int fsync(int file) {
  static const bool isSkipped = std::getenv("TARNWICK_NO_SYNC");
  const auto sync = Behind(fsync, "fsync");
  return isSkipped ? 0 : sync(file);
}
}
