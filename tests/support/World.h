// A small world for tests: flat ground, lit by the sky, whose chunks lie round (0, 0).
//
//   World world({.radius = 1, .ground = 64});
//   world.map.SetBlockAndRecompute(Cell(BlockSet::TORCH_ID), {3, 64, 5}, Announce::No);
//   world.Recount();                 // cells, counts, heights and light still belong together
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <vector>

#include "world/Block.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"

inline BlockData Cell(int id, int data = 0) {
  return BlockData(id, data, 0, 0);
}

class World {
 public:
  struct Options {
    int radius = 1;
    int ground = 64;   // the height of the lowest air
    int caveFrom = 0;  // a dark hollow under the ground, without light
    int caveTo = 0;
  };

  World() : World(Options()) {}
  explicit World(Options options) {
    map.Init(Bounds2i({0, 0}, options.radius), Bounds2i::Infinite, 0);
    for (int x = -options.radius; x <= options.radius; ++x)
      for (int z = -options.radius; z <= options.radius; ++z) map.SetChunk(MakeChunk({x, z}, options));
    for (const ChunkPtr& chunk : map.Chunks())
      LightComputer::ComputeLightForChunk(chunk->Position(), Chunklet::DirtyStatus::LightDirty);
    map.Update();
  }

  static ChunkPtr MakeChunk(Vector2i position, Options options) {
    ChunkContentPtr content = ChunkContent::Create();
    for (int x = 0; x < 16; ++x) {
      for (int z = 0; z < 16; ++z) {
        for (int y = 0; y < Chunk::SIZE_Y; ++y) {
          bool isCave = y >= options.caveFrom && y < options.caveTo;
          bool isAir = y >= options.ground || isCave;
          int id = y == 0 ? BlockSet::BEDROCK_ID : isAir ? BlockSet::AIR_ID : BlockSet::STONE_ID;
          content->SetBlock(BlockData(id, 0, y >= options.ground ? 15 : 1, 1), x, y, z);
        }
        content->SetHeight(x, z, options.ground);
      }
    }
    return std::make_shared<Chunk>(position, std::move(content));
  }

  // Compares what the world keeps with what its cells say.
  void Recount() const;

  Map map;
};
