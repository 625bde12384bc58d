// The animal that the player can ride. Without a saddle it goes on as it likes, and the player hangs on its body. With
// one it stops thinking and is wherever the player is, who walks for both.
//
//   player.StartRiding(horse);
//   horse.MountTo(player);
#pragma once

#include "entities/mobs/AnimalEntity.h"
#include "entities/mobs/Mount.h"

class Horse : public AnimalEntity, public Mount {
 public:
  using AnimalEntity::AnimalEntity;

  // ---- The saddle ----
  bool IsSaddled() const override { return _isSaddled; }
  void SetHorseSaddled();  // for good
  bool TakeItem(uint8_t itemId) override;

  // ---- Riding ----
  SceneEntity& Body() override { return *this; }
  bool IsBeingRidden() const override { return static_cast<bool>(_rider); }
  bool CanBeSteered() const { return _isSaddled && _rider; }
  void MountTo(LivingEntity& rider) override;
  void DismountRidingEntity() override;

  bool CanBePushed() const override { return !_rider && AnimalEntity::CanBePushed(); }
  bool CanBeCollidedWith() const override { return !_rider && AnimalEntity::CanBeCollidedWith(); }
  void MoveEntityWithHeading(float ahead, float left) override;
  void MapPositionChanged() override;
  void OnFrame() override;

  // ---- These make the rider get off first; while ridden it is never disabled ----
  void Kill() override;
  void Dispose() override;
  void Disable() override;

  int SkinCount() const override;
  std::vector<ItemStack> GetLoot() const override;
  void Write(NbtCompound& record) const override;
  void Read(const NbtCompound& record) override;

 protected:
  void ShowSkin() override;

 private:
  bool IsFoal() const { return Type().Is(MobTypes::Foal); }
  void RestLegs();
  bool IsRiderWaiting() const;

  bool _isSaddled = false;
  Handle<LivingEntity> _rider;
  int _ticksStanding = 0;  // while it is steered
};
