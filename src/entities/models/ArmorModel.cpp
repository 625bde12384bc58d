/*
 * Hangs one layer of the plan "armor" on the bones of a person, so that the piece moves with them.
 * The looks lie side by side in one texture, and SetMaterial picks one by shifting the offset.
 */
#include "entities/models/ArmorModel.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "entities/models/BodyPlan.h"

namespace {

// As the plan has them; its layers are in the order of ArmorType.
constexpr std::array kSkins{ArmorMaterialType::Leather, ArmorMaterialType::Iron, ArmorMaterialType::Gold,
                            ArmorMaterialType::Diamond};
constexpr float kSkinWidth = 1.0f / kSkins.size();

const BodyPlan& Plan() {
  return BodyPlan::Get("armor");
}

std::vector<Handle<SceneObject>> BonesOf(SceneObject& person) {
  std::vector<Handle<SceneObject>> bones;
  // The root has no parent and stands for the person itself; the others are found by name.
  for (const BodyPlan::Bone& bone : Plan().bones)
    bones.push_back(bone.parent < 0 ? &person : person.FindBelow(bone.name));
  return bones;
}

}  // namespace

ArmorModel::ArmorModel(ArmorType type, SceneObject& person)
    : Body(Plan().layers.at(static_cast<size_t>(type)).mesh,
           std::make_shared<Material>(
               Material{.shader = Shader::Body, .texture = Plan().texture, .scale = {kSkinWidth, 1}}),
           BonesOf(person)) {}

void ArmorModel::SetMaterial(ArmorMaterialType type) {
  const auto skin = std::find(kSkins.begin(), kSkins.end(), type);
  if (skin == kSkins.end()) throw ArgumentOutOfRangeError("type");
  // Gold is at index 2, so its offset is 2 * 0.25 = 0.5.
  Materials().front()->offset.x = static_cast<float>(skin - kSkins.begin()) * kSkinWidth;
}
