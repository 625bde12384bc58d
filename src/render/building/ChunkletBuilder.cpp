/*
 * Builds the mesh of one section, 16 cells each way, and the colours of its vertices. Opaque cubes
 * are found by bit operations on whole rows and written in one go; the other blocks follow through
 * the builders of their shapes. Each face leaves a FaceLight, from which SetColors makes four
 * vertex colours, so BuildLight can recolour a mesh from the kept lights without building faces
 * again. Cells count from 1 to 16 within the section; 0 and 17 are those of its neighbours.
 */
#include "render/building/ChunkletBuilder.h"

#include <algorithm>
#include <atomic>
#include <bit>

#include "render/Torchlight.h"
#include "render/building/BlockBuilder.h"
#include "render/building/SectionCells.h"
#include "world/ChunkArea.h"
#include "world/LightComputer.h"
#include "world/Map.h"

namespace {

constexpr uint32_t kInside = 0x1fffe;  // the cells of a row that belong to the section

// ---- Whole opaque cubes are nearly all that there is: their faces are found a row at a time ----

struct RowOfCubes {
  int x, y;
  std::array<uint32_t, 6> shown;  // for each face, the cells that show it
};

struct ShownCubes {
  // One for each x and y of the section, 16 by 16, so it cannot overflow.
  std::array<RowOfCubes, 256> rows;
  size_t rowCount = 0, faceCount = 0;
};

// A face shows where a cube's bit meets an open cell beside it. Bit z stands for the cell at z, so
// shifting the open cells right by one lays z + 1 over z, for Front, and shifting left lays z - 1
// there, for Back. With cubes at 3 and 4 in an open row, Front shows at 4 and Back at 3. Right
// looks to x - 1, since the scene's x runs against the map's.
void FindCubes(const SectionCells& cells, ShownCubes& found) {
  for (int x = 1; x <= 16; ++x) {
    for (int y = 1; y <= 16; ++y) {
      SectionCells::Row row = cells.GetRow(x, y);
      uint32_t cubes = row.cubes & kInside;
      if (!cubes) continue;
      // In the order of CubeFace.
      std::array<uint32_t, 6> shown{cubes & row.open >> 1,
                                    cubes & row.open << 1,
                                    cubes & cells.GetRow(x - 1, y).open,
                                    cubes & cells.GetRow(x + 1, y).open,
                                    cubes & cells.GetRow(x, y + 1).open,
                                    cubes & cells.GetRow(x, y - 1).open};
      size_t count = 0;
      // Three masks are counted at once: each uses bits 1 to 16, so shifts by 20 and 40 keep them
      // apart within 64 bits.
      for (size_t i = 0; i < 6; i += 3) {
        count +=
            static_cast<size_t>(std::popcount(shown[i] | uint64_t{shown[i + 1]} << 20 | uint64_t{shown[i + 2]} << 40));
      }
      if (count == 0) continue;
      found.rows[found.rowCount++] = {x, y, shown};
      found.faceCount += count;
    }
  }
}

using FaceUv = std::array<Vector2, 4>;

FaceUv UvOf(const Rectangle& whole) {
  Rectangle part = Inside(whole);
  float right = part.x + part.width, top = part.y + part.height;
  // In the order of Corners, so that each vertex gets its own corner of the picture.
  return {{{part.x, part.y}, {part.x, top}, {right, top}, {right, part.y}}};
}

// What the faces of a cube show. Most blocks have no metadata, and one look.
class CubeLooks {
 public:
  static const CubeLooks& Get() {
    // Threads that come here at the same time wait until one of them has filled the table;
    // afterwards it is only read.
    static const CubeLooks looks;
    return looks;
  }

  const Corners& Side(CubeFace face) const { return _sides[static_cast<size_t>(face)]; }
  FaceUv Find(BlockData cell, CubeFace face) const {
    // Six entries for each id: id 4 and face 2 lie at 26.
    if (cell.Data() == 0) return _plain[static_cast<size_t>(cell.Id() * 6) + static_cast<size_t>(face)];
    return UvOf(cell.Block()->GetFace(face, CardinalDirections::North, cell.Data()));
  }

 private:
  // Ids of other shapes keep zeroed entries.
  CubeLooks() : _plain(256 * 6) {
    for (CubeFace face : kFaces) _sides[static_cast<size_t>(face)] = SideOf({Vector3(-0.5f), Vector3(0.5f)}, face);
    for (const Block* block : BlockSet::All()) {
      if (block->Shape() != Shape::Cube) continue;
      for (CubeFace face : kFaces) {
        _plain[size_t{block->Id()} * 6 + static_cast<size_t>(face)] =
            UvOf(block->GetFace(face, CardinalDirections::North, 0));
      }
    }
  }

  std::array<Corners, 6> _sides;
  std::vector<FaceUv> _plain;
};

void AddCubes(const SectionCells& cells, MeshData& mesh, std::vector<FaceLight>& lights) {
  ShownCubes found;
  FindCubes(cells, found);

  auto& indices = mesh.triangles[static_cast<size_t>(Atlas::Opaque)];
  // The sizes count cubes alone, so this has to run before AddOthers appends its faces.
  mesh.positions.resize(found.faceCount * 4);
  mesh.uv.resize(found.faceCount * 4);
  indices.resize(found.faceCount * 6);
  lights.resize(found.faceCount);

  const CubeLooks& looks = CubeLooks::Get();
  // Counts faces across all rows and ties the arrays together: face 5 has vertices 20 to 23,
  // indices 30 to 35 and light 5.
  size_t number = 0;
  for (size_t i = 0; i < found.rowCount; ++i) {
    const RowOfCubes& row = found.rows[i];
    for (CubeFace face : kFaces) {
      const Corners& corners = looks.Side(face);
      Vector3i way(face);
      // Each step clears the lowest set bit: 11000 in binary gives z = 3, then 10000 gives z = 4.
      for (uint32_t left = row.shown[static_cast<size_t>(face)]; left; left &= left - 1, ++number) {
        int z = std::countr_zero(left);
        Vector3 middle(Vector3i(1 - row.x, row.y - 1, z - 1));
        for (size_t corner = 0; corner < 4; ++corner) mesh.positions[number * 4 + corner] = middle + corners[corner];

        BlockData cell = cells.Get(row.x * SectionCells::kX + row.y * SectionCells::kY + z);
        FaceUv uv = looks.Find(cell, face);
        std::copy(uv.begin(), uv.end(), &mesh.uv[number * 4]);

        auto first = static_cast<uint32_t>(number * 4);
        std::array<uint32_t, 6> triangles{first, first + 1, first + 2, first, first + 2, first + 3};
        std::copy(triangles.begin(), triangles.end(), &indices[number * 6]);

        // The light is that of the cell the face looks into, which at the border belongs to a
        // neighbour.
        lights[number] = FaceLight::Of(Vector3i(row.x, row.y, z) + way, face);
      }
    }
  }
}

// ---- Everything else, one by one ----

// In the middle of a lake nothing shows, and no block needs to be asked.
bool IsInsideAFluid(const SectionCells& cells, int place) {
  // Only ids are compared, so cells of one fluid with different metadata count as alike.
  constexpr int kWays[] = {1, -1, SectionCells::kX, -SectionCells::kX, SectionCells::kY, -SectionCells::kY};
  BlockData cell = cells.Get(place);
  return cell.IsFluid() &&
         std::ranges::all_of(kWays, [&](int way) { return cells.Get(place + way).Id() == cell.Id(); });
}

void AddOthers(const SectionCells& cells, MeshData& mesh, std::vector<FaceLight>& lights) {
  for (int x = 1; x <= 16; ++x) {
    for (int y = 1; y <= 16; ++y) {
      for (uint32_t left = cells.GetRow(x, y).others & kInside; left; left &= left - 1) {
        int z = std::countr_zero(left), place = x * SectionCells::kX + y * SectionCells::kY + z;
        if (IsInsideAFluid(cells, place)) continue;
        // Builders append behind the cubes, face and light together, so light i still belongs to
        // face i.
        BuiltBlock built(cells.Get(place), cells.Around(place), {x, y, z}, mesh, lights);
        FindBlockBuilder(built.block.Shape())(built);
      }
    }
  }
}

// ---- Light ----

class LightReader {
 public:
  LightReader(const ChunkArea& area, int bottom, int skyLightOffset)
      : _area(area), _bottom(bottom), _skyLightOffset(skyLightOffset) {
    for (size_t level = 0; level < _brightness.size(); ++level)
      _brightness[level] = LightComputer::LightCoef(static_cast<int>(level));
  }

  Color ColorOf(FaceLight light) const {
    const auto [sky, lamps] = LevelsOf(light);
    // The stronger of the two levels counts, not their sum.
    auto grey = static_cast<uint8_t>(_brightness[static_cast<size_t>(std::max(sky, lamps))] * light.share);
    if (lamps <= sky) return {grey, grey, grey, 255};
    const Color warm = Blended({}, kTorchlight, WarmthOf(lamps - sky));
    // The product is an int and does not wrap: at full warmth, grey 200 gives blue 200 * 180 / 255
    // = 141.
    const auto lit = [=](uint8_t channel) { return static_cast<uint8_t>(grey * channel / 255); };
    return {lit(warm.r), lit(warm.g), lit(warm.b), 255};
  }

 private:
  struct Levels {
    int sky, lamps;
  };

  // It sets in softly where lamps begin to outshine the sky, and hands over to the shader as night falls.
  float WarmthOf(int levelsAboveTheSky) const {
    constexpr float kWhollyWarm = 4, kNight = -11;
    // Two levels above the sky by day give 2 / 4 * 1 = 0.5; at a sky offset of -11 or lower the
    // warmth is 0.
    return std::min(1.0f, static_cast<float>(levelsAboveTheSky) / kWhollyWarm) *
           std::max(0.0f, 1 - static_cast<float>(_skyLightOffset) / kNight);
  }

  Levels LevelsOf(FaceLight light) const {
    int height = _bottom + light.y - 1;
    // Cell 1 lands on 16, where the middle chunk begins, and cell 0 on 15 in the chunk before. The
    // mask keeps heights such as -1 and 128 within the column; the true height decides below what
    // is read.
    ChunkArea::Place place = ChunkArea::At(light.x + 15, height & 127, light.z + 15);
    bool isInTheOpen = height >= Chunk::SIZE_Y || height >= _area.Height(place);
    // Full sky light cannot be outshone, so the lamps need no look and count as 0.
    if (isInTheOpen && _skyLightOffset == 0) return {LightComputer::MAX_LIGHT, 0};

    BlockData cell = height < 0                ? BlockData::Stub()
                     : height >= Chunk::SIZE_Y ? BlockData(0, 0, LightComputer::MAX_LIGHT, 0)
                                               : _area.Get(place);
    // An unknown level is a mark, not an amount, so it leaves before the offset is added.
    if (cell.SkyLight() == LightComputer::UNKNOWN_LIGHT) return {LightComputer::UNKNOWN_LIGHT, 0};
    // Only the sky sinks with the offset: 15 at -11 becomes 4, and a lamp at 10 then outshines it.
    return {std::max(LightComputer::MIN_LIGHT, cell.SkyLight() + _skyLightOffset), cell.BlockLight()};
  }

  const ChunkArea& _area;
  int _bottom, _skyLightOffset;
  std::array<float, 16> _brightness;
};

void SetColors(const ChunkArea& area, const Chunklet& chunklet, BuiltChunklet& built) {
  // Read once, so that all faces of the section are coloured for the same hour, and stored with
  // the result.
  built.skyLightOffset = LightComputer::SkyLightOffset();
  LightReader reader(area, chunklet.Position().y * 16, built.skyLightOffset);
  std::vector<Color>& colors = built.mesh->colors;
  colors.resize(built.lights->size() * 4);
  for (size_t i = 0; i < built.lights->size(); ++i) std::fill_n(&colors[i * 4], 4, reader.ColorOf((*built.lights)[i]));
}

// Of all sections, as long as their lights live.
std::atomic<size_t> faceCount = 0;

// The deleter takes the faces off the total when the last owner lets go, on whichever thread that
// happens; hence the atomic.
FaceLights Counted(std::vector<FaceLight> lights) {
  faceCount += lights.size();
  return {new std::vector(std::move(lights)), [](const std::vector<FaceLight>* gone) {
            faceCount -= gone->size();
            delete gone;
          }};
}

bool HasSomethingToShow(const Chunklet& chunklet) {
  if (chunklet.IsEmpty() || !chunklet.IsNearPlayer()) return false;
  // A solid section can show faces only at its border, and none there when solids surround it.
  return !chunklet.IsSolid() || !chunklet.IsSurroundedBySolids();
}

}  // namespace

BuiltChunklet ChunkletBuilder::Build(const Chunklet& chunklet) {
  BuiltChunklet built{.mesh = MeshData::Create()};
  const Map* map = Map::Instance();
  if (!map || !HasSomethingToShow(chunklet)) return built;
  // No mesh comes back here, unlike the empty one above, so a full budget can be told from a
  // section with nothing to show. The check comes before the build, so the total may end above the
  // limit.
  if (faceCount >= ChunkletBuilder::kMostFaces) return {};

  ChunkArea area(*map, {chunklet.Position().x, chunklet.Position().z});
  SectionCells cells(area, chunklet.Position().y * 16);
  std::vector<FaceLight> lights;
  AddCubes(cells, *built.mesh, lights);
  AddOthers(cells, *built.mesh, lights);
  // SetColors reads the lights from the result, so they have to be moved there first.
  built.lights = Counted(std::move(lights));
  SetColors(area, chunklet, built);
  return built;
}

// Fills colours and leaves the positions empty, which MeshData::ToMesh takes as a recolouring.
// They fit only a mesh that was built together with these lights.
BuiltChunklet ChunkletBuilder::BuildLight(const Chunklet& chunklet, FaceLights lights) {
  BuiltChunklet built{.mesh = MeshData::Create(), .lights = std::move(lights)};
  const Map* map = Map::Instance();
  if (!map || !built.lights) return built;
  SetColors(ChunkArea(*map, {chunklet.Position().x, chunklet.Position().z}), chunklet, built);
  return built;
}
