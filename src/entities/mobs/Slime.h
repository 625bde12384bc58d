// A monster of one of three sizes. When a larger one is killed, two to four of the next smaller size jump out of it.
#pragma once

#include <array>

#include "entities/mobs/EntityMob.h"

class Slime : public EntityMob {
 public:
  static constexpr std::array Sizes{1, 2, 4};

  explicit Slime(const MobKind& kind);  // of a random size

  int Size() const { return _size; }
  // It stays where it stands, and keeps the health that it has.
  void SetSlimeSize(int size);

  int MaxHealth() const override;
  int AttackPoints() const override;
  void Kill() override;
  void Write(NbtCompound& record) const override;
  void Read(const NbtCompound& record) override;
  void OnCreated() override;

 private:
  void Split();
  int SmallerSize() const;

  int _size;
};
