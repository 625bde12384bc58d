// The world that is played, on disk. The game's scene holds one as long as the world is open:
//
//   WorldStorage storage(*Globals::SavedGame);
//   if (const auto& level = storage.StoredLevel()) ...    // clock, player, map and game type; none in a new world
//   map.Init(...);                                        // finite worlds reach to storage.GetMapSize()
//   ChunkProvider& chunks = storage.Open(map, std::make_unique<MapGenerator>(...));
//
//   storage.BeginPlay(player.State(), clock.Ticks());     // once the land round the player is there
//   storage.Save(player.State(), clock.Ticks());          // now and then: see AutoSaver
//
//   auto saved = storage.SaveToLeave(player.State(), clock.Ticks());
//   co_await Until([=] { return IsReady(saved); });
//   saved.get();                                          // throws what went wrong: ask whether to try again
//
// Main thread only, but for Prepare.
#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <optional>

#include "core/maths/Vector2i.h"
#include "engine/Event.h"
#include "storage/ChunkProvider.h"
#include "storage/ChunkStore.h"
#include "storage/Level.h"
#include "storage/SavedGame.h"

class Map;
class MapGenerator;

class WorldStorage {
 public:
  // Prepares the world.
  explicit WorldStorage(SavedGame game);
  // Ends the saves that were begun.
  ~WorldStorage();

  // Brings a save that the last program began to its end, and a world from before version 1.7 up to date, which takes a
  // while and needs room on the disk; then gives the level file, or none in a new world. Throws an IoError when that is
  // damaged, or something cannot be done. Any thread: where the player may lose patience, it is called before the world
  // is opened, and what the checkpoint throws ends the work.
  static std::optional<Level> Prepare(
      const SavedGame& game, const std::function<void()>& checkpoint = [] {});

  const SavedGame& Game() const { return _game; }
  const std::optional<Level>& StoredLevel() const { return _storedLevel; }  // as it was when the world opened
  // The last chunk of a finite world on each axis. Throws an IoError when none of its chunks can be read: then it is
  // damaged. Only before Open.
  Vector2i GetMapSize() const;

  // Rooms have no generator.
  ChunkProvider& Open(Map& map, std::unique_ptr<const MapGenerator> generator);

  // A world without a level file gets one at once: a new one is among the saved ones from its first moment on. Throws
  // an IoError; the next save tries again.
  void BeginPlay(const PlayerState& player, int64_t time);

  // Stores the world as it is at this moment, as one, without holding up the game. The result is ready when all of it
  // is safe, or throws what went wrong, also when somebody has deleted the world; then everything is tried again with
  // the next one.
  std::shared_future<void> Save(const PlayerState& player, int64_t time);
  // The same for the last time. A new creative world becomes a finite one: the land that is there now.
  std::shared_future<void> SaveToLeave(const PlayerState& player, int64_t time);
  // Once the last save has ended: see ChunkStore.
  bool IsLastSaveSafe();

  // For tests that compare the world with what was saved. They hear of a level and a chunk before the disk can have it.
  Event<const Level&> Saving;
  Event<const Chunk&>& StoringChunk() { return _chunks->Storing; }  // after Open; also between saves
  Event<>& SaveBegun() { return _chunks->Begun; }                   // it holds all that was told before
  const std::shared_future<void>& LastSave() const { return _lastSave; }

  // Keeps the world of a room among the saved ones, in place of the one that is there. Nobody may load chunks
  // meanwhile. Throws an IoError; both are then where they were.
  void MoveTo(SavedGame game);

 private:
  bool IsDeleted();
  Level LevelOf(const PlayerState& player, int64_t time) const;
  std::shared_future<void> Save(ChunkStore::Which which, const PlayerState& player, int64_t time);

  SavedGame _game;
  std::optional<Level> _storedLevel;
  bool _hadLevelFile = false;  // since the world opened: if it is missing now, somebody has deleted it
  Map* _map = nullptr;
  std::unique_ptr<ChunkStore> _chunks;
  std::shared_future<void> _lastSave;
};

// Whether a save has ended, well or not.
bool IsReady(const std::shared_future<void>& saved);
// For OnPause: waits for its end, but not so long that the system loses patience with the program.
void WaitBeforePause(const std::shared_future<void>& saved);
