/*
 * Ties a world's folder to the running game. The constructor prepares the folder and loads the
 * level; Open must come before saving or moving, since it sets the map and the chunk store that
 * those use. A save gathers its level from the Globals, the map and the player, raises Saving and
 * hands the bytes to the chunk store. Once a level file that was seen has vanished, the world
 * counts as deleted and saves fail at once.
 */
#include "storage/WorldStorage.h"

#include <algorithm>
#include <chrono>
#include <exception>
#include <string>
#include <utility>
#include <vector>

#include "core/maths/Bounds2i.h"
#include "core/settings/Globals.h"
#include "engine/Errors.h"
#include "engine/Patience.h"
#include "engine/platform/Folders.h"
#include "storage/LevelFile.h"
#include "storage/RegionFileCache.h"
#include "storage/WorldJournal.h"
#include "storage/old/OldLand.h"
#include "terrain/MapGenerator.h"
#include "world/Map.h"

namespace {

std::shared_future<void> Failed(const std::string& reason) {
  std::promise<void> saved;
  saved.set_exception(std::make_exception_ptr(IoError(reason)));
  return saved.get_future().share();
}

Vector2i MapSizeOf(const SavedGame& game) {
  // As much as all land of a plain world. A file of some kilobytes can hold a hundred times that, and the game stands
  // still meanwhile.
  constexpr size_t kMostDamage = 128 << 20;
  RegionFile land(game.RegionDirectory() / RegionFile::GetFileName({0, 0}), RegionFile::ReadOnly());
  const Vector2i size = land.MaxChunkSize();
  std::vector<Vector2i> positions;
  Bounds2i({0, 0}, size).GetVectorsIntoList(positions);
  size_t damage = 0;
  for (Vector2i position : positions) {
    const Deflate::Extent record = land.Measure(position);
    if (record.isWhole) return size;  // its checksum says so
    // Only records that are not whole count. With 50 MiB each, the third brings the sum to 150 and
    // ends the search.
    if ((damage += record.bytes) > kMostDamage) break;
  }
  throw IoError(game.Path().string() + " has no land");
}

}  // namespace

std::optional<Level> WorldStorage::Prepare(const SavedGame& game, const std::function<void()>& checkpoint) {
  // Comes before Load, as the journal may hold a newer level file.
  WorldJournal::Finish(game.Path());
  std::optional<Level> level = Level::Load(game.LevelFile());
  if (!level || !HasOldLand(*level)) return level;
  const bool isFinite = level->gameType == GameType::Creative && level->mapType == MapType::Saved;
  if (isFinite) MapSizeOf(game);  // nothing is written into a damaged world
  RegionFileCache files;
  const WorldJournal::Chunks land = RenewOldLand(game.RegionDirectory(), *level, checkpoint);
  WorldJournal::Store(game.Path(), {land, level->ToBytes()}, files);  // the level names this build: never again
  return level;
}

// Relies on the order in which the members are declared: Prepare needs _game filled, and may
// itself write the level file that is looked for after it.
WorldStorage::WorldStorage(SavedGame game)
    : _game(std::move(game)), _storedLevel(Prepare(_game)), _hadLevelFile(Folders::Exists(_game.LevelFile())) {}

WorldStorage::~WorldStorage() = default;

Vector2i WorldStorage::GetMapSize() const {
  return MapSizeOf(_game);
}

ChunkProvider& WorldStorage::Open(Map& map, std::unique_ptr<const MapGenerator> generator) {
  _map = &map;
  _chunks = std::make_unique<ChunkStore>(map, _game.Path(), std::move(generator));
  return *_chunks;
}

void WorldStorage::BeginPlay(const PlayerState& player, int64_t time) {
  if (!_hadLevelFile) LevelFile::Write(_game.LevelFile(), LevelOf(player, time).ToBytes());
  // Set only after the write, so that a failed one leaves the world counted as new, not as
  // deleted.
  _hadLevelFile = true;
}

std::shared_future<void> WorldStorage::Save(const PlayerState& player, int64_t time) {
  return Save(ChunkStore::Which::NeedsSaving, player, time);
}

std::shared_future<void> WorldStorage::SaveToLeave(const PlayerState& player, int64_t time) {
  const bool isNewAndFinite = !Globals::IsSurvival() && Globals::IsGenerated();
  // Set before Save, because LevelOf copies it into the level. All chunks go along, since a plain
  // save would leave out those that need no saving.
  if (isNewAndFinite) Globals::MapType = MapType::Saved;
  return Save(isNewAndFinite ? ChunkStore::Which::All : ChunkStore::Which::NeedsSaving, player, time);
}

Level WorldStorage::LevelOf(const PlayerState& player, int64_t time) const {
  Level level;
  level.time = time;
  level.seed = _map->Seed();
  level.mapType = Globals::MapType;
  level.mobType = Globals::MobType;
  level.gameType = Globals::GameType;
  level.player = player;
  return level;
}

std::shared_future<void> WorldStorage::Save(ChunkStore::Which which, const PlayerState& player, int64_t time) {
  const Level level = LevelOf(player, time);
  std::error_code ignored;  // a list of old builds that nobody reads any more
  if (level.mapType == MapType::Saved) std::filesystem::remove(_game.SavedChunks(), ignored);
  Saving.Raise(level);
  _lastSave = IsDeleted() ? Failed(_game.Path().string() + " was deleted") : _chunks->Save(which, level.ToBytes());
  return _lastSave;
}

bool WorldStorage::IsLastSaveSafe() {
  return !IsDeleted() && _chunks->IsLastSaveSafe();
}

// What is in memory is not all of it. Its folder may be there again, as loading makes it.
bool WorldStorage::IsDeleted() {
  std::error_code error;
  const bool isThere = std::filesystem::exists(_game.LevelFile(), error);
  // Remembers the file once a save has made it. Missing before that is no deletion; missing
  // afterwards is, unless the disk reported an error.
  _hadLevelFile |= isThere;
  return _hadLevelFile && !isThere && !error;
}

void WorldStorage::MoveTo(SavedGame game) {
  if (game == _game) return;
  _chunks->MoveTo(game.Path(), [&] { game.ReplaceBy(_game.Path()); });
  // Reached only when the move went through; if it throws, _game still names the old folder.
  _game = std::move(game);
}

bool IsReady(const std::shared_future<void>& saved) {
  return saved.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void WaitBeforePause(const std::shared_future<void>& saved) {
  constexpr std::chrono::seconds kLongest(3);  // the system ends programs that take longer than 5
  // Returns without telling whether the save has ended. A future without a state, as LastSave
  // gives before the first save, may not come here.
  saved.wait_for(Patience::Stretch(kLongest));
}
