// Builds before this one kept a journal for each region file, in place of one for the world. One that such a build left
// behind holds records that may not be in the region file yet.
#pragma once

#include <filesystem>

// Brings what journals were left behind into their region files, and deletes them. Throws an IoError when one cannot be
// finished; it is then still there. None of the files may be open.
void FinishRegionJournals(const std::filesystem::path& regionFolder);
