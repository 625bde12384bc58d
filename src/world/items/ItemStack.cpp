/*
 * Keeps the count and wear of a stack and leaves the rest to the item behind its id. That item is
 * looked up anew through GetItem for each question, with a neutral answer when there is none.
 * CanChange holds back wear and DecreaseItemCount, but not IncreaseItemCount or SplitStack. Calls
 * during which a slot may drop the stack keep a shared pointer to it until they return.
 */
#include "world/items/ItemStack.h"

#include <algorithm>

#include "core/text/LanguageWrapper.h"
#include "world/Block.h"
#include "world/items/Actor.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

ItemStack::ItemStack(const Item& item, uint8_t count)
    : ItemStack(item.Id(), count, static_cast<int16_t>(item.MaxDurability())) {}

ItemStack::ItemStack(const Block& block, uint8_t count, int16_t metadata)
    : ItemStack(block.IdDropped(metadata), count, metadata) {}

// ItemDamaged is left out on purpose of the copy: listeners stay with the stack they joined, and
// assignment does not raise the event.
ItemStack& ItemStack::operator=(const ItemStack& other) {
  _stackSize = other._stackSize, _itemId = other._itemId, _itemDurability = other._itemDurability;
  return *this;
}

// ---- What it holds ----

const Item* ItemStack::GetItem() const {
  return ItemSet::Find(_itemId);
}

int ItemStack::MaxStackSize() const {
  const Item* item = GetItem();
  return item ? item->MaxStackSize() : 64;
}

int ItemStack::MaxDurability() const {
  const Item* item = GetItem();
  return item ? item->MaxDurability() : 0;
}

bool ItemStack::HasSubtypes() const {
  const Item* item = GetItem();
  return item && item->HasSubtypes();
}

std::string ItemStack::ItemName() const {
  const Item* item = GetItem();
  return item ? item->GetName(*this) : "";
}

std::string ItemStack::DisplayItemName() const {
  const Item* item = GetItem();
  return item ? item->GetDisplayName(*this) : "";
}

// ---- Tests ----

bool ItemStack::IsItemStackDamageable() const {
  const Item* item = GetItem();
  return CanChange && item && item->IsDamageable();
}

bool ItemStack::IsItemDamaged() const {
  return IsItemStackDamageable() && _itemDurability < MaxDurability();
}

bool ItemStack::IsStackable() const {
  return MaxStackSize() >= 2 && !IsItemDamaged();
}

// A durability of 0 counts as worn out only for damageable items; elsewhere it is an ordinary
// value, such as a subtype.
bool ItemStack::NeedToRemove() const {
  return _stackSize == 0 || (_itemDurability <= 0 && IsItemStackDamageable());
}

// ---- Count and wear ----

uint8_t ItemStack::IncreaseItemCount(uint8_t count) {
  // With a limit of 64, 60 held and 10 offered, 4 are added. A stack already over its limit takes
  // 0.
  int added = std::clamp(MaxStackSize() - _stackSize, 0, int{count});
  _stackSize = static_cast<uint8_t>(_stackSize + added);
  return static_cast<uint8_t>(added);
}

void ItemStack::DecreaseItemCount(uint8_t count) {
  if (!CanChange) return;
  auto left = static_cast<uint8_t>(_stackSize - count);
  // Taking 5 from 3 wraps to 254, which is over a limit of 64 and so becomes 0.
  _stackSize = left > MaxStackSize() ? uint8_t{0} : left;  // below zero it wraps
}

// The count must not exceed the stack's size, as no wrap is caught here.
SharedStack ItemStack::SplitStack(uint8_t count) {
  auto part = std::make_shared<ItemStack>(_itemId, count, _itemDurability);
  _stackSize = static_cast<uint8_t>(_stackSize - count);
  return part;
}

void ItemStack::DamageItem(int16_t damage) {
  if (IsItemStackDamageable()) DecreaseItemDurability(damage);
}

void ItemStack::DecreaseItemDurability(int16_t damage) {
  if (!CanChange) return;
  // The lock gives null, and no harm, for a stack that no shared pointer owns.
  SharedStack untilDone = weak_from_this().lock();  // who listens may clear its slot
  _itemDurability = static_cast<int16_t>(_itemDurability - damage);
  // Listeners run before the clamp: 1 left and 2 damage shows them -1, and NeedToRemove already
  // holds; afterwards it is 0.
  ItemDamaged.Raise();
  _itemDurability = std::max(_itemDurability, int16_t{0});
}

// ---- Use. It may use the stack up, and its slot then lets go of it ----

void ItemStack::OnItemUse(Map& map, const Aim& aim, Actor& actor) {
  SharedStack untilDone = weak_from_this().lock();
  if (const Item* item = GetItem()) item->OnItemUse(map, *this, aim, actor);
}

bool ItemStack::OnItemUse(Entity& entity, Actor& actor) {
  SharedStack untilDone = weak_from_this().lock();
  const Item* item = GetItem();
  return item && item->OnItemUse(*this, entity, actor);
}

void ItemStack::OnFoodEaten(Actor& actor) {
  SharedStack untilDone = weak_from_this().lock();
  if (const Item* item = GetItem()) item->OnEaten(*this, actor);
}

void ItemStack::OnBlockDestroyed(uint8_t id) {
  const Item* item = GetItem();
  const Block* block = BlockSet::Find(id);
  if (item && block) item->OnBlockDestroyed(*this, *block);
}

void ItemStack::OnEntityHit() {
  if (const Item* item = GetItem()) item->HitEntity(*this);
}

float ItemStack::GetStrVsBlock(const Block& block) const {
  const Item* item = GetItem();
  return item ? item->GetStrengthVsBlock(block) : 1;
}

bool ItemStack::CanHarvestBlock(const Block& block) const {
  const Item* item = GetItem();
  return item && item->CanHarvestBlock(block);
}

int ItemStack::GetDamageVsEntity() const {
  const Item* item = GetItem();
  return item ? item->GetDamageVsEntity() : 1;
}
