#include "entities/mobs/Chicken.h"

#include "core/settings/Globals.h"
#include "engine/Random.h"
#include "world/blocks/BlockIds.h"

namespace {

int TicksToNextEgg() {
  return Random::Int(6000, 12000);
}

}  // namespace

Chicken::Chicken(const MobKind& kind) : AnimalEntity(kind), _ticksToEgg(TicksToNextEgg()) {}

void Chicken::OnLivingUpdate() {
  constexpr float kFlutter = 0.6f;
  AnimalEntity::OnLivingUpdate();
  if (!IsGrounded && Motion.y < 0) Motion.y *= kFlutter;
  if (IsChild() || !Globals::IsSurvival() || --_ticksToEgg > 0) return;
  LayEgg();
  _ticksToEgg = TicksToNextEgg();
}

void Chicken::LayEgg() {
  for (const ItemStack& stack : GetResources()) Entity::Drop(stack, Position(), false);
}

std::vector<ItemStack> Chicken::GetResources() const {
  return {ItemStack(BlockSet::Egg)};
}
