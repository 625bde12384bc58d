// A chunk as it was at one moment, and as region files hold it.
//
//   ChunkRecord record(chunk);              // main thread; takes next to no time
//   Bytes bytes = record.ToBytes();         // later, on any other
//   ChunkPtr chunk = ChunkRecord::Load(position, bytes);
//
// docs/saved-worlds.md lists the tags.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "core/Nbt.h"
#include "core/maths/Vector2i.h"
#include "world/Chunk.h"

class ChunkRecord {
 public:
  explicit ChunkRecord(ChunkPtr chunk);
  ~ChunkRecord() { _chunk->Forget(); }
  ChunkRecord(const ChunkRecord&) = delete;
  ChunkRecord& operator=(const ChunkRecord&) = delete;

  Bytes ToBytes() const;

  // Any thread. What cannot be is set right or left out, and logged; a record without its cells is an IoError.
  // With a seed for the chunk it needs no Map.
  static ChunkPtr Load(Vector2i position, std::span<const std::byte> record, std::optional<int32_t> seed = {});

 private:
  ChunkPtr _chunk;
  size_t _moment;  // for Chunk::Remembered, which gives the blocks as they were then
  Chunk::Records _entities;
  bool _hasEntities;  // even if none of them is stored
  std::vector<NbtCompound> _tileEntities;
};
