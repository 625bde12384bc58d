/*
 * Checks the meshes built for single sections of the world: which faces they hold, how light
 * colours them, and when no mesh is made at all. Most tests change cells of a small World, build a
 * section through Build, and read the result as faces of four corners each. The light kept for the
 * faces lets a section be coloured again without building its shape. The sky light offset is
 * shared by all tests, so those that change it set it back to 0. The last test builds in two
 * threads while a third changes the blocks.
 */
#include "render/building/ChunkletBuilder.h"

#include <atomic>
#include <bit>
#include <random>
#include <thread>
#include <unordered_map>
#include <vector>

#include "render/MeshDataPool.h"
#include "support/World.h"

using namespace BlockSet;

namespace {

// Sections are counted in steps of 16 blocks, so y 4 covers the cells from 64 to 79.
constexpr Vector3i kMiddle{0, 4, 0};  // the section above the ground of World

BuiltChunklet Build(const World& world, Vector3i chunklet) {
  std::shared_ptr<Chunklet> section = world.map.GetChunkletData(chunklet);
  section->Enable();
  return ChunkletBuilder::Build(*section);
}

size_t FaceCount(const BuiltChunklet& built) {
  return built.mesh->positions.size() / 4;
}

TEST(ChunkletBuilder, ShowsTheFacesThatEachBlockAsksFor) {
  World world;
  // A fixed seed gives the same cells on each run, so a failure can be repeated.
  std::mt19937 random(7);
  // Only full cubes, because each of their faces lies on the border of its cell and can be traced
  // back to it.
  std::vector<const Block*> boxes;
  for (const Block* block : All()) {
    if (block->Shape() == Shape::Cube || block->Shape() == Shape::DirectionalCube) boxes.push_back(block);
  }
  ChunkPtr chunk = world.map.GetChunk({0, 0});
  // About one cell in three stays air, so that faces also show in the midst of the section.
  for (int x = 0; x < 16; ++x)
    for (int y = 64; y < 80; ++y)
      for (int z = 0; z < 16; ++z)
        if (random() % 3) chunk->SetBlock(Cell(boxes[random() % boxes.size()]->Id(), random() % 7), x, y, z);

  std::unordered_map<Vector3i, int> shown;
  BuiltChunklet built = Build(world, kMiddle);
  for (size_t i = 0; i < built.mesh->positions.size(); i += 4) {
    // The cell lies a little behind the middle of the face.
    const Vector3* corner = &built.mesh->positions[i];
    // The cross product of two edges stands upright on the face, and the order of the corners
    // makes it point into the block.
    Vector3 inwards = glm::normalize(glm::cross(corner[3] - corner[0], corner[1] - corner[0]));
    Vector3 point = (corner[0] + corner[2]) * 0.5f + inwards * 0.01f;
    // Positions in the mesh count from the bottom of the section, so 64 brings them back to the
    // height in the world.
    ++shown[Vector3i::Scene2MapPosition(point) + Vector3i(0, 64, 0)];
  }
  for (int x = 0; x < 16; ++x) {
    for (int y = 64; y < 80; ++y) {
      for (int z = 0; z < 16; ++z) {
        Vector3i position(x, y, z);
        BlockData cell = world.map.GetBlockData(position);
        // The block answers with one bit for each visible face, so the number of set bits is the
        // number of faces.
        int asked =
            cell.IsAir()
                ? 0
                : std::popcount(unsigned{cell.Block()->GetVisibleFaces(cell, world.map.GetNeighbours(position))});
        ASSERT_EQ(shown[position], asked) << cell.Name() << " at " << position.ToString();
      }
    }
  }
}

TEST(ChunkletBuilder, ShadesFacesByTheCellBeforeThem) {
  struct Case {
    int skyLightOffset, id;
    Vector3i place;
    int top, front, side;
  };
  // A side gets its share of 255 of the light on top. At level 4 the top is 100, so the front is
  // 100 * 230 / 255 = 90 and the side 100 * 205 / 255 = 80. The glow stone starts from 240 in the
  // same way.
  for (const Case& test : std::vector<Case>{
           {0, STONE_ID, {8, 70, 8}, 255, 230, 205},         // in the sun
           {0, FLOWER_ID, {8, 70, 8}, 255, 255, 255},        // leaves have one shade
           {-11, STONE_ID, {8, 70, 8}, 100, 90, 80},         // level 4
           {-11, GLOW_STONE_ID, {8, 70, 8}, 240, 217, 193},  // level 14, its own light
       }) {
    World world;
    LightComputer::SetSkyLightOffset(test.skyLightOffset);
    world.map.SetBlockAndRecompute(Cell(test.id), test.place, Announce::No);
    BuiltChunklet built = Build(world, kMiddle);
    LightComputer::SetSkyLightOffset(0);
    EXPECT_EQ(built.skyLightOffset, test.skyLightOffset);
    auto shades = [&](int share) {
      for (size_t i = 0; i < built.lights->size(); ++i) {
        // There is one light for each face but one colour for each corner, so face i begins at
        // colour i * 4. A share that no face has gives 0, which fails the checks below.
        if ((*built.lights)[i].share == share) return int{built.mesh->colors[i * 4].r};
      }
      return 0;
    };
    EXPECT_EQ(shades(255), test.top) << test.id;
    if (test.id == FLOWER_ID) continue;
    EXPECT_EQ(shades(230), test.front) << test.id;
    EXPECT_EQ(shades(205), test.side) << test.id;
  }
}

// As a small file may hold them.
TEST(ChunkletBuilder, AllSectionsTogetherHaveAnEndOfFaces) {
  World world;
  const ChunkPtr chunk = world.map.GetChunk({0, 0});
  for (int i = 0; i < Chunklet::BLOCKS_COUNT; ++i)
    chunk->SetBlock(Cell(FenceGateId), {i % 16, 64 + i / 256, i / 16 % 16});
  const size_t keptBefore = MeshDataPoolFill().count;

  std::vector<FaceLights> shown;
  // Only the lights are kept, and they are what counts towards the limit; each mesh is let go when
  // the next is built. The bound of 20 ends the loop should no limit apply.
  for (BuiltChunklet built = Build(world, kMiddle); built.mesh && shown.size() < 20; built = Build(world, kMiddle))
    shown.push_back(built.lights);
  // The section that crosses the limit is still built, and the next one is refused. With a limit
  // of 1000 and 300 faces each, the fourth brings 1200, and 1000 / 300 + 1 is 4.
  EXPECT_EQ(shown.size(), ChunkletBuilder::kMostFaces / shown[0]->size() + 1);
  EXPECT_LE(MeshDataPoolFill().count, keptBefore) << "their memory has gone back";
  // Dropping the lights of one section gives its faces back, which makes room for another.
  shown.pop_back();
  EXPECT_TRUE(Build(world, kMiddle).mesh) << "when one is out of view";
}

TEST(ChunkletBuilder, NewLightRecoloursTheSameFaces) {
  World world;
  int x = 0;
  for (const Block* block : All()) {
    // Spreads the blocks over layers of 64, two apart in height, with rows four apart. Number 70
    // goes to x 6, y 68, z 0.
    world.map.SetBlockAndRecompute(Cell(block->Id(), 2), {x % 16, 66 + x / 64 * 2, x / 16 % 4 * 4}, Announce::No);
    ++x;
  }
  BuiltChunklet day = Build(world, kMiddle);
  std::shared_ptr<Chunklet> chunklet = world.map.GetChunkletData(kMiddle);
  LightComputer::SetSkyLightOffset(-11);
  // The first uses only the face lights remembered from the day, the second builds all anew. Their
  // colours must agree corner by corner.
  BuiltChunklet recoloured = ChunkletBuilder::BuildLight(*chunklet, day.lights), night = Build(world, kMiddle);
  LightComputer::SetSkyLightOffset(0);

  EXPECT_TRUE(recoloured.mesh->positions.empty());
  EXPECT_EQ(recoloured.mesh->colors, night.mesh->colors);
  EXPECT_NE(recoloured.mesh->colors, day.mesh->colors);
  EXPECT_EQ(day.mesh->colors.size(), day.mesh->positions.size());

  Mesh mesh;
  day.mesh->ToMesh(mesh);
  // Colours without positions are laid over the shape already in the mesh. That needs one colour
  // for each corner, so with one taken away it is refused.
  EXPECT_TRUE(recoloured.mesh->ToMesh(mesh));
  EXPECT_EQ(mesh.Content().colors, night.mesh->colors);
  recoloured.mesh->colors.pop_back();
  EXPECT_FALSE(recoloured.mesh->ToMesh(mesh)) << "colours of another mesh";
}

TEST(ChunkletBuilder, TorchesAreWarmInACaveByDayButNotInTheSun) {
  World world({.radius = 1, .ground = 64, .caveFrom = 20, .caveTo = 22});
  const auto isWarmNearATorchAt = [&](int y) {
    world.map.SetBlockAndRecompute(Cell(TORCH_ID), {8, y, 8}, Announce::No);
    // The section of the cell below the torch: for y 64 that is 63 / 16 = 3, which holds the lit
    // ground, and not 4, which holds the torch.
    const BuiltChunklet built = Build(world, {0, (y - 1) / 16, 0});
    return std::ranges::any_of(built.mesh->colors, [](Color color) { return color.r > color.b + 30; });
  };
  EXPECT_TRUE(isWarmNearATorchAt(20));
  EXPECT_FALSE(isWarmNearATorchAt(64));
}

TEST(ChunkletBuilder, BuildsWhatCanBeSeen) {
  World world({.radius = 1, .ground = 64, .caveFrom = 20, .caveTo = 22});
  world.map.SetBlockAndRecompute(Cell(STONE_ID), {5, 127, 5}, Announce::No);
  struct Case {
    const char* what;
    Vector3i chunklet;
    size_t faces;
  };
  // A layer of ground has 16 * 16 = 256 upper faces, and a cave shows its floor and its ceiling,
  // 512. Neither the underside of the world nor the border to land that is not loaded adds faces,
  // but the block in the topmost cell, y 127, keeps all six.
  for (const Case& test : std::vector<Case>{{"air", {0, 5, 0}, 0},
                                            {"solid rock", {0, 2, 0}, 0},
                                            {"ground", {0, 3, 0}, 256},
                                            {"floor and ceiling of a cave", {0, 1, 0}, 512},
                                            {"bedrock, which has nothing below it", {0, 0, 0}, 0},
                                            {"ground beside land that is not loaded", {1, 3, 0}, 256},
                                            {"a block under the upper end of the world", {0, 7, 0}, 6}}) {
    EXPECT_EQ(FaceCount(Build(world, test.chunklet)), test.faces) << test.what;
  }
}

TEST(ChunkletBuilder, KeepsTheWallsOfARoomDeepInTheRock) {
  World world;
  world.map.RemoveBlock({8, 24, 8});
  // Solid surroundings alone must not cause a section to be skipped, since this one has a hole of
  // its own with six walls.
  ASSERT_TRUE(world.map.GetChunkletData({0, 1, 0})->IsSurroundedBySolids());
  EXPECT_EQ(FaceCount(Build(world, {0, 1, 0})), 6u);
}

TEST(ChunkletBuilder, BuildsWhileTheWorldChanges) {
  World world;
  std::shared_ptr<Chunklet> chunklet = world.map.GetChunkletData(kMiddle);
  chunklet->Enable();
  std::atomic<bool> isOver = false;
  std::vector<std::thread> builders;
  for (int i = 0; i < 2; ++i) {
    builders.emplace_back([&] {
      Mesh mesh;
      while (!isOver) {
        BuiltChunklet built = ChunkletBuilder::Build(*chunklet);
        built.mesh->ToMesh(mesh);  // throws when something does not fit together
        ChunkletBuilder::BuildLight(*chunklet, built.lights);
      }
    });
  }
  std::mt19937 random(3);
  for (int change = 0; change < 300; ++change) {
    // Four layers only, so that changes keep falling among the faces being built.
    Vector3i position(random() % 16, 64 + random() % 4, random() % 16);
    world.map.SetBlockAndRecompute(Cell(All()[random() % All().size()]->Id()), position, Announce::No);
    world.map.RemoveBlock(position + Vector3i::Up);
  }
  // Must come before the joins, or the builders would never leave their loops. An exception in one
  // of them ends the whole program, which is how a misfit shows.
  isOver = true;
  for (std::thread& builder : builders) builder.join();
}

}  // namespace
