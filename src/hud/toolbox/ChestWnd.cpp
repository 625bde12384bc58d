/*
 * Shows the inventory and a chest as two palettes and moves items between them. Letting go of a
 * slot leads to MoveItem, which picks the direction, lets ItemMoves do the work, fills both
 * palettes again and raises NotifyChunkChanged with the chest's chunk. Initialize has to supply a
 * chest first; until then Refresh and MoveItem do nothing.
 */
#include "hud/toolbox/ChestWnd.h"

#include "hud/toolbox/ItemMoves.h"
#include "player/InventoryPlayer.h"

namespace {

// In the title strip, centred over a palette and clear of the close button.
void StandOver(const Ui& title, const Palette& palette, const Ui& close) {
  constexpr float kMargin = Theme::SmallestTouch + Theme::SmallGap;
  SceneObject *below = &palette.Object(), *beside = &close.Object();
  // Left and right come from the palette, top and bottom from the close button. The margin is
  // taken off both sides, so the title stays in the middle of its palette.
  title.Centred().GetWidget().SetAnchors({{below, 0, kMargin}, {below, 1, -kMargin}, {beside, 0}, {beside, 1}});
}

}  // namespace

void ChestWnd::Build(Ui ui) {
  const SheetUi sheet = MakeSheet(ui, Term("HelpWnd_INVENTORY"));
  const Ui halves = sheet.content.Row("Halves").Flex();
  _inventoryPalette = &Palette::Make(halves, "Inventory", _inventory.MaxSize());
  halves.Rule();
  _chestPalette = &Palette::Make(halves, "Chest", ChestTileEntity::ChestSize);
  StandOver(sheet.title, *_inventoryPalette, sheet.close);
  StandOver(sheet.corner.Flex().Title("ChestLabel", Term("COMMON_CHEST")), *_chestPalette, sheet.close);

  for (Palette* palette : {_inventoryPalette, _chestPalette}) {
    // Each palette gets width by its number of slots: 40 and 20 would share it two to one.
    Ui(palette->Object()).Flex(float(palette->ToolButtons().size()));
    palette->ListenToSlots(&ToolBtn::Pressed, [this, palette](ToolBtn& slot, bool isDown) {
      // Items move on release, since only then is the length of the press known. An empty slot has
      // nothing to move.
      if (isDown || !slot.Stack()) return;
      MoveItem(slot.Stack(), ItemMoves::AmountOf(*slot.Stack(), slot.PressProgress()), palette == _inventoryPalette);
    });
  }
}

void ChestWnd::Initialize(std::shared_ptr<ChestTileEntity> chest) {
  if (chest) _chest = std::move(chest);
  if (!_chest) throw InvalidOperationError("ChestTileEntity must be provided!");
  InitPalettes();
}

void ChestWnd::Refresh() {
  // Unlike Initialize, this may come before there is a chest, and then does not throw.
  if (_chest) InitPalettes();
}

void ChestWnd::InitPalettes() {
  // Both sides are filled again after a move, as it changes both. The chest must be set here; the
  // callers see to that.
  _inventoryPalette->Show(StacksOf(_inventory, [](const ItemStack*) { return true; }));
  _chestPalette->Show(_chest->Contents());
}

void ChestWnd::MoveItem(const SharedStack& stack, uint8_t count, bool isInventoryPalette) {
  if (!_chest) return;
  const bool hasMoved = isInventoryPalette ? ItemMoves::IntoChest(_inventory, stack, count, *_chest)
                                           : ItemMoves::OutOfChest(*_chest, stack, count, _inventory);
  if (!hasMoved) return;
  InitPalettes();
  NotifyChunkChanged.Raise(*_chest->OwnerChunk());
}
