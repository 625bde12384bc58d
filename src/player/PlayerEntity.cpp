/*
 * Runs the body from tick to tick: in survival games OnLivingUpdate lets UpdateFoodAndLives settle
 * hunger, potions and death, then it handles touching what is near. Digging, jumping, walking and
 * wounds add exhaustion, which is turned into lost saturation or food, and an empty stomach costs
 * health. RestoreBody creates the inventory and must run before anything that reads it. Die takes
 * the body out of the ticks, and Resurrect brings it back.
 */
#include "player/PlayerEntity.h"

#include <algorithm>

#include "core/TimeController.h"
#include "core/log/SLogger.h"
#include "core/settings/Globals.h"
#include "entities/mobs/Mob.h"
#include "world/Map.h"
#include "world/items/Item.h"

namespace {

// An exhaustion of 4 costs one point of saturation or food: that is 20 jumps, 160 blocks dug or
// 400 walked.
constexpr float kJumpExhaustion = 0.2f, kDiggingExhaustion = 0.025f, kDamageExhaustion = 0.3f;
constexpr float kWalkExhaustion = 0.01f;  // for each block

int64_t Now() {
  return TimeController::Instance()->Ticks();
}

}  // namespace

void PlayerEntity::OnCreated() {
  LivingEntity::OnCreated();
  StartNewLife();
}

// OnCreated calls this before there is an inventory, so it must not touch one. Without the reset
// of FallDistance, a fall begun in the old life would count in the new one.
void PlayerEntity::StartNewLife() {
  SetHealth(MaxHealthPoint);
  SetFoodLevel(MaxFoodLevel);
  _foodTickTimer = 0;
  _foodSaturationLevel = InitialFoodSaturationLevel;
  _foodExhaustionLevel = 0;
  FallDistance = 0;
}

// ---- Its state ----

void PlayerEntity::RestoreBody(const PlayerState& state) {
  if (Globals::IsSurvival()) {
    _inventory = std::make_unique<InventorySurvival>(*this, state);
  } else {
    _inventory = std::make_unique<InventoryCreative>(*this);
  }
  SpawnWorldPosition = state.spawnWorldPosition;
  SpawnBedPosition = state.spawnBedPosition;
  SetHealth(state.health);
  SetFoodLevel(state.foodLevel);
  _foodSaturationLevel = state.foodSaturationLevel;
  _foodExhaustionLevel = state.foodExhaustionLevel;
  _foodTickTimer = state.foodTimer;
  _activePotions = state.activeEffects;
}

void PlayerEntity::StoreBody(PlayerState& state) const {
  state.spawnWorldPosition = SpawnWorldPosition;
  state.spawnBedPosition = SpawnBedPosition;
  state.health = Health();
  state.foodLevel = static_cast<int16_t>(_foodLevel);
  state.foodSaturationLevel = _foodSaturationLevel;
  state.foodExhaustionLevel = _foodExhaustionLevel;
  state.foodTimer = _foodTickTimer;
  state.activeEffects = _activePotions;
  _inventory->Store(state);
  state.currentItem = _inventory->CurrentItemIndex();
}

// ---- Hunger ----

void PlayerEntity::SetFoodLevel(int level) {
  if (level == _foodLevel) return;
  _foodLevel = level;
  FoodLevelChanged.Raise(level);
}

bool PlayerEntity::IsFoodInHand() const {
  const SharedStack held = _inventory->CurrentItem();
  const Item* item = held ? held->GetItem() : nullptr;
  return item && item->IsFood();
}

void PlayerEntity::Eat() {
  if (SharedStack held = _inventory->CurrentItem()) held->OnFoodEaten(*this);
}

// One tick. Work costs saturation first, then food; a full body heals, an empty one starves.
void PlayerEntity::UpdateFoodAndLives() {
  constexpr float kExhaustionForPoint = 4;
  constexpr int kHealingFrom = 17, kStarvingFromHealth = 2, kTicksForPoint = 80;
  // DamageEntity only lowers health; that it has run out is noticed here, on a tick.
  if (IsDead()) {
    SetHealth(0);
    RemoveAllPotionEffects();
    return Die();
  }
  UpdatePotionEffects();

  // With exhaustion 9.5, 2 points are due and 1.5 is kept. If saturation is 1, it drops to 0 and
  // the other point is forgiven: food pays only when saturation was already empty.
  const float exhaustion = _foodExhaustionLevel + _walkedDistance * kWalkExhaustion;
  _walkedDistance = 0;
  const int points = static_cast<int>(exhaustion / kExhaustionForPoint);
  _foodExhaustionLevel = exhaustion - static_cast<float>(points) * kExhaustionForPoint;
  if (points > 0 && _foodSaturationLevel > 0) {
    _foodSaturationLevel = std::max(_foodSaturationLevel - static_cast<float>(points), 0.0f);
  } else {
    SetFoodLevel(std::max(_foodLevel - points, 0));
  }

  // Starving stops at 1 health, healing at 20. The timer moves only while one of the two holds and
  // otherwise keeps its count, so a point takes 80 such ticks.
  const bool starves = _foodLevel <= 0 && Health() >= kStarvingFromHealth;
  const bool heals = _foodLevel >= kHealingFrom && Health() > 0 && Health() < MaxHealthPoint;
  if (starves || heals) ++_foodTickTimer;
  if (_foodTickTimer < kTicksForPoint) return;
  _foodTickTimer = 0;
  if (starves) DamageEntity(1, nullptr);
  if (_foodLevel >= kHealingFrom) SetHealth(Health() + 1);
}

// ---- Effects ----

void PlayerEntity::AddPotionEffect(const PotionEffect& effect) {
  const Potion* potion = Potion::GetPotion(effect.potionId);
  if (!potion) return;
  const auto active = std::find_if(_activePotions.begin(), _activePotions.end(),
                                   [&](const PotionEffect& other) { return other.potionId == effect.potionId; });
  // A second dose of the same id is merged into the entry that is there, yet the events below are
  // raised again.
  if (active == _activePotions.end()) {
    _activePotions.push_back(effect);
  } else {
    active->Combine(effect);
  }
  TellPotionState(effect.potionId, true);
  NotifyAddPotionEffect.Raise(*potion);
}

void PlayerEntity::TellPotionState(uint8_t potionId, bool isActive) {
  if (potionId == Potion::Hunger) NotifyHungerStateChanged.Raise(isActive);
  if (potionId == Potion::Poison) NotifyPoisonStateChanged.Raise(isActive);
}

template <typename Condition>
void PlayerEntity::RemovePotionEffects(Condition isOver) {
  // The condition runs exactly once for each effect, because the one from UpdatePotionEffects also
  // advances it. Erasing waits for the second loop, since it would upset the iterators of the
  // first.
  std::vector<uint8_t> ended;
  for (PotionEffect& effect : _activePotions) {
    if (isOver(effect)) ended.push_back(effect.potionId);
  }
  for (uint8_t id : ended) {
    TellPotionState(id, false);
    std::erase_if(_activePotions, [&](const PotionEffect& effect) { return effect.potionId == id; });
    if (_activePotions.empty()) NotifyRemovePotionEffect.Raise();
  }
}

void PlayerEntity::UpdatePotionEffects() {
  RemovePotionEffects([this](PotionEffect& effect) { return !effect.OnUpdate(*this); });
}

void PlayerEntity::RemoveAllPotionEffects() {
  RemovePotionEffects([](const PotionEffect&) { return true; });
}

void PlayerEntity::CurePotionEffects(const ItemStack& cure) {
  // The condition ignores the effect, so a cure ends all of them or none.
  RemovePotionEffects([&](const PotionEffect&) { return PotionEffect::IsCurativeItem(cure); });
}

// ---- Work, fights and falls ----

void PlayerEntity::OnBlockDestroyed(uint8_t id) {
  AddFoodExhaustion(kDiggingExhaustion);
  const SharedStack tool = _inventory->CurrentItem();
  if (!tool) return;
  tool->OnBlockDestroyed(id);
  _inventory->CheckInventoryItems();
}

bool PlayerEntity::IsImmortal() const {
  constexpr int kImmortalTicks = 100;
  // Resurrected at tick 5000, the body is immune up to and including 5100. Only Resurrect sets the
  // start.
  return Now() - _immortalStartTime <= kImmortalTicks;
}

bool PlayerEntity::DamageEntity(int damage, Entity* source) {
  if (IsImmortal()) return true;
  // Raised for each blow that gets past the immunity, even if armour then absorbs it all.
  Hurt.Raise();
  if (source) {
    StandOff(*source);
    if (source->Type().Is(EntityType::Living)) SetRevengeTarget(static_cast<LivingEntity*>(source));
  }
  SetHealth(Health() - ApplyArmorCalculations(damage));
  AddFoodExhaustion(kDamageExhaustion);
  SLogger::Log(LogComponents::Player, "Player get " + std::to_string(damage) + " damage");
  return true;
}

void PlayerEntity::StandOff(const Entity& source) {
  constexpr float kAway = 0.4f, kUp = 0.3f;
  NotifyPlayerDamaged.Raise();
  const Vector3 way = Normalized(Position() - source.Position());
  AddVelocity({way.x * kAway, kUp, way.z * kAway});
}

// What armour leaves of a blow. Parts of a point wait for the next one.
int PlayerEntity::ApplyArmorCalculations(int damage) {
  constexpr int kMaxArmorValue = 25;
  // Armour is valued before it takes wear, so this blow meets its full value. With armour 15 and
  // damage 4 the total is 40: 1 point lost, 15 carried over. The same again gives 55: 2 points
  // lost, 5 carried over.
  const int armor = _inventory->TotalArmorValue();
  _inventory->DamageArmor(damage);
  const int total = _carryoverDamage + (kMaxArmorValue - armor) * damage;
  _carryoverDamage = total % kMaxArmorValue;
  return total / kMaxArmorValue;
}

void PlayerEntity::Fall(float distance) {
  if (IsGravity) LivingEntity::Fall(distance);
}

// ---- Death ----

void PlayerEntity::Die() {
  // Out of the ticks, so that UpdateFoodAndLives does not find the body dead again and raise
  // DieAction each time.
  SetTakesPart(false);
  Motion = Vector3(0);
  if (OwnerChunk()) OwnerChunk()->WasChanged = true;
  DieAction.Raise();
}

void PlayerEntity::Resurrect() {
  StartNewLife();
  _immortalStartTime = Now();
  SetTakesPart(true);
}

void PlayerEntity::StayDead() {
  SetHealth(0);
  SetTakesPart(false);
}

// ---- Where it comes back ----

bool PlayerEntity::CanSleep() const {
  return TimeController::CanSleep() && !IsEnemyNearby();
}

bool PlayerEntity::IsEnemyNearby() const {
  std::vector<Entity*> mobs;
  Map::Instance()->GetEntitiesWithinAABB(MobTypes::Hostile, BoundingBox.Expand(16, 10, 16), mobs);
  return std::any_of(mobs.begin(), mobs.end(), [this](Entity* entity) {
    auto& mob = static_cast<Mob&>(*entity);
    return !mob.IsDead() && mob.Senses().CanSee(*this);
  });
}

// ---- Moving ----

float PlayerEntity::LandMovementFactor() const {
  return LivingEntity::LandMovementFactor() * MaxWalkSpeedMultiplier;
}

void PlayerEntity::MoveEntityWithHeading(float ahead, float left) {
  constexpr float kFlying = 0.05f;
  const Vector3 start = BoundingBox.Center();
  const float usual = JumpMovementFactor;
  // In flight the factor is borrowed for this one move and put back below, so that moves with
  // gravity keep their own.
  if (!IsGravity) JumpMovementFactor = kFlying * MaxWalkSpeedMultiplier;
  LivingEntity::MoveEntityWithHeading(ahead, left);
  JumpMovementFactor = usual;
  // Measured on the box, so only distance really covered counts, height included. It is assigned,
  // not added: UpdateFoodAndLives takes it up and sets it to zero.
  _walkedDistance = glm::distance(start, BoundingBox.Center());
}

void PlayerEntity::Jump() {
  LivingEntity::Jump();
  AddFoodExhaustion(kJumpExhaustion);
  // In flight the flag stays set until JumpReleased clears it, and Jumped is not raised.
  if (!IsGravity) return;
  IsJumping = false;  // one jump for each press
  Jumped.Raise();
}

void PlayerEntity::OnLivingUpdate() {
  LivingEntity::OnLivingUpdate();
  if (Globals::IsSurvival()) UpdateFoodAndLives();
  if (IsDead()) return;

  // Kept between ticks to reuse its memory. All bodies share it, so OnCollideWithPlayer must not
  // lead back into this method.
  static std::vector<Entity*> touched;
  Map::Instance()->GetEntitiesWithinAABBExcludingEntity(*this, BoundingBox.Expand(1, 0.5f, 1), touched);
  for (Entity* entity : touched) Of(*entity).OnCollideWithPlayer(*this);
  if (_attackTicks > 0) --_attackTicks;
}
