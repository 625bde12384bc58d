/*
 * Builds a small landscape entirely in code: land of blocks with trees and a hut, plants, a sky, a
 * lamb that walks about, a sign and labels. One function gives the height of the ground, and the
 * land, the trees and the plants all ask it, so they fit together. Blocks are centred on whole
 * coordinates, so their tops lie half a unit higher, and whatever stands on them adds that half.
 * Shapes are first gathered as mesh content and then handed to scene objects. Afterwards only the
 * lamb, the smoke and the dragged viewer move.
 */
#include "driver/Showcase.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "driver/Journey.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/Body.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Texture.h"
#include "engine/drawing/WorldText.h"
#include "engine/interface/Interface.h"
#include "engine/interface/Label.h"
#include "engine/platform/Input.h"
#include "engine/platform/Sound.h"
#include "engine/scene/SceneObject.h"

namespace {

// ---- Blocks ----

struct Tile {
  int column, row;

  // The picture holds 16 by 16 tiles. Rows count from the top but the picture's coordinates from
  // the bottom, hence the subtraction: column 3, row 0 starts at 0.1875 and 0.9375 and is 0.0625
  // wide and high.
  Rectangle Part() const { return {float(column) / 16, 1 - float(row + 1) / 16, 1.0f / 16, 1.0f / 16}; }
};

// The letter is what a cell of Land stores. The three tiles are columns and rows in the block
// picture.
struct Kind {
  char letter;
  Tile top, side, bottom;
};

// clang-format off
constexpr Kind kKinds[] = {
    {'g', {0, 0},  {3, 0},  {2, 0}},   // grass
    {'e', {2, 0},  {2, 0},  {2, 0}},   // earth
    {'s', {2, 1},  {2, 1},  {2, 1}},   // sand
    {'r', {1, 0},  {1, 0},  {1, 0}},   // rock
    {'l', {5, 1},  {4, 1},  {5, 1}},   // log
    {'L', {5, 3},  {5, 3},  {5, 3}},   // leaves
    {'p', {4, 0},  {4, 0},  {4, 0}},   // planks
    {'c', {0, 1},  {0, 1},  {0, 1}},   // cobble
    {'b', {7, 0},  {7, 0},  {7, 0}},   // bricks
    {'f', {14, 3}, {13, 3}, {13, 2}},  // burning furnace
    {'P', {6, 6},  {6, 7},  {6, 7}},   // pumpkin
};
// clang-format on

// A piece of land, and one mesh of all its sides that can be seen.
class Land {
 public:
  static constexpr int kWidth = 96, kHeight = 20;

  // Does not check its arguments, so callers must stay inside the land. Cells lie x by x, then z,
  // then y: (1, 2, 3) is at (2 * 96 + 3) * 96 + 1 = 18721.
  char& At(int x, int y, int z) { return _blocks[size_t((y * kWidth + z) * kWidth + x)]; }

  // Outside the land there is air. Neighbours may therefore be asked for beyond the border, and
  // the outermost blocks get their outer sides.
  char Get(int x, int y, int z) const {
    const bool isInside = x >= 0 && x < kWidth && z >= 0 && z < kWidth && y >= 0 && y < kHeight;
    return isInside ? _blocks[size_t((y * kWidth + z) * kWidth + x)] : 0;
  }

  // Air is 0 and matches no kind, so it adds nothing. A letter that is missing from kKinds would
  // stay invisible in the same way, though it still hides the sides of its neighbours.
  MeshContent Mesh() const {
    MeshContent mesh;
    for (int y = 0; y < kHeight; ++y) {
      for (int z = 0; z < kWidth; ++z) {
        for (int x = 0; x < kWidth; ++x) {
          for (const Kind& kind : kKinds) {
            if (kind.letter == Get(x, y, z)) AddBlock(mesh, {x, y, z}, kind);
          }
        }
      }
    }
    return mesh;
  }

 private:
  void AddBlock(MeshContent& mesh, glm::ivec3 cell, const Kind& kind) const {
    struct Side {
      glm::ivec3 normal, right, up;
      float light;
    };
    // Right and up span each side, and up x right gives its normal, so all six sides wind the same
    // way. The light is fixed for each direction, brightest on top and weakest below.
    static constexpr Side kSides[] = {
        {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}, 1},      {{0, -1, 0}, {1, 0, 0}, {0, 0, -1}, 0.5f},
        {{0, 0, -1}, {1, 0, 0}, {0, 1, 0}, 0.86f}, {{0, 0, 1}, {-1, 0, 0}, {0, 1, 0}, 0.8f},
        {{1, 0, 0}, {0, 0, 1}, {0, 1, 0}, 0.7f},   {{-1, 0, 0}, {0, 0, -1}, {0, 1, 0}, 0.74f}};
    for (const Side& side : kSides) {
      // A side against another block cannot be seen. Any letter counts as solid here, leaves too.
      if (IsSolid(cell + side.normal)) continue;
      const Vector3 middle = Vector3(cell) + 0.5f * Vector3(side.normal);
      const Vector3 right = 0.5f * Vector3(side.right), up = 0.5f * Vector3(side.up);
      const Tile& tile = side.normal.y > 0 ? kind.top : side.normal.y < 0 ? kind.bottom : kind.side;
      mesh.AddFace({middle - right - up, middle - right + up, middle + right + up, middle + right - up}, tile.Part());
      // AddFace has just appended four colours, one for each corner, and they are the last in the
      // list.
      const size_t first = mesh.colors.size() - 4;
      for (size_t corner = 0; corner < 4; ++corner) {
        // Follows the order of the corners given to AddFace: the first two lie on the left, the
        // first and the last at the bottom.
        const glm::ivec3 x = side.right * (corner < 2 ? -1 : 1), y = side.up * (corner == 0 || corner == 3 ? -1 : 1);
        // A side with light 0.8 and two blocks at its corner gets 0.8 * 0.68 = 0.544, which
        // becomes a grey of 138.
        mesh.colors[first + corner] = Grey(side.light * Openness(cell + side.normal, x, y));
      }
    }
  }

  bool IsSolid(glm::ivec3 cell) const { return Get(cell.x, cell.y, cell.z); }

  // Corners between blocks are darker.
  float Openness(glm::ivec3 before, glm::ivec3 x, glm::ivec3 y) const {
    // Looks at the three cells in front of the side that touch this corner: two beside it and one
    // across. None gives 1, all three give 0.52.
    return 1 - 0.16f * float(IsSolid(before + x) + IsSolid(before + y) + IsSolid(before + x + y));
  }

  // Light must lie between 0 and 1, or the value would not fit into a byte.
  static Color Grey(float light) {
    const auto value = uint8_t(light * 255);
    return {value, value, value, 255};
  }

  // All cells start as 0, which is air.
  std::vector<char> _blocks = std::vector<char>(size_t(kWidth * kWidth * kHeight));
};

constexpr int kMiddle = Land::kWidth / 2, kMeadow = 6;  // where the lamb walks: the highest block of the meadow

// Within 9 blocks of the middle the factor is 0 and the ground is exactly kMeadow; from 23 blocks
// on the hills have their full height. Halfway, at 16, hills of 5 count as 2.5 and give 6 + 2 = 8.
// The hills lie between -3 and 8, so the ground stays between 3 and 14, well inside the land.
int GroundAt(int x, int z) {
  const float distance = std::hypot(float(x - kMiddle), float(z - kMiddle));
  const float hills = 3 * std::sin(float(x) * 0.17f) + 3 * std::cos(float(z) * 0.13f + 1) + 2;
  return kMeadow + int(std::max(hills, -3.0f) * std::clamp((distance - 9) / 14, 0.0f, 1.0f));
}

// The crown has five layers around the top of the trunk, the uppermost one smaller. It reaches two
// blocks to each side and two above the trunk, and all of that must lie inside the land, because
// At does not check.
void AddTree(Land& land, int x, int z, int height) {
  const int ground = GroundAt(x, z);
  for (int y = -2; y <= 2; ++y) {
    const int reach = y == 2 ? 1 : 2;
    for (int dx = -reach; dx <= reach; ++dx) {
      for (int dz = -reach; dz <= reach; ++dz) {
        // Leaves out the four corners of each layer: 21 of 25 cells are filled in a wide one, 5 of
        // 9 in the top one.
        if (std::abs(dx) + std::abs(dz) < 2 * reach) land.At(x + dx, ground + height + y, z + dz) = 'L';
      }
    }
  }
  // The trunk comes after the leaves and replaces those in its way; the other way round they would
  // cover its upper part.
  for (int y = 1; y <= height; ++y) land.At(x, ground + y, z) = 'l';
}

// Letters of each row run along x, rows towards the viewer; a blank leaves what is there.
void AddHut(Land& land, int x, int z) {
  // The gap in the last row of the two lowest floors is a door two blocks high, which the third
  // floor closes above. The walls leave a hollow room of three by two, and the bricks cover it in
  // two steps.
  static constexpr std::array<std::array<const char*, 4>, 5> kFloors = {{{"lcccl", "c   c", "c   c", "lc cl"},
                                                                         {"lpppl", "p   p", "p   p", "lp pl"},
                                                                         {"lpppl", "p   p", "p   p", "lpppl"},
                                                                         {"bbbbb", "bbbbb", "bbbbb", "bbbbb"},
                                                                         {"     ", " bbb ", " bbb ", "     "}}};
  for (int y = 0; y < 5; ++y) {
    for (int row = 0; row < 4; ++row) {
      for (int column = 0; column < 5; ++column) {
        const char letter = kFloors[size_t(y)][size_t(row)][column];
        if (letter != ' ') land.At(x + column, kMeadow + 1 + y, z - row) = letter;
      }
    }
  }
}

MeshContent BuildLand() {
  Land land;
  for (int z = 0; z < Land::kWidth; ++z) {
    for (int x = 0; x < Land::kWidth; ++x) {
      const int top = GroundAt(x, z);
      // Tops of 3 and 4 become sand, higher ones grass. Below the top there is rock in columns
      // higher than 10, and earth in the others.
      for (int y = 0; y <= top; ++y)
        land.At(x, y, z) = y == top ? (top < kMeadow - 1 ? 's' : 'g') : top > 10 ? 'r' : 'e';
    }
  }
  // Each entry is an offset from the middle in x and z, and the height of the trunk.
  for (const auto [x, z, height] : std::vector<std::array<int, 3>>{
           {-9, 7, 5}, {8, 10, 6}, {12, -2, 5}, {-14, -6, 6}, {-3, 17, 7}, {19, 14, 6}, {-21, 13, 6}, {3, -16, 5}}) {
    AddTree(land, kMiddle + x, kMiddle + z, height);
  }
  AddHut(land, kMiddle - 5, kMiddle + 10);
  // These three cells lie less than 9 blocks from the middle, where the ground is exactly kMeadow,
  // so one level higher they stand right on it.
  land.At(kMiddle + 1, kMeadow + 1, kMiddle + 8) = 'f';
  land.At(kMiddle + 4, kMeadow + 1, kMiddle + 6) = 'P';
  land.At(kMiddle + 5, kMeadow + 1, kMiddle + 7) = 'P';
  return land.Mesh();
}

// Flowers and tufts of grass: two crossing pictures, seen from all sides.
MeshContent BuildPlants() {
  // The repeated tile makes that picture come up more often: it fills four of the five places.
  constexpr Tile kPlants[] = {{10, 11}, {10, 11}, {10, 11}, {10, 11}, {13, 0}};
  MeshContent mesh;
  for (int i = 0; i < 260; ++i) {
    const int x = kMiddle + Random::Int(-24, 24), z = kMiddle + Random::Int(-12, 26);
    const bool isPath = std::hypot(float(x - kMiddle), float(z - kMiddle)) < 5;
    // The lamb's ground stays free, and nothing grows on sand. A place that is refused is not
    // replaced, so there are at most 260 plants.
    if (isPath || GroundAt(x, z) < kMeadow - 1) continue;
    const Vector3 foot(float(x) + Random::Float(-0.2f, 0.2f), float(GroundAt(x, z)) + 0.5f, float(z));
    const Rectangle part = kPlants[Random::Int(0, std::size(kPlants))].Part();
    // Two crossing planes, each added twice with its side reversed. That turns the winding round,
    // so each plane has a face to the front and one to the back.
    for (const Vector3 side : {Vector3(0.35f, 0, 0.35f), {-0.35f, 0, -0.35f}, {0.35f, 0, -0.35f}, {-0.35f, 0, 0.35f}}) {
      const Vector3 up(0, 0.8f, 0);
      mesh.AddFace({foot - side, foot - side + up, foot + side + up, foot + side}, part);
    }
  }
  return mesh;
}

// ---- The lamb ----

enum Bone : uint8_t { Trunk, Head, LegFrontLeft, LegFrontRight, LegBackLeft, LegBackRight };

// The place is relative to the parent joint.
struct Joint {
  const char* name;
  Bone parent;
  Vector3 place;
};

// The middle is relative to the joint of the bone, and the size is the full extent.
struct Part {
  Bone bone;
  Vector3 middle, size;
  Color color;
};

constexpr Color kFleece{255, 250, 238}, kSkin{232, 190, 160}, kHoof{120, 92, 80}, kEye{44, 36, 48},
    kNose{206, 128, 120};

// clang-format off
constexpr Joint kJoints[] = {
    {"Trunk",         Trunk, {0, 0.85f, 0}},
    {"Head",          Trunk, {0, 0.3f, 0.62f}},
    {"LegFrontLeft",  Trunk, {-0.24f, -0.28f, 0.38f}},
    {"LegFrontRight", Trunk, {0.24f, -0.28f, 0.38f}},
    {"LegBackLeft",   Trunk, {-0.24f, -0.28f, -0.38f}},
    {"LegBackRight",  Trunk, {0.24f, -0.28f, -0.38f}},
};

// The numbers rest on those of the joints. A leg hangs from 0.85 - 0.28 = 0.57, and its box
// reaches 0.28 + 0.29 = 0.57 below that, so the hooves just touch the ground. The eyes are centred
// on the front of the head, at 0.16 + 0.25 = 0.41, and so stand out by half their depth.
constexpr Part kParts[] = {
    {Trunk,         {0, 0, 0},             {0.86f, 0.72f, 1.2f},   kFleece},
    {Trunk,         {0, 0.1f, -0.66f},     {0.22f, 0.22f, 0.2f},   kFleece},
    {Head,          {0, 0.14f, 0.16f},     {0.56f, 0.54f, 0.5f},   kSkin},
    {Head,          {0, 0.4f, 0.08f},      {0.6f, 0.2f, 0.5f},     kFleece},
    {Head,          {0, 0.02f, 0.43f},     {0.3f, 0.22f, 0.1f},    kNose},
    {Head,          {-0.2f, 0.2f, 0.41f},  {0.1f, 0.14f, 0.03f},   kEye},
    {Head,          {0.2f, 0.2f, 0.41f},   {0.1f, 0.14f, 0.03f},   kEye},
    {Head,          {-0.38f, 0.22f, 0.1f}, {0.24f, 0.12f, 0.16f},  kSkin},
    {Head,          {0.38f, 0.22f, 0.1f},  {0.24f, 0.12f, 0.16f},  kSkin},
    {LegFrontLeft,  {0, -0.28f, 0},        {0.2f, 0.58f, 0.2f},    kHoof},
    {LegFrontRight, {0, -0.28f, 0},        {0.2f, 0.58f, 0.2f},    kHoof},
    {LegBackLeft,   {0, -0.28f, 0},        {0.2f, 0.58f, 0.2f},    kHoof},
    {LegBackRight,  {0, -0.28f, 0},        {0.2f, 0.58f, 0.2f},    kHoof},
};
// clang-format on

void AddBox(MeshContent& mesh, const Part& part) {
  // All six faces show this one tile, tinted by the part's colour. BuildSign counts on it when it
  // moves the picture to another tile.
  const Rectangle wool = Tile{0, 4}.Part();
  for (int axis = 0; axis < 3; ++axis) {
    for (float direction : {-1.0f, 1.0f}) {
      Vector3 normal(0), up(0);
      normal[axis] = direction * part.size[axis] * 0.5f;
      // Up is y, except on the top and the bottom, where y is the normal and z takes its place.
      up[axis == 1 ? 2 : 1] = part.size[axis == 1 ? 2 : 1] * 0.5f;
      // The three axes add up to 3, so this is the one that is left: for axis 1 with up along 2 it
      // is 0.
      const int sideways = 3 - axis - (axis == 1 ? 2 : 1);
      Vector3 right(0);
      right[sideways] = part.size[sideways] * 0.5f;
      // Keeps up x right pointing outwards, so that opposite faces do not share one winding and
      // turn one of them inwards.
      if (glm::dot(glm::cross(up, right), normal) < 0) right = -right;
      const Vector3 middle = part.middle + normal;
      mesh.AddFace({middle - right - up, middle - right + up, middle + right + up, middle + right - up}, wool,
                   part.color);
      // One bone number for each of the four corners that AddFace has added.
      mesh.bones.insert(mesh.bones.end(), 4, part.bone);
    }
  }
}

// Walks in a circle and stops now and then to graze.
class Lamb : public Component {
 public:
  void OnCreated() override {
    _moves = &Object().Add<ClipPlayer>(ClipSet::FromAsset("clips/showcase.txt"));
    // Whatever name the clip calls is taken for a footfall.
    Listen(_moves->Called, [this](const std::string&) { Step(); });
  }

  void OnStarted() override { Start(Live(*this)); }

  void OnFrame() override {
    // Walking is tied to the clip, so the lamb stands still while it grazes or idles.
    if (!_moves->IsPlaying("Walk")) return;
    const float seconds = Time::FrameSeconds();
    // At 18 degrees a second a round takes 20 seconds. At 0.95 units a second that is a way of 19
    // units, a circle with a radius of about 3.
    Object().SetLocalRotation(Object().LocalRotation() * FromEuler({0, 18 * seconds, 0}));
    Object().SetLocalPosition(Object().LocalPosition() + Object().Forward() * (0.95f * seconds));
  }

 private:
  // Static and with a handle, because the routine lives on after the call and keeps its parameters
  // itself. The length of the grazing clip decides how long it waits, so the lamb grazes once,
  // rests for two seconds and walks on.
  static Routine Live(Handle<Lamb> lamb) {
    while (true) {
      lamb->_moves->CrossFade("Walk");
      co_await Seconds(Random::Float(4, 7));
      const float seconds = lamb->_moves->CrossFade("Graze");
      co_await Seconds(seconds);
      lamb->_moves->CrossFade("Idle");
      co_await Seconds(2);
    }
  }

  void Step() {
    const auto& sounds = SoundClip::FindAll("StepGrass");
    // Without sounds there is nothing to choose from, and the index below would have no valid
    // value.
    if (sounds.empty()) return;
    _feet.SetVolume(0.06f);  // like any step
    _feet.SetPosition(Object().Position());
    _feet.Play(sounds[size_t(Random::Int(0, int(sounds.size())))]);
  }

  ClipPlayer* _moves = nullptr;
  SoundSource _feet;
};

void BuildLamb(const std::shared_ptr<Material>& material, Vector3 place) {
  SceneObject& lamb = SceneObject::Create("Lamb");
  lamb.SetLocalPosition(place);
  lamb.SetLocalRotation(FromEuler({0, 160, 0}));
  // Filled in the order of kJoints, which has to be that of Bone: the numbers in the mesh and in
  // Joint::parent are indices into this list. A parent must therefore stand before its children.
  std::vector<Handle<SceneObject>> bones;
  for (const Joint& joint : kJoints) {
    // The first joint has no bone above it yet and hangs on the lamb itself, so the parent written
    // in its entry is not used.
    SceneObject& bone = SceneObject::Create(joint.name, bones.empty() ? &lamb : bones[joint.parent].Get());
    bone.SetLocalPosition(joint.place);
    bones.push_back(bone);
  }
  MeshContent mesh;
  for (const Part& part : kParts) AddBox(mesh, part);
  lamb.Add<Body>(std::make_shared<Mesh>(mesh), material, bones);
  lamb.Add<Lamb>();
}

// ---- The viewer ----

// Circles around the meadow as a finger drags it.
class Viewer : public Component {
 public:
  void OnCreated() override { Look(); }

  // A drag of 100 units turns the view by 25 degrees. The tilt is held between 4 and 70 degrees,
  // so the viewer neither sinks to the ground nor tips over the top.
  void OnInput() override {
    for (const Touch& touch : Input::Touches()) {
      if (touch.phase != Touch::Phase::Held || touch.movement == Vector2(0)) continue;
      _angles.y += touch.movement.x * 0.25f;
      _angles.x = std::clamp(_angles.x - touch.movement.y * 0.25f, 4.0f, 70.0f);
      Look();
    }
  }

  float Yaw() const { return ToEuler(Object().Rotation()).y; }

 private:
  // The viewer stays 10 units behind a fixed point a little above the meadow, in the direction of
  // its own rotation, so that point remains in the centre. The listener moves along, so that
  // sounds fit the view.
  void Look() {
    const Quaternion rotation = FromEuler(_angles);
    Object().SetLocalRotation(rotation);
    Object().SetLocalPosition(Vector3(kMiddle, kMeadow + 2, kMiddle + 1) + rotation * Vector3(0, 0, -10));
    Sounds::SetListener(Object().Position(), rotation);
  }

  Vector3 _angles{13, 20, 0};
};

// Serves as fog and as background, so that distant land fades into the sky without an edge.
constexpr Color kHorizon{206, 222, 228, 255};

void BuildViewer() {
  Graphics::SetFog({.start = 22, .end = 52, .color = kHorizon});
  SceneObject& viewer = SceneObject::Create("Viewer");
  // Two cameras on one object, one for each layer. Both need the same angle, or the clouds would
  // slide against the land as the view turns.
  Camera& sky = viewer.Add<Camera>(Renderer::Layer::Sky);
  sky.SetBackground(kHorizon);
  sky.SetVerticalAngle(48);
  viewer.Add<Camera>(Renderer::Layer::World).SetVerticalAngle(48);
  viewer.Add<Viewer>();
  Journey::AddValue("camera angle",
                    [eye = Handle<Viewer>(viewer.Find<Viewer>())](Journey::Words&) { return eye->Yaw(); });
}

// ---- Sky, smoke, sign and labels ----

// A dome whose blue grows out of the horizon, and a few clouds.
void BuildSky() {
  // The angle is the height above the horizon. The lowest colour has no opacity, so the background
  // shows through there and the blue sets in gradually.
  struct Band {
    float angle;
    Color color;
  };
  constexpr Band kBands[] = {
      {2, {150, 198, 236, 0}}, {18, {150, 198, 236, 150}}, {45, {116, 176, 232, 255}}, {90, {88, 150, 220, 255}}};
  constexpr int kSides = 24;
  constexpr float kRadius = 90;
  // A negative tilt lifts the point. At 90 degrees all sides meet in one point, which closes the
  // dome.
  const auto point = [](float up, int side) {
    return FromEuler({-up, float(side) * 360 / kSides, 0}) * Vector3(0, 0, kRadius);
  };
  MeshContent dome;
  for (size_t band = 0; band + 1 < std::size(kBands); ++band) {
    const Band &low = kBands[band], &high = kBands[band + 1];
    for (int side = 0; side < kSides; ++side) {
      dome.AddFace(
          {point(low.angle, side), point(high.angle, side), point(high.angle, side + 1), point(low.angle, side + 1)},
          {});
      // Gives the corners their colours in the order of the points above: low, high, high, low.
      // The lower and the upper band share a colour at their common edge, so no seam appears.
      std::copy_n(std::array{low.color, high.color, high.color, low.color}.begin(), 4, dome.colors.end() - 4);
    }
  }
  for (int i = 0; i < 14; ++i) {
    // Steps of 26 degrees spread 14 clouds once around the horizon. At 80 units they float inside
    // the dome, whose radius is 90.
    const Vector3 middle =
        FromEuler({-Random::Float(9, 26), float(i) * 26 + Random::Float(0, 20), 0}) * Vector3(0, 0, 80);
    for (int puff = 0; puff < 3; ++puff) {
      const Vector3 size(Random::Float(6, 14), Random::Float(1.2f, 2.4f), Random::Float(6, 14));
      AddBox(dome, {Trunk,
                    middle + Vector3(Random::Float(-5, 5), float(puff) * 0.8f, Random::Float(-5, 5)),
                    size,
                    {250, 252, 253, 255}});
    }
  }
  // AddBox has written bone numbers for the clouds alone, so the list does not match the corners
  // of the dome, and this mesh has no skeleton anyway.
  dome.bones.clear();
  SceneObject& sky = SceneObject::Create("Sky");
  sky.SetLocalPosition({kMiddle, kMeadow, kMiddle});
  MeshRenderer& renderer =
      sky.Add<MeshRenderer>(std::make_shared<Mesh>(dome), std::make_shared<Material>(Material{.shader = Shader::Sky}));
  renderer.SetLayer(Renderer::Layer::Sky);
}

void BuildSmoke(Vector3 place) {
  SceneObject& chimney = SceneObject::Create("Smoke");
  chimney.SetLocalPosition(place);
  // Turns the forward direction upwards, so the smoke rises.
  chimney.SetLocalRotation(FromEuler({-90, 0, 0}));
  Particles& smoke = chimney.Add<Particles>(std::make_shared<Material>(Material{.shader = Shader::Transparent}),
                                            ParticleLook{.life = {2, 3.5f},
                                                         .size = {0.2f, 0.35f},
                                                         .speed = {0.5f, 0.9f},
                                                         .spread = 14,
                                                         .radius = 0.2f,
                                                         .perSecond = 9,
                                                         .endSize = 2.2f,
                                                         .fades = true});
  smoke.SetColor({236, 236, 240, 150});
  // Nine puffs a second that last 2 to 3.5 seconds make about 25 at a time.
  smoke.SetStreaming(true);
}

void BuildSign(const std::shared_ptr<Material>& blocks, Vector3 place) {
  SceneObject& sign = SceneObject::Create("Sign");
  sign.SetLocalPosition(place);
  sign.SetLocalRotation(FromEuler({0, 12, 0}));
  MeshContent wood;
  const Rectangle planks = Tile{4, 0}.Part();
  const auto addBoard = [&](Vector3 middle, Vector3 size) {
    MeshContent board;
    AddBox(board, {Trunk, middle, size, {}});
    // AddBox has laid the wool tile on the board, and this moves it to the planks: 0.25 to the
    // right and 0.9375 - 0.6875 = 0.25 up. Wool lies in column 0, so only its height is
    // subtracted. Each board is shifted on its own before it joins the others, or the first would
    // be moved twice.
    for (Vector2& uv : board.uv) uv += Vector2(planks.x, planks.y) - Vector2(0, Tile{0, 4}.Part().y);
    wood.Append(board, Matrix4(1));
  };
  // The board reaches from 0.7 to 1.6 and the post from -0.05 to 0.75, so the post sticks in the
  // ground and overlaps the board. It is set back a little, so its front stays behind that of the
  // board.
  addBoard({0, 1.15f, 0}, {1.9f, 0.9f, 0.12f});
  addBoard({0, 0.35f, 0.02f}, {0.16f, 0.8f, 0.1f});
  sign.Add<MeshRenderer>(std::make_shared<Mesh>(wood), blocks);

  SceneObject& text = SceneObject::Create("Text", &sign);
  // The front of the board lies at -0.06; the text floats 0.01 before it, or the two would flicker
  // into each other.
  text.SetLocalPosition({0, 1.15f, -0.07f});
  WorldText& words = text.Add<WorldText>("Welcome to\nTarnwick");
  words.SetLineHeight(0.32f);
  words.SetColor({62, 40, 26, 255});
}

void BuildLabels() {
  SceneObject& title = SceneObject::Create("Title", &Interface::Root());
  title.SetLocalPosition({0, 290, 0});
  title.Add<Label>("Tarnwick", 72).SetOutline({40, 34, 48, 255});
  SceneObject& hint = SceneObject::Create("Hint", &Interface::Root());
  hint.SetLocalPosition({0, -320, 0});
  hint.Add<Label>("Drag to look around", 28).SetOutline({40, 34, 48, 255});
}

}  // namespace

void BuildShowcase() {
  const std::shared_ptr<Texture> atlas = Texture::FromAsset("textures/blocks_classic.png");
  atlas->SetHalvings(4);
  // Both materials share one picture. Blocks, plants and the sign take this one; the lamb needs
  // the shader for bodies with bones.
  const auto blocks = std::make_shared<Material>(Material{.shader = Shader::Cutout, .texture = atlas});
  const auto fleece = std::make_shared<Material>(Material{.shader = Shader::Body, .texture = atlas});

  BuildViewer();
  SceneObject::Create("Land").Add<MeshRenderer>(std::make_shared<Mesh>(BuildLand()), blocks);
  SceneObject::Create("Plants").Add<MeshRenderer>(std::make_shared<Mesh>(BuildPlants()), blocks);
  BuildSky();
  BuildLamb(fleece, {kMiddle + 2, kMeadow + 0.5f, kMiddle + 2});
  BuildSign(blocks, {kMiddle + 3.6f, kMeadow + 0.5f, kMiddle - 0.4f});
  // Right above the middle of the hut's upper roof, whose bricks end at kMeadow + 5.5.
  BuildSmoke({kMiddle - 3, kMeadow + 6, kMiddle + 8});
  BuildLabels();
}
