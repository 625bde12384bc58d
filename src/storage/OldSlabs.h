// In worlds from before version 1.7 the id of half slabs means double ones. This gives those their own id, once for
// all.
#pragma once

#include <filesystem>

// Goes through all records of a region folder. It may begin anew, however far it came, but only until somebody builds
// in that world. Throws an IoError when the disk fails.
void RenewOldSlabs(const std::filesystem::path& regionFolder);
