/*
 * Carries the anger of wolves and spiders through a save: it is written as a flag, and a flag of 1
 * is read back as an attack on the local player.
 */
#include "entities/mobs/PassiveMob.h"

#include "core/Nbt.h"
#include "entities/PlayersHand.h"

bool PassiveMob::IsAngry() const {
  return IsPlayer(AttackTarget());
}

bool PassiveMob::RemembersAnger() const {
  return Type().Is(MobTypes::Wolf) || Type().Is(MobTypes::Spider);
}

void PassiveMob::Write(NbtCompound& record) const {
  AnimalEntity::Write(record);
  if (RemembersAnger()) record.Add<int8_t>("Angry", IsAngry());
}

void PassiveMob::Read(const NbtCompound& record) {
  AnimalEntity::Read(record);
  if (RemembersAnger() && record.Number<int8_t>("Angry", 0) == 1) SetAttackTarget(LocalPlayer.Get());
}
