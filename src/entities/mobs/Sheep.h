// An animal whose wool can be shorn, once it is grown. Its next meal gives it back; otherwise it only seems to eat,
// since grass does not grow again.
#pragma once

#include "entities/mobs/AnimalEntity.h"

class Sheep : public AnimalEntity {
 public:
  using AnimalEntity::AnimalEntity;

  bool IsSheared() const { return _isSheared; }
  void SetSheared(bool isSheared);  // a lamb never is
  // Tells Harvested. Leaves a lamb alone; an InvalidOperationError for one that is shorn.
  void Shear();

  bool TakeItem(uint8_t itemId) override;
  ClipNames EatAnimation() const override;
  void EatGrassBonus() override;
  std::vector<ItemStack> GetLoot() const override;
  std::vector<ItemStack> GetResources() const override;
  void Write(NbtCompound& record) const override;
  void Read(const NbtCompound& record) override;

 private:
  bool IsLamb() const { return Type().Is(MobTypes::Lamb); }

  bool _isSheared = false;
};
