// Where the streamer gets its chunks:
//
//   auto left = map.Resize(bounds);                                          // storage hears from the map what left
//   for (ChunkPtr& chunk : provider.GetChunks(missing)) map.SetChunk(std::move(chunk));
//
// There is one chunk for each place at any time. A place whose chunk still lives somewhere, on its way out of the
// window or waiting to be stored, gives that very chunk, with all that was built in it. So chunks that the window
// refuses, or that nobody needs any more, are simply let go.
#pragma once

#include <span>
#include <vector>

#include "core/maths/Vector2i.h"
#include "world/Chunk.h"

class ChunkProvider {
 public:
  virtual ~ChunkProvider() = default;

  // Any thread. First the chunks that there were, then those newly made, each in the order of the request. What the
  // disk fails to give at the moment is left out: leave the place empty and ask again after a while.
  virtual std::vector<ChunkPtr> GetChunks(std::span<const Vector2i> positions) = 0;
};
