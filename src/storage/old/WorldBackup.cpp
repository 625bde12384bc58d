#include "storage/old/WorldBackup.h"

#include <span>
#include <string>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "engine/Errors.h"
#include "engine/platform/Folders.h"
#include "storage/SavedGame.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kMarkName = "converting";

Bytes NameOf(const fs::path& folder) {
  const std::string name = folder.filename();
  const auto bytes = std::as_bytes(std::span(name));
  return {bytes.begin(), bytes.end()};
}

void Mark(const fs::path& world) {
  std::error_code ignored;  // the file tells what is wrong
  fs::create_directory(world, ignored);
  Folders::ReplaceFile(world / kMarkName, NameOf(world));
}

// In one step, never by copying.
void Rename(const fs::path& from, const fs::path& to) {
  std::error_code error;
  fs::rename(from, to, error);
  if (error) Folders::Fail("Cannot move " + from.string() + " to " + to.string(), error);
}

}  // namespace

fs::path WorldBackup::FolderOf(const fs::path& world) {
  return world.string() + std::string(Constants::ConvertMapPrefix);
}

bool WorldBackup::IsBackup(const fs::path& folder) {
  return folder.string().ends_with(Constants::ConvertMapPrefix) && Folders::Exists(folder / kMarkName) &&
         Folders::ReadFile(folder / kMarkName) != NameOf(folder);
}

void WorldBackup::Make(const fs::path& world) {
  const fs::path backup = FolderOf(world);
  if (Folders::Exists(backup)) throw IoError("Another world is in the way: " + backup.string());
  Mark(world);
  Rename(world, backup);
  Mark(world);
}

void WorldBackup::Restore(const fs::path& world) {
  if (const fs::path backup = FolderOf(world); IsBackup(backup)) {
    Folders::DeleteTree(world / Constants::LevelDatName);  // first: with it, half a world would pass for a whole one
    Folders::DeleteTree(world);
    Rename(backup, world);
  }
  Folders::DeleteTree(world / kMarkName);
}

void WorldBackup::RestoreIfUnfinished(const fs::path& folder) {
  try {
    if (!IsBackup(folder)) return;
    const std::string name = folder.string();
    const fs::path world = name.substr(0, name.size() - Constants::ConvertMapPrefix.size());
    if (!world.has_filename() || SavedGame(world, "").MapVersion() >= SavedGame::CurrentMapVersion) return;
    Restore(world);
  } catch (const IoError& error) {
    SLogger::LogException(error);
  }
}

void WorldBackup::Delete(const fs::path& world) {
  if (const fs::path backup = FolderOf(world); IsBackup(backup)) {
    // These before the mark, or what is left would pass for a world.
    Folders::DeleteTree(backup / Constants::LevelDatName);
    Folders::DeleteTree(backup / Constants::RegionDirName);
    Folders::DeleteTree(backup);
  }
  Folders::DeleteTree(world / kMarkName);
}
