#include "storage/SavedGame.h"

#include <sys/stat.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "core/Nbt.h"
#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Errors.h"
#include "engine/platform/Folders.h"
#include "storage/LevelFile.h"
#include "storage/old/WorldBackup.h"

namespace fs = std::filesystem;

namespace {

fs::path SavedFolder() {
  return Folders::Persistent() / Constants::SaveDirName;
}
// Those that hold the worlds of one game type.
bool IsTypeFolder(const fs::path& folder) {
  return folder == SavedFolder() / Constants::CreativeSaveDirName ||
         folder == SavedFolder() / Constants::SurvivalSaveDirName;
}
bool IsWorldBelowSaved(const fs::path& folder) {
  const fs::path way = folder.lexically_relative(SavedFolder());
  return !way.empty() && *way.begin() != ".." && *way.begin() != "." && !IsTypeFolder(folder);
}

bool Exists(const fs::path& path) {
  std::error_code ignored;
  return fs::exists(path, ignored);
}
std::vector<fs::path> EntriesOf(const fs::path& folder, bool areFolders) {
  std::vector<fs::path> entries;
  std::error_code ignored;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder, ignored)) {
    if (entry.is_directory(ignored) == areFolders) entries.push_back(entry.path());
  }
  return entries;
}

// ---- Worlds of builds that knew no game types ----

bool IsWorld(const fs::path& folder) {
  std::error_code ignored;
  return fs::is_directory(folder / Constants::RegionDirName, ignored) &&
         fs::is_regular_file(folder / Constants::LevelDatName, ignored);
}

// Under another name where there is already a world of this one.
void Move(const fs::path& from, fs::path to) {
  while (Exists(to)) to += " (1)";
  std::error_code error;
  fs::rename(from, to, error);
  if (error) SLogger::LogError(from.string() + " cannot move to " + to.string() + ": " + error.message());
}

// They lay directly in Saved, and all were creative.
void MoveOldWorlds() {
  const fs::path saved = SavedFolder(), creative = saved / Constants::CreativeSaveDirName;
  const fs::path survival = saved / Constants::SurvivalSaveDirName;
  std::error_code ignored;
  if (IsWorld(creative)) {  // a world of that name, where the folder for all is to be
    const fs::path aside = saved / "Creative (1)";
    Move(creative, aside);
    fs::create_directories(creative, ignored);
    Move(aside, creative / Constants::CreativeSaveDirName);
  }
  fs::create_directories(creative, ignored);
  for (const fs::path& file : EntriesOf(creative, false)) Folders::DeleteTree(file);
  for (const fs::path& folder : EntriesOf(saved, true)) {
    if (folder != creative && (folder != survival || IsWorld(survival))) Move(folder, creative / folder.filename());
  }
}

// ---- Worlds that are being replaced ----

// They wait here, each in a folder of its game type, as in Saved.
fs::path ReplacedFolder() {
  return Folders::Persistent() / "Replaced";
}

void Rename(const fs::path& from, const fs::path& to) {
  std::error_code error;
  fs::create_directories(to.parent_path(), error);
  fs::rename(from, to, error);
  if (error) Folders::Fail("Cannot move " + from.string(), error);
}

// A world that was moved aside goes back if no other has come in its place, and is deleted otherwise.
void FinishReplacing() {
  if (!Exists(ReplacedFolder())) return;
  for (const fs::path& type : EntriesOf(ReplacedFolder(), true)) {
    for (const fs::path& aside : EntriesOf(type, true)) {
      const fs::path place = SavedFolder() / type.filename() / aside.filename();
      if (!Exists(place)) Rename(aside, place);
    }
  }
  std::error_code ignored;  // nobody misses what stays there
  fs::remove_all(ReplacedFolder(), ignored);
}

// ---- Listing ----

void Collect(const fs::path& folder, std::vector<SavedGame>& games) {
  if (WorldBackup::IsBackup(folder)) return;
  if (!IsTypeFolder(folder) && Exists(folder / Constants::RegionDirName)) {
    SavedGame game(folder, folder.filename());
    if (Exists(game.LevelFile())) games.push_back(std::move(game));
    return;
  }
  for (const fs::path& inner : EntriesOf(folder, true)) WorldBackup::RestoreIfUnfinished(inner);
  const std::vector<fs::path> folders = EntriesOf(folder, true);
  for (const fs::path& inner : folders) Collect(inner, games);
  if (folders.empty()) Folders::DeleteTree(folder);
}

}  // namespace

std::vector<SavedGame> GetSavedGames() {
  RunGuarded(FinishReplacing);
  const std::vector<fs::path> folders = EntriesOf(SavedFolder(), true);
  if (!OptionsStorage::CreativeGamesMoved() && !folders.empty()) {
    MoveOldWorlds();
    OptionsStorage::CreativeGamesMoved.Set(true);
  }
  std::vector<SavedGame> games;
  for (const fs::path& folder : EntriesOf(SavedFolder(), true)) Collect(folder, games);
  std::stable_sort(games.begin(), games.end(),
                   [](const SavedGame& a, const SavedGame& b) { return a.DateTime() > b.DateTime(); });
  return games;
}

std::vector<SavedGame> GetCreativeSavedGames() {
  std::vector<SavedGame> games = GetSavedGames();
  std::erase_if(games, [](const SavedGame& game) { return game.GameType() != GameType::Creative; });
  return games;
}

// ---- One world ----

SavedGame::SavedGame(const fs::path& path, std::string gameName)
    : _path((path / "").lexically_normal().parent_path()), _gameName(std::move(gameName)) {
  Init();
}

void SavedGame::Init() {
  if (Exists()) {
    const bool isCreative = _path.parent_path().filename() == Constants::CreativeSaveDirName;
    _gameType = isCreative ? ::GameType::Creative : ::GameType::Survival;
  }
  _dateTime = 0;
  _mobType = ::MobType::Peaceful;
  _mapVersion = -1;
  try {
    const std::optional<NbtCompound> root = ::LevelFile::Read(LevelFile());
    if (!root) return;
    const auto& data = root->Get<NbtCompound>("Data");
    _mobType = data.Number<int>("MobType", 0) == 0 ? ::MobType::Peaceful : ::MobType::Normal;
    _mapVersion = data.Number<int32_t>("MapVersion", -1);
  } catch (const IoError& error) {
    SLogger::LogException(error);
    _mapVersion = CurrentMapVersion;
  }
  struct stat status;
  if (stat(LevelFile().c_str(), &status) == 0) _dateTime = status.st_mtime;
}

bool SavedGame::Exists() const {
  return ::Exists(_path);
}
fs::path SavedGame::LevelFile() const {
  return _path / Constants::LevelDatName;
}
fs::path SavedGame::RegionDirectory() const {
  return _path / Constants::RegionDirName;
}
fs::path SavedGame::SavedChunks() const {
  return _path / Constants::SavedChunksName;
}
fs::path SavedGame::Screenshot() const {
  return _path / Constants::ScreenShotName;
}

void SavedGame::Delete() {
  if (!IsWorldBelowSaved(_path)) throw AccessDeniedError("This is no world: " + _path.string());
  DeleteBackup();  // or the old world would come back
  const fs::path gone = Folders::Temporary() / "deleted world";
  Folders::DeleteTree(gone);
  std::error_code error;
  fs::rename(_path, gone, error);
  Folders::DeleteTree(error ? _path : gone);
  Init();
}

void SavedGame::ReplaceBy(const fs::path& folder) {
  FinishReplacing();
  if (Exists()) {
    if (!IsWorldBelowSaved(_path)) throw AccessDeniedError("This is no world: " + _path.string());
    Rename(_path, ReplacedFolder() / _path.parent_path().filename() / _path.filename());
  }
  try {
    Rename(folder, _path);
  } catch (const IoError&) {
    FinishReplacing();
    throw;
  }
  FinishReplacing();
  Init();
}

void SavedGame::DeleteBackup() const {
  WorldBackup::Delete(_path);
}
