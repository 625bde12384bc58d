// The lists of rooms, and what several games that play together leave for each other and for the test that started
// them.

#include <algorithm>

#include "core/settings/OptionsStorage.h"
#include "driver/GameSteps.h"
#include "driver/WindowSteps.h"
#include "engine/interface/Interface.h"
#include "engine/platform/Folders.h"
#include "frontend/rooms/RoomListItem.h"
#include "frontend/worlds/SavedGameListItem.h"
#include "world/Map.h"

using Journey::Words;

namespace {

size_t CountRooms(Words& words) {
  const std::vector<RoomListItem*> rows = NextWidget(words).FindAllInChildren<RoomListItem>();
  return size_t(std::ranges::count_if(rows, &RoomListItem::IsActive));
}

void RefreshUntil(Words& words) {
  const std::string list = words.Next();
  const auto hasRoom = [&] {
    Words path(list);
    if (CountRooms(path) > 0) return true;
    Journey::Do("press MultiPlayerWnd/Refresh");
    Journey::Do("wait until is shown " + list + "/Loading = false");
    Journey::RunFrames(20);
    return false;
  };
  Journey::RunUntil(hasRoom, "No room came into " + list);
}

// Worlds that were saved within one second stand in any order.
void UploadWorld(Words& words) {
  const std::string name = words.Next();
  for (SavedGameListItem* row : Interface::Root().FindAllInChildren<SavedGameListItem>()) {
    if (row->IsActive() && row->Game().GameName() == name) {
      return Journey::Do("press SinglePlayerWnd/" + row->Object().Name() + "/Upload");
    }
  }
  throw Journey::NotPossibleError("No world " + name + " is listed");
}

std::vector<ChunkPtr> LoadedChunks() {
  std::vector<ChunkPtr> chunks;
  for (const ChunkPtr& chunk : TheMap().Chunks()) {
    if (!chunk->IsMakeshift()) chunks.push_back(chunk);
  }
  std::ranges::sort(chunks, {},
                    [](const ChunkPtr& chunk) { return std::pair(chunk->Position().X, chunk->Position().Z); });
  return chunks;
}

// The id and the metadata of each cell.
void WriteMap(Words& words) {
  Bytes cells;
  for (const ChunkPtr& chunk : LoadedChunks()) {
    for (int i = 0; i < Chunk::BLOCKS_COUNT; ++i) {
      const BlockData cell = chunk->GetBlock(i >> 11, i & 127, i >> 7 & 15);
      cells.insert(cells.end(), {std::byte(cell.Id()), std::byte(cell.Data())});
    }
  }
  std::filesystem::create_directories(Journey::PictureFolder());
  Folders::ReplaceFile(Journey::PictureFolder() / (words.Next() + ".map"), cells);
}

const Journey::Steps kSteps([] {
  Journey::AddStep("be called", [](Words& words) { OptionsStorage::PlayerName.Set(words.Next()); });
  Journey::AddStep("never rate", [](Words&) { OptionsStorage::IsRated.Set(true); });
  Journey::AddStep("refresh until a room is in", RefreshUntil);
  Journey::AddStep("upload world", UploadWorld);
  Journey::AddStep("write map", WriteMap);
  Journey::AddValue("rooms in", CountRooms);
  Journey::AddValue("loaded chunks", [](Words&) { return LoadedChunks().size(); });
  Journey::AddValue("has file",
                    [](Words& words) { return std::filesystem::exists(Journey::PictureFolder() / words.Next()); });
});

}  // namespace
