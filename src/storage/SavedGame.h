// A world's folder on this device, and what the menu shows of it.
//
//   for (const SavedGame& game : GetSavedGames()) list.Add(game.GameName(), game.DateTime());
//   Globals::SavedGame = std::make_shared<SavedGame>(Constants::SavePathMap(name), name);     // a new one
//
// In the folder lie
//   level.dat       the player, the time and how the world was made
//   region          the land, in region files
//   screen.png      what the player saw last
//   saved.chk       in old worlds: which chunks were stored
// and the folder lies in Saved/Creative or Saved/Survival.
#pragma once

#include <cstdint>
#include <ctime>
#include <filesystem>
#include <string>
#include <vector>

#include "core/settings/Globals.h"

class SavedGame {
 public:
  static constexpr int32_t CurrentMapVersion = 2;

  SavedGame(const std::filesystem::path& path, std::string gameName);
  // Reads the folder again.
  void Init();

  const std::filesystem::path& Path() const { return _path; }
  const std::string& GameName() const { return _gameName; }
  // Also true when the disk cannot tell: whoever wants the place for another world has to ask.
  bool Exists() const;

  std::filesystem::path LevelFile() const;
  std::filesystem::path RegionDirectory() const;
  std::filesystem::path SavedChunks() const;
  std::filesystem::path Screenshot() const;

  std::time_t DateTime() const { return _dateTime; }  // of the last save; 0 before the first
  ::GameType GameType() const { return _gameType; }
  ::MobType MobType() const { return _mobType; }
  // 2 as this build writes worlds, less or -1 for those to convert. A damaged one counts as 2, so nobody converts it.
  int32_t MapVersion() const { return _mapVersion; }
  // Whether the menu offers a WorldConverter in place of opening it.
  bool NeedsConverting() const { return _mapVersion < CurrentMapVersion && _gameType != GameType::Creative; }

  // Deletes the world at once, even if the program ends meanwhile. What is no world below Saved is an
  // AccessDeniedError.
  void Delete();

  // Moves the world in that folder here. The one in the way is moved aside, and deleted last; after an IoError it is
  // back, and after a kill in between the next GetSavedGames brings it back.
  void ReplaceBy(const std::filesystem::path& folder);

  // Once a converted world has opened: deletes the old one, if there is one.
  void DeleteBackup() const;

  // By the folder alone.
  bool operator==(const SavedGame& other) const { return _path == other._path; }

 private:
  std::filesystem::path _path;
  std::string _gameName;
  std::time_t _dateTime = 0;
  ::GameType _gameType = GameType::Survival;
  ::MobType _mobType = MobType::Peaceful;
  int32_t _mapVersion = -1;
};

// All saved worlds, the newest first. Worlds of builds that knew no game types move to their new place, and folders
// without any other in them go. A world whose conversion was cut short is first restored from its backup; backups are
// never listed. What the disk cannot read is logged and left out, and stays; if that leaves none, this is an IoError.
std::vector<SavedGame> GetSavedGames();
std::vector<SavedGame> GetCreativeSavedGames();
