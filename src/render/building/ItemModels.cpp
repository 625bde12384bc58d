#include "render/building/ItemModels.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <tuple>

#include "render/building/BlockBuilder.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

Color GreyOf(FaceLight light) {
  return {light.share, light.share, light.share, 255};
}

// ---- Blocks: as they stand alone in the open ----

struct Pose {
  int metadata;
  Vector3 place;
};

Pose PoseOf(const Block& block, int metadata) {
  switch (block.Shape()) {
    case Shape::Cross:
    case Shape::Torch:
      return {0, {0, 0.75f, 0}};
    case Shape::Ladder:
      return {metadata, {-0.6f, 0.6f, 0}};
    case Shape::TrapDoor:
      return {2, {0, 0, 0}};
    default:
      return {metadata, {0, 0, 0}};
  }
}

MeshDataPtr BuildBlock(const Block& block, int metadata) {
  MeshDataPtr mesh = MeshData::Create();
  std::vector<FaceLight> lights;
  Pose pose = PoseOf(block, metadata);
  BuiltBlock built(BlockData(block.Id(), pose.metadata, 0, 0), Neighbours(), Vector3i::One, *mesh, lights);
  FindBlockBuilder(block.Shape())(built);
  for (size_t i = 0; i < lights.size(); ++i) std::fill_n(&mesh->colors[i * 4], 4, GreyOf(lights[i]));
  mesh->Translate(pose.place);
  return mesh;
}

// ---- Icons: a plate whose edges show the pixels beside them, row by row and column by column ----

// Where a pixel of an icon begins, from 0 to 1. The picture on the plate is a hair smaller than the icon, see Inside.
float EdgeOf(int pixel, int count) {
  constexpr float kHair = 1.0f / 64;
  float edge = (static_cast<float>(pixel) - kHair) / (static_cast<float>(count) - 2 * kHair);
  return std::clamp(edge, 0.0f, 1.0f);
}

// Stands on its head and looks both ways; the poses below take it into account. Where the icon is clear, its plate is
// too.
MeshDataPtr BuildIcon(const Rectangle& icon) {
  constexpr float kAtlasSize = 512;
  constexpr Vector3 kHalf{0.5f, 0.5f, 0.03125f};
  float right = icon.x + icon.width, top = icon.y + icon.height;
  auto columns = static_cast<int>(std::lround(icon.width * kAtlasSize));
  auto rows = static_cast<int>(std::lround(icon.height * kAtlasSize));
  MeshDataPtr mesh = MeshData::Create();

  for (int row = 0; row < rows; ++row) {
    Box slice{-kHalf, kHalf};
    slice.min.y = EdgeOf(row, rows) - kHalf.y;
    slice.max.y = EdgeOf(row + 1, rows) - kHalf.y;
    float middle = top - (static_cast<float>(row) + 0.5f) / kAtlasSize;
    mesh->AddFace(SideOf(slice, CubeFace::Top), {right, middle, -icon.width, 0});
    mesh->AddFace(SideOf(slice, CubeFace::Bottom), {icon.x, middle, icon.width, 0});
  }
  for (int column = 0; column < columns; ++column) {
    Box slice{-kHalf, kHalf};
    slice.min.x = EdgeOf(column, columns) - kHalf.x;
    slice.max.x = EdgeOf(column + 1, columns) - kHalf.x;
    float middle = right - (static_cast<float>(column) + 0.5f) / kAtlasSize;
    mesh->AddFace(SideOf(slice, CubeFace::Right), {middle, top, 0, -icon.height});
    mesh->AddFace(SideOf(slice, CubeFace::Left), {middle, top, 0, -icon.height});
  }
  mesh->AddFace(SideOf({-kHalf, kHalf}, CubeFace::Front), {icon.x, top, icon.width, -icon.height});
  mesh->AddFace(SideOf({-kHalf, kHalf}, CubeFace::Back), {right, top, -icon.width, -icon.height});
  return mesh;
}

enum class Use { Tool, Drop };

MeshDataPtr BuildIcon(const Rectangle& icon, Use use) {
  MeshDataPtr mesh = BuildIcon(Inside(icon));
  mesh->Rotate(FromEuler(use == Use::Tool ? Vector3(0, -280, 210) : Vector3(0, 0, 180)));
  mesh->Translate({0, use == Use::Tool ? 0.5f : 0.1f, 0});
  return mesh;
}

// ---- Each body is made once ----

std::shared_ptr<const Mesh> Find(const Item& item, int metadata, Use use) {
  static auto& made = *new std::map<std::tuple<int, int, Use>, std::shared_ptr<const Mesh>>;
  bool isBlock = item.IsBlock();
  std::shared_ptr<const Mesh>& mesh = made[{item.Id(), isBlock ? metadata : 0, isBlock ? Use::Tool : use}];
  if (mesh) return mesh;

  MeshDataPtr data = isBlock ? BuildBlock(BlockSet::Get(item.Id()), metadata) : BuildIcon(item.GetFace(), use);
  return mesh = std::make_shared<Mesh>(*data);
}

}  // namespace

std::shared_ptr<const Mesh> ItemModels::GetTool(const Item& item, int metadata) {
  return Find(item, metadata, Use::Tool);
}

std::shared_ptr<const Mesh> ItemModels::GetBow(int stage) {
  constexpr uint8_t kRow = 14;  // of the item atlas, where its pictures stand side by side
  static auto& drawn = *new std::array<std::shared_ptr<const Mesh>, 3>;
  if (stage <= 0) return GetTool(ItemSet::Get(BlockSet::BowId), 0);
  const int column = std::min(stage, 3) - 1;
  std::shared_ptr<const Mesh>& mesh = drawn[static_cast<size_t>(column)];
  if (!mesh) mesh = std::make_shared<Mesh>(*BuildIcon(TileRectangle({static_cast<uint8_t>(column), kRow}), Use::Tool));
  return mesh;
}

std::shared_ptr<const Mesh> ItemModels::GetDrop(const Item& item, int metadata) {
  return Find(item, metadata, Use::Drop);
}

const AtlasResources::Materials& ItemModels::GetMaterials(const Item& item) {
  return item.IsBlock() ? AtlasResources::GetBlockMaterials() : AtlasResources::GetItemMaterials();
}

std::shared_ptr<const Mesh> ItemModels::MakeHand(int skin) {
  // The arm in a skin of 16 x 8 units; four skins lie side by side in a texture of 64 x 64. By CubeFace.
  struct Side {
    Vector2 place, size;
    uint8_t light;
  };
  static constexpr Side kSides[] = {{{13, 5}, {1, 3}, 255}, {{10, 5}, {1, 3}, 230}, {{11, 5}, {1, 3}, 255},
                                    {{12, 5}, {1, 3}, 255}, {{11, 4}, {1, 1}, 230}, {{12, 4}, {1, 1}, 230}};
  constexpr float kUnits = 64;
  constexpr Box kArm{{-0.25f, -1, -0.25f}, {0.25f, 1, 0.25f}};
  Vector2 corner(skin % 4 * 16, skin / 4 * 8);

  MeshDataPtr arm = MeshData::Create();
  for (CubeFace face : kFaces) {
    const Side& side = kSides[static_cast<size_t>(face)];
    Vector2 from = (corner + side.place) / kUnits, size = side.size / kUnits;
    arm->AddFace(SideOf(kArm, face), {from.x, 1 - from.y - size.y, size.x, size.y},
                 {side.light, side.light, side.light, 255});
  }
  arm->Rotate(FromEuler({26.3f, 342, 146}));
  return std::make_shared<Mesh>(*arm);
}
