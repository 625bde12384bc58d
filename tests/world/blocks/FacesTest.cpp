#include <gtest/gtest.h>

#include "support/Playground.h"

using namespace BlockSet;

namespace {

constexpr int kFront = 1, kBack = 2, kRight = 4, kLeft = 8, kTop = 16, kBottom = 32, kAll = 63;

}  // namespace

// A block in the open with one neighbour.
TEST(Faces, AreHiddenWhereNobodySeesThem) {
  struct Case {
    int id, metadata;
    CardinalDirections side;
    int neighbour, neighbourMetadata;
    int faces;
  };
  using enum CardinalDirections;
  for (const Case& c : std::vector<Case>{
           {STONE_ID, 0, North, STONE_ID, 0, kAll - kFront},
           {STONE_ID, 0, North, GLASS_ID, 0, kAll},
           {STONE_ID, 0, East, SLAB_ID, 0, kAll},
           {STONE_ID, 0, East, DOUBLE_SLAB_ID, 0, kAll - kRight},
           {GLASS_ID, 0, West, GLASS_ID, 0, kAll - kLeft},
           {WATER_ID, 0, West, WATER_ID, 0, kAll - kLeft},
           {WATER_ID, 0, West, STILL_WATER_ID, 0, kAll},
           {WATER_ID, 0, West, SLAB_ID, 0, kAll - kLeft},
           {LAVA_ID, 0, West, SLAB_ID, 0, kAll},

           {SLAB_ID, 0, Top, STONE_ID, 0, kAll},
           {SLAB_ID, 0, Bottom, SLAB_ID, 0, kAll},
           {SLAB_ID, 0, Bottom, STONE_ID, 0, kAll - kBottom},
           {SLAB_ID, 0, South, SLAB_ID, 0, kAll - kBack},
           {SnowId, 0, Top, STONE_ID, 0, kAll},

           // A turned block's own face.
           {FURNACE_ID, 5, North, STONE_ID, 0, kAll - kFront},
           {FURNACE_ID, 4, North, STONE_ID, 0, kAll - kBack},
           {FURNACE_ID, 3, East, STONE_ID, 0, kAll - kFront},
           {FURNACE_ID, 3, East, SLAB_ID, 0, kAll},
           {CHEST_ID, 5, Bottom, SLAB_ID, 0, kAll},
           {CHEST_ID, 5, East, CHEST_ID, 5, kAll - kRight},
           {BED_ID, 2, North, BED_ID, 10, kAll - kBack},
           {BED_ID, 2, West, SLAB_ID, 0, kAll},

           {CLOSED_WOOD_DOOR_ID, 2, Top, CLOSED_WOOD_DOOR_ID, 10, kAll - kTop},
           {CLOSED_WOOD_DOOR_ID, 2, North, STONE_ID, 0, kAll},
           {WoodenTrapDoorId, 3, North, WoodenTrapDoorId, 3, kAll - kLeft},
           {WoodenTrapDoorId, 3, North, WoodenTrapDoorId, 5, kAll},
           {WoodenTrapDoorId, 3, North, SLAB_ID, 0, kAll},

           {FenceId, 0, North, STONE_ID, 0, kAll},
           {FenceId, 0, Top, FenceId, 0, kAll - kTop},
           {FenceGateId, 0, Top, FenceGateId, 0, kAll},
           {LADDER_ID, 5, North, STONE_ID, 0, kAll},
           {LADDER_ID, 5, South, STONE_ID, 0, kAll - kBack},
       }) {
    Playground ground;
    Vector3i position(3, 70, 5);
    ground.Put(position, c.id, c.metadata);
    ground.Put(position + Vector3i(c.side), c.neighbour, c.neighbourMetadata);
    BlockData cell = ground.map.GetBlockData(position);
    EXPECT_EQ(cell.Block()->GetVisibleFaces(cell, ground.map.GetNeighbours(position)), c.faces)
        << c.id << ":" << c.metadata << " beside " << c.neighbour << ":" << c.neighbourMetadata;
  }
}

TEST(Faces, ShowWhatTheMetadataSays) {
  struct Case {
    uint8_t id;
    CubeFace face;
    int metadata;
    Tile tile;
  };
  using enum CubeFace;
  for (const Case& c : std::vector<Case>{
           {FURNACE_ID, Front, 5, {12, 2}},
           {FURNACE_ID, Left, 5, {13, 2}},
           {CHEST_ID, Top, 2, {8, 2}},
           {DIRT_WITH_GRASS_ID, Back, 0, {3, 0}},
           {DIRT_WITH_GRASS_ID, Back, 1, {4, 4}},
           {DIRT_WITH_GRASS_ID, Top, 1, {0, 0}},
           {FARMLAND_ID, Top, 1, {7, 5}},
           {FARMLAND_ID, Top, 2, {6, 5}},
           {CROPS_BLOCK_ID, Front, 7, {15, 5}},
           {CROPS_BLOCK_ID, Front, 200, {15, 5}},  // from a damaged file
           {POTATO_BLOCK_ID, Front, 6, {10, 12}},
           {POTATO_BLOCK_ID, Front, 7, {12, 12}},
           {CARROT_BLOCK_ID, Front, 7, {11, 12}},
           {SLAB_ID, Left, 2, {4, 0}},
           {SLAB_ID, Left, 1, {0, 12}},
           {SLAB_ID, Left, 9, {6, 0}},
           {DOUBLE_SLAB_ID, Left, 0, {5, 0}},
           {CLOSED_WOOD_DOOR_ID, Back, 2, {1, 6}},
           {CLOSED_WOOD_DOOR_ID, Back, 10, {1, 5}},
           {BED_ID, Top, 2, {6, 8}},
           {BED_ID, Top, 10, {7, 8}},
       })
    EXPECT_EQ(Get(c.id).GetFace(c.face, CardinalDirections::North, c.metadata), TileRectangle(c.tile))
        << +c.id << ":" << c.metadata;
}
