/*
 * Shows the worn armour on a figure and in four slots, and the carried armour in a palette. A tap
 * ends in SetArmor or ClearArmorIcon, which leave the change to ItemMoves. Only if that succeeds
 * does OnArmorChanged draw everything again from the inventory and raise ArmorChanged.
 */
#include "hud/toolbox/ArmorWnd.h"

#include "engine/interface/Panel.h"
#include "hud/toolbox/ItemMoves.h"
#include "player/InventoryPlayer.h"
#include "windows/base/PlayerIcon.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

constexpr float kRoomForTool = 30;  // the figure stands off centre: what it holds reaches far out on one side

// The shadow is the id of the item whose darkened picture fills the slot while nothing is worn
// there.
struct Place {
  const char* name;
  uint8_t shadow;
};

// By ArmorType.
constexpr Place kPlaces[] = {{"Helmet", BlockSet::IronHelmet},
                             {"ChestPlate", BlockSet::IronChestPlate},
                             {"Leggings", BlockSet::IronLeggins},
                             {"Boots", BlockSet::IronBoots}};

// The stack must not be null, though it may have no item. The palette uses this as its filter.
bool IsArmor(const ItemStack* stack) {
  return stack->GetItem() && InventoryPlayer::IsArmor(*stack->GetItem());
}

void Dress(PlayerIcon& figure, ArmorType type, const ItemStack* worn) {
  // An empty place, or one that holds something other than armour, bares that part of the figure.
  if (!worn || !IsArmor(worn)) return figure.RemoveArmor(type);
  const ArmorPiece* piece = worn->GetItem()->Armor();
  // An item with an armour piece is drawn by its material; other wearable items are handed over as
  // the whole stack.
  piece ? figure.WearArmor(type, piece->material.type) : figure.WearArmor(*worn);
}

}  // namespace

void ArmorWnd::Build(Ui ui) {
  const Ui columns = MakeSheet(ui, Term("Game_ARMOR")).content.Row("Columns").Flex();
  const Ui left = columns.Row("Worn").Inset().Width(Theme::FigureSection);
  const Ui stage = left.Layers("Stage").Padding({0, Theme::Padding}).Flex().Add<::Panel>(0, true);
  const Control<PlayerIcon> figure = stage.Child<PlayerIcon>("Figure", Vector2(0)).Most({0, Theme::FigureHeight});
  figure.At(Vector2(Wishes::kStretched), {kRoomForTool, 0});
  _figure = &*figure;
  const Ui icons = left.Column("Icons").Gap(Theme::SmallGap).Width(Theme::Control);
  // The index stands for the ArmorType, the entry in kPlaces and the place in ArmorContents at
  // once, so all three must keep the same order.
  for (size_t i = 0; i < _icons.size(); i++) {
    ToolBtn& slot = ToolBtn::Make(icons, kPlaces[i].name);
    Ui(slot.Object()).Flex().Most(Vector2(Theme::Control));
    const Ui shadow = Ui(slot.Object()).Child<ItemIcon>("BackgroundIcon", ItemSet::Find(kPlaces[i].shadow));
    _icons[i] = {&slot, shadow.Tint(Theme::Shadow)};
    Listen(slot.Clicked, [this, i](ToolBtn&) { ClearArmorIcon(ArmorType(i)); });
  }
  _palette = &Palette::Make(columns, "Palette", _inventory.MaxSize());
  _palette->ListenToSlots(&ToolBtn::Clicked, [this](ToolBtn& slot) { SetArmor(slot.Stack()); });
}

void ArmorWnd::Initialize() {
  _figure->Init(true);
  // The figure also holds the item in the player's hand, which is read again here with the armour.
  _figure->SetItemGO(_inventory.CurrentItem().get());
  for (size_t i = 0; i < _icons.size(); i++) {
    const SharedStack& worn = _inventory.ArmorContents()[i];
    _icons[i].slot->Init(worn, 0);
    _icons[i].shadow.SetShown(!worn);
    Dress(*_figure, ArmorType(i), worn.get());
  }
  _palette->Show(StacksOf(_inventory, IsArmor));
}

void ArmorWnd::SetArmor(const SharedStack& stack) {
  // A move that fails changes nothing, so there is no redraw and no event.
  if (ItemMoves::PutOn(_inventory, stack)) OnArmorChanged();
}

void ArmorWnd::ClearArmorIcon(ArmorType type) {
  if (ItemMoves::TakeOff(_inventory, type)) OnArmorChanged();
}

void ArmorWnd::OnArmorChanged() {
  // Drawn before the event, so that listeners find the window up to date.
  Initialize();
  ArmorChanged.Raise();
}
