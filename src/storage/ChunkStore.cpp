#include "storage/ChunkStore.h"

#include <pthread.h>
#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <iterator>
#include <string>
#include <utility>

#include "core/log/SLogger.h"
#include "engine/Engine.h"
#include "engine/Errors.h"
#include "terrain/MapGenerator.h"
#include "world/Map.h"

namespace {

constexpr std::chrono::seconds kPauseAfterFailure(10);

// Whether it differs from what is on disk or may soon: entities move and tile entities work.
bool NeedsSaving(const Chunk& chunk) {
  return chunk.WasChanged || !chunk.TileEntities()->empty() || !chunk.Entities()->empty() ||
         !chunk.EntityRecords().empty();
}

}  // namespace

ChunkStore::ChunkStore(Map& map, std::filesystem::path regionFolder, std::unique_ptr<const MapGenerator> generator)
    : _map(map), _folder(std::move(regionFolder)), _generator(std::move(generator)) {
  _left = map.ChunkLeft.Subscribe([this](const ChunkPtr& chunk) {
    if (NeedsSaving(*chunk)) StoreLater(chunk);
  });
  _thread = std::thread([this] { RunSaveThread(); });
}

ChunkStore::~ChunkStore() {
  _left.End();
  {
    std::lock_guard lock(_mutex);
    _isClosing = true;
  }
  _changed.notify_all();
  _thread.join();
}

// ---- Loading ----

std::vector<ChunkPtr> ChunkStore::GetChunks(std::span<const Vector2i> positions) {
  std::vector<ChunkPtr> chunks, newChunks;
  for (Vector2i position : positions) {
    Loaded loaded = GetChunk(position);
    if (loaded.chunk) (loaded.isNew ? newChunks : chunks).push_back(std::move(loaded.chunk));
  }
  std::move(newChunks.begin(), newChunks.end(), std::back_inserter(chunks));
  return chunks;
}

ChunkStore::Loaded ChunkStore::GetChunk(Vector2i position) {
  std::shared_ptr<const Bytes> packed;
  {
    std::unique_lock lock(_mutex);
    // In simulated time the same steps find the same chunks in memory.
    if (Engine::IsSimulated()) _changed.wait(lock, [this] { return !_hasWork && !_isWorking; });
    _changed.wait(lock, [&] { return !_places[position].isLoading; });
    Place& place = _places[position];
    if (ChunkPtr chunk = place.chunk.lock()) return {std::move(chunk)};
    place.isLoading = true;
    packed = place.packed;
  }

  Loaded loaded;
  try {
    loaded = Load(position, packed.get());
  } catch (const std::exception& error) {
    SLogger::LogError("Chunk " + position.ToString() + " is not loaded: " + Describe(error));
  }

  std::lock_guard lock(_mutex);
  Place& place = _places[position];
  place.isLoading = false;
  place.chunk = loaded.chunk;
  place.isAir = loaded.isNew && !_generator;
  _changed.notify_all();
  return loaded;
}

ChunkStore::Loaded ChunkStore::Load(Vector2i position, const Bytes* packed) {
  const std::optional<Bytes> record = packed ? RegionFile::Unpack(*packed) : _files.Read(_folder, position);
  if (record) {
    try {
      return {ChunkRecord::Load(position, *record)};
    } catch (const IoError& error) {
      SLogger::LogError("Load chunk " + position.ToString() + " from nbt failed. Generate it...");
      SLogger::LogException(error);
    }
  }
  if (!_generator) return {std::make_shared<Chunk>(position, ChunkContent::Create()), true};
  std::vector<ChunkPtr> made = _generator->GetChunks({&position, 1});
  return {made.empty() ? nullptr : std::move(made.front()), true};
}

// ---- Asking for a save ----

std::shared_future<void> ChunkStore::Save(Which which, std::function<void()> afterwards) {
  _map.Update();  // brings to rest what has just left the window
  for (const ChunkPtr& chunk : _map.Chunks()) {
    if (which == Which::All || NeedsSaving(*chunk)) StoreLater(chunk);
  }
  std::lock_guard lock(_mutex);
  std::shared_future<void> done =
      _saveRequests.emplace_back(SaveRequest{std::move(afterwards), {}}).done.get_future().share();
  _hasWork = true;
  _changed.notify_all();
  return done;
}

void ChunkStore::StoreLater(const ChunkPtr& chunk) {
  if (chunk->IsMakeshift()) return;
  chunk->WasChanged = false;  // first: what changes from now on is to be stored again
  auto record = std::make_shared<const ChunkRecord>(chunk);
  std::lock_guard lock(_mutex);
  Place& place = _places[chunk->Position()];
  if (place.isAir) return;
  place.chunk = chunk;
  place.record.swap(record);  // the old one goes after the lock
  _hasWork = true;
  _changed.notify_all();
}

void ChunkStore::MoveTo(std::filesystem::path regionFolder, const std::function<void()>& move) {
  std::unique_lock lock(_mutex);
  _changed.wait(lock, [this] {
    return !_hasWork && !_isWorking &&
           std::none_of(_places.begin(), _places.end(), [](const auto& entry) { return entry.second.isLoading; });
  });
  _files.Clear();
  move();
  _folder = std::move(regionFolder);
}

// ---- The save thread ----

void ChunkStore::RunSaveThread() {
#ifdef __linux__
  pthread_setname_np(pthread_self(), "ChunkStore");
  setpriority(PRIO_PROCESS, 0, 6);  // of this thread alone
#endif
  const auto isNeeded = [this] { return _hasWork || _isClosing; };
  bool hasFailed = false;
  std::unique_lock lock(_mutex);
  while (!_isClosing || _hasWork) {
    if (hasFailed) {
      _changed.wait_for(lock, kPauseAfterFailure, isNeeded);
    } else {
      _changed.wait(lock, isNeeded);
    }
    _hasWork = false;
    _isWorking = true;
    std::vector<SaveRequest> requests = std::exchange(_saveRequests, {});
    lock.unlock();

    const std::exception_ptr failure = StoreAll();
    for (SaveRequest& request : requests) Finish(request, failure);

    lock.lock();
    hasFailed = failure != nullptr;
    _isWorking = false;
    std::erase_if(_places, [](const auto& entry) {
      const Place& place = entry.second;
      return !place.isLoading && !place.record && !place.packed && place.chunk.expired();
    });
    _changed.notify_all();
  }
}

// The first failure, or none.
std::exception_ptr ChunkStore::StoreAll() {
  std::vector<Vector2i> unsaved;
  {
    std::lock_guard lock(_mutex);
    for (const auto& [position, place] : _places) {
      if (place.record || place.packed) unsaved.push_back(position);
    }
  }
  std::exception_ptr failure;
  for (Vector2i position : unsaved) {
    try {
      Store(position);
    } catch (const std::exception& error) {
      if (failure) continue;
      failure = std::current_exception();
      SLogger::LogError("Chunk " + position.ToString() + " is not stored: " + Describe(error));
    }
  }
  return failure;
}

void ChunkStore::Store(Vector2i position) {
  std::shared_ptr<const ChunkRecord> record;  // goes after the locks, perhaps with its chunk
  std::shared_ptr<const Bytes> packed;
  {
    std::lock_guard lock(_mutex);
    record = _places[position].record;
    packed = _places[position].packed;
  }
  if (record) {
    packed = std::make_shared<const Bytes>(RegionFile::Pack(record->ToBytes()));
    std::lock_guard lock(_mutex);
    Place& place = _places[position];
    place.packed = packed;
    if (place.record == record) place.record = nullptr;  // else there is a newer one already
  }
  _files.WritePacked(_folder, position, *packed);
  std::lock_guard lock(_mutex);
  if (_places[position].packed == packed) _places[position].packed = nullptr;
}

void ChunkStore::Finish(SaveRequest& request, const std::exception_ptr& failure) {
  try {
    if (failure) std::rethrow_exception(failure);
    _files.Flush();
    if (request.afterwards) request.afterwards();
    request.done.set_value();
  } catch (const std::exception& error) {
    SLogger::LogException(error);
    request.done.set_exception(std::current_exception());
  }
}
