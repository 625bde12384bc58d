#include "entities/models/BodyModel.h"

#include "core/log/SLogger.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/Body.h"
#include "entities/models/BodyPlan.h"
#include "world/LightComputer.h"

void BodyModel::OnCreated() {
  _plan = &BodyPlan::Get(_name);
  _material = std::make_shared<Material>(Material{.shader = Shader::Body, .texture = _plan->texture});

  std::vector<Handle<SceneObject>> bones;
  for (const BodyPlan::Bone& bone : _plan->bones) {
    SceneObject* parent = bone.parent < 0 ? &Object() : bones[static_cast<size_t>(bone.parent)].Get();
    SceneObject& object = SceneObject::Create(bone.name, parent);
    object.SetLocalPosition(bone.place);
    bones.push_back(object);
  }
  for (const BodyPlan::Layer& layer : _plan->layers)
    _layers.push_back(&Object().Add<Body>(layer.mesh, _material, bones));
  SetSkin(0);
}

void BodyModel::SetLayerVisible(std::string_view name, bool isVisible) {
  for (size_t i = 0; i < _layers.size(); ++i) {
    if (_plan->layers[i].name == name) _layers[i]->SetEnabled(isVisible);
  }
}

// ---- Skin and light ----

int BodyModel::SkinCount() const {
  return _plan->skinCount;
}

void BodyModel::SetSkin(int index) {
  const auto count = static_cast<float>(_plan->skinCount);
  _material->scale = {1 / count, 1};
  _material->offset = {static_cast<float>(index) / count, 0};
}

void BodyModel::SetLight(int level) {
  if (level == GetLight()) return;
  SetColor(LightComputer::LightLevelToColor(level));
  ModelBase::SetLight(level);
}

void BodyModel::SetColor(Color color) {
  _material->color = color;
}

// ---- Movements ----

const ClipSet& BodyModel::Clips() const {
  return ClipSet::FromAsset("clips/" + _name + ".txt");
}

// The clip ends with the body on the ground; it is over just before it would rise again.
float BodyModel::PlayDie() {
  return Play("Die") - ClipPlayer::kFade;
}

void BodyModel::WarnOfMissing(std::string_view clip) const {
  SLogger::LogWarning("Animation " + std::string(clip) + " is missing on the model of " + _name);
}
