/*
 * Checks that a failed copy of a premade map leaves no game behind and that a repeated copy then
 * succeeds.
 */
#include "frontend/worlds/PremadeMaps.h"

#include <gtest/gtest.h>

#include "support/TemporaryFolder.h"

TEST(PremadeMaps, LeavesNoHalfWorldBehind) {
  const TemporaryFolder folder;
  SavedGame game(folder / "Town", "Town");
  // A folder where the level file belongs makes the copy fail.
  std::filesystem::create_directories(game.LevelFile() / "in the way");
  EXPECT_THROW(PremadeMaps::CopyTo(game, 1), IoError);
  EXPECT_FALSE(game.Exists());

  PremadeMaps::CopyTo(game, 1);
  EXPECT_EQ(game.MapVersion(), SavedGame::CurrentMapVersion);
}
