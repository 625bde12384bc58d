#pragma once

#include <string_view>

// Whether the bytes are a gzipped tar archive of exactly the files level.dat and region/r.0.0.mcr, of at most 128 MB
// together. Nothing is written.
bool IsWorldArchive(std::string_view bytes);
