/*
 * Looks up the local player anew on each call; without one that is an Actor there is no stack, and
 * nothing is used up.
 */
#include "entities/PlayersHand.h"

#include "entities/LivingEntity.h"
#include "world/items/Actor.h"

namespace {

Actor* LocalActor() {
  return dynamic_cast<Actor*>(LivingEntity::LocalPlayer.Get());
}

}  // namespace

bool IsPlayer(const Entity* entity) {
  return entity && entity->Type().Is(EntityType::Player);
}

const ItemStack* PlayersHand::Stack() {
  Actor* player = LocalActor();
  return player ? player->Inventory().CurrentItem().get() : nullptr;
}

void PlayersHand::UseUpOne() {
  // A stack implies a player, so the second lookup can be dereferenced.
  if (Stack()) UseUpCurrentItem(*LocalActor());
}
