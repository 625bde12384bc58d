/*
 * Checks the file operations on real files in a temporary folder, and the reading of the program's
 * assets. Links to /dev/full stand in for a full disk. The first test ties system error numbers to
 * the kinds of exception that callers tell apart; the others look at what is left on disk after a
 * success or a failure.
 */
#include "engine/platform/Folders.h"

#include <gtest/gtest.h>

#include <cerrno>
#include <fstream>
#include <span>
#include <string_view>

#include "engine/Errors.h"
#include "support/TemporaryFolder.h"

namespace fs = std::filesystem;

namespace {

std::span<const std::byte> AsBytes(std::string_view text) {
  return std::as_bytes(std::span(text));
}

std::string Text(const fs::path& path) {
  Bytes content = Folders::ReadFile(path);
  return {reinterpret_cast<const char*>(content.data()), content.size()};
}

// Compares the exact type, since a handler for IoError also catches the kinds derived from it: a
// plain DiskError must not pass for a DiskFullError.
template <typename Kind>
bool Fails(int error) {
  try {
    Folders::Fail("Cannot write", {error, std::generic_category()});
  } catch (const IoError& caught) {
    return typeid(caught) == typeid(Kind);
  }
}

}  // namespace

TEST(Folders, TellAFullDiskAndARefusalFromOtherErrors) {
  // EDQUOT is a used-up quota: for the user the same as a full disk.
  for (int error : {ENOSPC, EDQUOT}) EXPECT_TRUE(Fails<DiskFullError>(error)) << error;
  for (int error : {EACCES, EPERM, EROFS}) EXPECT_TRUE(Fails<AccessDeniedError>(error)) << error;
  for (int error : {EIO, ENOENT, EISDIR}) EXPECT_TRUE(Fails<DiskError>(error)) << error;
}

TEST(Folders, KeepTheOldFileWhenTheNewOneCannotBeWritten) {
  TemporaryFolder folder;
  Folders::ReplaceFile(folder / "a", AsBytes("old"));
  // Every write to /dev/full fails with ENOSPC. As the new content goes there first, the old file
  // is still untouched when the error comes.
  fs::create_symlink("/dev/full", folder / "a.new");  // where the new content is written first
  EXPECT_THROW(Folders::ReplaceFile(folder / "a", AsBytes("new")), DiskFullError);
  EXPECT_EQ(Text(folder / "a"), "old");

  Folders::ReplaceFile(folder / "a", AsBytes("new"));
  EXPECT_EQ(Text(folder / "a"), "new");
  // Only "a" is left: neither the link nor a half-written "a.new" remains.
  EXPECT_EQ(std::distance(fs::directory_iterator(folder.Path()), {}), 1);
}

TEST(Folders, CopyMoveAndDeleteWholeTrees) {
  TemporaryFolder folder;
  fs::create_directories(folder / "world/region");
  Folders::ReplaceFile(folder / "world/level.dat", AsBytes("level"));
  Folders::ReplaceFile(folder / "world/region/r", AsBytes("region"));

  // The folder "games" does not exist yet; the copy has to create it.
  Folders::CopyTree(folder / "world", folder / "games/copy");
  EXPECT_EQ(Text(folder / "games/copy/region/r"), "region");

  Folders::ReplaceFile(folder / "world/region/r", AsBytes("newer"));
  Folders::MoveTree(folder / "world", folder / "games/copy");  // on top of what is there
  EXPECT_EQ(Text(folder / "games/copy/region/r"), "newer");
  EXPECT_FALSE(fs::exists(folder / "world"));

  Folders::DeleteTree(folder / "games");
  // The second call finds nothing to delete, which is no error. Copying from a missing folder,
  // below, is one.
  Folders::DeleteTree(folder / "games");
  EXPECT_FALSE(fs::exists(folder / "games"));
  EXPECT_THROW(Folders::CopyTree(folder / "games", folder / "other"), IoError);
}

TEST(Folders, FindAssetsByNameAndNothingElse) {
  EXPECT_TRUE(Folders::HasAsset("sounds/ButtonClick.wav"));
  EXPECT_FALSE(Folders::ReadAsset("sounds/ButtonClick.wav").empty());
  EXPECT_FALSE(Folders::HasAsset("sounds/none.wav"));
  // A folder is no asset, though the path exists.
  EXPECT_FALSE(Folders::HasAsset("sounds"));
  EXPECT_THROW(Folders::ReadAsset("sounds"), IoError);
  // Names that are empty, absolute or climb with ".." are refused as bad arguments, before it
  // matters whether such a file exists. Backslashes count as separators here, too.
  for (const char* name : {"", "..", "../secret", "texts/../../secret", "/etc/passwd", "texts\\..\\..\\secret"}) {
    EXPECT_THROW(Folders::ReadAsset(name), ArgumentError) << name;
  }
}
