// The chunks of the open world between memory and disk. No change is lost on the way: what a player built is stored, or
// comes back as it was, at any moment.
//
//   ChunkStore store(map, world / "region", std::make_unique<MapGenerator>(...));
//   store.GetChunks(positions);                               // any thread
//   auto saved = store.Save([=] { WriteLevel(level); });      // every 20 seconds, and when the world is left
//
// Chunks that leave the window are stored by themselves, if they need saving. The save thread packs and writes
// them. A table knows for each place the newest state that is not on disk yet.
#pragma once

#include <condition_variable>
#include <exception>
#include <filesystem>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <vector>

#include "core/maths/Vector2i.h"
#include "engine/Event.h"
#include "storage/ChunkProvider.h"
#include "storage/ChunkRecord.h"
#include "storage/RegionFileCache.h"

class Map;
class MapGenerator;

class ChunkStore : public ChunkProvider {
 public:
  // Without a generator, as in rooms, a place that has no record gives air, which is never stored.
  ChunkStore(Map& map, std::filesystem::path regionFolder, std::unique_ptr<const MapGenerator> generator);
  // Stores what waits, but nothing that is still in the window.
  ~ChunkStore() override;

  std::vector<ChunkPtr> GetChunks(std::span<const Vector2i> positions) override;

  // Main thread. Stores those chunks of the window that need saving, or all, as they are now, and whatever else waits.
  // Then, if all is safe on disk, calls the function on the save thread. The result is ready at the end of it all; it
  // throws what went wrong. What could not be stored is tried again every few seconds and with the next call.
  enum class Which { NeedsSaving, All };
  std::shared_future<void> Save(Which which, std::function<void()> afterwards);

  // Closes all files, calls the function, which may move them, and goes on with the new folder.
  void MoveTo(std::filesystem::path regionFolder, const std::function<void()>& move);

 private:
  // What is known of a place: an entry lives as long as there is anything to know.
  struct Place {
    std::weak_ptr<Chunk> chunk;  // while it lives
    bool isLoading = false;      // some thread brings it
    bool isAir = false;          // made up for a place without record and generator: never stored
    // What is newer than on disk: first the chunk itself, which then lives on, later only its packed record.
    std::shared_ptr<const ChunkRecord> record;
    std::shared_ptr<const Bytes> packed;
  };
  struct Loaded {
    ChunkPtr chunk;
    bool isNew = false;
  };
  struct SaveRequest {
    std::function<void()> afterwards;
    std::promise<void> done;
  };

  Loaded GetChunk(Vector2i position);
  Loaded Load(Vector2i position, const Bytes* packed);
  void StoreLater(const ChunkPtr& chunk);

  // On the save thread.
  void RunSaveThread();
  std::exception_ptr StoreAll();
  void Store(Vector2i position);
  void Finish(SaveRequest& request, const std::exception_ptr& failure);

  Map& _map;
  std::filesystem::path _folder;  // changes only while nobody reads or writes
  const std::unique_ptr<const MapGenerator> _generator;
  RegionFileCache _files;

  std::mutex _mutex;                 // guards all that follows
  std::condition_variable _changed;  // any of it
  std::unordered_map<Vector2i, Place> _places;
  std::vector<SaveRequest> _saveRequests;
  bool _hasWork = false, _isWorking = false, _isClosing = false;

  Subscription _left;
  std::thread _thread;
};
