#include "entities/ai/SocialTasks.h"

#include <cstdlib>
#include <limits>
#include <string_view>

#include "core/log/SLogger.h"
#include "core/maths/MathUtils.h"
#include "engine/Random.h"
#include "entities/PlayersHand.h"
#include "entities/ai/Surroundings.h"
#include "entities/mobs/TameableEntity.h"
#include "entities/models/ModelBase.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"

using Surroundings::IsAlive;

namespace {

// Distances are squared.
constexpr float kTogether = 3 * 3, kOwnerIsFar = 12 * 12;
constexpr int kTicksBetweenWalks = 10;

template <typename Condition>
AnimalEntity* FindNearestAnimal(const AnimalEntity& animal, Vector3 reach, Condition suits) {
  AnimalEntity* nearest = nullptr;
  float distance = std::numeric_limits<float>::max();
  for (Entity* entity : Surroundings::Of(animal, MobTypes::Animal, reach)) {
    auto& other = static_cast<AnimalEntity&>(*entity);
    if (!suits(other) || animal.GetDistanceSqrToEntity(other) >= distance) continue;
    nearest = &other;
    distance = animal.GetDistanceSqrToEntity(other);
  }
  return nearest;
}

// Squared; without a player, farther than anything.
float DistanceToPlayer(const Mob& mob) {
  const LivingEntity* player = LivingEntity::LocalPlayer.Get();
  return player ? mob.GetDistanceSqrToEntity(*player) : std::numeric_limits<float>::max();
}

}  // namespace

// ---- Following a parent ----

bool EntityAiFollowParent::ShouldExecute() {
  if (!_young.IsChild()) return false;
  _parent = FindNearestAnimal(_young, {8, 4, 8}, [](const AnimalEntity& other) { return other.GrowingAge >= 0; });
  return _parent && _young.GetDistanceSqrToEntity(*_parent) >= kTogether;
}

bool EntityAiFollowParent::ContinueExecuting() {
  constexpr float kLost = 16 * 16;
  if (!IsAlive(_parent.Get())) return false;
  const float distance = _young.GetDistanceSqrToEntity(*_parent);
  return distance >= kTogether && distance <= kLost;
}

void EntityAiFollowParent::UpdateTask() {
  if (--_ticksToRenew > 0 || !_parent) return;
  _ticksToRenew = kTicksBetweenWalks;
  _young.PathNavigate().TryMoveToEntityLiving(*_parent, _speed);
}

// ---- Following the owner ----

bool EntityAIFollowOwner::ShouldExecute() {
  return _pet.IsTamed() && !_pet.IsSitting && _pet.GetDistanceSqrToEntity(*_pet.MobOwner()) >= _setsOffAt * _setsOffAt;
}

bool EntityAIFollowOwner::ContinueExecuting() {
  return _pet.IsTamed() && !_pet.IsSitting && _pet.GetDistanceSqrToEntity(*_pet.MobOwner()) > _stopsAt * _stopsAt;
}

void EntityAIFollowOwner::UpdateTask() {
  if (_pet.IsSitting || _ticksToRenew-- > 0) return;
  _ticksToRenew = kTicksBetweenWalks;
  _pet.PathNavigate().TryMoveToEntityLiving(*_pet.MobOwner(), _pet.MoveSpeed);
  if (_pet.GetDistanceSqrToEntity(*_pet.MobOwner()) > kOwnerIsFar) Teleport();
}

// Onto the first place two blocks from the owner where it fits; without one it waits.
void EntityAIFollowOwner::Teleport() {
  constexpr int kAway = 2;
  const Map& map = *Map::Instance();
  Vector3i feet = _pet.MobOwner()->Position3i();
  feet.y = MathUtils::RoundToInt(_pet.MobOwner()->BoundingBox.MinY);
  for (int x = -kAway; x <= kAway; ++x) {
    for (int z = -kAway; z <= kAway; ++z) {
      if (std::abs(x) < kAway && std::abs(z) < kAway) continue;
      const Vector3i cell = feet + Vector3i(x, 0, z);
      AABB body = _pet.BoxAt(Vector3i::Map2ScenePosition(cell));
      if (map.GetBlockData(cell + Vector3i::Down).IsAir() || !map.MakeRoom(body)) continue;
      _pet.PathNavigate().ClearPathEntity();
      _pet.FallDistance = 0;
      return _pet.SetPosition(body.Feet());
    }
  }
}

// ---- Sitting ----

bool EntityAISit::ShouldExecute() {
  if (!_pet.IsTamed() || _pet.IsInWater || !_pet.IsGrounded) return false;
  const LivingEntity& owner = *_pet.MobOwner();
  const bool isNeeded = owner.RevengeTarget() && _pet.GetDistanceSqrToEntity(owner) < kOwnerIsFar;
  return _pet.IsOrderedToSit() && !isNeeded;
}

void EntityAISit::StartExecuting() {
  _pet.PathNavigate().ClearPathEntity();
  _pet.IsSitting = true;
  _pet.Model().Play("Sitting");
}

void EntityAISit::ResetTask() {
  _pet.IsSitting = false;
  _pet.Model().Stop();
  _pet.PlayIdleAnimation();
}

// ---- Lured ----

bool EntityAiTempt::ShouldExecute() {
  constexpr float kSmellsIt = 10 * 10;
  if (_delayTemptCounter > 0) {
    --_delayTemptCounter;
    return false;
  }
  return DistanceToPlayer(_animal) <= kSmellsIt && _animal.IsBreedingItem(PlayersHand::Stack());
}

void EntityAiTempt::StartExecuting() {
  _playerWas = LivingEntity::LocalPlayer->Position();
}

bool EntityAiTempt::ContinueExecuting() {
  constexpr float kWary = 6 * 6, kStandingStill = 0.1f * 0.1f;
  if (!ShouldExecute()) return false;
  if (_nerves == Nerves::Calm) return true;
  const LivingEntity& player = *LivingEntity::LocalPlayer;
  if (DistanceToPlayer(_animal) >= kWary) _playerWas = player.Position();
  return player.GetDistanceSqr(_playerWas) <= kStandingStill;
}

void EntityAiTempt::UpdateTask() {
  constexpr float kNearEnough = 2.5f * 2.5f;
  if (DistanceToPlayer(_animal) < kNearEnough) return _animal.PathNavigate().ClearPathEntity();
  _animal.PathNavigate().TryMoveToEntityLiving(*LivingEntity::LocalPlayer, _speed);
}

void EntityAiTempt::ResetTask() {
  _animal.PathNavigate().ClearPathEntity();
  _delayTemptCounter = 100;
}

// ---- Begging ----

bool EntityAIBeg::ShouldExecute() {
  if (DistanceToPlayer(_mob) > _distance * _distance) return false;
  const ItemStack* held = PlayersHand::Stack();
  return held && held->ItemId() == BlockSet::BoneItem;
}

void EntityAIBeg::StartExecuting() {
  _ticks = Random::Int(40, 80);
}

// ---- Mating ----

namespace {

constexpr int kTicksOfCourting = 60;

}  // namespace

bool EntityAiMate::ShouldExecute() {
  if (!_animal.IsInLove()) return false;
  _mate = FindNearestAnimal(_animal, Vector3(8), [&](const AnimalEntity& other) { return _animal.CanMateWith(other); });
  return static_cast<bool>(_mate);
}

bool EntityAiMate::ContinueExecuting() {
  return IsAlive(_mate.Get()) && _mate->IsInLove() && _spawnBabyDelay < kTicksOfCourting;
}

void EntityAiMate::UpdateTask() {
  _animal.PathNavigate().TryMoveToEntityLiving(*_mate, _speed);
  if (++_spawnBabyDelay == kTicksOfCourting && _animal.GetDistanceSqrToEntity(*_mate) < kTogether) SpawnBaby();
}

void EntityAiMate::SpawnBaby() {
  constexpr int kTicksOfRest = 6000;
  AgeableEntity* baby = _animal.CreateChild();
  if (!baby) return;
  baby->GrowingAge = AgeableEntity::kNewborn;
  for (AnimalEntity* parent : {&_animal, _mate.Get()}) {
    parent->GrowingAge = kTicksOfRest;
    parent->ResetInLove();
  }
}

void EntityAiMate::ResetTask() {
  _animal.PathNavigate().ClearPathEntity();
  _spawnBabyDelay = 0;
}

// ---- Grazing ----

namespace {

bool HasTallGrass(Vector3i cell) {
  return Map::Instance()->GetBlockData(cell).Id() == BlockSet::GRASS_ID;
}

bool IsOnLawn(Vector3i cell) {
  return Map::Instance()->GetBlockData(cell + Vector3i::Down).Id() == BlockSet::DIRT_WITH_GRASS_ID;
}

// Whether there was anything left to eat.
bool TearOffGrass(Vector3i cell) {
  Map& map = *Map::Instance();
  if (HasTallGrass(cell)) return map.RemoveBlock(cell);
  return IsOnLawn(cell) &&
         map.SetBlockAndRecompute(BlockData(BlockSet::DIRT_ID, 0, 1, 1), cell + Vector3i::Down, Announce::Yes);
}

}  // namespace

bool EntityAiEatGrass::ShouldExecute() {
  if (Random::Int(0, _mob.IsChild() ? 50 : 500) != 0) return false;
  const Vector3i cell = Vector3i::Scene2MapPosition(_mob.Position());
  return HasTallGrass(cell) || IsOnLawn(cell);
}

void EntityAiEatGrass::StartExecuting() {
  SLogger::Log(LogComponents::Mobs, [&] { return "start ai grass task : " + _mob.Object().Name(); });
  _mob.PathNavigate().ClearPathEntity();
  _eating = _mob.Start(Eat(_mob));
}

Routine EntityAiEatGrass::Eat(Mob& mob) {
  const ClipNames clips = mob.EatAnimation();
  for (std::string_view clip : clips) {
    if (clip == "EatEnd" && TearOffGrass(mob.Position3i())) mob.EatGrassBonus();
    if (mob.Object().IsDestroyed()) co_return;  // that was the bite that made it an adult
    co_await Seconds(mob.Model().Play(clip));
  }
}

bool EntityAiEatGrass::ContinueExecuting() {
  return _eating.IsRunning() && _mob.PathNavigate().NoPath();
}

void EntityAiEatGrass::ResetTask() {
  SLogger::Log(LogComponents::Mobs, [&] { return "stop ai grass task : " + _mob.Object().Name(); });
  _eating.Stop();
  _mob.Model().Stop();
}
