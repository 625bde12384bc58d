// A monster that walks up to the player, swells, blinks and explodes. Its fuse is the task EntityAICreeperExplosion.
#pragma once

#include "entities/mobs/EntityMob.h"

class Creeper : public EntityMob {
 public:
  using EntityMob::EntityMob;

  void StartSwelling();
  void StopSwelling();  // shrinks back
  // That is its end, but it is not Killed and leaves no loot.
  void Explode();

  void Kill() override;
  void OnLivingUpdate() override;

 private:
  void Swell();
  void Blink();
  void SetWhite(bool isWhite);

  bool _isSwelling = false;
  bool _isChanging = false;  // its size
  bool _isWhite = false;
  double _lastBlinkingTime = 0;
};
