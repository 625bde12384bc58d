#include "entities/mobs/AnimalEntity.h"

#include <algorithm>

#include "core/Nbt.h"
#include "engine/drawing/Particles.h"
#include "entities/PlayersHand.h"
#include "entities/mobs/MobParticles.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"

// ---- What the player holds out to it ----

bool AnimalEntity::IsBreedingItem(const ItemStack* stack) const {
  return stack && std::ranges::count(Kind().foods, stack->ItemId()) > 0;
}

bool AnimalEntity::DamageEntity(int damage, Entity* source) {
  if (IsDead()) return false;
  if (IsPlayer(source) && IsBreedingItem(PlayersHand::Stack())) {
    Feed();
    return false;
  }
  ResetInLove();
  ShowLove();
  return AgeableEntity::DamageEntity(damage, source);
}

void AnimalEntity::Feed() {
  constexpr double kWaitLeft = 0.9;
  constexpr int16_t kTicksOfLove = 600;
  PlayersHand::UseUpOne();
  GrowingAge = static_cast<int32_t>(GrowingAge * kWaitLeft);
  if (GrowingAge == 0 && !IsInLove()) InLove = kTicksOfLove;
  GrowUpWhenOfAge();
}

bool AnimalEntity::TakeItem(uint8_t itemId) {
  return itemId == BlockSet::BucketEmpty && Kind().givesMilk;
}

// ---- Love ----

bool AnimalEntity::CanMateWith(const AnimalEntity& other) const {
  return &other != this && &other.Type() == &Type() && IsInLove() && other.IsInLove();
}

void AnimalEntity::OnLivingUpdate() {
  AgeableEntity::OnLivingUpdate();
  if (Object().IsDestroyed()) return;  // it has grown up
  if (GrowingAge != 0) ResetInLove();
  if (IsInLove()) --InLove;
  ShowLove();
}

void AnimalEntity::UpdateAiTick() {
  if (GrowingAge != 0) ResetInLove();
}

void AnimalEntity::ShowLove() {
  const bool isShown = _hearts && _hearts->IsStreaming();
  if (isShown == IsInLove()) return;
  Hearts().SetStreaming(IsInLove());
  if (IsInLove()) Hearts().Emit(2);
}

Particles& AnimalEntity::Hearts() {
  if (!_hearts) _hearts = MobParticles::AddHearts(*this);
  return *_hearts;
}

// ---- Where it likes to be ----

float AnimalEntity::GetBlockPathWeight(Vector3i cell) const {
  constexpr float kAboveTallGrass = 10;
  if (Map::Instance()->GetBlockData(cell + Vector3i::Down).Id() == BlockSet::GRASS_ID) return kAboveTallGrass;
  return static_cast<float>(LightComputer::GetBlockLightLevel(cell)) / LightComputer::MAX_LIGHT - 0.5f;
}

// ---- Records ----

void AnimalEntity::Write(NbtCompound& record) const {
  AgeableEntity::Write(record);
  record.Add<int16_t>("InLove", InLove);
}

void AnimalEntity::Read(const NbtCompound& record) {
  AgeableEntity::Read(record);
  InLove = record.Number<int16_t>("InLove", 0);
}
