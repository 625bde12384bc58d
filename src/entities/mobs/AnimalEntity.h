// A mob that breeds. When the player taps it with its food it falls in love, and looks for another one that has.
#pragma once

#include "entities/mobs/AgeableEntity.h"

class Particles;

class AnimalEntity : public AgeableEntity {
 public:
  using AgeableEntity::AgeableEntity;

  int16_t InLove = 0;  // for so many more ticks
  bool IsInLove() const { return InLove > 0; }
  void ResetInLove() { InLove = 0; }
  bool IsBreedingItem(const ItemStack* stack) const;  // lures it, too; the bare hand is none
  virtual bool CanMateWith(const AnimalEntity& other) const;

  // False for the player who holds its food: it eats one, and is not hurt.
  bool DamageEntity(int damage, Entity* source) override;
  bool TakeItem(uint8_t itemId) override;
  float GetBlockPathWeight(Vector3i cell) const override;
  void OnLivingUpdate() override;
  void Write(NbtCompound& record) const override;
  void Read(const NbtCompound& record) override;

 protected:
  Particles& Hearts();
  void UpdateAiTick() override;

 private:
  void Feed();
  void ShowLove();

  Handle<Particles> _hearts;  // none before it first needs them
};
