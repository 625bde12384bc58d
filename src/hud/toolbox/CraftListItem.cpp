/*
 * Shows one recipe as a row with its result and name. Make builds the parts, Init ties the row to
 * a recipe, and Refresh updates only the count and the colours. Init must come first, because
 * Refresh and GetRecipe follow the recipe pointer.
 */
#include "hud/toolbox/CraftListItem.h"

#include "player/InventoryPlayer.h"
#include "world/blocks/BlockSet.h"
#include "world/items/CraftingFactory.h"

CraftListItem& CraftListItem::Make(const Ui& list, std::string name) {
  constexpr float kSlot = Theme::SmallestTouch;
  const Ui button = list.RowButton(std::move(name), {}, {}).Padding(Theme::SlotPadding).Height(kSlot + Theme::Gap);
  CraftListItem& row = *button.Add<CraftListItem>();
  row._name = button["Caption"].TextSize(Theme::BodyText);
  row._result = &ToolBtn::MakePassive(button, "Result", kSlot);
  row._name.MoveToEnd().Depth(1);
  return row;
}

void CraftListItem::Init(const Recipe& recipe, const InventoryPlayer& inventory) {
  // Only the address is kept, so the recipe must outlive its use in this row.
  _recipe = &recipe;
  const ItemStack result = recipe.CraftingResult();
  const auto shown =
      std::make_shared<ItemStack>(BlockSet::BlockToItem(result.ItemId()), result.StackSize(), result.ItemDurability());
  _result->Init(shown, 0);
  // The lambda shares ownership of the stack, so the name can still be worked out after this
  // method has returned.
  _name.Set(Computed([shown] { return shown->DisplayItemName(); }));
  Refresh(inventory);
}

void CraftListItem::Refresh(const InventoryPlayer& inventory) {
  // Counts by the recipe's own result id, not by the converted one that is shown. The durability
  // comes from the shown stack, so that must be set before.
  const int owned = inventory.GetItemCount(_recipe->result.id, _result->Stack()->ItemDurability());
  _result->SetCountLabelText(owned > 0 ? std::to_string(owned) : "");
  const bool canBeCrafted = _recipe->CanBeCrafted(inventory);
  _name.Tint(canBeCrafted ? Theme::Text : Theme::Dim);
  Button().SetTint(canBeCrafted ? Theme::White : Theme::Lacking);
}
