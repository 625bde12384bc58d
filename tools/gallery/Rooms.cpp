/*
 * Draws a named room and returns its picture as a texture. DrawRoom finds the name in a table and
 * calls its function, which sets up blocks in a fresh Hall or item meshes on bare scene objects,
 * and then hands an Eye to Photograph. In a Hall everything must be put before Show, since that is
 * where the map becomes meshes. The hall is a local of the room and lives until the picture is
 * taken.
 */
#include "Rooms.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "core/Vector3i.h"
#include "engine/Graphics.h"
#include "engine/SceneObject.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Texture.h"
#include "render/AtlasResources.h"
#include "render/building/ChunkletBuilder.h"
#include "render/building/ItemModels.h"
#include "render/building/SignTexts.h"
#include "world/Block.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/blocks/BedBlock.h"
#include "world/blocks/SignTileEntity.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

using namespace BlockSet;

namespace {

constexpr int kFloor = 20;  // the height of the lowest air

// A meadow to set things up on. Places are those of the scene: x right, z away from the viewer.
class Hall {
 public:
  // The loops cover the same chunks, -2 to 2 each way, that Init is given. Light comes last, when
  // each chunk has its neighbours.
  Hall() {
    map.Init(Bounds2i({0, 0}, 2), Bounds2i::Infinite, 0);
    for (int x = -2; x <= 2; ++x)
      for (int z = -2; z <= 2; ++z) map.SetChunk(MakeGround({x, z}));
    for (const ChunkPtr& chunk : map.Chunks())
      LightComputer::ComputeLightForChunk(chunk->Position(), Chunklet::DirtyStatus::LightDirty);
  }

  // Changes only the map. The scene counts x the other way from the map, hence the inverted place;
  // air is put by removing what is there.
  void Put(Vector3i place, int id, int metadata = 0) {
    if (id == AIR_ID) {
      map.RemoveBlock(place.InvertXCoord());
    } else {
      map.SetBlockAndRecompute(BlockData(id, metadata, 0, 0), place.InvertXCoord(), false);
    }
  }

  // Adds the text to the chunk that holds the place, which must be on the land. The sign block
  // itself has to be put separately.
  void Write(Vector3i place, std::string title) {
    auto sign = std::make_shared<SignTileEntity>();
    map.GetChunk(Chunk::ToChunkPosition(place.InvertXCoord()))->AddTileEntity(sign, place.InvertXCoord());
    sign->SetTitle(std::move(title));
  }

  void Show() {
    // Each call adds new objects and removes none, so a room calls this once, when all is in
    // place.
    SceneObject::Create("Signs").Add<SignTexts>(map);
    for (const ChunkPtr& chunk : map.Chunks()) {
      for (int y = 0; y < 8; ++y) {
        Chunklet& chunklet = chunk->GetChunklet(y);
        chunklet.Enable();
        BuiltChunklet built = ChunkletBuilder::Build(chunklet);
        // Chunklets with nothing to draw, such as those of plain air, get no scene object.
        if (built.IsEmpty()) continue;
        auto mesh = std::make_shared<Mesh>();
        built.mesh->ToMesh(*mesh);
        SceneObject& section = SceneObject::Create("Section");
        section.SetLocalPosition(Vector3((chunklet.Position() * 16).InvertXCoord()));
        section.Add<MeshRenderer>(std::move(mesh)).SetMaterials(AtlasResources::GetBlockMaterials());
      }
    }
  }

  Map map;

 private:
  // Twenty layers of ground with grass on the topmost, at y 19, and air above. The height of each
  // column is set here, as the content does not go through the map.
  static ChunkPtr MakeGround(Vector2i position) {
    ChunkContentPtr content = ChunkContent::Create();
    for (int x = 0; x < 16; ++x) {
      for (int z = 0; z < 16; ++z) {
        for (int y = 0; y < kFloor; ++y)
          content->SetBlock(BlockData(y == kFloor - 1 ? DIRT_WITH_GRASS_ID : DIRT_ID, 0, 1, 1), x, y, z);
        for (int y = kFloor; y < Map::MaxBlockY; ++y) content->SetBlock(BlockData(AIR_ID, 0, 15, 1), x, y, z);
        content->SetHeight(x, z, kFloor);
      }
    }
    return std::make_shared<Chunk>(position, std::move(content));
  }
};

struct Eye {
  Vector3 place, angles;
  float width = 40;  // degrees from top to bottom
};

std::shared_ptr<Texture> Photograph(const Eye& eye) {
  // The fog starts 200 away, well beyond a land that is 80 blocks wide, so it does not tint what
  // is set up.
  Graphics::SetFog({.start = 200, .end = 300, .color = {176, 206, 230, 255}});
  SceneObject& object = SceneObject::Create("Eye");
  object.SetLocalPosition(eye.place);
  object.SetLocalRotation(FromEuler(eye.angles));
  Camera& camera = object.Add<Camera>(Renderer::Layer::World);
  camera.SetVerticalAngle(eye.width);
  return camera.Picture(1600, 1000);
}

// ---- Rooms ----

using Cells = std::vector<BlockData>;

// A block in each of some states.
void Add(Cells& cells, int id, int firstMetadata = 0, int lastMetadata = 0) {
  for (int metadata = firstMetadata; metadata <= lastMetadata; ++metadata) cells.emplace_back(id, metadata, 0, 0);
}

// Whole blocks on steps, with all that their metadata changes.
std::shared_ptr<Texture> DrawCubes() {
  Cells cells;
  for (const Block* block : All()) {
    // Leaves out what can be seen through, and hatches, even where they count as cubes.
    bool isSolid = block->IsCube() && !block->Translucent() && block->Shape() != Shape::TrapDoor;
    if (!isSolid) continue;
    int id = block->Id(), last = id == SLAB_ID || id == DOUBLE_SLAB_ID ? 6 : id == DIRT_WITH_GRASS_ID ? 1 : 0;
    Add(cells, id, 0, last);
    // Directional cubes get metadata 4 besides 0, and farmland below gets 7.
    if (block->Shape() == Shape::DirectionalCube) Add(cells, id, 4, 4);
    if (id == FARMLAND_ID) Add(cells, id, 7, 7);
  }
  constexpr int kColumns = 17;
  Hall hall;
  for (size_t i = 0; i < cells.size(); ++i) {
    int column = static_cast<int>(i) % kColumns, row = static_cast<int>(i) / kColumns;
    // The steps climb as they go back: cell 40 has column 6 and row 2 and goes to x -2, y kFloor +
    // 2, z 2.
    hall.Put({column - kColumns / 2, kFloor + row, row}, cells[i].Id(), cells[i].Data());
  }
  hall.Show();
  return Photograph({{0, kFloor + 15, -10}, {45, 0, 0}, 36});
}

// A field in all its stages, with what grows beside it.
std::shared_ptr<Texture> DrawPlants() {
  Hall hall;
  for (int stage = 0; stage <= 7; ++stage) {
    int row = 0;
    for (int id : {CROPS_BLOCK_ID, CARROT_BLOCK_ID, POTATO_BLOCK_ID, PumpkinStem}) {
      for (int z : {row, row + 1}) {
        hall.Put({stage - 4, kFloor - 1, z}, FARMLAND_ID, 7);
        hall.Put({stage - 4, kFloor, z}, id, stage);
      }
      // The next crop starts two rows on, so the four begin at z 0, 2, 4 and 6.
      row += 2;
    }
  }
  for (int z = 0; z < 8; ++z) {
    hall.Put({-6, kFloor, z}, FLOWER_ID);
    hall.Put({5, kFloor, z}, GRASS_ID);
    // Torches and snow take turns: odd z has a torch with metadata 5, even z has snow with 0.
    hall.Put({-5, kFloor, z}, z % 2 ? TORCH_ID : SnowId, z % 2 ? 5 : 0);
  }
  hall.Show();
  return Photograph({{0, kFloor + 4, -6}, {25, 0, 0}, 50});
}

// A fence with open and shut gates, and signs turned all ways.
std::shared_ptr<Texture> DrawFences() {
  Hall hall;
  for (int i = 0; i < 9; ++i) {
    for (Vector3i place : {Vector3i(i - 4, kFloor, 0), Vector3i(i - 4, kFloor, 8), Vector3i(-4, kFloor, i),
                           Vector3i(4, kFloor, i), Vector3i(0, kFloor, i)})
      hall.Put(place, FenceId);
  }
  // Places where posts already stand; the gates replace them, so this must come after the fence.
  constexpr Vector3i kAlongX[] = {{-2, kFloor, 0}, {2, kFloor, 0}, {-2, kFloor, 8}, {2, kFloor, 8}};
  constexpr Vector3i kAlongZ[] = {{-4, kFloor, 3}, {4, kFloor, 3}, {0, kFloor, 2}, {0, kFloor, 6}};
  for (int i = 0; i < 4; ++i) {
    hall.Put(kAlongX[i], FenceGateId, i * 2);
    hall.Put(kAlongZ[i], FenceGateId, i * 2 + 1);
  }
  // One post on top of a corner and a stone beside another show how a fence joins what is above
  // and next to it.
  hall.Put({-4, kFloor + 1, 0}, FenceId);
  hall.Put({4, kFloor, -1}, STONE_ID);
  // The remainder gives the place in the row and i the row: sign 10 stands at x -3, z 10.
  for (int i = 0; i < 16; ++i) hall.Put({i % 8 * 2 - 7, kFloor, i < 8 ? -3 : 10}, StandingSignId, i);
  for (int i = 0; i < 8; ++i)
    hall.Write({i * 2 - 7, kFloor, -3}, "Mind the sheep!\nShut the gate\nbehind you,\nplease.");
  hall.Show();
  return Photograph({{-1, kFloor + 7, -9}, {35, 5, 0}, 46});
}

// Doors, hatches and beds, each way and open and shut.
std::shared_ptr<Texture> DrawDoors() {
  Hall hall;
  for (int metadata = 0; metadata < 8; ++metadata) {
    int x = metadata * 2 - 7, z = 0;
    for (int id : {CLOSED_WOOD_DOOR_ID, CLOSED_IRON_DOOR_ID, CellDoorId}) {
      hall.Put({x, kFloor, z}, id, metadata);
      // Both halves share the lower three bits, and 8 marks the upper one: metadata 5 goes with
      // 13.
      hall.Put({x, kFloor + 1, z}, id, metadata | 8);
      z += 3;
    }
    hall.Put({x, kFloor, -2}, WoodenTrapDoorId, metadata);
    hall.Put({x, kFloor, -4}, IronTrapDoorId, metadata);
    if (metadata >= 4) continue;
    // The four beds start at x -6, -2, 2 and 6, far enough apart for those that lie sideways.
    Vector3i foot(metadata * 4 - 6, kFloor, -7);
    hall.Put(foot, BED_ID, metadata);
    hall.Put(foot + BedBlock::GetDirectionV3i(metadata).InvertXCoord(), BED_ID, metadata | 8);
  }
  hall.Show();
  return Photograph({{0, kFloor + 8, -14}, {35, 0, 0}, 46});
}

// What hangs on walls, on each side of a pillar.
std::shared_ptr<Texture> DrawPillars() {
  Hall hall;
  int x = -6;
  for (int id : {LADDER_ID, WallSignId, TORCH_ID, WoodenTrapDoorId, FenceId}) {
    for (int y : {kFloor, kFloor + 1}) {
      hall.Put({x, y, 0}, STONE_ID);
      for (auto side :
           {CardinalDirections::North, CardinalDirections::South, CardinalDirections::East, CardinalDirections::West}) {
        // The metadata depends on the side it hangs on, and the block works it out. The side is a
        // direction of the map, so its x is inverted for the place.
        int metadata = Get(static_cast<uint8_t>(id)).GetMetaData(side, hall.map, {}).dataLo;
        hall.Put(Vector3i(x, y, 0) + Vector3i(side).InvertXCoord(), id, metadata);
      }
    }
    x += 3;
  }
  // Three of the four upper signs on the pillar at x -3; the one at z 1 is left blank.
  for (int x : {-4, -3, -2}) hall.Write({x, kFloor + 1, x == -3 ? -1 : 0}, "Post office");
  hall.Show();
  return Photograph({{-9, kFloor + 3.5f, -9}, {17, 42, 0}, 40});
}

std::shared_ptr<Texture> DrawFluids() {
  Hall hall;
  for (int x = -12; x <= 12; ++x) {
    for (int z = -6; z <= 12; ++z) {
      bool isLava = x > 5;
      // Takes the nearest of the four banks, up to 5. At x 8, z 3 the lava has 12 - 8 = 4 as its
      // least, so it fills four blocks, and the stone bed is at kFloor - 5.
      int depth = std::clamp(std::min({x + 12, isLava ? 12 - x : 5 - x, z + 6, 12 - z}), 0, 5);
      for (int y = 1; y <= depth; ++y) hall.Put({x, kFloor - y, z}, isLava ? LAVA_ID : STILL_WATER_ID);
      hall.Put({x, kFloor - depth - 1, z}, isLava ? STONE_ID : x < -3 ? SAND_ID : DIRT_ID);
    }
  }
  hall.Show();
  return Photograph({{0, kFloor + 6, -16}, {25, 0, 0}, 50});
}

// Everything that can lie on the ground.
std::shared_ptr<Texture> DrawItems() {
  constexpr int kColumns = 20;
  int number = 0;
  for (const Item* item : ItemSet::All()) {
    SceneObject& object = SceneObject::Create("Item");
    // The row goes downwards, so the first item is at the top left and item 20 right below it.
    object.SetLocalPosition(Vector3(Vector3i(number % kColumns, -(number / kColumns), 0)) * 1.5f);
    object.SetLocalRotation(FromEuler({-20, 30, 0}));
    object.Add<MeshRenderer>(ItemModels::GetDrop(*item, 0)).SetMaterials(ItemModels::GetMaterials(*item));
    ++number;
  }
  return Photograph({{14.2f, -7.5f, -60}, {0, 0, 0}, 18});
}

// Things held before the eye, and the bare hand.
std::shared_ptr<Texture> DrawHands() {
  int column = 0;
  // Takes the mesh over and moves on by one place; the hand comes tenth and closes the second row,
  // at 10, -2.5.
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
  auto skins = std::make_shared<Material>(
      Material{.shader = Shader::Cutout, .texture = Texture::FromAsset("textures/skins.png", Texture::Edge::Repeat)});
  hold(ItemModels::MakeHand(0), {skins});
  return Photograph({{5, -1, -9}, {0, 0, 0}, 46});
}

struct Room {
  const char* name;
  std::shared_ptr<Texture> (*draw)();
};
// A new room needs its function and a line here; the name is what DrawRoom is asked for.
constexpr Room kRooms[] = {
    {"cubes", DrawCubes},     {"plants", DrawPlants}, {"fences", DrawFences}, {"doors", DrawDoors},
    {"pillars", DrawPillars}, {"fluids", DrawFluids}, {"items", DrawItems},   {"hands", DrawHands},
};

}  // namespace

std::shared_ptr<Texture> DrawRoom(const std::string& name) {
  for (const Room& room : kRooms) {
    // One side is a std::string, so this compares the text, not the pointers, and case matters.
    // The first match is drawn.
    if (room.name == name) return room.draw();
  }
  // Reached only when no name in the table matched.
  throw std::runtime_error("there is no room \"" + name + "\"");
}
