// What a cell keeps beyond its four bytes: the slots and the fire of a furnace, the slots of a chest, the text of a
// sign. Its chunk holds it, counted, and says where it is; windows may hold it a little longer. Main thread only.
#pragma once

#include <memory>
#include <string_view>

#include "core/maths/Vector3i.h"

class Chunk;
class IInventory;
class Map;

class TileEntity {
 public:
  virtual ~TileEntity() = default;

  // The kind, as chunk records name it.
  virtual std::string_view Id() const = 0;
  // Its slots, or none.
  virtual IInventory* Inventory() { return nullptr; }
  // Once a game tick in survival games.
  virtual void UpdateEntity(Map& /*map*/) {}

  // ---- Set by the chunk ----
  Vector3i Local() const { return _local; }  // the cell in its chunk
  Vector3i WorldPosition() const;            // and in the map, while it has a chunk
  Chunk* OwnerChunk() const { return _chunk; }
  void Attach(Chunk* chunk, Vector3i local) { _chunk = chunk, _local = local; }
  // It has left its chunk: what changes it from now on is not stored.
  void Detach() { _chunk = nullptr; }

  // To be stored with its chunk again.
  void MarkChanged();

 private:
  Chunk* _chunk = nullptr;
  Vector3i _local;
};

using SharedTileEntity = std::shared_ptr<TileEntity>;
