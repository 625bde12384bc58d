// While world X is converted, and until it has opened once, the old world lies beside it as X_temp.
//
// Players may call their worlds so too. The converter therefore puts the file `converting` into both folders, and only
// a folder with this mark is a backup. The mark holds the name X, so that a world which is called X_temp and is itself
// being converted does not pass for the backup of another.
//
// The program may end at any moment in any of these. They throw an IoError when the disk fails.
#pragma once

#include <filesystem>

namespace WorldBackup {

std::filesystem::path FolderOf(const std::filesystem::path& world);
bool IsBackup(const std::filesystem::path& folder);

// Moves the world aside and leaves a new folder in its place. When another world has the backup's name, that is an
// IoError and nothing moves.
void Make(const std::filesystem::path& world);

// Puts the backup back, if there is one, in place of whatever the converter has made.
void Restore(const std::filesystem::path& world);
// The same for any folder that is the backup of a world which was not converted to the end. Failures are only logged.
void RestoreIfUnfinished(const std::filesystem::path& folder);

// The backup, if there is one, and the world's mark.
void Delete(const std::filesystem::path& world);

}  // namespace WorldBackup
