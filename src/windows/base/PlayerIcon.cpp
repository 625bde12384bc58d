/*
 * Stands a person model on a scaled stage inside the widget and sets its turn anew in each frame.
 * OnCreated makes the stage and the person, on which dressing and turning rely. The turn is the
 * sum of a sway, driven by seconds that count up while swaying is on, and of the degrees dragged.
 * OnEnabled sets both back to zero, so the figure faces the player whenever it appears.
 */
#include "windows/base/PlayerIcon.h"

#include <cmath>
#include <numbers>

#include "engine/Time.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/interface/Interface.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "entities/models/PersonModel.h"
#include "net/Multiplayer.h"
#include "skins/SkinHelper.h"
#include "world/blocks/BlockIds.h"
#include "world/items/ItemStack.h"

namespace {

constexpr float kWalkSpeed = 0.35f;
constexpr float kDegreesPerUnit = -4.0f / 3;  // of a drag
constexpr float kTilt = -8;                   // degrees: seen a little from above
constexpr float kBlocksInView = 2.1f;         // from top to bottom, with room for a helmet and a stride

// From the middle to one side, then from side to side, each way in the same time.
float SwayDegrees(float seconds) {
  constexpr float kDegrees = 20, kSecondsAWay = 3;
  const float wave = -std::cos(seconds / kSecondsAWay * std::numbers::pi_v<float>);
  // At 0, 1.5 and 3 seconds this gives 0, 10 and 20 degrees, then -20 at 6 and 20 again at 9. Both
  // branches give 20 at 3 seconds, so the change makes no jump.
  return kDegrees * (seconds < kSecondsAWay ? (wave + 1) / 2 : wave);
}

}  // namespace

void PlayerIcon::OnCreated() {
  Widget::OnCreated();
  _stage = &SceneObject::Create("Stage", &Object());
  _stage->SetLocalRotation(FromEuler({kTilt, 0, 0}));
  _person = &PersonModel::Make(*_stage);
  _person->Object().SetLocalPosition({0, -PersonModel::kHeight / 2, 0});
  _person->Clips().SetSpeed(PersonModel::Walk, kWalkSpeed);
  _person->Clips().Play(PersonModel::Walk);
  Fit();
  Listen(SizeChanged, [this] { Fit(); });
}

void PlayerIcon::Fit() {
  // A widget 210 units high gives 100 units to a block.
  _stage->SetLocalScale(Vector3(Size().y / kBlocksInView));
  // The offset leads from the pivot to the middle: a pivot of {0, 0} and a size of 110 by 160 give
  // {55, 80}.
  _stage->SetLocalPosition(Vector3((0.5f - Pivot()) * Size(), 0));
}

// ---- What it wears ----

void PlayerIcon::Init(bool playAnimation) {
  Init(SkinHelper::GetCurrentSkinIndx(), SkinHelper::GetCurrentSkinPackIndx(), playAnimation);
}

void PlayerIcon::Init(int skinIndx, int skinPackIndx, bool playAnimation) {
  // Packed takes the pack first, the other way round from Init.
  _person->Wear(SkinHelper::Packed(skinPackIndx, skinIndx));
  _isSwaying = playAnimation;
}

void PlayerIcon::WearArmor(ArmorType type, ArmorMaterialType material) {
  _person->WearArmor(type, material);
}

void PlayerIcon::WearArmor(const ItemStack& itemStack) {
  _person->WearArmor(itemStack);
}

void PlayerIcon::RemoveArmor(ArmorType type) {
  _person->RemoveArmor(type);
}

void PlayerIcon::SetItemGO(const ItemStack* item) {
  _person->SetItem(item && item->ItemId() != BlockSet::BowId ? item : nullptr);
}

// ---- Turning ----

void PlayerIcon::OnEnabled() {
  Widget::OnEnabled();
  _swaySeconds = _draggedDegrees = 0;
  ShowTurn();
}

void PlayerIcon::OnFrame() {
  if (_isSwaying) _swaySeconds += Time::FrameSeconds();
  if (_isTurnedByDrag) FollowFinger();
  ShowTurn();
}

void PlayerIcon::FollowFinger() {
  for (const Touch& touch : Input::Touches()) {
    if (touch.finger != 0) continue;
    // Pixels become units first; a drag of 90 units to the right then adds -120 degrees.
    _draggedDegrees += touch.movement.x * Interface::UnitsPerPixel() * kDegreesPerUnit;
    Multiplayer::Instance().SetUserActive();
  }
}

void PlayerIcon::ShowTurn() {
  constexpr float kFacingThePlayer = 180;
  _person->Object().SetLocalRotation(FromEuler({0, kFacingThePlayer + SwayDegrees(_swaySeconds) + _draggedDegrees, 0}));
}
