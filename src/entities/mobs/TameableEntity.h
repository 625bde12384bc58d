// An animal that the player can win over with what its kind likes. From then on it wears the last of its skins, and a
// collar if its body has one; it follows and defends its owner, breeds, and sits down or stands up at a tap.
#pragma once

#include "entities/mobs/PassiveMob.h"

class TameableEntity : public PassiveMob {
 public:
  using PassiveMob::PassiveMob;
  static bool IsPet(const Entity& entity);  // one of these, and tamed

  // ---- Taming ----
  // Takes one of the things in the player's hand, and gives in 29 times in 99. One that is angry does neither.
  void TryToTame(LivingEntity& owner);
  void Tame(LivingEntity& owner);  // always succeeds, and takes no item
  bool IsTamed() const { return MobOwner(); }
  LivingEntity* MobOwner() const { return _owner.Get(); }
  bool ShouldAttackEntity(const LivingEntity& target) const;  // for its owner

  // ---- Sitting ----
  void SetSit(bool isOrdered);
  bool IsOrderedToSit() const { return _isOrderedToSit; }
  bool IsSitting = false;  // whether it sits now; EntityAISit sets it

  int SkinCount() const override;
  bool CanMateWith(const AnimalEntity& other) const override;
  // Only a sword lets the player hurt a pet.
  bool DamageEntity(int damage, Entity* source) override;
  void Write(NbtCompound& record) const override;
  void Read(const NbtCompound& record) override;

 protected:
  void ShowSkin() override;
  void HandOn(AgeableEntity& heir) override;

 private:
  bool AnswerTap(LivingEntity& player);

  Handle<LivingEntity> _owner;
  bool _isOrderedToSit = false;
};

// A task that a pet no longer has.
template <typename Task>
class WhileWild : public Task {
 public:
  template <typename... Arguments>
  explicit WhileWild(TameableEntity& animal, Arguments... arguments) : Task(animal, arguments...), _animal(animal) {}
  bool ShouldExecute() override { return !_animal.IsTamed() && Task::ShouldExecute(); }
  bool ContinueExecuting() override { return !_animal.IsTamed() && Task::ContinueExecuting(); }

 private:
  TameableEntity& _animal;
};
