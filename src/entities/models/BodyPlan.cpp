/*
 * Turns a BodyShape, measured in pixels, into meshes and bone offsets in blocks, and keeps the
 * result by name. Get reads the shape, has FromShape convert it, and adds the texture, which may
 * belong to another body. A layer becomes one mesh, in which every box has six sides, and every
 * side is a grid of points with places in the skin.
 */
#include "entities/models/BodyPlan.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <utility>

#include "engine/LineReader.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Texture.h"

namespace {

constexpr float kPixel = 1.0f / 32;
constexpr float kMargin = 0.02f;  // pixels at the edge of a picture that stay unused, so that no neighbour shows

// One side of a box, with the ways that are right and up in its picture.
struct Side {
  Vector3 normal, right, up;
  Vector2 (BodyShape::Picture::*corner)() const;
};
// clang-format off
constexpr Side kSides[] = {
    {{ 0,  1,  0}, {-1, 0, 0}, {0, 0, -1}, &BodyShape::Picture::Top},
    {{ 0, -1,  0}, {-1, 0, 0}, {0, 0,  1}, &BodyShape::Picture::Bottom},
    {{ 1,  0,  0}, { 0, 0, 1}, {0, 1,  0}, &BodyShape::Picture::Flank},
    {{-1,  0,  0}, { 0, 0, 1}, {0, 1,  0}, &BodyShape::Picture::Flank},
    {{ 0,  0,  1}, {-1, 0, 0}, {0, 1,  0}, &BodyShape::Picture::Front},
    {{ 0,  0, -1}, { 1, 0, 0}, {0, 1,  0}, &BodyShape::Picture::Back},
};
// clang-format on

// Where a side is cut along one way, from -0.5 to 0.5: a round one has strips at its edges.
std::vector<float> Cuts(const BodyShape::Part& part, Vector3 way) {
  if (part.rounding <= 0) return {-0.5f, 0.5f};
  // The cuts are shares of the side's length: 8 pixels with a rounding of 2 give a flat of 0.25,
  // and so strips from 0.25 to 0.5 at both ends.
  const float flat = 0.5f - part.rounding / glm::dot(glm::abs(way), part.size);
  return {-0.5f, -flat, flat, 0.5f};
}

// A point of the plain box, given in shares of its size, on the rounded and tapered one.
Vector3 PointOf(const BodyShape::Part& part, Vector3 shares) {
  Vector3 point = shares * part.size;
  if (part.rounding > 0) {
    // The core is the box less the radius on every side. A point is drawn to the nearest place on
    // the core and pushed out again by exactly the radius. Points given here lie on the surface,
    // outside the core, so there is always a direction to normalize.
    const Vector3 core = part.size / 2.0f - part.rounding, inner = glm::clamp(point, -core, core);
    point = inner + glm::normalize(point - inner) * part.rounding;
  }
  // Runs from the bottom share to the top share: with 1 and 0.5, the middle of the box keeps 0.75
  // of its width.
  const float width = std::lerp(part.bottomShare, part.topShare, point.y / part.size.y + 0.5f);
  return part.place * Vector4(point * Vector3(width, 1, width), 1);
}

void AddSide(MeshContent& mesh, const BodyShape& shape, const BodyShape::Part& part, const Side& side) {
  const BodyShape::Picture& picture = shape.pictures.at(part.name);
  const Vector2 extent(glm::dot(glm::abs(side.right), picture.size), glm::dot(glm::abs(side.up), picture.size));
  const Vector2 middle = (picture.*side.corner)() + extent / 2.0f;
  const Vector3 joint = shape.bones[static_cast<size_t>(part.bone)].joint;
  const std::vector<float> across = Cuts(part, side.right), upwards = Cuts(part, side.up);

  const auto first = static_cast<uint32_t>(mesh.positions.size()), columns = static_cast<uint32_t>(across.size());
  for (float y : upwards) {
    for (float x : across) {
      // Measured from the joint, because the bone that moves these points has its origin there.
      mesh.positions.push_back((PointOf(part, side.normal / 2.0f + side.right * x + side.up * y) - joint) * kPixel);
      // Places in the picture count downwards and texture coordinates upwards, hence the two
      // reversals of y.
      const Vector2 place = (middle + Vector2(x, -y) * (extent - 2 * kMargin)) / shape.skinSize;
      mesh.uv.emplace_back(place.x, 1 - place.y);
    }
  }

  // A side whose three axes are left-handed, such as the flank at -x, would have its triangles
  // facing the wrong way, and so would a box that was mirrored. Where both apply, they cancel out.
  const bool isMirrored = glm::dot(glm::cross(side.normal, side.up), side.right) * glm::determinant(part.place) < 0;
  for (uint32_t row = 0; row + 1 < upwards.size(); ++row) {
    for (uint32_t column = 0; column + 1 < columns; ++column) {
      // With 4 columns, the cell in row 1 and column 2 has its low corner at first + 6 and its
      // high one at first + 10.
      const uint32_t low = first + row * columns + column, high = low + columns;
      std::array corners{low, high, high + 1, low, high + 1, low + 1};
      if (isMirrored) std::reverse(corners.begin(), corners.end());
      mesh.triangles[0].insert(mesh.triangles[0].end(), corners.begin(), corners.end());
    }
  }
}

BodyPlan::Layer MakeLayer(const BodyShape& shape, size_t index) {
  BodyPlan::Layer layer{shape.layers[index].name, shape.layers[index].look, nullptr, -1};
  const bool isClear = layer.look == BodyShape::Look::Clear;
  MeshContent mesh;
  for (const BodyShape::Part& part : shape.parts) {
    if (part.layer != static_cast<int>(index)) continue;
    for (const Side& side : kSides) AddSide(mesh, shape, part, side);
    if (isClear) layer.onlyBone = part.bone;
    // Only the points that this box has just added are filled in; those of earlier boxes keep
    // their bones.
    mesh.bones.resize(mesh.positions.size(), static_cast<uint8_t>(isClear ? 0 : part.bone));
  }
  layer.mesh = std::make_shared<Mesh>(mesh);
  return layer;
}

std::string TextOf(const std::string& name) {
  return ReadTextAsset("models/" + name + ".txt", [](std::string_view text) { return std::string(text); });
}

}  // namespace

BodyPlan BodyPlan::FromShape(const BodyShape& shape) {
  BodyPlan plan;
  plan.scale = shape.scale;
  plan.pace = shape.pace;
  plan.clipsFile = "clips/" + shape.clipsOf + ".txt";
  plan.skinCount = static_cast<int>(shape.skins.size());
  for (const BodyShape::Bone& bone : shape.bones) {
    // Joints are all measured from one origin, while a bone's place is told from its parent.
    const Vector3 origin = bone.parent < 0 ? Vector3(0) : shape.bones[static_cast<size_t>(bone.parent)].joint;
    plan.bones.push_back({bone.name, bone.parent, (bone.joint - origin) * kPixel});
  }
  for (size_t i = 0; i < shape.layers.size(); ++i) {
    Layer layer = MakeLayer(shape, i);
    // A layer without boxes is dropped, so an index in the plan may differ from that in the shape.
    if (layer.mesh->VertexCount() > 0) plan.layers.push_back(std::move(layer));
  }
  return plan;
}

const BodyPlan& BodyPlan::Get(std::string_view name) {
  // Never destroyed, and a map does not move its entries as it grows, so the references handed out
  // stay good.
  static auto& plans = *new std::map<std::string, BodyPlan, std::less<>>;
  const auto known = plans.find(name);
  if (known != plans.end()) return known->second;

  const BodyShape shape = BodyShape::Read(std::string(name), TextOf);
  BodyPlan plan = FromShape(shape);
  // A body with borrowed skins makes sure that the other plan is loaded, and shares its texture.
  plan.texture = shape.skinsOf == name ? Texture::FromAsset("textures/creature_" + shape.skinsOf + ".png")
                                       : Get(shape.skinsOf).texture;
  return plans.emplace(name, std::move(plan)).first->second;
}
