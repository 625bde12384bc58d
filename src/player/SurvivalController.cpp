#include "player/SurvivalController.h"

#include "engine/Random.h"
#include "engine/scene/SceneObject.h"
#include "entities/mobs/Mob.h"
#include "player/Player.h"

namespace {

void DropAt(const Mob& mob, const std::vector<ItemStack>& stacks) {
  for (const ItemStack& stack : stacks) Entity::Drop(stack, mob.Position(), false);
}

void OnMobKilled(const Mob& mob) {
  DropAt(mob, mob.GetLoot());
  if (mob.OwnerChunk()) mob.OwnerChunk()->WasChanged = true;
}

}  // namespace

void SurvivalController::OnCreated() {
  Listen(_player.DieAction, [this] { OnPlayerDied(); });
  Listen(Mob::Killed(), OnMobKilled);
  Listen(Mob::Harvested(), [](const Mob& mob) { DropAt(mob, mob.GetResources()); });
}

void SurvivalController::OnPlayerDied() {
  InventoryPlayer& inventory = _player.Inventory();
  const auto lose = [this](const SharedStack& stack) {
    const float turn = Random::Float(0, 360);
    if (stack) Throw(*stack, FromEuler(Vector3(turn)) * ThrowVector());
  };
  for (const SharedStack& stack : inventory.Contents()) lose(stack);
  for (const SharedStack& stack : inventory.ArmorContents()) lose(stack);
  inventory.Clear();
  inventory.CheckInventoryItems();
  PlayerDie.Raise();
}

void SurvivalController::ThrowAway(const SharedStack& stack) {
  if (!stack) return;
  Throw(*stack, ThrowVector());
  _player.Inventory().RemoveItemStackFromInventory(stack);
  _player.Inventory().CheckInventoryItems();
}

void SurvivalController::Throw(const ItemStack& stack, Vector3 impulse) {
  if (Entity* item = Entity::Drop(stack, _player.Position(), true)) item->AddVelocity(impulse);
}

Vector3 SurvivalController::ThrowVector() const {
  constexpr float kSpeed = 0.2f;
  const Vector3 ahead = _player.Head->Forward();
  return Vector3(ahead.x, 1, ahead.z) * kSpeed;
}
