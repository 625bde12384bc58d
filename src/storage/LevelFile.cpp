/*
 * Stores the packed root of a level under one path, with "_new" and "_old" beside it as fallbacks.
 * Read tries the path, then "_new", then "_old", and takes the first that parses and holds a
 * player position. Write keeps the present file as "_old" before it replaces it.
 */
#include "storage/LevelFile.h"

#include <exception>

#include "core/Deflate.h"
#include "core/log/SLogger.h"
#include "engine/Errors.h"

namespace fs = std::filesystem;

namespace {

constexpr size_t kLargest = 16 << 20;  // unpacked

fs::path Beside(const fs::path& path, const char* ending) {
  return path.string() + ending;
}

NbtCompound Parse(const Bytes& content) {
  NbtCompound root = ReadNbtFile(content, kLargest);
  root.Get<NbtCompound>("Data");
  return root;
}

// Find gives null for a missing Player or Pos, so such a root is merely second choice and not
// damaged.
bool HasPlayer(const NbtCompound& root) {
  const auto* player = root.Get<NbtCompound>("Data").Find<NbtCompound>("Player");
  const auto* position = player ? player->Find<NbtList>("Pos") : nullptr;
  return position && position->Values().size() >= 3;
}

}  // namespace

std::optional<NbtCompound> LevelFile::Read(const fs::path& path) {
  std::exception_ptr damage;
  std::optional<NbtCompound> withoutPlayer;
  for (const char* ending : {"", "_new", "_old"}) {
    const fs::path candidate = Beside(path, ending);
    if (!Folders::Exists(candidate)) continue;
    // Outside the try: what ReadFile throws ends the search at once and is not taken for damage.
    const Bytes content = Folders::ReadFile(candidate);
    try {
      NbtCompound root = Parse(content);
      if (!HasPlayer(root)) {
        // Only the first such root is kept, so the path itself goes before "_new" and "_old".
        if (!withoutPlayer) withoutPlayer = std::move(root);
        continue;
      }
      // Puts back the bytes as they were read, without packing them again.
      if (candidate != path) RunGuarded([&] { Folders::ReplaceFile(path, content); });
      return root;
    } catch (const IoError& error) {
      SLogger::LogError(candidate.string() + " is damaged: " + error.what());
      if (!damage) damage = std::current_exception();
    }
  }
  if (damage && !withoutPlayer) std::rethrow_exception(damage);
  return withoutPlayer;
}

void LevelFile::Write(const fs::path& path, std::span<const std::byte> root) {
  SLogger::Log(LogComponents::IO, "Start save level");
  std::error_code ignored;  // the file tells what is wrong
  fs::create_directories(path.parent_path(), ignored);
  RunGuarded([&] {  // without the one before there is still the new one
    if (Folders::Exists(path)) Folders::ReplaceFile(Beside(path, "_old"), Folders::ReadFile(path));
  });
  Folders::ReplaceFile(path, Deflate::ToGzip(root));
  // Must come after the replacement: until then "_new" may be the best copy there is.
  fs::remove(Beside(path, "_new"), ignored);  // older by now
  SLogger::Log(LogComponents::IO, "Finish save level");
}
