#include "storage/SavedGame.h"

#include <sys/stat.h>

#include <algorithm>
#include <functional>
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

// Throws when the disk cannot tell.
bool IsFolder(const fs::path& path) {
  return Folders::Exists(path / ".");
}

// What the disk cannot do or tell now waits for the next listing. Whether it could.
bool Try(const std::function<void()>& work) {
  try {
    work();
    return true;
  } catch (const IoError& error) {
    SLogger::LogException(error);
    return false;
  }
}

void Rename(const fs::path& from, const fs::path& to) {
  std::error_code error;
  fs::create_directories(to.parent_path(), error);
  fs::rename(from, to, error);
  if (error) Folders::Fail("Cannot move " + from.string() + " to " + to.string(), error);
}

// A file, or a folder with nothing in it: no mistake about it can cost more.
void Remove(const fs::path& path) {
  std::error_code error;
  fs::remove(path, error);
  if (error) Folders::Fail("Cannot delete " + path.string(), error);
}

// At once, even if the program ends meanwhile.
void DeleteWorld(const fs::path& world) {
  const fs::path gone = Folders::Temporary() / "deleted world";
  Folders::DeleteTree(gone);
  std::error_code error;
  fs::rename(world, gone, error);
  if (error) return Folders::DeleteTree(world);
  Try([&] { Folders::DeleteTree(gone); });  // else with the next one
}

// ---- Worlds of builds that knew no game types ----

// A folder that holds worlds called `region` and `level.dat` is none.
bool IsWorld(const fs::path& folder) {
  const fs::path levelFile = folder / Constants::LevelDatName;
  return Folders::Exists(folder / Constants::RegionDirName) && Folders::Exists(levelFile) && !IsFolder(levelFile);
}

// Under another name where there is already a world of this one.
void Move(const fs::path& from, fs::path to) {
  while (Folders::Exists(to)) to += " (1)";
  Rename(from, to);
}

// They lay directly in Saved, and all were creative. False when there is more to do.
bool MoveOldWorlds() {
  const fs::path saved = SavedFolder(), creative = saved / Constants::CreativeSaveDirName;
  const fs::path survival = saved / Constants::SurvivalSaveDirName;
  if (Folders::EntriesOf(saved).empty()) return false;
  if (IsWorld(creative)) {  // a world of that name, where the folder for all is to be
    const fs::path aside = saved / "Creative (1)";
    Move(creative, aside);
    Move(aside, creative / Constants::CreativeSaveDirName);
  }
  for (const fs::path& entry : Folders::EntriesOf(creative)) {
    if (!IsFolder(entry)) Remove(entry);
  }
  bool areAllMoved = true;
  for (const fs::path& entry : Folders::EntriesOf(saved)) {
    areAllMoved &= Try([&] {
      const bool isTypeFolder = entry == creative || (entry == survival && !IsWorld(survival));
      if (!isTypeFolder && IsFolder(entry)) Move(entry, creative / entry.filename());
    });
  }
  return areAllMoved;
}

// ---- Worlds that are being replaced ----

// They wait here, each in a folder of its game type, as in Saved.
fs::path ReplacedFolder() {
  return Folders::Persistent() / "Replaced";
}

// A world that was moved aside goes back if no other has come in its place, and is deleted otherwise.
void FinishReplacing() {
  for (const fs::path& type : Folders::EntriesOf(ReplacedFolder())) {
    for (const fs::path& aside : Folders::EntriesOf(type)) {
      const fs::path place = SavedFolder() / type.filename() / aside.filename();
      Folders::Exists(place) ? DeleteWorld(aside) : Rename(aside, place);
    }
    Remove(type);
  }
  Remove(ReplacedFolder());
}

// ---- Listing ----

struct Listing {
  std::vector<SavedGame> games;
  bool isWhole = true;  // the disk could tell all
};

void Collect(const fs::path& folder, Listing& found);

// One that cannot be read hides no other. False when there was none in the folder, but only files.
bool CollectIn(const fs::path& folder, Listing& found) {
  const std::vector<fs::path> entries = Folders::EntriesOf(folder);
  size_t files = 0;
  for (const fs::path& entry : entries) {
    found.isWhole &= Try([&] { IsFolder(entry) ? Collect(entry, found) : void(++files); });
  }
  return files < entries.size();
}

void Collect(const fs::path& folder, Listing& found) {
  if (WorldBackup::IsBackup(folder)) return;
  if (!IsTypeFolder(folder) && Folders::Exists(folder / Constants::RegionDirName)) {
    SavedGame game(folder, folder.filename());
    if (Folders::Exists(game.LevelFile())) found.games.push_back(std::move(game));
    return;
  }
  for (const fs::path& inner : Folders::EntriesOf(folder)) WorldBackup::RestoreIfUnfinished(inner);
  if (CollectIn(folder, found)) return;
  for (const fs::path& file : Folders::EntriesOf(folder)) Remove(file);
  Remove(folder);
}

// Of that type, or of all.
std::vector<SavedGame> List(std::optional<GameType> type) {
  Listing found;
  Try(FinishReplacing);
  Try([] {
    if (!OptionsStorage::CreativeGamesMoved() && MoveOldWorlds()) OptionsStorage::CreativeGamesMoved.Set(true);
  });
  found.isWhole &= Try([&] { CollectIn(SavedFolder(), found); });
  std::vector<SavedGame>& games = found.games;
  std::erase_if(games, [=](const SavedGame& game) { return type && game.GameType() != type; });
  if (games.empty() && !found.isWhole) throw IoError("The disk cannot tell which worlds there are");
  std::stable_sort(games.begin(), games.end(),
                   [](const SavedGame& a, const SavedGame& b) { return a.DateTime() > b.DateTime(); });
  return std::move(games);
}

}  // namespace

std::vector<SavedGame> GetSavedGames() {
  return List(std::nullopt);
}
std::vector<SavedGame> GetCreativeSavedGames() {
  return List(GameType::Creative);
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
  std::error_code error;
  return fs::exists(_path, error) || error;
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
  DeleteWorld(_path);
  Init();
}

void SavedGame::ReplaceBy(const fs::path& folder) {
  FinishReplacing();
  if (Exists()) {
    if (!IsWorldBelowSaved(_path)) throw AccessDeniedError("This is no world: " + _path.string());
    Rename(_path, ReplacedFolder() / _path.parent_path().filename() / _path.filename());
  }
  const auto finish = [] { Try(FinishReplacing); };  // what it cannot do now, the next listing does
  try {
    Rename(folder, _path);
  } catch (const IoError&) {
    finish();
    throw;
  }
  finish();
  Init();
}

void SavedGame::DeleteBackup() const {
  WorldBackup::Delete(_path);
}
