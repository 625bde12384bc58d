// A mob that grows up. One of a young kind is replaced by a new one of its adult kind after a day.
#pragma once

#include "entities/mobs/Mob.h"

class AgeableEntity : public Mob {
 public:
  static constexpr int kNewborn = -24000;

  explicit AgeableEntity(const MobKind& kind);

  // Ticks, counted towards 0: below it until a child comes of age, above it until an adult may breed again.
  int32_t GrowingAge;
  bool IsChild() const override { return GrowingAge < 0; }

  // A young one where it stands; none for a kind that has none.
  AgeableEntity* CreateChild();

  void EatGrassBonus() override;
  void OnLivingUpdate() override;
  void Write(NbtCompound& record) const override;
  void Read(const NbtCompound& record) override;

 protected:
  // After its age has changed. It may be gone afterwards.
  void GrowUpWhenOfAge();
  // What it leaves to its child, and to the adult that it becomes.
  virtual void HandOn(AgeableEntity& /*heir*/) {}
};
