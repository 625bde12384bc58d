#include "render/building/ItemModels.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <tuple>

#include "render/building/BlockBuilder.h"
#include "world/blocks/BlockIds.h"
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

// ---- The bare hand: a loose fist. The arm hangs down along y, and the back of the hand looks along z ----

struct HandPiece {
  Box box;
  float from, to;  // what it wears of the skin's arm: 0 is the shoulder, 3 the end, where fingers or claws are painted
  float shade;
};
// clang-format off
constexpr HandPiece kHand[] = {
    {{{-0.20f, -0.16f, -0.14f}, { 0.20f,  0.17f,  0.12f}}, 2.5f, 2.75f, 1},      // back of the hand
    {{{-0.205f, -0.33f, -0.19f}, {-0.11f, -0.14f,  0.14f}}, 2.5f, 2.75f, 1},     // four knuckles, each with its finger
    {{{-0.10f, -0.36f, -0.19f}, {-0.005f, -0.14f, 0.155f}}, 2.5f, 2.75f, 0.97f},
    {{{ 0.005f, -0.33f, -0.19f}, { 0.10f, -0.14f,  0.14f}}, 2.5f, 2.75f, 1},
    {{{ 0.11f, -0.28f, -0.18f}, { 0.205f, -0.14f, 0.13f}}, 2.5f, 2.75f, 0.97f},
    {{{-0.31f, -0.17f, -0.17f}, {-0.20f,  0.10f,  0.00f}}, 2.5f, 2.75f, 0.97f},  // thumb
    {{{-0.15f,  0.17f, -0.12f}, { 0.15f,  0.34f,  0.09f}}, 2.5f, 2.75f, 0.9f},   // wrist
    {{{-0.22f,  0.32f, -0.19f}, { 0.22f,  0.43f,  0.16f}}, 0.75f, 1,    0.88f},  // cuff
    {{{-0.20f,  0.43f, -0.17f}, { 0.20f,  2.00f,  0.14f}}, 0,     1,    1},      // sleeve
};
// clang-format on
constexpr Vector3 kLightOfHands{0, 0.8f, -0.6f};  // the way to it: above the player's head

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
  // The arm in a skin of 16 x 8 units; four skins lie side by side in a texture of 64 x 64. Its sides, by CubeFace, are
  // one unit wide and three high, from the shoulder down to the fingers.
  constexpr float kUnits = 64, kSides[] = {13, 10, 11, 12, 13, 13}, kShoulder = 5;
  const Vector2 corner(skin % 4 * 16, skin / 4 * 8);
  // From below and aside, towards the middle of the view.
  const Quaternion pose =
      LookRotation(glm::normalize(Vector3(-0.3f, 0.7f, 0.65f))) * FromEuler({0, 0, 12}) * FromEuler({-90, 0, 0});

  MeshDataPtr hand = MeshData::Create();
  for (const HandPiece& piece : kHand) {
    for (CubeFace face : kFaces) {
      const Vector2 from = (corner + Vector2(kSides[static_cast<size_t>(face)], kShoulder + piece.from)) / kUnits;
      const Vector2 size = Vector2(1, piece.to - piece.from) / kUnits;
      const Corners corners = SideOf(piece.box, face);
      const Vector3 outwards = pose * glm::normalize(glm::cross(corners[1] - corners[0], corners[2] - corners[1]));
      const auto grey = static_cast<uint8_t>(piece.shade * (205 + 50 * glm::dot(outwards, kLightOfHands)));
      hand->AddFace(corners, Inside({from.x, 1 - from.y - size.y, size.x, size.y}), {grey, grey, grey, 255});
    }
  }
  hand->Rotate(pose);
  return std::make_shared<Mesh>(*hand);
}
