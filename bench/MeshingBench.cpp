// How fast land becomes triangles, beside a plain loop over a plain array that finds the same faces. All measure one
// natural column of eight sections.
#include <benchmark/benchmark.h>

#include <vector>

#include "render/building/ChunkletBuilder.h"
#include "terrain/MapGenerator.h"
#include "world/Block.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"

namespace {

// Lit land, the column at (0, 0) with all its neighbours.
struct Land {
  Map map;

  Land() {
    map.Init(Bounds2i({0, 0}, 1), Bounds2i::Infinite, 5);
    MapGenerator generator(MapGenerator::GeneratorType::CavesAndWood, 5, false);
    for (int x = -1; x <= 1; ++x)
      for (int z = -1; z <= 1; ++z) map.SetChunk(generator.GenerateChunk({x, z}));
    for (const ChunkPtr& chunk : map.Chunks())
      LightComputer::ComputeLightForChunk(chunk->Position(), Chunklet::DirtyStatus::LightDirty);
    for (int y = 0; y < 8; ++y) map.GetChunkletData({0, y, 0})->Enable();
  }
};

Land& TheLand() {
  static Land& land = *new Land;  // must not end after what its threads keep
  return land;
}

void MeshColumn(benchmark::State& state) {
  ChunkPtr chunk = TheLand().map.GetChunk({0, 0});
  size_t faces = 0;
  for (auto _ : state) {
    faces = 0;
    for (int y = 0; y < 8; ++y) faces += ChunkletBuilder::Build(chunk->GetChunklet(y)).mesh->positions.size() / 4;
  }
  state.counters["faces"] = static_cast<double>(faces);
}
BENCHMARK(MeshColumn);

void RelightColumn(benchmark::State& state) {
  ChunkPtr chunk = TheLand().map.GetChunk({0, 0});
  std::vector<FaceLights> lights;
  for (int y = 0; y < 8; ++y) lights.push_back(ChunkletBuilder::Build(chunk->GetChunklet(y)).lights);
  for (auto _ : state) {
    for (int y = 0; y < 8; ++y) {
      if (lights[size_t(y)]) ChunkletBuilder::BuildLight(chunk->GetChunklet(y), lights[size_t(y)]);
    }
  }
}
BENCHMARK(RelightColumn);

// ---- The plain loop ----

// 18 x 130 x 18 cells in one array, with nothing but what a face needs.
class PlainColumn {
 public:
  explicit PlainColumn(const Map& map) : _cells(size_t(18 * 130 * 18), BlockData(BlockSet::BEDROCK_ID, 0, 0, 0)) {
    for (int x = -1; x <= 16; ++x)
      for (int y = 0; y < 128; ++y)
        for (int z = -1; z <= 16; ++z) _cells[PlaceOf(x, y, z)] = map.GetBlockData(x, y, z);
    for (const Block* block : BlockSet::All()) {
      _isPlant[block->Id()] = block->Shape() == Shape::Cross;
      for (int face = 0; face < 6; ++face)
        _parts[block->Id()][face] = block->GetFace(CubeFace(face), CardinalDirections::North, 0);
    }
  }

  void Build(MeshContent& mesh) const {
    constexpr int kWays[6][3] = {{0, 0, 1}, {0, 0, -1}, {-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}};
    for (int x = 0; x < 16; ++x) {
      for (int y = 0; y < 128; ++y) {
        for (int z = 0; z < 16; ++z) {
          BlockData cell = _cells[PlaceOf(x, y, z)];
          if (cell.IsAir()) continue;
          if (_isPlant[cell.Id()]) {
            for (int leaf : {0, 2}) AddFace(mesh, Vector3(-x, y, z), leaf, _parts[cell.Id()][0], ColorOf(cell, 4), 1);
            continue;
          }
          for (int face = 0; face < 6; ++face) {
            const int* way = kWays[face];
            BlockData neighbour = _cells[PlaceOf(x + way[0], y + way[1], z + way[2])];
            if (!neighbour.IsTransparent() || neighbour.Id() == cell.Id()) continue;
            AddFace(mesh, Vector3(-x, y, z), face, _parts[cell.Id()][face], ColorOf(neighbour, face),
                    size_t(cell.IsTransparent()));
          }
        }
      }
    }
  }

 private:
  Color ColorOf(BlockData lit, int face) const {
    constexpr float kShares[6] = {230, 230, 205, 205, 255, 205};
    auto grey = uint8_t(kShares[face] * _brightness[std::max(lit.SkyLight(), lit.BlockLight())]);
    return {grey, grey, grey, 255};
  }

  static size_t PlaceOf(int x, int y, int z) { return size_t(((x + 1) * 130 + y + 1) * 18 + z + 1); }

  static void AddFace(MeshContent& mesh, Vector3 middle, int face, const Rectangle& part, Color color, size_t list) {
    static constexpr Vector3 kCorners[6][4] = {
        {{0.5f, -0.5f, 0.5f}, {0.5f, 0.5f, 0.5f}, {-0.5f, 0.5f, 0.5f}, {-0.5f, -0.5f, 0.5f}},
        {{-0.5f, -0.5f, -0.5f}, {-0.5f, 0.5f, -0.5f}, {0.5f, 0.5f, -0.5f}, {0.5f, -0.5f, -0.5f}},
        {{0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}, {0.5f, -0.5f, 0.5f}},
        {{-0.5f, -0.5f, 0.5f}, {-0.5f, 0.5f, 0.5f}, {-0.5f, 0.5f, -0.5f}, {-0.5f, -0.5f, -0.5f}},
        {{-0.5f, 0.5f, -0.5f}, {-0.5f, 0.5f, 0.5f}, {0.5f, 0.5f, 0.5f}, {0.5f, 0.5f, -0.5f}},
        {{0.5f, -0.5f, -0.5f}, {0.5f, -0.5f, 0.5f}, {-0.5f, -0.5f, 0.5f}, {-0.5f, -0.5f, -0.5f}}};
    auto first = uint32_t(mesh.positions.size());
    for (Vector3 corner : kCorners[face]) mesh.positions.push_back(middle + corner);
    float right = part.x + part.width, top = part.y + part.height;
    mesh.uv.insert(mesh.uv.end(), {{part.x, part.y}, {part.x, top}, {right, top}, {right, part.y}});
    mesh.colors.insert(mesh.colors.end(), 4, color);
    mesh.triangles[list].insert(mesh.triangles[list].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  }

  std::vector<BlockData> _cells;
  bool _isPlant[256] = {};
  Rectangle _parts[256][6];
  float _brightness[16] = {0.58f,  0.23f, 0.285f, 0.34f, 0.395f, 0.45f, 0.505f, 0.56f,
                           0.615f, 0.67f, 0.725f, 0.78f, 0.835f, 0.89f, 0.945f, 1.0f};
};

void PlainLoop(benchmark::State& state) {
  PlainColumn column(TheLand().map);
  MeshContent mesh;  // keeps its memory
  for (auto _ : state) {
    mesh.Clear();
    column.Build(mesh);
  }
  state.counters["faces"] = static_cast<double>(mesh.positions.size() / 4);
}
BENCHMARK(PlainLoop);

}  // namespace
