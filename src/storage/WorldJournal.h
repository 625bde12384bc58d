// One save of a world on its way to the disk. All of it takes effect, or nothing, at whatever moment the program ends
// or the device loses its power:
//
//   WorldJournal::Store(world, {chunks, level}, files);     // when a world is saved
//   WorldJournal::Finish(world);                            // before anything in the folder is read or copied
//
// The save is first written to the file `journal` of the world, which appears whole or not at all. Only then do its
// parts go where they belong, and the journal goes last. One that was left behind is brought to its end by the next
// Finish or Store, or dropped if it is damaged.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "core/maths/Vector2i.h"
#include "engine/platform/Folders.h"

class RegionFileCache;

namespace WorldJournal {

using Chunks = std::vector<std::pair<Vector2i, std::shared_ptr<const Bytes>>>;  // packed records
struct Save {
  Chunks chunks;
  Bytes level;  // for LevelFile::Write; empty to keep the one that is there
};

// One thread at a time for a world. The files are those through which its land is read meanwhile. After an IoError the
// save is either as if it had never been, or waits in its journal: then onSafe was called.
void Store(const std::filesystem::path& world, const Save& save, RegionFileCache& files,
           const std::function<void()>& onSafe = {});

// None of the world's files may be open. Makes no file and no folder where nothing was left behind.
void Finish(const std::filesystem::path& world);

}  // namespace WorldJournal
