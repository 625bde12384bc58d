// Brings the land of old builds up to date, once, when a world is opened for the first time:
//   - creative worlds whose `MapVersion` is below 2 hold records of the old format; survival ones are converted before,
//     by WorldConverter
//   - until version 1.7 the id of half slabs meant double ones
#pragma once

#include <filesystem>
#include <functional>

#include "storage/Level.h"
#include "storage/WorldJournal.h"

bool HasOldLand(const Level& level);

// The records that are to be stored anew, together with a level file of this build. What is damaged is logged and stays
// as it is. Reads the whole world, whose files may not be open. Throws an IoError when the disk fails. The checkpoint
// is called before each chunk, and what it throws ends the work.
WorldJournal::Chunks RenewOldLand(const std::filesystem::path& regionFolder, const Level& level,
                                  const std::function<void()>& checkpoint);
