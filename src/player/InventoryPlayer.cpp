#include "player/InventoryPlayer.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/settings/Globals.h"
#include "core/text/LanguageWrapper.h"
#include "engine/Errors.h"
#include "storage/PlayerState.h"
#include "world/Block.h"
#include "world/Entity.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

// The index of the first slot that fits, or -1.
template <typename Slots, typename Condition>
int IndexOf(const Slots& slots, Condition fits) {
  const auto slot = std::find_if(slots.begin(), slots.end(), fits);
  return slot == slots.end() ? -1 : static_cast<int>(slot - slots.begin());
}

bool IsPumpkin(const Item& item) {
  return item.Id() == BlockSet::PUMPKIN_ID;
}

}  // namespace

// ---- Slots ----

void InventoryPlayer::SetHotBarCount(int count) {
  if (_currentItemIndex >= count) SetCurrentItem(nullptr);
  _hotBarCount = static_cast<size_t>(std::clamp(count, 1, MaxHotBarSize));
}

SharedStack InventoryPlayer::GetItem(int index) {
  const int armor = index - MaxSize();
  if (armor < 0) return IPlayerInventory::GetItem(index);
  return armor < static_cast<int>(_armor.size()) ? _armor[static_cast<size_t>(armor)] : nullptr;
}

void InventoryPlayer::SetItem(int index, SharedStack stack) {
  const int armor = index - MaxSize();
  if (armor < 0) return IPlayerInventory::SetItem(index, std::move(stack));
  if (armor < static_cast<int>(_armor.size())) _armor[static_cast<size_t>(armor)] = std::move(stack);
}

void InventoryPlayer::Clear() {
  std::fill(_main.begin(), _main.end(), nullptr);
  std::fill(_armor.begin(), _armor.end(), nullptr);
  std::fill(_hotBar.begin(), _hotBar.end(), nullptr);
}

void InventoryPlayer::CheckInventoryItems() {
  const auto clear = [](auto& slots) {
    for (SharedStack& slot : slots) {
      if (slot && slot->NeedToRemove()) slot = nullptr;
    }
  };
  clear(_main);
  clear(_armor);
  clear(_hotBar);
  NotifyInventoryChanged.Raise();
}

// ---- The hand ----

SharedStack InventoryPlayer::CurrentItem() const {
  const auto index = static_cast<size_t>(_currentItemIndex);  // -1 is past the end
  return index < _hotBarCount ? _hotBar[index] : nullptr;
}

void InventoryPlayer::SetCurrentItem(SharedStack stack) {
  _wear = {};
  _currentItemIndex = -1;
  if (!stack) return;

  const std::span shown = HotBar();
  std::replace(_hotBar.begin() + std::ssize(shown), _hotBar.end(), stack, SharedStack());
  int index = IndexOf(shown, [&](const SharedStack& slot) { return slot == stack; });
  if (index < 0) index = IndexOf(shown.first(shown.size() - 1), [](const SharedStack& slot) { return !slot; });
  if (index < 0) {
    std::shift_right(shown.begin(), shown.end(), 1);
    index = 0;
  }
  _hotBar[static_cast<size_t>(index)] = stack;
  _currentItemIndex = index;
  // A tool that wears out is gone at once.
  if (stack->IsItemStackDamageable()) _wear = stack->ItemDamaged.Subscribe([this] { CheckInventoryItems(); });
}

void InventoryPlayer::AddItemStackToHotBar(const SharedStack& stack) {
  const int index = IndexOf(HotBar(), [](const SharedStack& slot) { return !slot; });
  if (index >= 0) _hotBar[static_cast<size_t>(index)] = stack;
}

// ---- Questions ----

int InventoryPlayer::GetFirstEmptyStackIndex() const {
  return IndexOf(_main, [](const SharedStack& slot) { return !slot; });
}

int InventoryPlayer::GetFirstAvailableStackIndex(const ItemStack& stack) const {
  return IndexOf(_main, [&](const SharedStack& slot) {
    return slot && slot->IsItemEqual(stack) && slot->IsStackable() && slot->StackSize() < slot->MaxStackSize();
  });
}

int InventoryPlayer::GetFirstStackIndex(const ItemStack& stack) const {
  return IndexOf(_main, [&](const SharedStack& slot) { return slot.get() == &stack; });
}

int InventoryPlayer::GetInventorySlotContainItem(int itemId) const {
  return IndexOf(_main, [&](const SharedStack& slot) { return slot && slot->ItemId() == itemId; });
}

bool InventoryPlayer::HasItemStack(const ItemStack& stack) const {
  const auto isEqual = [&](const SharedStack& slot) { return slot && slot->IsItemEqual(stack); };
  return IndexOf(_armor, isEqual) >= 0 || IndexOf(_main, isEqual) >= 0;
}

bool InventoryPlayer::HasArrow() const {
  return HasItem(BlockSet::ArrowId);
}

int InventoryPlayer::GetItemCount(uint8_t id, int16_t durability) const {
  int count = 0;
  for (const SharedStack& slot : _main) {
    if (!slot || slot->ItemId() != id) continue;
    if (!slot->HasSubtypes() || slot->ItemDurability() == durability) count += slot->StackSize();
  }
  return count;
}

bool InventoryPlayer::CanPutToInventory(const ItemStack& stack) const {
  return GetFirstEmptyStackIndex() >= 0 || GetFirstAvailableStackIndex(stack) >= 0;
}

// ---- Taking and storing ----

bool InventoryPlayer::AddItemStackToInventory(ItemStack& stack) {
  while (stack.StackSize() > 0 && StorePart(stack)) continue;
  return true;
}

Entity* InventoryPlayer::AddOrDrop(ItemStack stack) {
  AddItemStackToInventory(stack);
  Entity* rest = stack.StackSize() > 0 ? Entity::Drop(stack, _owner.Body().Position(), true) : nullptr;
  NotifyInventoryChanged.Raise();
  return rest;
}

// Into one slot, which is as much as one can hold. False when nothing found room.
bool InventoryPlayer::StorePart(ItemStack& stack) {
  int index = stack.IsStackable() ? GetFirstAvailableStackIndex(stack) : -1;
  if (index < 0) index = GetFirstEmptyStackIndex();
  if (index < 0) return false;

  SharedStack& slot = _main[static_cast<size_t>(index)];
  const bool isNew = !slot;
  if (isNew) slot = stack.Copy();
  if (isNew && !stack.IsStackable()) {
    stack.SetStackSize(0);  // whole, whatever its count
  } else {
    if (isNew) slot->SetStackSize(0);
    stack.SetStackSize(static_cast<uint8_t>(stack.StackSize() - slot->IncreaseItemCount(stack.StackSize())));
  }
  if (isNew) AddItemStackToHotBar(slot);
  return true;
}

void InventoryPlayer::DecreaseStackSize(const ItemStack& component) {
  for (int missing = component.StackSize(); missing > 0;) {
    const int index = GetInventorySlotContainItem(component.ItemId());
    if (index < 0) return;
    SharedStack& slot = _main[static_cast<size_t>(index)];
    const int there = slot->StackSize();
    if (there < missing) {
      slot->SetStackSize(0);
    } else {
      slot->DecreaseItemCount(static_cast<uint8_t>(missing));
    }
    missing -= there;
    if (slot->StackSize() == 0) slot = nullptr;
  }
}

bool InventoryPlayer::RemoveItemStackFromInventory(const SharedStack& stack) {
  const int index = stack ? GetFirstStackIndex(*stack) : -1;
  if (index < 0) return false;
  stack->SetStackSize(0);
  _main[static_cast<size_t>(index)] = nullptr;
  return true;
}

// ---- Armour ----

bool InventoryPlayer::IsArmor(const Item& item) {
  return item.Armor() || IsPumpkin(item);
}

ArmorType InventoryPlayer::GetArmorType(const Item& item) {
  if (IsPumpkin(item)) return ArmorType::Helmet;
  if (!item.Armor()) throw InvalidOperationError("Item isn't armor");
  return item.Armor()->type;
}

void InventoryPlayer::WearArmor(const SharedStack& stack) {
  SharedStack& place = _armor[static_cast<size_t>(GetArmorType(*stack->GetItem()))];
  SharedStack worn = std::exchange(place, std::make_shared<ItemStack>(stack->ItemId(), 1, stack->ItemDurability()));
  stack->SetStackSize(static_cast<uint8_t>(stack->StackSize() - 1));
  CheckInventoryItems();  // so its slot is free for what was worn
  if (worn) AddOrDrop(*worn);
}

void InventoryPlayer::RemoveArmor(const SharedStack& stack, ArmorType type) {
  _armor[static_cast<size_t>(type)] = nullptr;
  stack->SetStackSize(1);
  AddItemStackToInventory(*stack);
  NotifyInventoryChanged.Raise();
}

int InventoryPlayer::TotalArmorValue() const {
  int total = 0;
  for (const SharedStack& slot : _armor) {
    const Item* item = slot ? slot->GetItem() : nullptr;
    if (item && item->Armor()) total += item->Armor()->DamageReduceAmount();
  }
  return total;
}

void InventoryPlayer::DamageArmor(int damage) {
  for (SharedStack& slot : _armor) {
    const Item* item = slot ? slot->GetItem() : nullptr;
    if (!item || !item->Armor()) continue;
    slot->DamageItem(static_cast<int16_t>(std::clamp(damage / 4, 1, 0x7fff)));
    if (slot->NeedToRemove()) slot = nullptr;
  }
  ArmorDamaged.Raise();
}

// ---- Digging ----

float InventoryPlayer::GetCurrentToolDigTime(const Block&) const {
  return Globals::DigTime();
}

// ---- Survival ----

InventorySurvival::InventorySurvival(Actor& owner, const PlayerState& state)
    : InventoryPlayer(owner, state.mainInventory.size()) {
  std::copy(state.mainInventory.begin(), state.mainInventory.end(), _main.begin());
  std::copy(state.hotBar.begin(), state.hotBar.end(), _hotBar.begin());
  _armor = state.armorInventory;
  ItemStack::CanChange = true;
}

void InventorySurvival::Store(PlayerState& state) const {
  std::copy(_main.begin(), _main.end(), state.mainInventory.begin());
  std::copy(_hotBar.begin(), _hotBar.end(), state.hotBar.begin());
  state.armorInventory = _armor;
}

std::string InventorySurvival::Name() const {
  return LanguageWrapper::Get("InventorySurvival_SURVIVAL_INVENTORY");
}

bool InventorySurvival::CanHarvestBlock(const Block& block) const {
  if (!block.Material().RequiresTool()) return true;
  const SharedStack tool = CurrentItem();
  return tool && tool->CanHarvestBlock(block) && tool->GetStrVsBlock(block) > 1;
}

float InventorySurvival::GetCurrentToolDigModifier(const Block& block) const {
  constexpr float kUsual = 1.5f, kToilsome = 4.995f;
  const SharedStack tool = CurrentItem();
  if (!tool) return block.Material().RequiresTool() ? kToilsome : kUsual;
  const bool isToilsome = BlockSet::traits[block.Id()].ore && !tool->CanHarvestBlock(block);
  return (isToilsome ? kToilsome : kUsual) / tool->GetStrVsBlock(block);
}

float InventorySurvival::GetCurrentToolDigTime(const Block& block) const {
  constexpr int kSated = 20;
  constexpr float kEatingSeconds = 2;  // the same press eats
  const SharedStack held = CurrentItem();
  const Item* item = held ? held->GetItem() : nullptr;
  if (item && item->IsFood() && _owner.FoodLevel() < kSated) return kEatingSeconds;
  return block.BlockHardness() * GetCurrentToolDigModifier(block) * Globals::DigTime();
}

// ---- Creative ----

InventoryCreative::InventoryCreative(Actor& owner)
    : InventoryPlayer(owner, 256), _name(LanguageWrapper::Get("InventoryCreative_CREATIVE_INVENTORY")) {
  for (const Item* item : ItemSet::All()) {
    if (item->DontAddToPalette()) continue;
    for (ItemStack& stack : item->GetSubItems()) AddItemStackToInventory(stack);
  }
  ItemStack::CanChange = false;
}
