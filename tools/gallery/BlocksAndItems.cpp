/*
 * Sets up eight still scenes of blocks and items and returns a Sheet with a viewpoint for each.
 * Six of them put blocks on the Meadow, call Show and then make the Sheet; the order matters,
 * because Put changes only the map and Show turns the map into meshes. The other two leave the
 * meadow alone and hang item meshes on scene objects of their own. Places are in scene
 * coordinates, so a direction that comes from the map has its x inverted before it is added.
 */
#include "BlocksAndItems.h"

#include <algorithm>
#include <vector>

#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"
#include "render/AtlasResources.h"
#include "render/building/ItemModels.h"
#include "world/Block.h"
#include "world/blocks/BedBlock.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

using namespace BlockSet;

namespace {

using Cells = std::vector<BlockData>;

// A block in each of some states.
void Add(Cells& cells, int id, int firstMetadata = 0, int lastMetadata = 0) {
  // Both ends are included: the defaults give one cell with metadata 0, and 4, 4 gives metadata 4
  // alone.
  for (int metadata = firstMetadata; metadata <= lastMetadata; ++metadata) cells.emplace_back(id, metadata, 0, 0);
}

}  // namespace

Sheet DrawCubes(Meadow& meadow) {
  Cells cells;
  for (const Block* block : All()) {
    bool isSolid = block->IsCube() && !block->Translucent() && block->Shape() != Shape::TrapDoor;
    if (!isSolid) continue;
    // The last metadata to show: slabs get 0 to 6, which is seven cells, the grass block 0 and 1,
    // and other blocks just 0.
    int id = block->Id(), last = id == SLAB_ID || id == DOUBLE_SLAB_ID ? 6 : id == DIRT_WITH_GRASS_ID ? 1 : 0;
    Add(cells, id, 0, last);
    if (block->Shape() == Shape::DirectionalCube) Add(cells, id, 4, 4);
    if (id == FARMLAND_ID) Add(cells, id, 7, 7);
  }
  constexpr int kColumns = 17;
  for (size_t i = 0; i < cells.size(); ++i) {
    // Rows of 17 fill from left to right, each one higher and one further back than the last, so
    // that a row does not hide the next. Cell 20 has column 3 and row 1 and goes to x -5, y kFloor
    // + 1, z 1.
    int column = static_cast<int>(i) % kColumns, row = static_cast<int>(i) / kColumns;
    meadow.Put({column - kColumns / 2, kFloor + row, row}, cells[i].Id(), cells[i].Data());
  }
  meadow.Show();
  return Sheet({{0, kFloor + 15, -10}, {45, 0, 0}, 36});
}

Sheet DrawPlants(Meadow& meadow) {
  for (int stage = 0; stage <= 7; ++stage) {
    int row = 0;
    for (int id : {CROPS_BLOCK_ID, CARROT_BLOCK_ID, POTATO_BLOCK_ID, PumpkinStem}) {
      // Each crop takes two rows, so the four of them fill z 0 to 7, while the stages run from x
      // -4 to 3.
      for (int z : {row, row + 1}) {
        // The soil replaces the top block of the ground, which leaves kFloor free for the crop on
        // it.
        meadow.Put({stage - 4, kFloor - 1, z}, FARMLAND_ID, 7);
        meadow.Put({stage - 4, kFloor, z}, id, stage);
      }
      row += 2;
    }
  }
  for (int z = 0; z < 8; ++z) {
    meadow.Put({-6, kFloor, z}, FLOWER_ID);
    meadow.Put({5, kFloor, z}, GRASS_ID);
    meadow.Put({-5, kFloor, z}, z % 2 ? TORCH_ID : SnowId, z % 2 ? 5 : 0);
  }
  meadow.Show();
  return Sheet({{0, kFloor + 4, -6}, {25, 0, 0}, 50});
}

Sheet DrawFences(Meadow& meadow) {
  for (int i = 0; i < 9; ++i) {
    // Five lines of nine make two pens that share the fence at x 0. Where lines meet, the same
    // post is put again, which changes nothing.
    for (Vector3i place : {Vector3i(i - 4, kFloor, 0), Vector3i(i - 4, kFloor, 8), Vector3i(-4, kFloor, i),
                           Vector3i(4, kFloor, i), Vector3i(0, kFloor, i)})
      meadow.Put(place, FenceId);
  }
  constexpr Vector3i kAlongX[] = {{-2, kFloor, 0}, {2, kFloor, 0}, {-2, kFloor, 8}, {2, kFloor, 8}};
  constexpr Vector3i kAlongZ[] = {{-4, kFloor, 3}, {4, kFloor, 3}, {0, kFloor, 2}, {0, kFloor, 6}};
  // The gates take the place of posts, so they must come after the fence. Lines along x get the
  // even metadata and lines along z the odd, which together gives 0 to 7.
  for (int i = 0; i < 4; ++i) {
    meadow.Put(kAlongX[i], FenceGateId, i * 2);
    meadow.Put(kAlongZ[i], FenceGateId, i * 2 + 1);
  }
  meadow.Put({-4, kFloor + 1, 0}, FenceId);
  meadow.Put({4, kFloor, -1}, STONE_ID);
  // Two rows of eight, two blocks apart: sign 0 is at x -7 and sign 7 at x 7, both at z -3, and
  // sign 8 starts again at x -7, z 10.
  for (int i = 0; i < 16; ++i) meadow.Put({i % 8 * 2 - 7, kFloor, i < 8 ? -3 : 10}, StandingSignId, i);
  // Only the front row is written on, and only after its signs have been put.
  for (int i = 0; i < 8; ++i)
    meadow.Write({i * 2 - 7, kFloor, -3}, "Mind the sheep!\nShut the gate\nbehind you,\nplease.");
  meadow.Show();
  return Sheet({{-1, kFloor + 7, -9}, {35, 5, 0}, 46});
}

Sheet DrawDoors(Meadow& meadow) {
  for (int metadata = 0; metadata < 8; ++metadata) {
    int x = metadata * 2 - 7, z = 0;
    for (int id : {CLOSED_WOOD_DOOR_ID, CLOSED_IRON_DOOR_ID, CellDoorId}) {
      meadow.Put({x, kFloor, z}, id, metadata);
      // The upper half has the metadata of the lower one with 8 added: 3 below goes with 11 above.
      meadow.Put({x, kFloor + 1, z}, id, metadata | 8);
      z += 3;
    }
    meadow.Put({x, kFloor, -2}, WoodenTrapDoorId, metadata);
    meadow.Put({x, kFloor, -4}, IronTrapDoorId, metadata);
    // Beds have four directions, so the other four values are for doors and hatches only.
    if (metadata >= 4) continue;
    Vector3i foot(metadata * 4 - 6, kFloor, -7);
    meadow.Put(foot, BED_ID, metadata);
    // The direction is one of the map's, so its x is inverted to find the bed's other half in the
    // scene.
    meadow.Put(foot + BedBlock::GetDirectionV3i(metadata).InvertXCoord(), BED_ID, metadata | 8);
  }
  meadow.Show();
  return Sheet({{0, kFloor + 8, -14}, {35, 0, 0}, 46});
}

Sheet DrawPillars(Meadow& meadow) {
  int x = -6;
  for (int id : {LADDER_ID, WallSignId, TORCH_ID, WoodenTrapDoorId, FenceId}) {
    for (int y : {kFloor, kFloor + 1}) {
      meadow.Put({x, y, 0}, STONE_ID);
      for (auto side :
           {CardinalDirections::North, CardinalDirections::South, CardinalDirections::East, CardinalDirections::West}) {
        // The block is asked which metadata fits this side, so no table of sides has to be kept
        // here for each kind.
        int metadata = Get(static_cast<uint8_t>(id)).GetMetaData(side, meadow.map, {}).dataLo;
        meadow.Put(Vector3i(x, y, 0) + Vector3i(side).InvertXCoord(), id, metadata);
      }
    }
    x += 3;
  }
  // The upper signs on the left, front and right of the second pillar, which stands at x -3. The
  // sign behind it stays blank.
  for (int x : {-4, -3, -2}) meadow.Write({x, kFloor + 1, x == -3 ? -1 : 0}, "Post office");
  meadow.Show();
  return Sheet({{-9, kFloor + 3.5f, -9}, {17, 42, 0}, 40});
}

Sheet DrawFluids(Meadow& meadow) {
  for (int x = -12; x <= 12; ++x) {
    for (int z = -6; z <= 12; ++z) {
      bool isLava = x > 5;
      // The depth is the distance to the nearest bank, at most 5, so the basins slope. At x -9, z
      // 3 the distances are 3, 14, 9 and 9, which gives three blocks of water over a bed at kFloor
      // - 4. At x 5 the depth is 0, and that column keeps the water and the lava apart.
      int depth = std::clamp(std::min({x + 12, isLava ? 12 - x : 5 - x, z + 6, 12 - z}), 0, 5);
      for (int y = 1; y <= depth; ++y) meadow.Put({x, kFloor - y, z}, isLava ? LAVA_ID : STILL_WATER_ID);
      meadow.Put({x, kFloor - depth - 1, z}, isLava ? STONE_ID : x < -3 ? SAND_ID : DIRT_ID);
    }
  }
  meadow.Show();
  return Sheet({{0, kFloor + 6, -16}, {25, 0, 0}, 50});
}

Sheet DrawItems(Meadow&) {
  constexpr int kColumns = 20;
  int number = 0;
  for (const Item* item : ItemSet::All()) {
    SceneObject& object = SceneObject::Create("Item");
    // Item 25 is in column 5 of row 1 and lands at 7.5, -1.5. Twenty columns reach from 0 to 28.5,
    // so the view at x 14.2 is close to the middle.
    object.SetLocalPosition(Vector3(Vector3i(number % kColumns, -(number / kColumns), 0)) * 1.5f);
    object.SetLocalRotation(FromEuler({-20, 30, 0}));
    object.Add<MeshRenderer>(ItemModels::GetDrop(*item, 0)).SetMaterials(ItemModels::GetMaterials(*item));
    ++number;
  }
  return Sheet({{14.2f, -7.5f, -60}, {0, 0, 0}, 18});
}

Sheet DrawHands(Meadow&) {
  int column = 0;
  // Fills rows of five, counting in the column variable outside; nine items and the hand make two
  // full rows.
  auto hold = [&](std::shared_ptr<const Mesh> mesh, const AtlasResources::Materials& materials) {
    SceneObject& object = SceneObject::Create("Held");
    object.SetLocalPosition(Vector3(Vector3i(column % 5, -(column / 5), 0)) * 2.5f);
    object.SetLocalRotation(FromEuler({0, -80, 0}));
    object.Add<MeshRenderer>(std::move(mesh)).SetMaterials(materials);
    ++column;
  };
  for (int id : {IRON_SWORD_ID, DIAMOND_PICK_ID, Apple, TORCH_ID, LADDER_ID, DIRT_WITH_GRASS_ID, SLAB_ID,
                 WoodenTrapDoorId, FLOWER_ID}) {
    const Item& item = ItemSet::Get(static_cast<uint8_t>(id));
    hold(ItemModels::GetTool(item, 0), ItemModels::GetMaterials(item));
  }
  auto skins = std::make_shared<Material>(Material{
      .shader = Shader::Cutout, .texture = Texture::FromAsset("textures/skins_default.png", Texture::Edge::Repeat)});
  hold(ItemModels::MakeHand(0), {skins});
  return Sheet({{5, -1, -9}, {0, 0, 0}, 46});
}
