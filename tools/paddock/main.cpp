// Lets entities live on a meadow and takes pictures of them:
//   paddock KIND all FILE.png              one for each of its skins, from all sides
//   paddock KIND clip NAME FILE.png        a clip, from its beginning to its end
//   paddock items FILE.png                 what lies on the ground
//   paddock tnt FILE.png                   a row of charges, from the match to the crater
#include <cstdio>
#include <fstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/Globals.h"
#include "core/TimeController.h"
#include "engine/Engine.h"
#include "engine/Graphics.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Texture.h"
#include "entities/EntityList.h"
#include "entities/LivingEntity.h"
#include "entities/ModelBase.h"
#include "entities/TntEntity.h"
#include "render/AtlasResources.h"
#include "render/building/ChunkletBuilder.h"
#include "world/Block.h"
#include "world/Map.h"
#include "world/items/ItemSet.h"
#include "world/items/ItemStack.h"

namespace {

constexpr int kFloor = 20;        // the height of the lowest air
// Half a block below kFloor, since the block at y 19 has its middle at 19 in the scene. Both must
// change together.
constexpr float kGround = 19.5f;  // the top of the highest block, in the scene
constexpr Color kSky{176, 206, 230, 255};

// Dirt up to y 18, grass at 19 and air from kFloor on, the same in each column.
ChunkPtr MakeGround(Vector2i position) {
  ChunkContentPtr content = ChunkContent::Create();
  for (int x = 0; x < 16; ++x) {
    for (int z = 0; z < 16; ++z) {
      for (int y = 0; y < Map::MaxBlockY; ++y) {
        const int id = y >= kFloor ? 0 : y == kFloor - 1 ? BlockSet::DIRT_WITH_GRASS_ID : BlockSet::DIRT_ID;
        content->SetBlock(BlockData(id, 0, y >= kFloor ? 15 : 1, 1), x, y, z);
      }
      content->SetHeight(x, z, kFloor);
    }
  }
  return std::make_shared<Chunk>(position, std::move(content));
}

// The game's clock and the map's housekeeping.
class Meadow : public Component {
 public:
  Meadow() {
    _map.Init(Bounds2i({0, 0}, 2), Bounds2i::Infinite, 0);
    for (int x = -2; x <= 2; ++x)
      for (int z = -2; z <= 2; ++z) _map.SetChunk(MakeGround({x, z}));
    // Light is computed in a loop of its own, when all 25 chunks are set, so that none is lit
    // before its neighbours are there.
    for (const ChunkPtr& chunk : _map.Chunks())
      LightComputer::ComputeLightForChunk(chunk->Position(), Chunklet::DirtyStatus::LightDirty);
  }

  void OnEarly() override {
    _map.Update();
    _clock.Advance(Time::FrameSeconds());
  }

  // Builds the meshes of the land anew and replaces the old ones. They are made from the blocks as
  // they are now, so after a change to the map this must be called again before a picture.
  void Show() {
    if (_land) _land->Destroy();
    _land = SceneObject::Create("Land");
    for (const ChunkPtr& chunk : _map.Chunks()) {
      // Two chunklets reach up to y 31, enough for the ground at 19 and what is set on it. Blocks
      // higher up would not be drawn.
      for (int y = 0; y < 2; ++y) {
        chunk->GetChunklet(y).Enable();
        BuiltChunklet built = ChunkletBuilder::Build(chunk->GetChunklet(y));
        if (built.IsEmpty()) continue;
        auto mesh = std::make_shared<Mesh>();
        built.mesh->ToMesh(*mesh);
        SceneObject& section = SceneObject::Create("Section", _land.Get());
        // The scene's x runs against the map's, so the chunk at x 1 goes to -16.
        section.SetLocalPosition(Vector3((Vector3i(chunk->Position().X, y, chunk->Position().Z) * 16).InvertXCoord()));
        section.Add<MeshRenderer>(std::move(mesh)).SetMaterials(AtlasResources::GetBlockMaterials());
      }
    }
  }

  Map& World() { return _map; }

 private:
  Map _map;
  TimeController _clock;
  Handle<SceneObject> _land;
};

// Pictures side by side and below each other.
class Sheet {
 public:
  explicit Sheet(int columns, int width = 480, int height = 360) : _columns(columns), _width(width), _height(height) {}

  // Takes the picture at once, with a camera made for it and destroyed afterwards, so it shows the
  // scene at the moment of the call.
  void Add(Vector3 eye, Vector3 target, float angle = 30) {
    SceneObject& object = SceneObject::Create("Eye");
    object.SetLocalPosition(eye);
    object.LookAt(target);
    Camera& camera = object.Add<Camera>(Renderer::Layer::World);
    camera.SetVerticalAngle(angle);
    _pictures.push_back(camera.Picture(_width, _height));
    object.Destroy();
  }

  void Save(const std::string& file) const {
    // Rounded up: 5 pictures in 4 columns need 2 rows.
    const int count = static_cast<int>(_pictures.size()), rows = (count + _columns - 1) / _columns;
    // With fewer pictures than columns the sheet is only as wide as they are.
    const int width = std::min(count, _columns) * _width, height = rows * _height;
    std::vector<Color> pixels(static_cast<size_t>(width) * static_cast<size_t>(height));
    for (int i = 0; i < count; ++i) {
      // Pixel rows count from the bottom, so the first row of pictures gets the highest place.
      // With 2 rows of 360 pixels, picture 0 starts at 360 and picture 4 at 0.
      const int left = i % _columns * _width, bottom = (rows - 1 - i / _columns) * _height;
      for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x)
          pixels[static_cast<size_t>((bottom + y) * width + left + x)] = _pictures[static_cast<size_t>(i)]->Pixel(x, y);
    }
    const std::vector<std::byte> png = Texture(width, height, std::move(pixels)).ToPng();
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    // A file that could not be opened is noticed here too, as writing to it fails.
    if (!stream) throw std::runtime_error("cannot write " + file);
  }

 private:
  int _columns, _width, _height;
  std::vector<std::shared_ptr<Texture>> _pictures;
};

// Runs whole frames, so it may end a part of a frame late. The engine must have been started.
void Wait(float seconds) {
  for (const double end = Time::Seconds() + static_cast<double>(seconds); Time::Seconds() < end;) Engine::RunFrame();
}

SceneEntity& Spawn(const std::string& id, Vector3 place) {
  SceneEntity& entity = EntityList::Instance()->Instantiate(id, place);
  // The switch is global and nothing here turns it off again.
  if (dynamic_cast<LivingEntity*>(&entity)) Globals::IsMultiplayerMode = true;  // sits still
  return entity;
}

// One entity wears the skins in turn. Each is taken from four sides and the sheet has four
// columns, so a skin fills a row.
Sheet ShowSkins(const std::string& id) {
  SceneEntity& first = Spawn(id, {0, kGround, 0});
  const int skins = first.Model().SkinCount();
  Sheet sheet(4);
  for (int i = 0; i < skins; ++i) {
    first.MetaData = i;
    first.Model().SetSkin(i);
    Wait(0.3f);
    // Set once more after the wait, so that the pictures show skin i whatever the frames between
    // did to it.
    first.Model().SetSkin(i);
    // The distance follows the larger measure, so small and large entities fill the picture alike:
    // one that is 2 high is seen from 6.4 away.
    const float size = std::max(first.Width(), first.Height()) * 3.2f;
    const Vector3 middle(0, kGround + first.Height() * 0.5f, 0);
    for (Vector3 way : {Vector3(0.6f, 0.3f, 1), {1, 0.15f, 0}, {-0.7f, 0.5f, -0.8f}, {0, 0.05f, 1}})
      sheet.Add(middle + Normalized(way) * size, middle);
  }
  return sheet;
}

Sheet ShowClip(const std::string& id, const std::string& clip) {
  constexpr int kPictures = 12;
  SceneEntity& entity = Spawn(id, {0, kGround, 0});
  Wait(0.3f);
  const float seconds = entity.Model().Play(clip);
  const float size = std::max(entity.Width(), entity.Height()) * 3.2f;
  const Vector3 middle(0, kGround + entity.Height() * 0.5f, 0);
  Sheet sheet(4);
  for (int i = 0; i < kPictures; ++i) {
    // The wait comes before the picture, so a clip of 1.2 seconds is taken at about 0.1, 0.2 and
    // so on up to its end at 1.2.
    Wait(seconds / kPictures);
    sheet.Add(middle + Normalized({1, 0.2f, 0.7f}) * size, middle);
  }
  return sheet;
}

Sheet ShowItems() {
  int count = 0;
  for (const Item* item : ItemSet::All()) {
    const ItemStack stack(*item);
    // Twenty to a row, 0.8 apart: item 0 lies at x -7.6, item 19 at 7.6, and item 20 begins the
    // next row. The motion is cleared so that they do not fly off their places.
    Entity::Drop(stack,
                 {static_cast<float>(count % 20) * 0.8f - 7.6f, kGround + 0.5f, static_cast<float>(count / 20) * 0.8f},
                 false)
        ->Motion = Vector3(0);
    ++count;
  }
  // Time for the items to fall and come to rest.
  Wait(2);
  Sheet sheet(1, 1600, 1000);
  sheet.Add({0, kGround + 5, -6}, {0, kGround, 3.2f}, 50);
  return sheet;
}

Sheet ShowTnt(Meadow& meadow) {
  for (int i = 0; i < 5; ++i)
    meadow.World().SetBlockAndRecompute(BlockData(BlockSet::TNT_ID, 0, 0, 0), {4 - 2 * i, kFloor, 0}, false);
  // The first charge of the row becomes a burning entity, so its block has to go. The other four
  // stay blocks, for the explosion to reach.
  meadow.World().RemoveBlock({4, kFloor, 0});
  Entity::LightTnt({4, kFloor, 0}, TntEntity::DefaultExplosionTicks);
  Sheet sheet(4);
  // The fuse burns without pictures. The 16 that follow are 0.16 seconds apart and cover about 2.4
  // seconds.
  Wait(3.4f);
  for (int i = 0; i < 16; ++i) {
    // Explosions take blocks out of the map, and the crater shows only in new meshes.
    meadow.Show();
    sheet.Add({0, kGround + 5, -12}, {0, kGround, 0}, 40);
    Wait(0.16f);
  }
  return sheet;
}

// The order counts: the engine starts before any object is created, and the EntityList is there
// before Spawn asks for its instance. The last argument is the file in all uses.
void Run(const std::vector<std::string>& arguments) {
  Engine::Start({.output = Graphics::Output::Memory, .isSimulated = true});
  Graphics::SetFog({.start = 200, .end = 300, .color = kSky});
  Meadow& meadow = SceneObject::Create("Meadow").Add<Meadow>();
  SceneObject::Create("EntityList").Add<EntityList>();
  Engine::RunFrame();
  meadow.Show();
  const std::string& what = arguments[0];
  // Apart from items and tnt, the number of arguments decides: four are a clip, with its name as
  // the third, and three are the skins.
  const Sheet sheet = what == "items"         ? ShowItems()
                      : what == "tnt"         ? ShowTnt(meadow)
                      : arguments.size() == 4 ? ShowClip(what, arguments[2])
                                              : ShowSkins(what);
  sheet.Save(arguments.back());
  Engine::Stop();
}

}  // namespace

int main(int argc, char** argv) {
  // The program's own name counts too, so this allows two to four arguments.
  if (argc < 3 || argc > 5) {
    std::fprintf(stderr, "paddock KIND all|clip NAME FILE.png, paddock items|tnt FILE.png\n");
    return 2;
  }
  try {
    Run({argv + 1, argv + argc});
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
