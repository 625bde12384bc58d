#include "hud/toolbox/InventoryWnd.h"

#include "core/Audio.h"
#include "core/settings/Globals.h"
#include "player/InventoryPlayer.h"
#include "world/Block.h"
#include "world/items/Item.h"

namespace {

bool IsOffered(const ItemStack* stack) {
  const Block* block = BlockSet::Find(stack->ItemId());
  return !block || !block->DontAddToPalette();
}

}  // namespace

void InventoryWnd::Build(Ui ui) {
  const Ui content = MakeSheet(ui, Term("HelpWnd_INVENTORY")).content;
  if (Globals::IsSurvival()) {
    const Ui buttons = content.Buttons();
    const Ui armor = buttons.RowButton("Armor", "shirt", Term("Game_ARMOR"), [this] {
      Audio::PlayButtonClick();
      ArmorButtonClicked.Raise();
    });
    const Ui craft = buttons.RowButton("Craft", "hammer", Term("Game_CRAFT"), [this] { CraftButtonClicked.Raise(); });
    for (const Ui& button : {armor, craft}) button.Gather(0.5f)["Caption"].Hug();
  }
  const int slots = Globals::IsSurvival() ? _inventory.MaxSize() : int(StacksOf(_inventory, IsOffered).size());
  _palette = &::Palette::Make(content, "Palette", slots);
}

void InventoryWnd::Initialize() {
  _palette->Show(StacksOf(_inventory, IsOffered));
}
