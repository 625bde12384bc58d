#include "entities/mobs/Horse.h"

#include <algorithm>

#include "core/Nbt.h"
#include "core/settings/Globals.h"
#include "entities/models/BodyModel.h"
#include "world/blocks/BlockIds.h"

namespace {

constexpr int kCoats = 3;  // after them come the same with a saddle
constexpr float kRidingHeight = 2.75f;

}  // namespace

// ---- The saddle ----

bool Horse::TakeItem(uint8_t itemId) {
  if (itemId != BlockSet::Saddle || _isSaddled || _rider || IsChild()) return false;
  SetHorseSaddled();
  return true;
}

void Horse::SetHorseSaddled() {
  _isSaddled = true;
  ShowSkin();
}

int Horse::SkinCount() const {
  return kCoats;
}

void Horse::ShowSkin() {
  Figure().SetLayerVisible("Saddle", _isSaddled);
  Model().SetSkin(MetaData + (_isSaddled ? kCoats : 0));
}

std::vector<ItemStack> Horse::GetLoot() const {
  std::vector<ItemStack> loot = AnimalEntity::GetLoot();
  const auto isSaddle = [](const ItemStack& stack) { return stack.ItemId() == BlockSet::Saddle; };
  if (_isSaddled && std::ranges::none_of(loot, isSaddle)) loot.emplace_back(BlockSet::Saddle);
  return loot;
}

// ---- Getting on and off ----

void Horse::MountTo(LivingEntity& rider) {
  _rider = rider;
  SetSize(Width(), kRidingHeight);
  if (!_isSaddled) return;
  Tasks().Clear();
  PathNavigate().ClearPathEntity();
  StopActing();
}

void Horse::DismountRidingEntity() {
  if (CanBeSteered()) {
    Model().Stop();
    AddTasks();
  }
  _rider = nullptr;
  SetSize(Width(), Kind().size.height);
}

void Horse::Kill() {
  RiderMustLeave.Raise();
  AnimalEntity::Kill();
}

void Horse::Dispose() {
  RiderMustLeave.Raise();
  AnimalEntity::Dispose();
}

void Horse::Disable() {
  if (!_rider) AnimalEntity::Disable();
}

// ---- On the way ----

// Steered, it neither walks nor falls by itself.
void Horse::MoveEntityWithHeading(float ahead, float left) {
  if (!CanBeSteered()) return AnimalEntity::MoveEntityWithHeading(ahead, left);
  Motion = Vector3(0);
  FallDistance = 0;
  RestLegs();
}

// Stops the walk animation, which the rider starts with each step and each turn.
void Horse::RestLegs() {
  constexpr int kTicksToHalt = 6;
  const bool isStanding = _rider->Motion.x == 0 && _rider->Motion.z == 0;
  _ticksStanding = isStanding && Model().IsPlaying("Walk") ? _ticksStanding + 1 : 0;
  if (_ticksStanding >= kTicksToHalt) Model().Stop();
}

// A passenger's box comes along.
void Horse::MapPositionChanged() {
  if (_rider && !_isSaddled) _rider->SetPosition(NextPosition());
}

void Horse::OnFrame() {
  if (CanBeSteered()) SetPosition(_rider->Position());
  if (Object().IsDestroyed()) return;
  AnimalEntity::OnFrame();
  if (_rider && !_isSaddled) _rider->Object().SetLocalPosition(kPassengerOffset);
}

// ---- Records ----

void Horse::Write(NbtCompound& record) const {
  AnimalEntity::Write(record);
  if (IsFoal()) return;
  record.Add<int8_t>("Saddled", _isSaddled);
  record.Add<int8_t>("IsBeingRidden", IsBeingRidden());
}

void Horse::Read(const NbtCompound& record) {
  AnimalEntity::Read(record);
  if (IsFoal()) return;
  if (record.Number<int8_t>("Saddled", 0) == 1) SetHorseSaddled();
  if (record.Number<int8_t>("IsBeingRidden", 0) == 1 && IsRiderWaiting()) RestoredWithRider().Raise(*this);
}

// A record may be older than the player's last steps. It holds only for one who is there, and is just coming into the
// world: alive, but not yet enabled. In creative games health means nothing.
bool Horse::IsRiderWaiting() const {
  constexpr float kFarthest = 2;
  const LivingEntity* player = LocalPlayer.Get();
  return player && !player->Enabled() && (player->IsEntityAlive() || !Globals::IsSurvival()) &&
         GetDistanceSqr(player->NextPosition()) <= kFarthest * kFarthest;
}
