/*
 * Hands out chunks from memory, from packed bytes that wait to be written, from region files or
 * from a generator, in that order, while one thread writes the saves. StoreLater files a record in
 * _places under the number of the next save, PackAll swaps it for packed bytes, and Store gives
 * the newest of each place to the journal and then drops it. The mutex guards the table and the
 * flags but is free while chunks are read, packed or written; _changed wakes whoever waits for any
 * of them.
 */
#include "storage/ChunkStore.h"

#include <pthread.h>
#include <sys/resource.h>

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "engine/Engine.h"
#include "engine/Errors.h"
#include "storage/WorldJournal.h"
#include "terrain/MapGenerator.h"
#include "world/Map.h"

namespace {

// Whether it differs from what is on disk or may soon: entities move and tile entities work.
bool NeedsSaving(const Chunk& chunk) {
  return chunk.WasChanged || !chunk.TileEntities()->empty() || !chunk.Entities()->empty() ||
         !chunk.EntityRecords().empty();
}

}  // namespace

ChunkStore::ChunkStore(Map& map, std::filesystem::path world, std::unique_ptr<const MapGenerator> generator)
    : _map(map), _world(std::move(world)), _generator(std::move(generator)) {
  _left = map.ChunkLeft.Subscribe([this](const ChunkPtr& chunk) {
    Storing.Raise(*chunk);
    if (NeedsSaving(*chunk)) StoreLater(chunk);
  });
  _thread = std::thread([this] { RunSaveThread(); });
}

ChunkStore::~ChunkStore() {
  // Ended first, so that no chunk leaving the map reaches a store that is closing.
  _left.End();
  {
    const MutexLock lock(_mutex);
    _isClosing = true;
  }
  _changed.NotifyAll();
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
    MutexLock lock(_mutex);
    // In simulated time the same steps find the same chunks in memory.
    while (Engine::IsSimulated() && IsBusy()) _changed.Wait(lock);
    while (_places[position].isLoading) _changed.Wait(lock);
    // Looked up again after the waits, as the save thread may have erased the entry while the lock
    // was free.
    Place& place = _places[position];
    if (ChunkPtr chunk = place.chunk.lock()) return {std::move(chunk)};
    // Claims the place: whoever else wants it waits until this is cleared, so that two threads
    // never make two chunks for it. It also keeps the save thread from erasing the entry.
    place.isLoading = true;
    // A record keeps its chunk alive, so once the chunk is gone the last entry is already packed.
    // Its bytes are newer than the disk's.
    if (!place.unsaved.empty()) packed = place.unsaved.back().packed;
  }

  Loaded loaded;
  try {
    loaded = Load(position, packed.get());
  } catch (const std::exception& error) {
    SLogger::LogError("Chunk " + position.ToString() + " is not loaded: " + Describe(error));
  }

  const MutexLock lock(_mutex);
  Place& place = _places[position];
  // Reached after a failed load too; otherwise those who wait for this place would never wake.
  place.isLoading = false;
  place.chunk = loaded.chunk;
  place.isAir = loaded.isNew && !_generator;
  _changed.NotifyAll();
  return loaded;
}

ChunkStore::Loaded ChunkStore::Load(Vector2i position, const Bytes* packed) {
  const std::optional<Bytes> record =
      packed ? RegionFile::Unpack(*packed) : _files.Read(_world / Constants::RegionDirName, position);
  // Only a record that cannot be parsed is replaced by a new chunk. An error while reading or
  // unpacking goes on to GetChunk, which leaves the place empty, so that nothing new is made over
  // a chunk that the disk may give later.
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

std::shared_future<void> ChunkStore::Save(Which which, Bytes level) {
  // First: what leaves the window from now on is stored all the same. What had left it before comes to rest with the
  // update, which stores it too, unless it has just come back.
  std::vector<ChunkPtr> chunks = _map.Chunks();
  std::ranges::move(_map.Update(), std::back_inserter(chunks));
  for (const ChunkPtr& chunk : chunks) {
    Storing.Raise(*chunk);
    if (which == Which::All || NeedsSaving(*chunk)) StoreLater(chunk);
  }
  Begun.Raise();
  const MutexLock lock(_mutex);
  // The chunks above were filed under this number. Raising it closes the save: what StoreLater
  // gets from now on belongs to the next.
  _saveRequests.push_back({_nextSave++, std::move(level), {}});
  _hasWork = true;
  _changed.NotifyAll();
  // Still under the lock, as the save thread takes the whole vector away.
  return _saveRequests.back().done.get_future().share();
}

bool ChunkStore::IsLastSaveSafe() {
  const MutexLock lock(_mutex);
  // Before the first save both sides are -1, so the answer is yes.
  return _safeSave == _nextSave - 1;
}

void ChunkStore::StoreLater(const ChunkPtr& chunk) {
  if (chunk->IsMakeshift()) return;
  chunk->WasChanged = false;  // first: what changes from now on is to be stored again
  // Declared before the lock and so destroyed after it, together with the older record that is
  // swapped in below.
  Unsaved unsaved{0, std::make_shared<const ChunkRecord>(chunk), nullptr};
  const MutexLock lock(_mutex);
  Place& place = _places[chunk->Position()];
  if (place.isAir) return;
  place.chunk = chunk;
  unsaved.save = _nextSave;
  // A chunk that is told twice before one save keeps a single entry with the later record. Entries
  // of earlier saves that are not on disk yet stay in front of it.
  if (place.unsaved.empty() || place.unsaved.back().save != _nextSave) place.unsaved.emplace_back();
  std::swap(place.unsaved.back(), unsaved);  // the old one goes after the lock
  _hasWork = true;
  _changed.NotifyAll();
}

bool ChunkStore::IsLoading() const {
  return std::ranges::any_of(_places, [](const auto& entry) { return entry.second.isLoading; });
}

void ChunkStore::MoveTo(std::filesystem::path world, const std::function<void()>& move) {
  // Held from the end of the wait until the new path is set, so that no load or save can begin in
  // between.
  MutexLock lock(_mutex);
  while (IsBusy() || IsLoading()) _changed.Wait(lock);
  _files.Clear();
  move();
  _world = std::move(world);
}

// ---- The save thread ----

void ChunkStore::RunSaveThread() {
#ifdef __linux__
  pthread_setname_np(pthread_self(), "ChunkStore");
  setpriority(PRIO_PROCESS, 0, 6);  // of this thread alone
#endif
  MutexLock lock(_mutex);
  while (!_isClosing || !_saveRequests.empty()) {
    while (!_hasWork && !_isClosing) _changed.Wait(lock);
    // Cleared before the lock is let go, so that work arriving meanwhile sets it again and brings
    // another round. IsBusy has no gap, because _isWorking takes over under the same lock.
    _hasWork = false;
    _isWorking = true;
    std::vector<SaveRequest> requests = std::exchange(_saveRequests, {});
    lock.Unlock();

    try {
      PackAll();
      if (!requests.empty()) Store(requests.back());  // it holds all that the others do
      for (SaveRequest& request : requests) request.done.set_value();
    } catch (const std::exception& error) {
      SLogger::LogException(error);
      for (SaveRequest& request : requests) request.done.set_exception(std::current_exception());
    }

    lock.Lock();
    _isWorking = false;
    // Such an entry knows nothing that the disk or a new load would not tell. Only this thread
    // erases entries.
    std::erase_if(_places, [](const auto& entry) {
      const Place& place = entry.second;
      return !place.isLoading && place.unsaved.empty() && place.chunk.expired();
    });
    _changed.NotifyAll();
  }
}

void ChunkStore::PackAll() {
  std::vector<std::pair<Vector2i, std::shared_ptr<const ChunkRecord>>> records;
  {
    const MutexLock lock(_mutex);
    for (const auto& [position, place] : _places) {
      for (const Unsaved& unsaved : place.unsaved) {
        if (unsaved.record) records.emplace_back(position, unsaved.record);
      }
    }
  }
  for (auto& [position, record] : records) {
    auto packed = std::make_shared<const Bytes>(RegionFile::Pack(record->ToBytes()));
    {
      const MutexLock lock(_mutex);
      for (Unsaved& unsaved : _places[position].unsaved) {
        // StoreLater may have put a newer record in its place during the packing; then these bytes
        // match nothing and are dropped.
        if (unsaved.record != record) continue;
        unsaved.packed = std::move(packed);
        unsaved.record = nullptr;
      }
    }
    record = nullptr;  // after the lock, perhaps with its chunk
  }
}

void ChunkStore::Store(const SaveRequest& request) {
  WorldJournal::Save save{{}, request.level};
  std::string tooLarge;
  {
    const MutexLock lock(_mutex);
    for (auto& [position, place] : _places) {
      std::vector<Unsaved>& unsaved = place.unsaved;
      // Entries are ordered by save. With 3, 5 and 6 waiting and request 5, this finds 6; the 3 is
      // erased, and the 5 comes to the front.
      const auto end = std::ranges::find_if(unsaved, [&](const Unsaved& one) { return one.save > request.save; });
      if (end == unsaved.begin()) continue;
      unsaved.erase(unsaved.begin(), end - 1);  // from saves that have failed
      // The bytes are there: entries up to this save were filed before its request was made, and
      // PackAll ran after that.
      if (RegionFile::HasRoomFor(*unsaved[0].packed)) {
        save.chunks.emplace_back(position, unsaved[0].packed);
      } else {
        tooLarge += " " + position.ToString();
      }
    }
  }
  WorldJournal::Store(_world, save, _files, [&] {
    const MutexLock lock(_mutex);
    // Set from within the journal's work rather than after it, so that it can hold even if the
    // call then throws.
    _safeSave = request.save;
  });
  {
    const MutexLock lock(_mutex);
    // Dropped only now: had the journal thrown, the entries would stay for the next save and for
    // GetChunk. The front is still the one written, as StoreLater has since touched only entries
    // with higher numbers.
    for (const auto& [position, packed] : save.chunks) {
      std::vector<Unsaved>& unsaved = _places[position].unsaved;
      unsaved.erase(unsaved.begin());
    }
  }
  if (!tooLarge.empty()) throw IoError("Chunks that are too large to be stored:" + tooLarge);
}
