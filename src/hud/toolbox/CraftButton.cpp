/*
 * A craft button with up to three ingredient slots inside. OnCreated makes the slots once, Init
 * fills them from a recipe and the inventory, and Clear hides them. The tint only informs: a press
 * raises Clicked also while something is missing, and the listener decides what to do.
 */
#include "hud/toolbox/CraftButton.h"

#include "player/InventoryPlayer.h"
#include "world/items/CraftingFactory.h"
#include "world/items/ItemSet.h"

CraftButton& CraftButton::Make(const Ui& column) {
  return *column.Tile("Craft").Add<CraftButton>();
}

void CraftButton::OnCreated() {
  _button = Ui(Object());
  _button->SetChosen(true);
  const Ui slots = _button.Row("Ingredients").Gap(Theme::SmallGap).Gather(0.5f).Height(Theme::LargeSlot);
  for (size_t i = 0; i < _items.size(); i++) {
    _items[i] = &ToolBtn::MakePassive(slots, fmt::format("{:03}", i), Theme::LargeSlot);
  }
  _button.Heading("Caption", Term("Game_CRAFT")).Centred();
  Listen(_button->Clicked, [this] { Clicked.Raise(); });
  Clear();
}

void CraftButton::Init(const Recipe* recipe, const InventoryPlayer& inventory) {
  if (!recipe) return Clear();
  _button->SetTint(recipe->CanBeCrafted(inventory) ? Theme::White : Theme::Lacking);
  const std::span<const Portion> parts = recipe->Components();
  for (size_t i = 0; i < _items.size(); i++) {
    ToolBtn& slot = *_items[i];
    // A recipe with two parts leaves the third slot hidden.
    slot.Object().SetActive(i < parts.size());
    if (i >= parts.size()) continue;
    const auto [id, need] = parts[i];
    // The stack is there for its picture, so it is replaced only when the ingredient differs. A
    // mere recount keeps it.
    if (!slot.Stack() || slot.Stack()->ItemId() != id) slot.Init(std::make_shared<ItemStack>(ItemSet::Get(id)));
    const int have = inventory.GetItemCount(id, 0);
    // 3 of 4 needed reads "3/4", while 120 reads "99+/4", which keeps the label short.
    slot.SetCountLabelText(have < 100 ? fmt::format("{}/{}", have, need) : fmt::format("99+/{}", need));
    slot.SetCountColor(have < need ? Theme::Short : Theme::Text);
  }
}

void CraftButton::Clear() {
  _button->SetTint(Theme::Lacking);
  for (ToolBtn* slot : _items) slot->Object().SetActive(false);
}
