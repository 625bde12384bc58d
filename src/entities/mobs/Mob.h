// A living entity that thinks. Its kind, a row of MobKinds.cpp, gives it tasks; on each tick they choose what it does,
// its PathNavigate leads it there, and its MoveEntityHelper walks.
//
//   Mob& cow = *MobGenerator::ForceSpawnMob(EntityList::GetMobPrototypeById("Cow"), point);
//   cow.DamageEntity(3, &player);                                  // turns red, flies back and remembers who it was
//   Listen(Mob::Killed(), [](Mob& mob) { Drop(mob.GetLoot()); });
//
// One that dies leaves the world at once, falls over, and only then is Killed raised; earlier when the world is saved.
#pragma once

#include <optional>
#include <vector>

#include "entities/LivingEntity.h"
#include "entities/ai/EntityAITasks.h"
#include "entities/ai/EntitySenses.h"
#include "entities/ai/HeadTurner.h"
#include "entities/ai/MoveEntityHelper.h"
#include "entities/ai/PathNavigate.h"
#include "entities/mobs/MobKind.h"

class BodyModel;

class Mob : public LivingEntity {
 public:
  explicit Mob(const MobKind& kind);
  // Reads its body, clips and voice now, which the first one of the kind would else do in the middle of a frame.
  static void Preload(const MobKind& kind);

  // ---- What it is ----
  const MobKind& Kind() const { return _kind; }
  const EntityType& Type() const override { return *_kind.type; }
  std::string_view Id() const override { return _kind.Id(); }
  int MaxHealth() const override { return _kind.health; }
  virtual bool IsChild() const { return false; }
  virtual int SkinCount() const;  // how many it may be born with; MetaData tells which one it has

  // ---- Its AI ----
  EntityAITasks& Tasks() { return _tasks; }
  EntityAITasks& TargetTasks() { return _targetTasks; }  // choose whom it attacks; they run first
  ::PathNavigate& PathNavigate() { return _pathNavigate; }
  MoveEntityHelper& MoveHelper() { return _moveHelper; }
  EntitySenses& Senses() { return _senses; }
  // How much it likes to walk to that cell of the map.
  virtual float GetBlockPathWeight(Vector3i /*cell*/) const { return 0; }

  // ---- Its body ----
  float MoveSpeed;
  float SpeedModifier = 1;  // of its walk animation
  // Turns it in the next frames, by half a circle a second.
  void Rotate(Vector3 euler);
  void TurnTo(const Entity& other);
  bool IsTurning() const { return _isTurning; }
  ::HeadTurner& HeadTurner() { return _headTurner; }
  // Plays one of its idle animations, chosen at random, and returns its seconds.
  float PlayIdleAnimation();
  void PlayIdleSound();
  void PlayAttackSound();
  // On this tick: a hop on land, a stroke in the water.
  void DoJump() { _wantsToJump = true; }
  virtual ClipNames EatAnimation() const { return _kind.eat.GetAnimation(); }  // the grass goes with the clip "EatEnd"
  virtual void EatGrassBonus() {}                                              // it has eaten some

  // ---- Fighting ----
  LivingEntity* AttackTarget() const { return _attackTarget.Get(); }
  void SetAttackTarget(LivingEntity* target) { _attackTarget = target; }
  virtual int AttackPoints() const { return _kind.attackPoints; }
  void AttackEntityAsMob(LivingEntity& target);  // in the way of its kind

  // ---- Being hurt, and dying ----
  bool DamageEntity(int damage, Entity* source) override;
  void VisualizeDamage();  // red, the more so the less health it has; fades in a second
  virtual void Kill();
  bool CanDropRareItems() const { return _recentlyHit > 0; }          // somebody hit it in its last 100 ticks
  virtual std::vector<ItemStack> GetLoot() const;                     // drawn anew each time
  virtual std::vector<ItemStack> GetResources() const { return {}; }  // what it gives while it lives
  static Event<Mob&>& Killed();                                       // it has fallen; its loot is due
  static void LeaveLoot();                                            // raises that now for all that still fall
  static Event<Mob&>& Harvested();                                    // its resources were taken

  bool IsAfraidOfSunlight() const override { return _kind.burnsInSunlight; }
  int SafeFallingBlockCount() const override { return _kind.safeFall; }
  bool IsOnLadder() const override;
  void Jump() override;
  void OnLivingUpdate() override;
  void Read(const NbtCompound& record) override;
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 protected:
  BodyModel& Figure() const;  // its model, with layers to show and hide
  virtual void ShowSkin();
  void AddTasks();    // those of its kind, but for the ones that choose targets
  void StopActing();  // ends its clips, its turn, and the blow, hop or routine that it has begun
  void UpdateAiTasks() override;
  virtual void UpdateAiTick() {}  // on each tick that it thinks

 private:
  using Sounds = std::vector<const SoundClip*>;
  static const Sounds& Voice(const MobKind& kind, std::string_view occasion);
  void ChooseSkin();
  void Turn();
  void Hit(LivingEntity& target);
  void Recoil(Entity* source);
  void FadeBlood();
  Routine Die();
  void TellKilled();

  const MobKind& _kind;
  const Sounds &_idleSounds, &_attackSounds, &_damagedSounds, &_dieSounds;

  EntityAITasks _tasks, _targetTasks;
  ::PathNavigate _pathNavigate{*this};
  MoveEntityHelper _moveHelper{*this};
  EntitySenses _senses{*this};
  ::HeadTurner _headTurner;
  bool _wantsToJump = false;
  bool _isTurning = false;
  Vector3 _turnsTo{0};

  Handle<LivingEntity> _attackTarget;
  Handle<LivingEntity> _victim;  // is hit when the turn ends
  int _recentlyHit = 0;          // ticks
  bool _hasToldKilled = false;
  // In seconds of frame time.
  std::optional<double> _hopsAt, _bleedsSince;
  float _blood = 0;  // how red it was then, up to 1
};
