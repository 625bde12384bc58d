// Blocks that stand alone in the open, shape by shape.
#include <gtest/gtest.h>

#include <algorithm>

#include "render/building/BlockBuilder.h"
#include "world/blocks/BlockIds.h"

using namespace BlockSet;

namespace {

// Builds the mesh of a single cell on construction and keeps the result for the checks. A face is
// four consecutive vertices, so corner 2 of face 3 is position 14, and `lights` holds one entry
// per face.
struct Built {
  MeshDataPtr mesh = MeshData::Create();
  std::vector<FaceLight> lights;

  // `mesh` and `lights` are handed to the builder by reference. They must be initialised before
  // the body runs, which their default member initialisers see to.
  explicit Built(BlockData cell, const Neighbours& around = {}) {
    BuiltBlock block(cell, around, Vector3i::One, *mesh, lights);
    // The builder is picked by the shape of the block found for the cell, so a test drives the
    // same lookup for each block id.
    FindBlockBuilder(block.block.Shape())(block);
  }

  Box Bounds() const { return Mesh(*mesh).Bounds(); }
  Vector3 Corner(size_t face, size_t corner) const { return mesh->positions[face * 4 + corner]; }
  // Out of the side from which the face is seen.
  Vector3 Normal(size_t face) const {
    // Crosses the edge from corner 0 to 1 with the edge from 0 to 3. With the first going up (0,
    // 1, 0) and the second right (1, 0, 0) the result is (0, 0, -1), so the order of the corners
    // decides which way a face looks.
    return glm::normalize(glm::cross(Corner(face, 1) - Corner(face, 0), Corner(face, 3) - Corner(face, 0)));
  }
};

BlockData Cell(int id, int metadata = 0) {
  return BlockData(id, metadata, 0, 0);
}

TEST(Shapes, HaveTheirFacesAndTheirPlaceInTheCell) {
  struct Case {
    int id, metadata;
    size_t faces;
    Atlas list;
    Vector3 min, max;
  };
  // Half the width of a post: 1/16 to either side of the middle makes it 2/16 wide.
  constexpr float kPost = 1 / 16.0f;
  // Bounds are measured from the middle of the cell, so a full block runs from -0.5 to 0.5 and
  // snow, an eighth high, ends at -0.5 + 0.125 = -0.375. The bit 4 in the metadata of doors, trap
  // doors and gates moves the box: a door with 2 stands on the -z side, with 2 | 4 on the -x side.
  for (const Case& test : std::vector<Case>{
           {STONE_ID, 0, 6, Atlas::Opaque, {-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}},
           {SLAB_ID, 3, 6, Atlas::Opaque, {-0.5f, -0.5f, -0.5f}, {0.5f, 0, 0.5f}},
           {SnowId, 0, 6, Atlas::Transparent, {-0.5f, -0.5f, -0.5f}, {0.5f, -0.375f, 0.5f}},
           {STILL_WATER_ID, 0, 6, Atlas::Translucent, {-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}},
           {FLOWER_ID, 0, 2, Atlas::Transparent, {-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}},
           {CROPS_BLOCK_ID, 7, 4, Atlas::Transparent, {-0.45f, -0.45f, -0.45f}, {0.45f, 0.45f, 0.45f}},
           {LADDER_ID, 5, 2, Atlas::Transparent, {-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, -0.375f}},
           {LADDER_ID, 3, 2, Atlas::Transparent, {-0.5f, -0.5f, -0.5f}, {-0.375f, 0.5f, 0.5f}},
           {WallSignId, 3, 6, Atlas::Transparent, {-0.5f, -0.25f, 0.417f}, {0.5f, 0.25f, 0.5f}},
           {StandingSignId, 4, 10, Atlas::Transparent, {-0.0416f, -0.5f, -0.5f}, {0.0416f, 0.583f, 0.5f}},
           {CLOSED_WOOD_DOOR_ID, 2, 6, Atlas::Transparent, {-0.5f, -0.5f, -0.495f}, {0.5f, 0.5f, -0.38f}},
           {CLOSED_WOOD_DOOR_ID, 2 | 4, 6, Atlas::Transparent, {-0.495f, -0.5f, -0.5f}, {-0.38f, 0.5f, 0.5f}},
           {CLOSED_WOOD_DOOR_ID, 1 | 8, 6, Atlas::Transparent, {0.38f, -0.5f, -0.5f}, {0.495f, 0.5f, 0.5f}},
           {WoodenTrapDoorId, 3, 6, Atlas::Transparent, {-0.5f, 0.3125f, -0.5f}, {0.5f, 0.5f, 0.5f}},
           {WoodenTrapDoorId, 0 | 4, 6, Atlas::Transparent, {0.3125f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}},
           {WoodenTrapDoorId, 3 | 4, 6, Atlas::Transparent, {-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, -0.3125f}},
           {BED_ID, 1, 6, Atlas::Transparent, {-0.5f, -0.5f, -0.5f}, {0.5f, 0.0625f, 0.5f}},
           {FenceId, 0, 6, Atlas::Transparent, {-kPost, -0.5f, -kPost}, {kPost, 0.5f, kPost}},
           {FenceGateId, 0, 40, Atlas::Transparent, {-0.5f, -0.1875f, -kPost}, {0.5f, 0.5f, kPost}},
           {FenceGateId, 0 | 4, 40, Atlas::Transparent, {-0.5f, -0.1875f, -0.4375f}, {0.5f, 0.5f, kPost}},
           {FenceGateId, 3 | 4, 40, Atlas::Transparent, {-kPost, -0.1875f, -0.5f}, {0.4375f, 0.5f, 0.5f}},
       }) {
    SCOPED_TRACE(std::to_string(test.id) + " with metadata " + std::to_string(test.metadata));
    Built built(Cell(test.id, test.metadata));
    EXPECT_EQ(built.lights.size(), test.faces);
    EXPECT_EQ(built.mesh->positions.size(), test.faces * 4);
    // Both sides are booleans, so this asks for triangles in the expected list and for none in the
    // others.
    for (size_t list = 0; list < MeshContent::kLists; ++list)
      EXPECT_EQ(!built.mesh->triangles[list].empty(), list == static_cast<size_t>(test.list)) << list;
    Box bounds = built.Bounds();
    // Compares the corners by distance, which leaves room for rounding, and prints the real corner
    // when they differ.
    EXPECT_LT(glm::distance(bounds.min, test.min), 1e-4f) << bounds.min.x << ' ' << bounds.min.y << ' ' << bounds.min.z;
    EXPECT_LT(glm::distance(bounds.max, test.max), 1e-4f) << bounds.max.x << ' ' << bounds.max.y << ' ' << bounds.max.z;
  }
}

TEST(Shapes, LookOutwardsAndAreShadedByTheWayTheyLook) {
  for (const Block* block : All()) {
    Shape shape = block->Shape();
    // The leaves of these shapes are flat sheets and not the sides of a body, so there is no
    // outside for their normals to look to.
    bool isLeaf = shape == Shape::Cross || shape == Shape::Torch;
    if (isLeaf) continue;
    // Goes through all sixteen metadata values, also those that a block may have no use for; the
    // builders must give sound faces for them too.
    for (int metadata = 0; metadata < 16; ++metadata) {
      SCOPED_TRACE(block->Name() + " with metadata " + std::to_string(metadata));
      Built built(Cell(block->Id(), metadata));
      Vector3 middle = built.Bounds().Center();
      for (size_t face = 0; face < built.lights.size(); ++face) {
        Vector3 normal = built.Normal(face);
        // In a shape made of several boxes a face of one box may well look towards the common
        // middle, so the check for outward faces would fail there without a mistake in the mesh.
        bool isOneBox = shape != Shape::Fence && shape != Shape::FenceGate && shape != Shape::StandingSign;
        if (isOneBox) {
          // The dot product is the distance of the face's plane from the middle along its normal,
          // so any corner would do. For the top of a full block it is 0.5; a face wound the wrong
          // way gives a negative number.
          EXPECT_GT(glm::dot(normal, built.Corner(face, 0) - middle), 0) << "face " << face;
        }
        if (shape == Shape::StandingSign) continue;  // is turned by less than a quarter
        // Tops get the full 255, faces along z 230, and what is left, the sides along x and the
        // bottom, 205. A bottom has normal.y = -1, fails both tests and so ends at 205.
        int share = normal.y > 0.9f ? 255 : std::abs(normal.z) > 0.9f ? 230 : 205;
        EXPECT_EQ(built.lights[face].share, share) << "face " << face;
      }
    }
  }
}

// Metadata 5 stands upright. The others lean by 30 degrees: the leaf keeps its length of 1, so it
// spans 0.5 sideways and 0.866 upwards, which puts its ends at -0.433 and 0.433.
TEST(Shapes, TorchesLeanAwayFromTheirWall) {
  struct Case {
    int metadata;
    Vector3 foot, head;  // the middle of the lower and of the upper edge
  };
  for (const Case& test : std::vector<Case>{{5, {0, -0.5f, 0}, {0, 0.5f, 0}},
                                            {1, {-0.5f, -0.433f, 0}, {0, 0.433f, 0}},
                                            {2, {0.5f, -0.433f, 0}, {0, 0.433f, 0}},
                                            {3, {0, -0.433f, -0.5f}, {0, 0.433f, 0}},
                                            {4, {0, -0.433f, 0.5f}, {0, 0.433f, 0}}}) {
    Built torch(Cell(TORCH_ID, test.metadata));
    // Two leaves times two sides times two triangles times three indices make 24.
    EXPECT_EQ(torch.mesh->triangles[1].size(), 24u) << "two leaves, seen from both sides";
    // Corners 0 and 3 are the lower edge and 1 and 2 the upper one, so the halved sums are the
    // middles of the edges.
    Vector3 foot = (torch.Corner(0, 0) + torch.Corner(0, 3)) * 0.5f;
    Vector3 head = (torch.Corner(0, 1) + torch.Corner(0, 2)) * 0.5f;
    EXPECT_LT(glm::distance(foot, test.foot), 1e-3f) << test.metadata;
    EXPECT_LT(glm::distance(head, test.head), 1e-3f) << test.metadata;
  }
}

// A lone post has 6 faces and a joined one 8 more. Slabs and glass are not joined, although they
// are blocks too.
TEST(Shapes, FencesReachOutToWhatTheyJoin) {
  for (auto [neighbour, faces] : std::vector<std::pair<int, size_t>>{
           {AIR_ID, 6}, {FenceId, 14}, {FenceGateId, 14}, {STONE_ID, 14}, {SLAB_ID, 6}, {GLASS_ID, 6}}) {
    Neighbours around;
    around.cells[static_cast<size_t>(CubeFace::Left)] = Cell(neighbour);
    Built fence(Cell(FenceId), around);
    EXPECT_EQ(fence.lights.size(), faces) << neighbour;
    // Unjoined, the fence ends at the edge of its post, 1/16 from the middle; joined, it reaches
    // the border of the cell at -0.5.
    EXPECT_FLOAT_EQ(fence.Bounds().min.x, faces == 6 ? -0.0625f : -0.5f) << neighbour;
  }
}

// The picture on a side of the block, as the lower left corner of its part of the texture.
Vector2 PictureOn(const Built& built, Vector3 side) {
  // Takes the first face within about 25 degrees of `side`, and answers (-1, -1) when none looks
  // that way.
  for (size_t face = 0; face < built.lights.size(); ++face) {
    if (glm::dot(built.Normal(face), side) < 0.9f) continue;
    auto uv = built.mesh->uv.begin() + static_cast<ptrdiff_t>(face) * 4;
    // Three corners are enough for the minimum: if the lower left one is the fourth, its x and its
    // y still occur in its two neighbours. The result therefore does not depend on how the picture
    // is turned.
    return {std::min({uv[0].x, uv[1].x, uv[2].x}), std::min({uv[0].y, uv[1].y, uv[2].y})};
  }
  return {-1, -1};
}

TEST(Shapes, TurnTheirPicturesWithTheirDirection) {
  constexpr Vector3 kLeft(-1, 0, 0), kRight(1, 0, 0), kFront(0, 0, 1), kBack(0, 0, -1);
  auto isTile = [](Vector2 picture, Tile tile) {
    Rectangle part = TileRectangle(tile);
    return glm::distance(picture, Vector2(part.x, part.y)) < 1e-4f;
  };
  constexpr Tile kMouth{12, 2}, kBedHead{8, 9}, kBedFoot{5, 9};
  for (auto [metadata, mouth] :
       std::vector<std::pair<int, Vector3>>{{5, kFront}, {4, kBack}, {3, kRight}, {2, kLeft}}) {
    Built furnace(Cell(FURNACE_ID, metadata));
    // Asks all four sides, so a furnace with a second mouth fails as well.
    for (Vector3 side : {kLeft, kRight, kFront, kBack})
      EXPECT_EQ(isTile(PictureOn(furnace, side), kMouth), side == mouth) << metadata;
  }
  for (auto [metadata, head] : std::vector<std::pair<int, Vector3>>{{0, kBack}, {1, kLeft}, {2, kFront}, {3, kRight}}) {
    // The two halves are separate cells. The bit 8 marks the head half, whose end is seen from
    // `head`; the end of the foot half is seen from the opposite side.
    EXPECT_TRUE(isTile(PictureOn(Built(Cell(BED_ID, metadata)), -head), kBedFoot)) << metadata;
    EXPECT_TRUE(isTile(PictureOn(Built(Cell(BED_ID, metadata | 8)), head), kBedHead)) << metadata;
  }
}

}  // namespace
