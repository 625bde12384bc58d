/*
 * Without a chunk, WorldPosition falls back to the local cell and MarkChanged does nothing.
 */
#include "world/blocks/TileEntity.h"

#include "world/Chunk.h"

Vector3i TileEntity::WorldPosition() const {
  return _chunk ? Chunk::ToWorldPosition(_chunk->Position(), _local) : _local;
}

void TileEntity::MarkChanged() {
  if (_chunk) _chunk->WasChanged = true;
}
