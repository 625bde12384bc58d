// A target is one way by which the bytes of a stranger come into the game or the server. It needs no line elsewhere:
//
//   const Target kWallet({.name = "wallet", .seeds = Wallets, .run = TakeWallet});
//
// A finding is a report of a sanitizer, a Require that fails, an exception that escapes from `run` or that the engine
// catches, an input that takes 20 s, and 2 GB of memory. So `run` catches just what the header of its code announces.
#pragma once

#include <filesystem>
#include <random>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/platform/Folders.h"

using Chance = std::minstd_rand;

struct Target {
  struct Row {
    std::string_view name;
    std::vector<Bytes> (*seeds)();  // well-formed inputs, by our own writers
    // Starts afresh each time: a finding must come again from its input alone.
    void (*run)(std::span<const std::byte> input);
    // For formats in which a changed byte mostly breaks a length. Three of four inputs go through it, unless it throws.
    Bytes (*mutate)(std::span<const std::byte> input, Chance& chance) = nullptr;
    size_t longest = 4096;  // input, in bytes
  };
  explicit Target(Row row);
};

// `promise` says what should have held.
void Require(bool holds, std::string_view promise);

// One of libFuzzer's own changes, which know what the code has compared its input with.
Bytes MutateBytes(std::span<const std::byte> bytes);
// Below `count`.
inline size_t Pick(Chance& chance, size_t count) {
  return chance() % count;
}

// Without waiting for the disk. Makes the folders above.
void PutFile(const std::filesystem::path& path, std::span<const std::byte> content);

inline std::string_view AsText(std::span<const std::byte> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
inline Bytes AsBytes(std::string_view text) {
  const auto bytes = std::as_bytes(std::span(text));
  return {bytes.begin(), bytes.end()};
}
