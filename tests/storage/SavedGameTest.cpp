/*
 * Checks how saved worlds are listed, moved, deleted and replaced, on real folders below a
 * temporary one. Put makes a world with a chosen age, the function under test runs, and NamesOf
 * turns the resulting list into short texts that show order and game type at once. Links that lead
 * to themselves stand for paths the disk cannot tell about. The last two tests repeat a
 * replacement with the fault one step later each time, until it gets through without meeting it.
 */
#include "storage/SavedGame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <fstream>

#include "core/settings/OptionsStorage.h"
#include "engine/Errors.h"
#include "storage/Level.h"
#include "storage/LevelFile.h"
#include "support/FaultyDisk.h"
#include "support/TemporaryFolder.h"

namespace fs = std::filesystem;

namespace {

struct SavedGameTest : testing::Test {
  // The setting is not part of the test object. It must be false at the start for worlds to be
  // moved from their old place.
  SavedGameTest() { OptionsStorage::CreativeGamesMoved.Set(false); }

  // A world that was saved so many minutes ago.
  fs::path Put(const std::string& name, int age = 0) const {
    const fs::path path = folder / "Saved" / name;
    fs::create_directories(path / "region");
    LevelFile::Write(path / "level.dat", Level{.mobType = MobType::Normal}.ToBytes());
    // Has to come after the write, which sets the time to now.
    fs::last_write_time(path / "level.dat", fs::file_time_type::clock::now() - std::chrono::minutes(age));
    return path;
  }
  static std::vector<std::string> NamesOf(const std::vector<SavedGame>& games) {
    std::vector<std::string> names;
    for (const SavedGame& game : games) {
      names.push_back((game.GameType() == GameType::Creative ? "creative " : "survival ") + game.GameName());
    }
    return names;
  }

  TemporaryFolder folder;
};

using testing::ElementsAre;

}  // namespace

TEST_F(SavedGameTest, AreListedFromTheNewest) {
  EXPECT_TRUE(GetSavedGames().empty());
  const time_t start = time(nullptr);
  Put("Creative/A", 5);
  Put("Survival/B", 3);
  Put("Creative/C", 9);
  EXPECT_THAT(NamesOf(GetSavedGames()), ElementsAre("survival B", "creative A", "creative C"));
  EXPECT_THAT(NamesOf(GetCreativeSavedGames()), ElementsAre("creative A", "creative C"));
  const SavedGame game = GetSavedGames().front();
  EXPECT_EQ(game.MobType(), MobType::Normal);
  EXPECT_EQ(game.MapVersion(), 2);
  // B is 3 minutes old, so 180 seconds lead back to the moment it was put there.
  EXPECT_GE(game.DateTime() + 180, start);
  EXPECT_LE(game.DateTime() + 180, time(nullptr) + 1);  // that clock may lag by a tick
}

TEST_F(SavedGameTest, DoNotHideEachOther) {
  Put("Creative/region", 1);
  Put("Creative/Good", 2);
  // Written after Put, so its time is now and it is the newest. A level that cannot be read does
  // not keep the world off the list.
  std::ofstream(Put("Creative/Damaged") / "level.dat") << "?";
  fs::remove(folder / "Saved/Creative/Damaged/level.dat_old");
  fs::create_directories(folder / "Saved/Creative/Empty/inner");
  std::ofstream(folder / "Saved/Creative/Empty/inner/file") << "?";
  fs::create_directories(folder / "Saved/Survival/Without level/region");
  for (const char* unreadable : {"Saved/Loop", "Saved/Creative/Loop"}) fs::create_symlink("Loop", folder / unreadable);
  std::vector<SavedGame> games = GetSavedGames();
  EXPECT_THAT(NamesOf(games), ElementsAre("creative Damaged", "creative region", "creative Good"));
  EXPECT_EQ(games[0].MapVersion(), 2);
  EXPECT_FALSE(fs::exists(folder / "Saved/Creative/Empty/inner"));
  // A folder with a region but no level is not listed, yet it stays, unlike the one above that has
  // neither.
  EXPECT_TRUE(fs::exists(folder / "Saved/Survival/Without level/region"));
  EXPECT_TRUE(fs::is_symlink(folder / "Saved/Creative/Loop"));
  EXPECT_TRUE(SavedGame(folder / "Saved/Creative/Loop", "Loop").Exists()) << "in doubt the player is asked";
}

TEST_F(SavedGameTest, AnEmptyListMeansThatThereAreNone) {
  Put("Survival/B");
  fs::create_symlink("Creative", folder / "Saved/Creative");  // leads to itself, so the disk cannot tell
  EXPECT_THAT(NamesOf(GetSavedGames()), ElementsAre("survival B"));
  // The list of both kinds puts up with one unreadable half and shows the other. Asked for that
  // half alone, it has to throw, as an empty list would say that there are no worlds.
  EXPECT_THROW(GetCreativeSavedGames(), IoError);
  fs::remove_all(folder / "Saved");
  EXPECT_THAT(GetCreativeSavedGames(), testing::IsEmpty());
  fs::create_symlink("Saved", folder / "Saved");
  EXPECT_THROW(GetSavedGames(), IoError);
}

TEST_F(SavedGameTest, MoveFromWhereOldBuildsPutThem) {
  // These worlds lie directly in the folder of all worlds, and two bear the names of the folders
  // that now divide it. Saved/Creative must therefore end up inside a new folder of its own name.
  Put("Creative", 1);
  Put("Survival", 2);
  Put("B", 3);
  EXPECT_THAT(NamesOf(GetSavedGames()), ElementsAre("creative Creative", "creative Survival", "creative B"));
  EXPECT_TRUE(fs::exists(folder / "Saved/Creative/Creative/level.dat"));

  // Without this the next listing would take the move for done and leave the second B where it is.
  OptionsStorage::CreativeGamesMoved.Set(false);
  Put("B", 4);  // there is one already
  Put("Survival/D", 5);
  EXPECT_THAT(NamesOf(GetSavedGames()),
              ElementsAre("creative Creative", "creative Survival", "creative B", "creative B (1)", "survival D"));
}

TEST_F(SavedGameTest, DeleteThemselvesAndNothingElse) {
  const fs::path a = Put("Creative/A"), b = Put("Creative/B");
  // The path ends in a separator, so its last part is empty; the world must be found all the same.
  SavedGame game(a / "", "A");
  game.Delete();
  EXPECT_FALSE(game.Exists());
  EXPECT_EQ(game.DateTime(), 0);
  // None of these is a world within one of the two folders. The later ones get to the same places
  // by dots: Saved/x/../.. is the temporary folder itself.
  for (const fs::path& path : {folder / "Saved", folder / "Saved/Creative", folder / "Saved/Survival", folder.Path(),
                               folder / "Saved/Creative/.", folder / "Saved/Creative/..", folder / "Saved/x/../.."}) {
    EXPECT_THROW(SavedGame(path, "").Delete(), AccessDeniedError) << path;
  }
  EXPECT_TRUE(SavedGame(b, "B").Exists());
}

TEST_F(SavedGameTest, DropOnlyTheirOwnBackup) {
  const fs::path world = Put("Creative/A"), other = Put("Creative/A_temp");
  // Only the world is marked, so the folder that bears the name of its backup is somebody's world
  // and stays. It goes once both are marked.
  std::ofstream(world / "converting").flush();
  SavedGame(world, "A").DeleteBackup();
  EXPECT_TRUE(fs::exists(other));
  std::ofstream(world / "converting").flush();
  std::ofstream(other / "converting").flush();
  SavedGame(world, "A").DeleteBackup();
  EXPECT_FALSE(fs::exists(other));
  EXPECT_FALSE(fs::exists(world / "converting"));
}

TEST_F(SavedGameTest, AWorldInTheWayGoesOnlyWhenTheOtherHasComeInItsPlace) {
  SavedGame mine(Put("Creative/Mine"), "Mine");
  std::ofstream(mine.Path() / "old") << "castle";
  const fs::path room = folder / "Downloaded/5";
  EXPECT_THROW(mine.ReplaceBy(room), IoError);  // there is none
  EXPECT_TRUE(fs::exists(mine.Path() / "old"));

  fs::create_directories(room / "new");
  mine.ReplaceBy(room);
  EXPECT_TRUE(fs::exists(mine.Path() / "new"));
  EXPECT_FALSE(fs::exists(mine.Path() / "old"));
  EXPECT_FALSE(fs::exists(room));
}

// Once the other is in its place, trying again would replace it by a remnant.
TEST_F(SavedGameTest, AFailureWhileAWorldIsReplacedIsToldOnlyIfNothingHasChanged) {
  // Each round blinds a later look at the disk, until one ends without having come to it. That one
  // has tried all the looks.
  for (int look = 1, isBlind = true; isBlind; look++) {
    fs::remove_all(folder / "Saved");
    SavedGame mine(Put("Creative/Mine"), "Mine");
    const fs::path room = Put("../Upload/game");
    std::ofstream(room / "bridge") << "new";
    bool isReplaced = true;
    FaultyDisk::Expect(look, FaultyDisk::Fault::Blind);
    try {
      mine.ReplaceBy(room);
    } catch (const IoError&) {
      isReplaced = false;
    }
    // Asked before the next Expect, which begins a new count.
    isBlind = FaultyDisk::WasBlind();
    FaultyDisk::Expect(0, FaultyDisk::Fault::None);
    ASSERT_THAT(NamesOf(GetSavedGames()), ElementsAre("creative Mine")) << look;
    // The new world is in exactly one place: in that of the old one if nothing was thrown,
    // otherwise still where it came from.
    EXPECT_EQ(fs::exists(mine.Path() / "bridge"), isReplaced) << look;
    EXPECT_EQ(fs::exists(room / "bridge"), !isReplaced) << look;
  }
}

TEST_F(SavedGameTest, AKillWhileAWorldIsReplacedLeavesOneOfTheTwo) {
  bool hasEnded = false;
  for (int change = 1; !hasEnded; change++) {
    fs::remove_all(folder / "Saved");
    SavedGame mine(Put("Creative/Mine"), "Mine");
    std::ofstream(mine.Path() / "castle") << "mine";
    const fs::path room = Put("../Upload/game");
    hasEnded = FaultyDisk::Survives(change, [&] { mine.ReplaceBy(room); });
    ASSERT_THAT(NamesOf(GetSavedGames()), ElementsAre("creative Mine")) << change;
    // Either the old world stands and the new one still waits, or the new one has moved in and its
    // folder is gone. The listing comes first because it may have to put a world back.
    EXPECT_EQ(fs::exists(room), fs::exists(mine.Path() / "castle")) << change;

    mine.Delete();
    EXPECT_THAT(GetSavedGames(), testing::IsEmpty()) << "the one that was replaced never comes back";
  }
}
