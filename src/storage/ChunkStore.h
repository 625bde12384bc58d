// The open world between memory and disk. Its land, its creatures and its player always belong to one moment on disk,
// that of the last save, and in memory no change is lost: what a player built comes back as it was.
//
//   ChunkStore store(map, world, std::make_unique<MapGenerator>(...));
//   store.GetChunks(positions);                                     // any thread
//   auto saved = store.Save(Which::NeedsSaving, level.ToBytes());   // every 20 seconds, and when the world is left
//
// Chunks that leave the window wait for the next save. A thread of the store's own packs them, and then writes each
// save as one: see WorldJournal. A table knows what is newer than the disk.
#pragma once

#include <filesystem>
#include <functional>
#include <future>
#include <memory>
#include <thread>
#include <unordered_map>
#include <vector>

#include "core/maths/Vector2i.h"
#include "engine/Event.h"
#include "engine/Mutex.h"
#include "storage/ChunkProvider.h"
#include "storage/ChunkRecord.h"
#include "storage/RegionFileCache.h"

class Map;
class MapGenerator;

class ChunkStore : public ChunkProvider {
 public:
  // Without a generator, as in rooms, a place that has no record gives air, which is never stored.
  ChunkStore(Map& map, std::filesystem::path world, std::unique_ptr<const MapGenerator> generator);
  // Ends the saves that were begun. What has changed since the last one is lost.
  ~ChunkStore() override;

  std::vector<ChunkPtr> GetChunks(std::span<const Vector2i> positions) override;

  // Main thread. Stores the world as it is now: those chunks of the window that need saving, or all, what has left the
  // window since the last save, and the level file, unless it is empty. The result is ready when it is safe on disk. It
  // throws what went wrong; the next save then stores that as well. A chunk that is too large for its region file holds
  // back nothing else.
  enum class Which { NeedsSaving, All };
  std::shared_future<void> Save(Which which, Bytes level);
  // Once the last save has ended: whether the world will open as it was then. It may although something went wrong: the
  // disk had room for no more than the journal, or a chunk was too large.
  bool IsLastSaveSafe();
  // For tests: the chunk belongs to the next save as it is now, if it needs saving.
  Event<const Chunk&> Storing;
  // For tests: a save holds all that was told before, and is about to go to the disk.
  Event<> Begun;

  // Closes all files, calls the function, which may move them, and goes on with the new folder.
  void MoveTo(std::filesystem::path world, const std::function<void()>& move);

 private:
  // A chunk that is newer than on disk.
  struct Unsaved {
    int save;                                   // the number of the one that it belongs to
    std::shared_ptr<const ChunkRecord> record;  // until it is packed; the chunk lives on with it
    std::shared_ptr<const Bytes> packed;
  };
  // What is known of a place: an entry lives as long as there is anything to know.
  struct Place {
    std::weak_ptr<Chunk> chunk;    // while it lives
    bool isLoading = false;        // some thread brings it
    bool isAir = false;            // made up for a place without record and generator: never stored
    std::vector<Unsaved> unsaved;  // one for each save that is not on disk, the oldest first
  };
  struct Loaded {
    ChunkPtr chunk;
    bool isNew = false;
  };
  struct SaveRequest {
    int save;
    Bytes level;
    std::promise<void> done;
  };

  Loaded GetChunk(Vector2i position);
  Loaded Load(Vector2i position, const Bytes* packed);
  void StoreLater(const ChunkPtr& chunk);
  bool IsBusy() const REQUIRES(_mutex) { return _hasWork || _isWorking; }
  bool IsLoading() const REQUIRES(_mutex);

  // On the save thread.
  void RunSaveThread();
  void PackAll();
  void Store(const SaveRequest& request);

  Map& _map;
  std::filesystem::path _world;  // changes only while nobody reads or writes
  const std::unique_ptr<const MapGenerator> _generator;
  RegionFileCache _files;

  Mutex _mutex;
  Condition _changed;  // any of these
  std::unordered_map<Vector2i, Place> _places GUARDED_BY(_mutex);
  int _nextSave GUARDED_BY(_mutex) = 0;
  int _safeSave GUARDED_BY(_mutex) = -1;  // the last one that is
  std::vector<SaveRequest> _saveRequests GUARDED_BY(_mutex);
  bool _hasWork GUARDED_BY(_mutex) = false, _isWorking GUARDED_BY(_mutex) = false,
                _isClosing GUARDED_BY(_mutex) = false;

  Subscription _left;
  std::thread _thread;
};
