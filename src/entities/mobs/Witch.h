// A monster round which purple sparks fly now and then.
#pragma once

#include "entities/mobs/EntityMob.h"

class Particles;

class Witch : public EntityMob {
 public:
  using EntityMob::EntityMob;
  void OnLivingUpdate() override;

 private:
  Handle<Particles> _purpleMagic;
};
