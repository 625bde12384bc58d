/*
 * Builds a person from boxes, one for each limb, and dresses it in a skin, armour and carried
 * things. OnCreated makes an object for each bone, a body over a mesh that all persons share, and
 * the clip player; the other methods need these. Skin and light are written into the body's own
 * material, and armour takes its colour from there when it is put on. Things in the hand or on the
 * head go through Carry, which makes a renderer at first use and then reuses it.
 */
#include "entities/models/PersonModel.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "entities/models/ArmorModel.h"
#include "render/building/ItemModels.h"
#include "skins/SkinHelper.h"
#include "world/LightComputer.h"
#include "world/items/Item.h"
#include "world/items/ItemStack.h"

namespace {

// ---- The body, in pixels of a skin ----

constexpr float kPixel = 1.0f / 32, kPixelsHigh = 64;

// The joints add up: the trunk's is 24 up and the head's 24 more, so 48. With a rise of 8 and a
// height of 16 the head reaches from 48 to 64, which is kPixelsHigh.
struct Limb {
  const char* bone;
  int parent;      // an earlier limb, or -1
  Vector3 joint;   // from its parent's
  Vector3 size;    // of its box
  float rise;      // of the box's middle over the joint
  Vector2 corner;  // of its unfolded sides, from the upper left of the skin
  bool isMirrored;
};
// clang-format off
constexpr Limb kLimbs[] = {
    {"Trunk",    -1, {0, 24, 0},   {16, 24, 8},   12, {32, 32}},
    {"Head",      0, {0, 24, 0},   {16, 16, 16},   8, {0, 0}},
    {"ArmRight",  0, {12, 21, 0},  {8, 24, 8},    -9, {80, 32}},
    {"ArmLeft",   0, {-12, 21, 0}, {8, 24, 8},    -9, {80, 32}, true},
    {"LegRight", -1, {4, 24, 0},   {8, 24, 8},   -12, {0, 32}},
    {"LegLeft",  -1, {-4, 24, 0},  {8, 24, 8},   -12, {0, 32},  true},
};
// clang-format on

// Top and bottom lie in the first row; right, front, left and back below. The left limbs mirror the right ones.
void AddBox(MeshContent& mesh, const Limb& limb) {
  constexpr float kMargin = 0.02f;  // so that no neighbour shows at an edge
  constexpr Vector2 kSkin(Skin::kWidth, Skin::kHeight);
  const float width = limb.size.x, length = limb.size.z;
  const struct {
    Vector3 normal, up;
    Vector2 corner;
  } sides[] = {{{0, 1, 0}, {0, 0, -1}, {length, 0}},
               {{0, -1, 0}, {0, 0, 1}, {length + width, 0}},
               {{1, 0, 0}, {0, 1, 0}, {0, length}},
               {{0, 0, 1}, {0, 1, 0}, {length, length}},
               {{-1, 0, 0}, {0, 1, 0}, {length + width, length}},
               {{0, 0, -1}, {0, 1, 0}, {2 * length + width, length}}};
  for (const auto& side : sides) {
    // For a mirrored limb the side with the picture of the right flank faces left, so both arms
    // and legs show it on the outside.
    const Vector3 normal = side.normal * Vector3(limb.isMirrored ? -1 : 1, 1, 1), half = limb.size * kPixel / 2.0f;
    // Points to the right of someone who looks at the face: for the front, z and y give -x.
    const Vector3 right = glm::cross(normal, side.up);
    // Measured from the limb's own joint; the joint itself is left out, as the bone's object
    // brings it in.
    const Vector3 middle = Vector3(0, limb.rise * kPixel, 0) + normal * half, x = right * half, y = side.up * half;

    // The trunk's front is 16 by 24 pixels, its flank 8 by 24.
    const Vector2 pixels(glm::length(right * limb.size), glm::length(side.up * limb.size));
    const Vector2 from = (limb.corner + side.corner + kMargin) / kSkin, extent = (pixels - 2 * kMargin) / kSkin;
    // Skins are measured from the top, the mesh from the bottom: a side that begins at 0.1 and is
    // 0.3 high starts at 0.6.
    Rectangle part{from.x, 1 - from.y - extent.y, extent.x, extent.y};
    // Starts at the right edge and runs backwards, which flips the picture.
    if (limb.isMirrored) part = {part.x + part.width, part.y, -part.width, part.height};
    mesh.AddFace({middle - x - y, middle - x + y, middle + x + y, middle + x - y}, part);
  }
}

const std::shared_ptr<const Mesh>& BodyMesh() {
  // Built at the first call and never freed.
  static auto& mesh = *new std::shared_ptr<const Mesh>;
  if (mesh) return mesh;
  MeshContent content;
  for (const Limb& limb : kLimbs) {
    AddBox(content, limb);
    // Entries of earlier limbs stay as they are, so only the corners of the new box get this
    // index. It must match the order in which OnCreated makes the bones.
    content.bones.resize(content.positions.size(), static_cast<uint8_t>(&limb - kLimbs));
  }
  return mesh = std::make_shared<Mesh>(content);
}

// ---- What it carries ----

// How something lies on its bone.
struct Grip {
  // The place is in blocks before the model's own scale: -0.55 is 17.6 pixels below the shoulder,
  // while the arm's box ends at 21.
  Vector3 place, angles;
  float size;
};
// clang-format off
constexpr Grip kTool        {{0, -0.55f, 0}, {55, 55, 0}, 0.75f};
constexpr Grip kBlock       {{0, -0.66f, 0.18f},  {0, 45, 0},   0.32f};
constexpr Grip kBlockHelmet {{0, 0.27f, 0},       {0, 0, 0},    0.6f};
// clang-format on

void Place(SceneObject& object, const Grip& grip) {
  object.SetLocalPosition(grip.place);
  object.SetLocalRotation(FromEuler(grip.angles));
  object.SetLocalScale(Vector3(grip.size));
}

}  // namespace

PersonModel& PersonModel::Make(SceneObject& parent) {
  return SceneObject::Create("Model", &parent).Add<PersonModel>();
}

void PersonModel::OnCreated() {
  // The boxes are 64 / 32 = 2 blocks high, so this is 1.8 / 2 = 0.9.
  Object().SetLocalScale(Vector3(kHeight / (kPixelsHigh * kPixel)));
  std::vector<Handle<SceneObject>> bones;
  for (const Limb& limb : kLimbs) {
    // Works only because a parent stands before its children in kLimbs. The legs hang on the model
    // itself and do not turn with the trunk.
    SceneObject* parent = limb.parent < 0 ? &Object() : bones[static_cast<size_t>(limb.parent)].Get();
    SceneObject& object = SceneObject::Create(limb.bone, parent);
    object.SetLocalPosition(limb.joint * kPixel);
    bones.push_back(object);
  }
  // Each person needs a material of its own, since Wear and SetLight write into it.
  auto material = std::make_shared<Material>(Material{.shader = Shader::Body, .scale = SkinHelper::kCellSize});
  _body = &Object().Add<Body>(BodyMesh(), std::move(material), std::move(bones));
  _clips = &Object().Add<ClipPlayer>(ClipSet::FromAsset("clips/person.txt"));
  Wear(0);
}

void PersonModel::Wear(int packedSkin) {
  Material& material = *_body->Materials().front();
  material.texture = SkinHelper::GetSkinPack(packedSkin).Atlas();
  // Lowered by the height of one cell, read from the scale that OnCreated has set.
  material.offset = SkinHelper::GetSkinOffset(SkinHelper::GetSkin(packedSkin).Index) - Vector2(0, material.scale.y);
}

void PersonModel::SetLight(int level) {
  const Color color = LightComputer::LightLevelToColor(level);
  _body->Materials().front()->color = color;
  for (ArmorModel* piece : _armor) {
    if (piece) piece->SetColor(color);
  }
}

// ---- Armour and items ----

void PersonModel::WearArmor(ArmorType type, ArmorMaterialType material) {
  // A reference, so that the piece made below stays in the array.
  ArmorModel*& piece = _armor[static_cast<size_t>(type)];
  // The interface draws one renderer an object.
  if (!piece) piece = &SceneObject::Create("Armor", &Object()).Add<ArmorModel>(type, Object());
  // For a helmet this also hides the block on the head. The piece itself is shown again below.
  RemoveArmor(type);
  // A new piece has missed the earlier calls of SetLight.
  piece->SetColor(_body->Materials().front()->color);
  piece->SetMaterial(material);
  piece->SetEnabled(true);
}

void PersonModel::WearArmor(const ItemStack& block) {
  RemoveArmor(ArmorType::Helmet);
  Carry(_blockHelmet, "Head", &block);
  // Still null when the stack has no item and no block was ever worn.
  if (_blockHelmet) Place(_blockHelmet->Object(), kBlockHelmet);
}

void PersonModel::RemoveArmor(ArmorType type) {
  if (ArmorModel* piece = _armor[static_cast<size_t>(type)]) piece->SetEnabled(false);
  if (type == ArmorType::Helmet) Carry(_blockHelmet, "Head", nullptr);
}

void PersonModel::SetItem(const ItemStack* stack) {
  Carry(_item, "ArmRight", stack);
  // Carry tests for the same item, so _item exists here. The grip is set each time because one
  // renderer serves both blocks and tools.
  if (const Item* item = stack ? stack->GetItem() : nullptr) Place(_item->Object(), item->IsBlock() ? kBlock : kTool);
}

// Without a stack or an item it hides the renderer but keeps it. The bone counts only when the
// renderer is made, so a given pointer must always come with the same one.
void PersonModel::Carry(MeshRenderer*& carried, std::string_view bone, const ItemStack* stack) {
  const Item* item = stack ? stack->GetItem() : nullptr;
  if (carried) carried->SetEnabled(item != nullptr);
  if (!item) return;
  if (!carried) carried = &SceneObject::Create("Carried", Object().FindBelow(bone)).Add<MeshRenderer>();
  // Only the low eight bits are passed on: 300 becomes 44.
  carried->SetMesh(ItemModels::GetTool(*item, stack->ItemDurability() & 255));
  carried->SetMaterials(ItemModels::GetMaterials(*item));
}
