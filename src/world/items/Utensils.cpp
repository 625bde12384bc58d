/*
 * Acts out using an item on an entity, drinking milk and throwing. The entity is asked first: only
 * if TakeItem accepts the item is it swapped or used up. Buckets change kind through Exchange,
 * while saddles and thrown items go through UseUpCurrentItem.
 */
#include "world/items/Utensils.h"

#include <algorithm>
#include <utility>

#include "world/Entity.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Actor.h"
#include "world/items/Aim.h"

namespace {

// Puts one item of another kind into the hand in place of a stack.
void Exchange(const ItemStack& stack, uint8_t id, Actor& actor) {
  IPlayerInventory& inventory = actor.Inventory();
  auto fresh = std::make_shared<ItemStack>(id);
  auto slots = inventory.Contents();
  auto find = [&](auto condition) { return std::find_if(slots.begin(), slots.end(), condition); };
  // The address is compared first, so that of two slots with the same kind the one in use is
  // replaced. An equal id is the fallback for a stack that is not itself in a slot.
  auto slot = find([&](const SharedStack& there) { return there.get() == &stack; });
  if (slot == slots.end())
    slot = find([&](const SharedStack& there) { return there && there->ItemId() == stack.ItemId(); });
  if (slot != slots.end()) *slot = fresh;

  auto hotBar = inventory.HotBar();
  auto current = static_cast<size_t>(inventory.CurrentItemIndex());
  if (current < hotBar.size()) hotBar[current] = fresh;
  actor.SetCurrentItem(std::move(fresh));
  inventory.CheckInventoryItems();
}

}  // namespace

bool ItemBucket::OnItemUse(ItemStack& stack, Entity& entity, Actor& actor) const {
  if (Id() != BlockSet::BucketEmpty || !entity.TakeItem(Id())) return false;
  Exchange(stack, BlockSet::BucketMilk, actor);
  return true;
}

void ItemBucketMilk::OnEaten(ItemStack& stack, Actor& actor) const {
  // The cure comes before the exchange, since the stack may be gone once the empty bucket has its
  // slot.
  actor.CurePotionEffects(stack);
  Exchange(stack, BlockSet::BucketEmpty, actor);
}

bool ItemSaddle::OnItemUse(ItemStack&, Entity& entity, Actor& actor) const {
  if (!entity.TakeItem(Id())) return false;
  UseUpCurrentItem(actor);
  return true;
}

void ItemThrown::OnItemUse(Map&, ItemStack&, const Aim& aim, Actor& actor) const {
  Entity::Throw(actor.Body(), aim.ray, *this);
  UseUpCurrentItem(actor);
}
