// tarnwick-fuzz                             lists the targets
// tarnwick-fuzz TARGET [-FLAG...] FOLDER    fuzzes; the seeds are written into the folder, and what it finds worthwhile
// tarnwick-fuzz TARGET [-FLAG...] FILE...   runs these inputs once
//
// The flags are libFuzzer's; -help=1 lists them.

#include "fuzz/Target.h"

#include <pthread.h>
#include <sanitizer/common_interface_defs.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <map>

#include <fmt/format.h>

#include "engine/Errors.h"

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t most);

namespace {

std::map<std::string_view, Target::Row>& AllTargets() {
  static std::map<std::string_view, Target::Row> targets;
  return targets;
}

const Target::Row* chosen = nullptr;

void WriteSeeds(const std::filesystem::path& corpus) {
  int number = 0;
  for (const Bytes& seed : chosen->seeds()) {
    Require(seed.size() <= chosen->longest, "A seed is no longer than its target's inputs");
    PutFile(corpus / fmt::format("seed-{}", ++number), seed);
  }
}

// Ours stand first, so that the caller's hold over them.
void SetFlags(int& count, char**& words) {
  static std::string flags[] = {fmt::format("-max_len={}", chosen->longest),
                                "-timeout=20",
                                "-rss_limit_mb=2048",
                                "-malloc_limit_mb=256",
                                "-detect_leaks=0",  // after each input; they are still looked for at the end
                                "-entropic=0",      // its book-keeping takes longer than most inputs
                                "-print_funcs=0"};
  static std::vector<char*> all{words[0]};
  for (std::string& flag : flags) all.push_back(flag.data());
  all.insert(all.end(), words + 2, words + count);
  count = int(all.size());
  all.push_back(nullptr);
  words = all.data();
}

// Many inputs start threads, and the sanitizer clears its notes on each one's whole stack.
void KeepStacksSmall() {
  pthread_attr_t attributes;
  pthread_attr_init(&attributes);
  pthread_attr_setstacksize(&attributes, 512 << 10);
  pthread_setattr_default_np(&attributes);
  pthread_attr_destroy(&attributes);
}

}  // namespace

Target::Target(Row row) {
  AllTargets().emplace(row.name, row);
}

void Require(bool holds, std::string_view promise) {
  if (holds) return;
  __sanitizer_report_error_summary(fmt::format("BROKEN: {}", promise).c_str());  // heard when the game's log is off
  std::abort();
}

Bytes MutateBytes(std::span<const std::byte> bytes) {
  Bytes changed(bytes.begin(), bytes.end());
  changed.resize(2 * bytes.size() + 16);
  changed.resize(LLVMFuzzerMutate(reinterpret_cast<uint8_t*>(changed.data()), bytes.size(), changed.size()));
  return changed;
}

void PutFile(const std::filesystem::path& path, std::span<const std::byte> content) {
  std::filesystem::create_directories(path.parent_path());
  Require(bool(std::ofstream(path, std::ios::binary) << AsText(content) << std::flush), "A file can be written");
}

// ---- What libFuzzer and the sanitizer call ----

// Freed memory rests for longer than an input lasts, but then is used again: fresh pages are slow to get.
extern "C" const char* __asan_default_options() {
  return "quarantine_size_mb=32:allocator_release_to_os_interval_ms=-1:malloc_context_size=12";
}

extern "C" int LLVMFuzzerInitialize(int* count, char*** words) {
  const auto named = AllTargets().find(*count > 1 ? (*words)[1] : "");
  if (named == AllTargets().end()) {
    for (const auto& target : AllTargets()) fmt::print("{}\n", target.first);
    std::exit(*count > 1 ? 2 : 0);
  }
  chosen = &named->second;
  const char* last = (*words)[*count - 1];
  if (*count > 2 && last[0] != '-' && !std::filesystem::is_regular_file(last)) WriteSeeds(last);
  SetFlags(*count, *words);
  KeepStacksSmall();
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const auto fail = [](const std::string& message, const std::string& trace) {
    Require(false, "Nothing is thrown, but " + message + "\n" + trace);
  };
  SetFailureListener(fail);
  RunGuarded([&] { chosen->run(std::as_bytes(std::span(data, size))); });
  return 0;
}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t most, unsigned seed) {
  Chance chance(seed);
  try {
    if (chosen->mutate && Pick(chance, 4) > 0) {
      const Bytes changed = chosen->mutate(std::as_bytes(std::span(data, size)), chance);
      if (!changed.empty() && changed.size() <= most) {
        std::memcpy(data, changed.data(), changed.size());
        return changed.size();
      }
    }
  } catch (const Error&) {  // it is not of that format any more
  }
  return LLVMFuzzerMutate(data, size, most);
}
