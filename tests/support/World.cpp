/*
 * Checks the light, heights and block counts that a world keeps against values worked out afresh
 * from its cells. SlowLight floods the light of sky and blocks through the loaded chunks as it is
 * constructed; Recount then compares cell by cell and reports differences as gtest failures.
 * SlowLight refers to the map without copying it, so the map must stay unchanged in between.
 */
#include "support/World.h"

#include <algorithm>
#include <map>

namespace {

// Light as its rules define it, found the slow way: all sources at full, then level by level to the neighbours.
class SlowLight {
 public:
  explicit SlowLight(const Map& map) : _map(map) {
    for (const ChunkPtr& chunk : map.Chunks()) {
      for (int x = 0; x < 16; ++x)
        for (int z = 0; z < 16; ++z)
          for (int y = 0; y < 128; ++y) Start(Chunk::ToWorldPosition(chunk->Position(), {x, y, z}));
    }
    Spread(sky, _skyByLevel);
    Spread(blocks, _blocksByLevel);
  }

  int Sky(Vector3i position) const { return Find(sky, position); }
  int Blocks(Vector3i position) const { return Find(blocks, position); }

 private:
  using Levels = std::unordered_map<Vector3i, int>;

  static int Find(const Levels& levels, Vector3i position) {
    auto found = levels.find(position);
    // A cell without an entry is dark, which is level 1 and not 0. Spread therefore stops before
    // level 1, and Recount raises stored values to at least 1.
    return found == levels.end() ? 1 : found->second;
  }

  void Start(Vector3i position) {
    BlockData cell = _map.GetBlockData(position);
    if (_map.CanBlockSeeTheSky(position)) {
      sky[position] = 15;
      bool hasShadowBeside = false;
      for (Vector3i way : Vector3i::Directions)
        hasShadowBeside |= _map.IsLoaded(position + way) && !_map.CanBlockSeeTheSky(position + way);
      // A sky cell with only lit neighbours has nothing to pass on, so just those beside a shadow
      // are queued.
      if (hasShadowBeside) _skyByLevel[15].push_back(position);
    }
    if (int light = cell.Luminous()) {
      blocks[position] = light;
      _blocksByLevel[light].push_back(position);
    }
  }

  void Spread(Levels& levels, std::vector<Vector3i> (&byLevel)[16]) const {
    // Going downwards, a cell first reached by the flood gets its brightest value at once. New
    // cells go into the list one level lower, so the list being read does not grow.
    for (int level = 15; level > 1; --level) {
      for (size_t i = 0; i < byLevel[level].size(); ++i) {
        for (Vector3i way : Vector3i::Directions) {
          Vector3i next = byLevel[level][i] + way;
          BlockData cell = _map.GetBlockData(next);
          // Opaque cells take no light, but a luminous one still gives it, as only the receiving
          // cell is tested.
          if (cell.IsStub() || !cell.IsTransparent() || Find(levels, next) >= level - 1) continue;
          levels[next] = level - 1;
          byLevel[level - 1].push_back(next);
        }
      }
    }
  }

  const Map& _map;
  Levels sky, blocks;
  std::vector<Vector3i> _skyByLevel[16], _blocksByLevel[16];
};

}  // namespace

void World::Recount() const {
  SlowLight light(map);
  int wrong = 0;
  for (const ChunkPtr& chunk : map.Chunks()) {
    int solid[8] = {}, empty[8] = {};
    for (int x = 0; x < 16; ++x) {
      for (int z = 0; z < 16; ++z) {
        int height = 0;
        for (int y = 0; y < 128; ++y) {
          Vector3i position = Chunk::ToWorldPosition(chunk->Position(), {x, y, z});
          BlockData cell = chunk->GetBlock(x, y, z);
          solid[y / 16] += !cell.IsTransparent();
          empty[y / 16] += cell.IsAir();
          if (!cell.IsTransparent()) height = y + 1;
          // Counts and height are already updated here and stay complete. After more than five
          // wrong cells in the whole world only the light comparisons stop, which keeps the report
          // short.
          if (!cell.IsTransparent() || wrong > 5) continue;
          // What sees the sky counts as 15, whatever it holds.
          int sky = map.CanBlockSeeTheSky(position) ? 15 : std::max(1, cell.SkyLight());
          EXPECT_EQ(sky, light.Sky(position)) << "sky light at " << position.ToString();
          EXPECT_EQ(std::max(1, cell.BlockLight()), light.Blocks(position)) << "block light at " << position.ToString();
          wrong += sky != light.Sky(position) || std::max(1, cell.BlockLight()) != light.Blocks(position);
        }
        EXPECT_EQ(chunk->Height(x, z), height) << "height at " << chunk->Position().ToString() << ' ' << x << ' ' << z;
      }
    }
    for (int y = 0; y < 8; ++y) {
      EXPECT_EQ(chunk->GetChunklet(y).SolidBlocksCount(), solid[y]);
      EXPECT_EQ(chunk->GetChunklet(y).EmptyBlocksCount(), empty[y]);
    }
  }
}
