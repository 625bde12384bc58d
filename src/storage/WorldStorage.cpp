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

}  // namespace

WorldStorage::WorldStorage(SavedGame game) : _game(std::move(game)) {
  WorldJournal::Finish(_game.Path());
  _storedLevel = Level::Load(_game.LevelFile());
  _hasLevelFile = _storedLevel.has_value();
  if (!_storedLevel || !HasOldLand(*_storedLevel)) return;
  const bool isFinite = _storedLevel->gameType == GameType::Creative && _storedLevel->mapType == MapType::Saved;
  if (isFinite) GetMapSize();  // nothing is written into a damaged world
  RegionFileCache files;
  const WorldJournal::Chunks land = RenewOldLand(_game.RegionDirectory(), *_storedLevel);
  WorldJournal::Store(_game.Path(), {land, _storedLevel->ToBytes()}, files);  // the level names this build: never again
}

WorldStorage::~WorldStorage() = default;

Vector2i WorldStorage::GetMapSize() const {
  RegionFile land(_game.RegionDirectory() / RegionFile::GetFileName({0, 0}), RegionFile::ReadOnly());
  const Vector2i size = land.MaxChunkSize();
  std::vector<Vector2i> positions;
  Bounds2i({0, 0}, size).GetVectorsIntoList(positions);
  const auto isThere = [&](Vector2i position) { return land.Read(position).has_value(); };  // its checksum says so
  if (std::ranges::none_of(positions, isThere)) throw IoError(_game.Path().string() + " has no land");
  return size;
}

ChunkProvider& WorldStorage::Open(Map& map, std::unique_ptr<const MapGenerator> generator) {
  _map = &map;
  _chunks = std::make_unique<ChunkStore>(map, _game.Path(), std::move(generator));
  return *_chunks;
}

void WorldStorage::BeginPlay(const PlayerState& player, int64_t time) {
  if (!_storedLevel) LevelFile::Write(_game.LevelFile(), LevelOf(player, time).ToBytes());
  _hasLevelFile = true;
}

std::shared_future<void> WorldStorage::Save(const PlayerState& player, int64_t time) {
  return Save(ChunkStore::Which::NeedsSaving, player, time);
}

std::shared_future<void> WorldStorage::SaveToLeave(const PlayerState& player, int64_t time) {
  const bool isNewAndFinite = !Globals::IsSurvival() && Globals::IsGenerated();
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

bool WorldStorage::IsLastSaveSafe() const {
  return !IsDeleted() && _chunks->IsLastSaveSafe();
}

// What is in memory is not all of it. Its folder may be there again, as loading makes it.
bool WorldStorage::IsDeleted() const {
  std::error_code error;
  return _hasLevelFile && !std::filesystem::exists(_game.LevelFile(), error) && !error;
}

void WorldStorage::MoveTo(SavedGame game) {
  if (game == _game) return;
  _chunks->MoveTo(game.Path(), [&] { game.ReplaceBy(_game.Path()); });
  _game = std::move(game);
}

bool IsReady(const std::shared_future<void>& saved) {
  return saved.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void WaitBeforePause(const std::shared_future<void>& saved) {
  constexpr std::chrono::seconds kLongest(3);  // the system ends programs that take longer than 5
  saved.wait_for(Patience::Stretch(kLongest));
}
