// What a world keeps beside its land: the player, the time, and how it was made.
//
//   std::optional<Level> level = Level::Load(game.LevelFile());    // none for a new world
//   LevelFile::Write(game.LevelFile(), level->ToBytes());
//
// docs/saved-worlds.md lists the tags. Main thread only, for the player's stacks.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "core/Nbt.h"
#include "core/settings/Globals.h"
#include "storage/PlayerState.h"

// Which build wrote a world.
struct VersionPlatform {
  float version = 1;  // "3.8.7" is 3.87
  std::string platform = "u";

  // From "3.8.7_u"; what cannot be read is 1.0 and "u".
  static VersionPlatform Parse(std::string_view buildVersion);

  // Whether it already stored the game type and where the player looks.
  bool IsCurrent() const { return platform == "J" || (platform == "u" && version > 1.2f); }
  // Whether the id of half slabs still meant double ones.
  bool HasOldSlabs() const { return version < 1.7f; }
};

struct Level {
  int64_t time = 0;  // game ticks
  int32_t seed = 0;
  int32_t mapVersion = -1;
  VersionPlatform version;
  MapType mapType = MapType::Saved;
  MobType mobType = MobType::Peaceful;
  GameType gameType = GameType::Creative;
  PlayerState player;

  // None when the world has no level file yet. Throws an IoError when it is damaged.
  static std::optional<Level> Load(const std::filesystem::path& levelFile);
  static Level FromTags(const NbtCompound& root);

  // As this build writes it. In creative games the inventory is not kept.
  Bytes ToBytes() const;
};
