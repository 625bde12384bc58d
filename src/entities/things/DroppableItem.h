// Some items that lie in the world. They fall, bounce, join others of their kind nearby, fly to the player who touches
// them, and are gone after three minutes.
//
//   Entity::Drop(stack, position, false);
//
// What doesn't fit into the inventory stays at the player's feet.
#pragma once

#include "engine/Event.h"
#include "entities/SceneEntity.h"
#include "world/items/ItemStack.h"

class DroppableItem : public SceneEntity {
 public:
  static constexpr int LivePeriod = 3600;    // ticks
  static constexpr int InactivePeriod = 30;  // ticks in which the player cannot take back what he dropped

  static void AddBody(SceneObject& object);
  DroppableItem() { SetSize(0.25f, 0.25f); }
  const EntityType& Type() const override { return EntityType::DroppableItem; }
  std::string_view Id() const override { return "Item"; }

  // Right after it was made. Without a creation tick it is new.
  void Initialize(SharedStack stack, bool isDrop, int64_t createTime = -1);

  const SharedStack& Stack() const { return _stack; }
  int64_t CreateTime() const { return _createTime; }
  bool IsDrop() const { return _isDrop; }  // the player dropped it
  bool IsMovingToPlayer() const { return _isMovingToPlayer; }

  // An item has reached the player, who took what fits.
  static Event<DroppableItem&>& ItemPickedUp();

  bool Enabled() const override { return SceneEntity::Enabled() && !_isMovingToPlayer; }
  bool CanBeSaved() const override;
  void OnEntityUpdate() override;
  void OnCollideWithPlayer(Actor& player) override;
  void Write(NbtCompound& record) const override;
  void Read(const NbtCompound& record) override;
  void OnCreated() override;
  void OnFrame() override;

 private:
  void Merge();
  void ReachPlayer(Actor& player);

  SharedStack _stack;
  int64_t _createTime = 0;
  bool _isDrop = false, _isMovingToPlayer = false;
};
