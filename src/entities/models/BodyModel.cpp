/*
 * Builds the bones and layers of a creature from a shared BodyPlan, and changes how they look
 * afterwards. OnCreated makes an object for each bone and a Body for each layer, and has to run
 * before anything that touches layers or clips. Layers have the same index here as in the plan.
 * Each has a material of its own, so that skin, tint and blinking concern one creature alone,
 * while meshes and texture are shared.
 */
#include "entities/models/BodyModel.h"

#include <algorithm>

#include "core/log/SLogger.h"
#include "engine/Errors.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/Body.h"
#include "entities/models/BodyPlan.h"

namespace {

constexpr float kLyingSeconds = 0.5f;

// What glows takes the hue of a tint, such as the red of a wound, but not its darkness.
Color Brightened(Color color) {
  // At least 1, so that black is not divided by zero and stays black. A tint of (128, 64, 64)
  // becomes (255, 127, 127).
  const int brightest = std::max({color.r, color.g, color.b, uint8_t{1}});
  const auto raised = [&](int channel) { return static_cast<uint8_t>(channel * 255 / brightest); };
  return {raised(color.r), raised(color.g), raised(color.b), color.a};
}

std::vector<Handle<SceneObject>> MakeBones(const BodyPlan& plan, SceneObject& model) {
  SceneObject* root = &model;
  // The scale sits on an object above the bones, so that it also covers the offsets between them
  // and what clips do to them.
  if (plan.scale != 1) {
    root = &SceneObject::Create("Scale", &model);
    root->SetLocalScale(Vector3(plan.scale));
  }
  std::vector<Handle<SceneObject>> bones;
  for (const BodyPlan::Bone& bone : plan.bones) {
    // A parent stands earlier in the plan, so its object is already there.
    SceneObject* parent = bone.parent < 0 ? root : bones[static_cast<size_t>(bone.parent)].Get();
    SceneObject& object = SceneObject::Create(bone.name, parent);
    object.SetLocalPosition(bone.place);
    bones.push_back(object);
  }
  return bones;
}

}  // namespace

void BodyModel::OnCreated() {
  _plan = &BodyPlan::Get(_name);
  const std::vector<Handle<SceneObject>> bones = MakeBones(*_plan, Object());
  for (const BodyPlan::Layer& layer : _plan->layers) {
    const bool isClear = layer.look == BodyShape::Look::Clear;
    const Material material{.shader = isClear ? Shader::Transparent : Shader::Body, .texture = _plan->texture};
    _layers.push_back(
        &Object().Add<Body>(layer.mesh, std::make_shared<Material>(material),
                            isClear ? std::vector(1, bones[static_cast<size_t>(layer.onlyBone)]) : bones));
  }
  SetSkin(0);
}

Material& BodyModel::MaterialOf(size_t layer) const {
  return *_layers[layer]->Materials().front();
}

void BodyModel::SetLayerVisible(std::string_view name, bool isVisible) {
  for (size_t i = 0; i < _layers.size(); ++i) {
    // Goes on after a match, since several layers may share a name; an unknown name changes
    // nothing.
    if (_plan->layers[i].name == name) _layers[i]->SetEnabled(isVisible);
  }
}

void BodyModel::Hide() {
  for (Body* layer : _layers) layer->SetEnabled(false);
}

// ---- Skin and light ----

int BodyModel::SkinCount() const {
  return _plan->skinCount;
}

void BodyModel::SetSkin(int index) {
  const auto count = static_cast<float>(_plan->skinCount);
  for (size_t i = 0; i < _layers.size(); ++i) {
    // The skins lie side by side: of 4, index 2 shows the quarter that begins at 0.5.
    MaterialOf(i).scale = {1 / count, 1};
    MaterialOf(i).offset = {static_cast<float>(index) / count, 0};
  }
}

void BodyModel::SetWhite(bool isWhite) {
  for (size_t i = 0; i < _layers.size(); ++i) MaterialOf(i).texture = isWhite ? nullptr : _plan->texture;
}

void BodyModel::SetColor(Color color) {
  for (size_t i = 0; i < _layers.size(); ++i)
    MaterialOf(i).color = _plan->layers[i].look == BodyShape::Look::Glowing ? Brightened(color) : color;
}

// ---- Movements ----

const ClipSet& BodyModel::Clips() const {
  return ClipSet::FromAsset(_plan->clipsFile);
}

float BodyModel::PaceOf(std::string_view clip) const {
  return clip == "Walk" ? _plan->pace : 1;
}

void BodyModel::PoseWhileInView(ClipPlayer& player) {
  player.SetSeen(false);
  for (Body* layer : _layers) {
    // The value in the event concerns one layer only, so all are asked: the clips go on while any
    // layer is in view. The player is held by reference and must live as long as the model
    // listens.
    Listen(layer->InViewChanged, [this, &player](bool) {
      player.SetSeen(std::any_of(_layers.begin(), _layers.end(), [](const Body* body) { return body->IsInView(); }));
    });
  }
}

float BodyModel::PlayDie() {
  return Play("Die") + kLyingSeconds;
}

void BodyModel::RequireName(std::string_view clip) const {
  if (clip.empty()) throw MissingArgumentError("animationName", "Mob: " + _name);
}

void BodyModel::WarnOfMissing(std::string_view clip) const {
  SLogger::LogWarning("Animation " + std::string(clip) + " is missing on the model of " + _name);
}
