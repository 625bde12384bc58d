#include "player/HeldItem.h"

#include <algorithm>
#include <map>
#include <utility>

#include "core/settings/OptionsStorage.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "entities/models/GeneratedModel.h"
#include "player/Player.h"
#include "render/building/ItemModels.h"
#include "skins/SkinHelper.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

constexpr const char* kBuild = "BuildTool";
constexpr const char* kDig = "DigTool";
constexpr const char* kEat = "EatAnimation";
constexpr const char* kWalk = "WalkTool";
constexpr const char* kBowBegin = "BowBegin";
constexpr const char* kBowLoop = "BowLoop";
constexpr const char* kBowEnd = "BowEnd";

// ---- How each kind of thing lies in the hand ----

struct Grip {
  Vector3 place, angles;
  float size;
};
// clang-format off
constexpr Grip kBareHand {{-0.06f, 0.04f, 0.1f}, {0, 0, 0},     0.21f};
constexpr Grip kTool     {{0, 0, 0},             {0, 185, -25},  0.47f};
constexpr Grip kFood     {{0, -0.02f, 0},        {0, 165, -10},  0.32f};
constexpr Grip kBow      {{0, 0, 0},             {25, 0, 0},     0.5f};
constexpr Grip kBlock    {{-0.03f, 0.04f, 0},    {0, 245, 0},    0.17f};
constexpr Grip kStalk    {{0, -0.18f, 0},        {0, 0, 10},     0.4f};
constexpr Grip kLadder   {{0.12f, -0.08f, 0.05f}, {0, 15, 0},    0.3f};
// clang-format on

const Grip& GripOf(int id) {
  if (id == 0) return kBareHand;
  if (id == BlockSet::BowId) return kBow;
  const Item& item = ItemSet::Get(static_cast<uint8_t>(id));
  if (!item.IsBlock()) return item.Tool() ? kTool : kFood;
  const Shape shape = BlockSet::Get(item.GetBlockId()).Shape();
  if (shape == Shape::Ladder) return kLadder;
  return shape == Shape::Cross || shape == Shape::Torch ? kStalk : kBlock;
}

const AtlasResources::Materials& SkinMaterials(const SkinPack& pack) {
  static auto& byPack = *new std::map<const SkinPack*, AtlasResources::Materials>;
  AtlasResources::Materials& materials = byPack[&pack];
  if (materials.empty()) {
    materials.push_back(std::make_shared<Material>(Material{.shader = Shader::Cutout, .texture = pack.Atlas()}));
  }
  return materials;
}

// Right of the middle and below it: as far to the side as the screen is wide.
Vector3 PlaceOnScreen() {
  constexpr float kDistance = 0.9f, kAside = 0.335f, kBelow = -0.36f;
  const float shape =
      static_cast<float>(std::max(Graphics::Width(), 1)) / static_cast<float>(std::max(Graphics::Height(), 1));
  return {kAside * std::clamp(shape, 0.5f, 2.0f), kBelow, kDistance};
}

}  // namespace

HeldItem& HeldItem::Make(Player& player) {
  SceneObject& eye = SceneObject::Create("Hand");
  Camera& camera = eye.Add<Camera>(Renderer::Layer::Hand);
  camera.SetVerticalAngle(50);
  camera.SetRange(0.05f, 5);
  SceneObject& shoulder = SceneObject::Create("Shoulder", &eye);
  return SceneObject::Create("Arm", &shoulder).Add<HeldItem>(player);
}

void HeldItem::OnCreated() {
  _model = &GeneratedModel::Make(SceneObject::Create("Grip", &Object()));
  _model->Object().Find<MeshRenderer>()->SetLayer(Renderer::Layer::Hand);
  _clips = &Object().Add<ClipPlayer>(ClipSet::FromAsset("clips/hand.txt"));
  Listen(_clips->Called, [this](const std::string& name) { OnCalled(name); });
  Listen(_player->AnimationsStopped, [this] { StopAllAnimations(); });
}

// ---- What is seen ----

void HeldItem::OnFrame() {
  if (!_player) return;
  Object().Parent()->SetLocalPosition(PlaceOnScreen());
  if (const Look look = CurrentLook(); look != _look) Show(look);
  if (_player->IsWalking() != _isWalking) Walk(_player->IsWalking());
  _model->SetLight(_player->Model().GetLight());
}

HeldItem::Look HeldItem::CurrentLook() const {
  const SharedStack stack = _player->Inventory().CurrentItem();
  const Item* item = stack ? stack->GetItem() : nullptr;
  const int skin = OptionsStorage::Skin();
  if (!item) return {0, SkinHelper::GetSkin(skin).Index, &SkinHelper::GetSkinPack(skin)};
  return {item->Id(), item->IsBlock() ? stack->ItemDurability() & 255 : 0};
}

void HeldItem::Show(Look look) {
  if (IsPlayingBowAnimation()) _clips->StopAll();
  _look = look;
  if (look.item == 0) {
    _model->SetMesh(ItemModels::MakeHand(look.variant), SkinMaterials(*look.pack));
  } else {
    const Item& item = ItemSet::Get(static_cast<uint8_t>(look.item));
    _model->SetMesh(ItemModels::GetTool(item, look.variant), ItemModels::GetMaterials(item));
  }
  const Grip& grip = GripOf(look.item);
  _model->Object().SetLocalPosition(grip.place);
  _model->Object().SetLocalRotation(FromEuler(grip.angles));
  _model->Object().SetLocalScale(Vector3(grip.size));
}

// ---- Movements ----

void HeldItem::Play(const char* clip, Clip::Mode mode) {
  _clips->SetMode(clip, mode);
  _clips->Play(clip);
}

void HeldItem::BuildAnimation(Clip::Mode mode) {
  Play(kBuild, mode);
}
void HeldItem::DigAnimation(Clip::Mode mode) {
  Play(kDig, mode);
}
void HeldItem::EatAnimation(Clip::Mode mode) {
  Play(kEat, mode);
}
void HeldItem::StopBuildAnimation() {
  _clips->SetMode(kBuild, Clip::Mode::Once);
}
void HeldItem::StopDigAnimation() {
  _clips->SetMode(kDig, Clip::Mode::Once);
}
void HeldItem::StopEatAnimation() {
  _clips->SetMode(kEat, Clip::Mode::Once);
}

void HeldItem::StopAllAnimations() {
  StopBuildAnimation();
  StopDigAnimation();
  StopEatAnimation();
  Walk(false);
  StopBowAnimation();
}

// The sway lies below the swings. A drawn bow is held still.
void HeldItem::Walk(bool isWalking) {
  _isWalking = isWalking;
  if (!isWalking) return _clips->Stop(kWalk);
  if (!IsPlayingBowAnimation()) _clips->CrossFade(kWalk);
}

void HeldItem::OnCalled(const std::string& name) {
  if (name == "OnHitTargetBlock") return HitTargetBlock.Raise();
  if (name == "OnEat") return Eat.Raise();
  if (name == "OnBowStepOne") return ShowBow(2);
  if (name == "OnBowStepTwo") {
    ShowBow(3);
    _clips->Play(kBowLoop);
  }
  if (name == "OnBowReleased" && _isWalking) _clips->CrossFade(kWalk);
}

// ---- The bow ----

void HeldItem::ShowBow(int stage) {
  _model->SetMesh(ItemModels::GetBow(stage), AtlasResources::GetItemMaterials());
}

bool HeldItem::IsPlayingBowAnimation() const {
  return _clips->IsPlaying(kBowBegin) || _clips->IsPlaying(kBowLoop) || _clips->IsPlaying(kBowEnd);
}

void HeldItem::PlayBowAnimation() {
  if (_look.item != BlockSet::BowId) return;
  _clips->Play(kBowBegin);
  ShowBow(1);
  BowDrawn.Raise();
}

void HeldItem::StopBowAnimation() {
  constexpr float kWeakest = 0.1f;
  if (!_clips->IsPlaying(kBowBegin) && !_clips->IsPlaying(kBowLoop)) return;
  _bowPullStrength = _clips->IsPlaying(kBowLoop) ? 1 : std::max(kWeakest, _clips->NormalizedTime(kBowBegin));
  _clips->Play(kBowEnd);
  ShowBow(0);
  BowReleased.Raise();
}
