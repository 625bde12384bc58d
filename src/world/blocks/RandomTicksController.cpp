/*
 * Draws anew for each chunk at every call, so which chunks tick varies.
 */
#include "world/blocks/RandomTicksController.h"

#include "engine/Random.h"
#include "world/Map.h"

void RandomTicksController::UpdateTick() {
  for (const ChunkPtr& chunk : _map.Chunks()) {
    if (Random::Float() < 0.3f) chunk->UpdateTick();
  }
}
