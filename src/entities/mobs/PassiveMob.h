// An animal that fights. It is angry while the one that it is after is the player.
#pragma once

#include "entities/mobs/AnimalEntity.h"

class PassiveMob : public AnimalEntity {
 public:
  using AnimalEntity::AnimalEntity;

  bool IsAngry() const;

  void Write(NbtCompound& record) const override;
  void Read(const NbtCompound& record) override;

 private:
  bool RemembersAnger() const;
};
