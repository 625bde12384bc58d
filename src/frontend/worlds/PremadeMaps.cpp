#include "frontend/worlds/PremadeMaps.h"

#include "core/settings/Constants.h"
#include "engine/platform/Folders.h"

namespace {

void CopyFile(const std::filesystem::path& asset, const std::filesystem::path& to) {
  const Bytes content = Folders::ReadAsset(asset.string());
  if (content.empty()) throw IoError(asset.string() + " is empty");
  std::error_code error;
  std::filesystem::create_directories(to.parent_path(), error);
  if (error) Folders::Fail("Cannot make " + to.parent_path().string(), error);
  Folders::ReplaceFile(to, content);
}

}  // namespace

// The level file comes last: without it a folder is no world, even if the program ends in between.
void PremadeMaps::CopyTo(SavedGame& game, int map) {
  const std::filesystem::path folder = Constants::StreamingAssetsPathMap(map);
  const std::string region = Constants::McrName(0, 0);
  try {
    CopyFile(folder / Constants::RegionDirName / region, game.RegionDirectory() / region);
    CopyFile(folder / Constants::LevelDatName, game.LevelFile());
  } catch (const IoError&) {
    std::error_code ignored;  // the first error is the one to tell
    std::filesystem::remove_all(game.Path(), ignored);
    throw;
  }
  game.Init();
}
