/*
 * Carries a mob from its creation to its fall. UpdateAiTasks runs the tasks of its kind on each
 * tick, while OnFrame advances what must look smooth: turns, delayed hops and the fading red. A
 * blow that needs a turn waits in _victim until Turn reaches its angle. DamageEntity ends in
 * Recoil or in Kill, which starts the routine Die; that raises Killed and then disposes of the
 * mob.
 */
#include "entities/mobs/Mob.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/Audio.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/animation/Clip.h"
#include "engine/animation/Tween.h"
#include "entities/mobs/MobGenerator.h"
#include "entities/models/BodyModel.h"
#include "entities/models/BodyPlan.h"
#include "world/LightComputer.h"

// ---- Coming and going ----

Mob::Mob(const MobKind& kind)
    : MoveSpeed(kind.moveSpeed),
      _kind(kind),
      _idleSounds(Voice(kind, "Idle")),
      _attackSounds(Voice(kind, "Attack")),
      _damagedSounds(Voice(kind, "Hurt")),
      _dieSounds(Voice(kind, "Die")) {
  SetSize(kind.size.width, kind.size.height);
}

// The constructor keeps the returned references, so the lists must outlive every mob. For the id
// "Cow" and "Idle" it looks up "CowIdle".
const Mob::Sounds& Mob::Voice(const MobKind& kind, std::string_view occasion) {
  return SoundClip::FindAll(std::string(kind.Id()).append(occasion));
}

void Mob::Preload(const MobKind& kind) {
  ClipSet::FromAsset(BodyPlan::Get(kind.BodyName()).clipsFile);
  for (const char* occasion : {"Idle", "Attack", "Hurt", "Die"}) Voice(kind, occasion);
}

void Mob::OnCreated() {
  LivingEntity::OnCreated();
  Head = Model().Object().FindBelow("Head");
  _headTurner.SetHead(Head.Get());
  _pathNavigate.CanPassClosedWoodenDoors = _kind.breaksDoors;
  _pathNavigate.CanSwim = _kind.swimsWithoutTask;
  AddTasks();
  for (const MobKind::Task& task : _kind.targetTasks) _targetTasks.AddTask(task.priority, task.make(*this));
  ChooseSkin();
  // Paired with the decrement in OnDestroyed. An override that leaves out one of the two base
  // calls would skew the count that the caps are compared with.
  MobGenerator::IncrementMobsCount(_kind.CreatureType());
}

// Kept apart from the target tasks, which are added once in OnCreated, so that a horse can clear
// these and add them again when its rider gets off.
void Mob::AddTasks() {
  for (const MobKind::Task& task : _kind.tasks) _tasks.AddTask(task.priority, task.make(*this));
}

void Mob::Read(const NbtCompound& record) {
  LivingEntity::Read(record);
  ChooseSkin();
}

// A blow or hop that was still pending must not happen when the mob is enabled again.
void Mob::OnDisabled() {
  _victim = nullptr;
  _hopsAt.reset();
}

void Mob::OnDestroyed() {
  LivingEntity::OnDestroyed();
  MobGenerator::DecrementMobsCount(_kind.CreatureType());
}

// ---- Its looks and its voice ----

BodyModel& Mob::Figure() const {
  // Throws std::bad_cast if the model is not a BodyModel.
  return dynamic_cast<BodyModel&>(Model());
}

int Mob::SkinCount() const {
  return Model().SkinCount();
}

// At random, unless MetaData names a skin that exists.
void Mob::ChooseSkin() {
  if (MetaData < 0 || MetaData >= SkinCount()) MetaData = Random::Int(0, SkinCount());
  ShowSkin();
}

void Mob::ShowSkin() {
  Model().SetSkin(MetaData);
}

float Mob::PlayIdleAnimation() {
  return _kind.idle.empty() ? 0 : Model().PlayAll(Random::GetRandomItem(_kind.idle).GetAnimation());
}

void Mob::PlayIdleSound() {
  PlaySound(Audio::GetRandomSound(_idleSounds));
}

void Mob::PlayAttackSound() {
  PlaySound(Audio::GetRandomSound(_attackSounds));
}

// ---- Ticks ----

void Mob::OnLivingUpdate() {
  LivingEntity::OnLivingUpdate();
  if (_recentlyHit > 0) --_recentlyHit;
}

// The order matters: the cache is emptied so that tasks sense afresh, and targets are chosen
// before the other tasks run. The jump is read last, so a DoJump from any step above counts on
// this same tick, and the exchange makes it last for one tick.
void Mob::UpdateAiTasks() {
  if (IsDead() || !IsActive()) return;
  _senses.ClearSensingCache();
  _targetTasks.OnUpdateTasks();
  _tasks.OnUpdateTasks();
  _pathNavigate.OnUpdateNavigation();
  UpdateAiTick();
  _moveHelper.OnUpdate();
  IsJumping = std::exchange(_wantsToJump, false);
}

bool Mob::IsOnLadder() const {
  // For a climbing kind, any wall that it bumps into is a ladder.
  return _kind.climbsWalls ? IsCollidedHorizontally : LivingEntity::IsOnLadder();
}

void Mob::Jump() {
  LivingEntity::Jump();
  Model().Play("Jump", 1, false);
}

// ---- Frames ----

void Mob::OnFrame() {
  constexpr float kHop = 0.3f;
  if (_isTurning) Turn();
  _headTurner.OnFrame();
  if (_hopsAt && Time::Seconds() >= *_hopsAt) {
    _hopsAt.reset();
    AddVelocity({0, kHop, 0});
  }
  if (_bleedsSince) FadeBlood();
  LivingEntity::OnFrame();
}

// A later call replaces the goal but leaves _victim alone, so the blow then waits for the new
// turn.
void Mob::Rotate(Vector3 euler) {
  _isTurning = true;
  _turnsTo = euler;
}

void Mob::TurnTo(const Entity& other) {
  // The factor drops the difference in height, so the mob turns without tilting up or down.
  Rotate(ToEuler(LookRotation((other.Position() - Position()) * Vector3(1, 0, 1))));
}

void Mob::Turn() {
  constexpr float kDegreesPerSecond = 180;
  // Only the yaw moves in steps, 3.6 degrees in a frame of 0.02 seconds; the other two angles are
  // set at once.
  const float yaw = StepAngle(Rotation().y, _turnsTo.y, kDegreesPerSecond * Time::FrameSeconds());
  SetRotation({_turnsTo.x, yaw, _turnsTo.z});
  _isTurning = yaw != _turnsTo.y;
  if (_isTurning) return;
  // The exchange empties _victim before the blow, so one attack hits once.
  if (LivingEntity* victim = std::exchange(_victim, nullptr).Get()) Hit(*victim);
}

void Mob::StopActing() {
  StopRoutines();
  Model().Stop();
  _isTurning = false;
  _victim = nullptr;
  _hopsAt.reset();
}

// ---- Fighting ----

void Mob::AttackEntityAsMob(LivingEntity& target) {
  using Attack = MobKind::Attack;
  // The first four cases hurt the target at once. Pounce and Strike only start the clip and the
  // turn; Turn calls Hit when it is done, and StopActing or OnDisabled before that cancels the
  // blow.
  switch (_kind.attack) {
    case Attack::None:
    case Attack::Touch:
      target.DamageEntity(AttackPoints(), this);
      return;
    case Attack::Bite:
      Model().Stop();
      Model().Play("Attack");
      [[fallthrough]];
    case Attack::Scorch:
      PlayAttackSound();
      target.DamageEntity(AttackPoints(), this);
      return;
    case Attack::Pounce:
      Model().Stop();
      [[fallthrough]];
    case Attack::Strike:
      Model().Play("Attack");
      TurnTo(target);
      _victim = target;
      return;
  }
}

// The smallest slimes have no attack points.
void Mob::Hit(LivingEntity& target) {
  PlayAttackSound();
  if (AttackPoints() > 0) target.DamageEntity(AttackPoints(), this);
}

// ---- Being hurt ----

bool Mob::DamageEntity(int damage, Entity* source) {
  constexpr int kRecentTicks = 100;
  if (IsDead()) return false;
  SetHealth(Health() - damage);
  VisualizeDamage();
  // Damage without a source, as from a fall, does not count as a hit and so does not open the way
  // to rare loot.
  if (source) _recentlyHit = kRecentTicks;
  if (IsDead()) {
    Kill();
  } else {
    PlaySound(Audio::GetRandomSound(_damagedSounds));
    Recoil(source);
  }
  return true;
}

// Away from who hurt it. From the sun, a fall or a blast it hops, a moment later.
void Mob::Recoil(Entity* source) {
  constexpr float kAway = 0.4f, kUp = 0.3f, kLatestHop = 0.9f;
  if (!source) {
    _hopsAt = Time::Seconds() + static_cast<double>(Random::Float(0, kLatestHop));
    return;
  }
  const bool isEnemy = source != this && source->Type().Is(EntityType::Living);
  // A source that is not living, or is the mob itself, clears the revenge target instead of
  // setting it. The type check is what makes the cast valid.
  SetRevengeTarget(isEnemy ? static_cast<LivingEntity*>(source) : nullptr);
  const Vector3 way = Normalized(Position() - source->Position());
  AddVelocity({way.x * kAway, kUp, way.z * kAway});
}

void Mob::VisualizeDamage() {
  // With 5 of 20 health left the red is 0.75. With 15 left it would be 0.25 and is raised to 0.5,
  // so that a light wound shows too.
  _blood = std::clamp(1 - static_cast<float>(Health()) / static_cast<float>(MaxHealth()), 0.5f, 1.0f);
  _bleedsSince = Time::Seconds();
}

void Mob::FadeBlood() {
  constexpr float kMaxBloodTime = 1;
  constexpr int kFramesBetween = 3;
  constexpr Color kRed{255, 0, 0, 255};
  // The reset below also waits for such a frame, so the last colour set has no red left in it.
  if (Time::FrameCount() % kFramesBetween != 0) return;
  const float past = std::min(static_cast<float>(Time::Seconds() - *_bleedsSince) / kMaxBloodTime, 1.0f);
  const Color usual = LightComputer::LightLevelToColor(Model().GetLight());
  Model().SetColor(Blended(usual, kRed, _blood * (1 - Eased(Easing::QuadOut, past))));
  if (past == 1) _bleedsSince.reset();
}

// ---- Dying ----

// Those that fall listen.
static Event<>& LootIsWanted() {
  // Never deleted, so it is still there while other static objects are destroyed at exit.
  static auto& event = *new Event<>;
  return event;
}

void Mob::LeaveLoot() {
  LootIsWanted().RaiseToAll();
}

void Mob::Kill() {
  LeaveWorld();
  Object().SetActive(true);  // else it would never fall
  // Must come before Die is started, since it ends the mob's routines.
  StopActing();
  PlaySound(Audio::GetRandomSound(_dieSounds));
  Listen(LootIsWanted(), [this] { TellKilled(); });
  Start(Die());
}

Routine Mob::Die() {
  _moveHelper.Stop();
  co_await Seconds(Model().PlayDie());
  // Listeners get a reference to this mob, so they are told before it is disposed of.
  TellKilled();
  Dispose();
}

void Mob::TellKilled() {
  // Both the end of the fall and LeaveLoot lead here; the flag keeps the loot from being given
  // twice.
  if (!std::exchange(_hasToldKilled, true)) Killed().RaiseToAll(*this);
}

std::vector<ItemStack> Mob::GetLoot() const {
  return _kind.loot.Roll(CanDropRareItems());
}

Event<Mob&>& Mob::Killed() {
  static auto& event = *new Event<Mob&>;
  return event;
}

Event<Mob&>& Mob::Harvested() {
  static auto& event = *new Event<Mob&>;
  return event;
}
