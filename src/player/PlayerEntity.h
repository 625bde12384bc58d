// The body of the player: it gets hungry, wears armour, carries things, dies and comes back.
//
//   Listen(player.HealthsChanged, [this](int health) { _hearts->Show(health); });
//   player.SetFoodLevel(12);
//   if (player.ReadyToEat()) player.Eat();
//
// In creative games it never gets hungry and never dies. Player.h adds whoever sits at the controls.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/Event.h"
#include "entities/LivingEntity.h"
#include "player/InventoryPlayer.h"
#include "storage/PlayerState.h"
#include "world/items/Actor.h"
#include "world/items/Potion.h"

class PlayerEntity : public LivingEntity, public Actor, public PotionTarget {
 public:
  static constexpr int MaxHealthPoint = 20;
  static constexpr int MaxFoodLevel = 20;
  static constexpr float InitialFoodSaturationLevel = 5;  // of each new life

  const EntityType& Type() const override { return EntityType::Player; }
  std::string_view Id() const override { return "Player"; }
  Entity& Body() override { return *this; }
  float EyeHeight() const override { return 1.8f; }
  bool CanBePushed() const override { return false; }
  bool CanBeSaved() const override { return false; }  // with its chunk: the level file keeps it
  int MaxHealth() const override { return MaxHealthPoint; }
  int Health() const override { return LivingEntity::Health(); }

  // ---- Events ----
  Event<int> FoodLevelChanged;
  Event<> Hurt, Jumped;         // whoever makes the sounds listens
  Event<> NotifyPlayerDamaged;  // by somebody
  Event<> DieAction;
  Event<> RespawnAction;  // back in the world, at another place
  Event<bool> NotifyPoisonStateChanged, NotifyHungerStateChanged;
  Event<const Potion&> NotifyAddPotionEffect;
  Event<> NotifyRemovePotionEffect;  // the last one has ended

  // ---- What it carries ----
  // Made with the state that was stored; from then on there is one.
  InventoryPlayer& Inventory() override { return *_inventory; }
  const InventoryPlayer& Inventory() const { return *_inventory; }

  // ---- Hunger ----
  int FoodLevel() const override { return _foodLevel; }
  void SetFoodLevel(int level) override;
  float FoodSaturationLevel() const override { return _foodSaturationLevel; }  // spent before food
  void SetFoodSaturationLevel(float level) override { _foodSaturationLevel = level; }
  void AddFoodExhaustion(float exhaustion) override { _foodExhaustionLevel += exhaustion; }

  bool IsHungry() const { return _foodLevel < MaxFoodLevel; }
  bool IsFoodInHand() const;
  bool ReadyToEat() const { return IsHungry() && IsFoodInHand(); }
  void Eat();  // what is in the hand

  // ---- Effects ----
  const std::vector<PotionEffect>& ActivePotions() const { return _activePotions; }
  void AddPotionEffect(const PotionEffect& effect) override;
  void RemoveAllPotionEffects();
  void CurePotionEffects(const ItemStack& cure) override;

  // ---- Work, fights and falls ----
  // It has dug a block: that makes hungry and wears the tool.
  void OnBlockDestroyed(uint8_t id);
  bool IsAttackTimeout() const { return _attackTicks == 0; }  // may strike again
  // True, even when a new life still protects it.
  bool DamageEntity(int damage, Entity* source) override;
  void Fall(float distance) override;

  // ---- Death ----
  virtual void Die();
  // Where it died, with a new life. Nothing hurts it for the first 100 ticks.
  void Resurrect();
  void StayDead();  // takes that back, before a tick has passed
  bool IsImmortal() const;
  // Out of the ticks while its land is being loaded, and back. Its object stays on: the view hangs there.
  using SceneEntity::SetTakesPart;

  // ---- Where it comes back ----
  Vector3i SpawnWorldPosition;
  Vector3i SpawnBedPosition{-1, -1, -1};  // a negative y without a bed
  bool HasBed() const { return SpawnBedPosition.y >= 0; }
  // Night has come, and no monster sees it.
  bool CanSleep() const;
  bool IsEnemyNearby() const;

  // ---- Moving ----
  float LandMovementFactor() const override;
  void MoveEntityWithHeading(float ahead, float left) override;
  void DoJump() { IsJumping = true; }
  void Jump() override;
  void OnLivingUpdate() override;

  void OnCreated() override;

 protected:
  void RestoreBody(const PlayerState& state);
  void StoreBody(PlayerState& state) const;
  void StartNewLife();

  int _attackTicks = 0;  // until the next blow

 private:
  void UpdateFoodAndLives();
  void UpdatePotionEffects();
  void TellPotionState(uint8_t potionId, bool isActive);
  template <typename Condition>
  void RemovePotionEffects(Condition isOver);
  int ApplyArmorCalculations(int damage);
  void StandOff(const Entity& source);

  std::unique_ptr<InventoryPlayer> _inventory;
  int _foodLevel = MaxFoodLevel;
  float _foodSaturationLevel = 0, _foodExhaustionLevel = 0;
  int _foodTickTimer = 0;  // towards the next point of health, won or lost
  float _walkedDistance = 0;
  int _carryoverDamage = 0;  // what armour left of a point, in 25ths
  std::vector<PotionEffect> _activePotions;
  int64_t _immortalStartTime = 0;
};
