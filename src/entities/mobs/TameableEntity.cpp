/*
 * Sorts hits into gifts, orders to sit and real blows, and keeps the owner of the animal.
 * DamageEntity lets AnswerTap judge a hit by the player before the base class may do harm, and a
 * gift leads on to TryToTame and Tame. Being tamed means no more than having an owner, which
 * ShowSkin turns into a skin and a collar.
 */
#include "entities/mobs/TameableEntity.h"

#include <algorithm>

#include "core/Nbt.h"
#include "engine/Random.h"
#include "engine/drawing/Particles.h"
#include "entities/PlayersHand.h"
#include "entities/models/BodyModel.h"
#include "world/items/ItemTool.h"

bool TameableEntity::IsPet(const Entity& entity) {
  return entity.Type().Is(MobTypes::Tameable) && static_cast<const TameableEntity&>(entity).IsTamed();
}

// ---- Taps and blows ----

bool TameableEntity::DamageEntity(int damage, Entity* source) {
  if (IsDead()) return false;
  if (!IsPlayer(source)) {
    SetSit(false);
  } else if (AnswerTap(static_cast<LivingEntity&>(*source))) {
    return false;
  }
  return PassiveMob::DamageEntity(damage, source);
}

// False for a tap that is a blow or a meal.
bool TameableEntity::AnswerTap(LivingEntity& player) {
  const ItemStack* held = PlayersHand::Stack();
  if (!IsTamed()) {
    const bool isGift = held && std::ranges::count(Kind().tamingItems, held->ItemId()) > 0;
    if (isGift) TryToTame(player);
    // A gift counts as answered even if the animal is angry or the try fails, so it does not hurt.
    return isGift;
  }
  if (ItemTool::IsSword(held) || IsBreedingItem(held)) return false;
  player.SetRevengeTarget(nullptr);
  // Goes by what the pet does now, not by the last order. Its path and target are cleared too,
  // lest it walk or fight on.
  SetSit(!IsSitting);
  PathNavigate().ClearPathEntity();
  SetAttackTarget(nullptr);
  return true;
}

void TameableEntity::SetSit(bool isOrdered) {
  _isOrderedToSit = isOrdered;
  if (!isOrdered) IsSitting = false;  // also one that was stored sitting, and has not sat down since
}

// ---- Taming ----

void TameableEntity::TryToTame(LivingEntity& owner) {
  if (IsAngry()) return;
  // Taken before the draw, so that a failed try costs the item too.
  PlayersHand::UseUpOne();
  if (Random::Int(1, 100) >= 30) return;
  Hearts().Emit(7);
  Tame(owner);
}

void TameableEntity::Tame(LivingEntity& owner) {
  _owner = owner;
  ShowSkin();
}

void TameableEntity::HandOn(AgeableEntity& heir) {
  if (Kind().handsOnOwner && IsTamed()) static_cast<TameableEntity&>(heir).Tame(*_owner);
}

int TameableEntity::SkinCount() const {
  // Out of 4 skins this leaves 3, which is also the index of the last one, the pet's.
  return PassiveMob::SkinCount() - 1;
}

void TameableEntity::ShowSkin() {
  if (IsTamed()) MetaData = SkinCount();
  Figure().SetLayerVisible("Collar", IsTamed());
  PassiveMob::ShowSkin();
}

// ---- What a pet does ----

bool TameableEntity::ShouldAttackEntity(const LivingEntity& target) const {
  const auto isOne = [&](const EntityType* type) { return target.Type().Is(*type); };
  return !IsPet(target) && std::ranges::none_of(Kind().spares, isOne);
}

bool TameableEntity::CanMateWith(const AnimalEntity& other) const {
  return IsTamed() && IsPet(other) && !static_cast<const TameableEntity&>(other).IsSitting &&
         PassiveMob::CanMateWith(other);
}

// ---- Records ----

void TameableEntity::Write(NbtCompound& record) const {
  PassiveMob::Write(record);
  record.Add<int8_t>("IsSitting", IsSitting);
  record.Add<int8_t>("IsTamed", IsTamed());
}

void TameableEntity::Read(const NbtCompound& record) {
  PassiveMob::Read(record);
  IsSitting = _isOrderedToSit = record.Number<int8_t>("IsSitting", 0) == 1;
  // The record names no owner: the local player becomes it, and without one the animal stays wild.
  if (record.Number<int8_t>("IsTamed", 0) == 1 && LocalPlayer) Tame(*LocalPlayer);
}
