#include "entities/models/PersonModel.h"

#include "engine/LineReader.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "entities/models/ArmorModel.h"
#include "entities/models/BodyPlan.h"
#include "render/building/ItemModels.h"
#include "skins/SkinHelper.h"
#include "world/LightComputer.h"
#include "world/items/Item.h"
#include "world/items/ItemStack.h"

namespace {

constexpr float kPlanHeight = 2;

const BodyPlan& Plan() {
  static const auto& plan = *new BodyPlan(ReadTextAsset("people/person.txt", BodyPlan::FromText));
  return plan;
}

// How something lies on its bone.
struct Grip {
  Vector3 place, angles;
  float size;
};
// clang-format off
constexpr Grip kTool        {{0, -0.52f, -0.06f}, {70, 10, 0}, 0.75f};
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
  Object().SetLocalScale(Vector3(kHeight / kPlanHeight));
  std::vector<Handle<SceneObject>> bones;
  for (const BodyPlan::Bone& bone : Plan().bones) {
    SceneObject* parent = bone.parent < 0 ? &Object() : bones[static_cast<size_t>(bone.parent)].Get();
    SceneObject& object = SceneObject::Create(bone.name, parent);
    object.SetLocalPosition(bone.place);
    bones.push_back(object);
  }
  auto material = std::make_shared<Material>(Material{.shader = Shader::Body, .scale = SkinHelper::kCellSize});
  _body = &Object().Add<Body>(Plan().layers.front().mesh, std::move(material), std::move(bones));
  _clips = &Object().Add<ClipPlayer>(ClipSet::FromAsset("clips/person.txt"));
  Wear(0);
}

void PersonModel::Wear(int packedSkin) {
  Material& material = *_body->Materials().front();
  material.texture = SkinHelper::GetSkinPack(packedSkin).Atlas();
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
  ArmorModel*& piece = _armor[static_cast<size_t>(type)];
  if (!piece) piece = &Object().Add<ArmorModel>(type, _body->Bones());
  RemoveArmor(type);
  piece->SetColor(_body->Materials().front()->color);
  piece->SetMaterial(material);
  piece->SetEnabled(true);
}

void PersonModel::WearArmor(const ItemStack& block) {
  RemoveArmor(ArmorType::Helmet);
  Carry(_blockHelmet, "Head", &block);
  if (_blockHelmet) Place(_blockHelmet->Object(), kBlockHelmet);
}

void PersonModel::RemoveArmor(ArmorType type) {
  if (ArmorModel* piece = _armor[static_cast<size_t>(type)]) piece->SetEnabled(false);
  if (type == ArmorType::Helmet) Carry(_blockHelmet, "Head", nullptr);
}

void PersonModel::SetItem(const ItemStack* stack) {
  Carry(_item, "ArmRight", stack);
  if (const Item* item = stack ? stack->GetItem() : nullptr) Place(_item->Object(), item->IsBlock() ? kBlock : kTool);
}

void PersonModel::Carry(MeshRenderer*& carried, std::string_view bone, const ItemStack* stack) {
  const Item* item = stack ? stack->GetItem() : nullptr;
  if (carried) carried->SetEnabled(item != nullptr);
  if (!item) return;
  if (!carried) carried = &SceneObject::Create("Carried", Object().FindBelow(bone)).Add<MeshRenderer>();
  carried->SetMesh(ItemModels::GetTool(*item, stack->ItemDurability() & 255));
  carried->SetMaterials(ItemModels::GetMaterials(*item));
}
