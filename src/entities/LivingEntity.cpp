/*
 * Gives entities health and carries them through each tick. OnEntityUpdate leads to
 * OnLivingUpdate, which lets the entity think, turns the wish to jump into upward motion, moves it
 * by swimming or walking, and then lets it push its neighbours and suffer from the sun. The steps
 * share Motion: steering, jumps and pushes add to it, MoveEntity uses it up against the world, and
 * drag and gravity afterwards shape what is left for the next tick.
 */
#include "entities/LivingEntity.h"

#include <algorithm>
#include <cmath>

#include "core/Nbt.h"
#include "core/TimeController.h"
#include "core/settings/Globals.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Errors.h"
#include "entities/models/ModelBase.h"
#include "world/Block.h"
#include "world/LightComputer.h"
#include "world/Map.h"

void LivingEntity::OnCreated() {
  SceneEntity::OnCreated();
  if (MaxHealth() <= 0) throw ArgumentError("MaxHealth", "Incorrect start health! " + std::to_string(MaxHealth()));
  // Set directly, so HealthsChanged says nothing about the first value.
  _health = MaxHealth();
  StepHeight = 1;
}

// ---- Health ----

void LivingEntity::SetHealth(int health) {
  health = std::min(health, MaxHealth());
  if (health == _health) return;
  HealthsChanged.Raise(health);
  _health = health;
}

void LivingEntity::SetRevengeTarget(LivingEntity* target) {
  constexpr int kTicksOfRevenge = 100;
  _revengeTarget = target;
  _revengeTimer = target ? kTicksOfRevenge : 0;
}

void LivingEntity::Fall(float distance) {
  // Rounded up: with 3 safe blocks, a fall of 3 does no harm, 3.2 costs 1 and 5.5 costs 3.
  const int damage = static_cast<int>(std::ceil(distance - static_cast<float>(SafeFallingBlockCount())));
  if (Globals::IsSurvival() && damage > 0) DamageEntity(damage, nullptr);
}

void LivingEntity::SufferFromSun() {
  constexpr int kTicksBetween = 20;
  if (!IsAfraidOfSunlight() || !Globals::IsSurvival() || Model().GetLight() != LightComputer::MAX_LIGHT) return;
  const int64_t now = TimeController::Instance()->Ticks();
  // More than 20 ticks must have passed: after damage at tick 100, tick 120 is still spared and
  // 121 hurts.
  if (now - _lastSunLightDamage <= kTicksBetween) return;
  _lastSunLightDamage = now;
  DamageEntity(1, nullptr);
}

void LivingEntity::PlaySound(const SoundClip* clip) {
  if (!OptionsStorage::IsSoundEnabled() || IsAttackOnPlayerDisabled || !clip || _voice.IsPlaying()) return;
  _voice.SetVolume(OptionsStorage::SoundVolume());
  _voice.SetPosition(Position());
  _voice.Play(clip);
}

// ---- Ticks ----

void LivingEntity::OnEntityUpdate() {
  SceneEntity::OnEntityUpdate();
  OnLivingUpdate();
}

void LivingEntity::OnLivingUpdate() {
  constexpr float kStandingStill = 0.005f, kSwimmingUp = 0.04f;
  constexpr int kTicksBetweenJumps = 10;

  if (_jumpTicks > 0) --_jumpTicks;
  for (int axis = 0; axis < 3; ++axis) {
    // Drag alone only shrinks motion by a factor and would never bring it to rest.
    if (std::abs(Motion[axis]) < kStandingStill) Motion[axis] = 0;
  }
  // Before the jump and the walk, so that what it decides counts in this same tick.
  if (!Globals::IsMultiplayerMode) UpdateAiTasks();

  if (!IsJumping) {
    // Letting go ends the pause, so a new wish to jump is met at once on the ground. Held down, it
    // repeats every 10 ticks at the soonest.
    _jumpTicks = 0;
  } else if (IsInWater || HandleLavaMovement()) {
    // Added on each tick, which outdoes the 0.02 that Swim takes away.
    Motion.y += kSwimmingUp;
  } else if (!IsGravity || (IsGrounded && _jumpTicks == 0)) {
    Jump();
    _jumpTicks = kTicksBetweenJumps;
  }
  if (IsGravity) IsMoveDown = false;
  // After the jump, so when a flying entity is told both, sinking wins.
  if (IsMoveDown) Motion.y = -kJumpSpeed * MaxWalkSpeedMultiplier;
  if (IsDead()) return;

  if (const LivingEntity* enemy = _revengeTarget.Get()) {
    // The timer starts at 100 and loses 1 a tick; the tick that finds it at 0 forgets the enemy.
    if (enemy->IsDead() || _revengeTimer <= 0) {
      SetRevengeTarget(nullptr);
    } else {
      --_revengeTimer;
    }
  }
  MoveEntityWithHeading(MoveStrafing, MoveForward);
  Collide();
  SufferFromSun();
}

void LivingEntity::SetStrafingAndForward(float ahead, float left) {
  MoveStrafing = ahead;
  MoveForward = left;
}

void LivingEntity::Jump() {
  Motion.y = kJumpSpeed * MaxWalkSpeedMultiplier;
}

// ---- Moving ----

void LivingEntity::MoveEntityWithHeading(float ahead, float left) {
  constexpr float kWaterDrag = 0.8f, kLavaDrag = 0.5f;
  // Without gravity, water and lava are ignored: a flying entity goes through them as through air.
  if (IsGravity && IsInWater) {
    Swim(ahead, left, kWaterDrag);
  } else if (IsGravity && HandleLavaMovement()) {
    Swim(ahead, left, kLavaDrag);
  } else {
    Walk(ahead, left);
  }
}

void LivingEntity::Swim(float ahead, float left, float drag) {
  constexpr float kPush = 0.02f, kSinking = 0.02f, kOntoBank = 0.3f, kBankHeight = 0.6f;
  MoveFlying(ahead, left, kPush);
  MoveEntity(Motion);
  Motion *= drag;
  // With the drag, sinking settles where both balance: at 0.1 blocks a tick in water and 0.04 in
  // lava.
  Motion.y -= kSinking;
  if (IsCollidedHorizontally && IsOffsetPositionInLiquid(Motion + Vector3(0, kBankHeight, 0))) Motion.y = kOntoBank;
}

void LivingEntity::Walk(float ahead, float left) {
  constexpr float kGravity = 0.08f, kAirDrag = 0.98f;
  constexpr float kLadderSpeed = 0.15f, kClimbingSpeed = 0.2f;
  constexpr float kUsualFriction = 0.16277136f;  // the cube of 0.546, that of most blocks

  const float grip = Friction();
  // On most blocks the quotient is 1, which leaves the plain LandMovementFactor. With a
  // slipperiness of 0.98 the grip is 0.8918 and 0.1 shrinks to about 0.023: ice is slow to start
  // on and slow to stop on.
  const float strength = IsGrounded ? kUsualFriction / (grip * grip * grip) * LandMovementFactor() : JumpMovementFactor;
  MoveFlying(ahead, left, strength);
  float friction = Friction();

  if (IsOnLadder()) {
    Motion.x = std::clamp(Motion.x, -kLadderSpeed, kLadderSpeed);
    Motion.z = std::clamp(Motion.z, -kLadderSpeed, kLadderSpeed);
    Motion.y = std::max(Motion.y, -kLadderSpeed);
    if (IsSneaking) Motion.y = std::max(Motion.y, 0.0f);
    // Whoever reaches a ladder while falling lands without harm.
    FallDistance = 0;
  }
  MoveEntity(Motion);
  // Set after the move, for the next tick; gravity and drag below leave (0.2 - 0.08) * 0.98, or
  // about 0.118.
  if (IsCollidedHorizontally && IsOnLadder()) Motion.y = kClimbingSpeed;

  if (IsGravity) Motion.y -= kGravity;
  // Flying stops dead once nobody steers.
  if (!IsGravity && NearlyEqual(ahead, 0) && NearlyEqual(left, 0)) friction = 0;
  // With gravity, a long fall nears 3.92 blocks a tick, where drag takes as much as gravity adds.
  Motion *= Vector3(friction, IsGravity ? kAirDrag : friction, friction);
}

// How much of its speed it keeps.
float LivingEntity::Friction() const {
  constexpr float kAir = 0.91f;
  return IsGrounded ? GroundSlipperiness() * kAir : kAir;
}

bool LivingEntity::IsOnLadder() const {
  const Block* block = Map::Instance()->GetBlock(Position3i());
  return block && block->Shape() == Shape::Ladder;
}

// ---- Pushing others ----

void LivingEntity::Collide() {
  // One list for all living entities. Nothing in the loop may lead to another Collide, which would
  // change the list under it.
  static std::vector<Entity*> neighbours;
  Map::Instance()->GetEntitiesWithinAABBExcludingEntity(*this, BoundingBox.Expand(0.2f, 0, 0.2f), neighbours);
  for (Entity* neighbour : neighbours) {
    SceneEntity& other = Of(*neighbour);
    if (other.CanBePushed()) other.ApplyEntityCollision(*this);
  }
}

void LivingEntity::ApplyEntityCollision(Entity& other) {
  constexpr float kPush = 0.05f;
  const Vector3 way = other.Position() - Position();
  const float distance = std::max(std::abs(way.x), std::abs(way.z));
  // Also keeps the division below away from 0 when both stand in the same spot.
  if (distance < 0.01f) return;
  const float root = std::sqrt(distance);
  // Along one axis, a distance of 0.25 gives a push of 0.025; from 1 block on it stays at 0.05.
  // Both get the same push in opposite directions.
  const Vector3 push = Vector3(way.x, 0, way.z) * (std::min(1 / root, 1.0f) / root * kPush);
  Motion -= push;
  other.Motion += push;
}

// ---- Records ----

void LivingEntity::Write(NbtCompound& record) const {
  SceneEntity::Write(record);
  record.Add<int16_t>("Health", static_cast<int16_t>(_health));
}

void LivingEntity::Read(const NbtCompound& record) {
  SceneEntity::Read(record);
  // A record without the entry counts as full health; SetHealth cuts down one above the maximum.
  const int health = record.Number<int16_t>("Health", static_cast<int16_t>(MaxHealth()));
  if (health <= 0) throw IoError("It was dead");
  SetHealth(health);
}
