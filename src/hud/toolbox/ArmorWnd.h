// The player's figure, the four pieces that it wears, and the armour in the inventory. A tap in the palette puts a
// piece on, a tap on a worn one takes it off.
#pragma once

#include <array>

#include "hud/toolbox/Palette.h"
#include "hud/toolbox/ToolboxWnd.h"
#include "world/items/Materials.h"

class PlayerIcon;

class ArmorWnd : public ToolboxWnd {
 public:
  explicit ArmorWnd(InventoryPlayer& inventory)
      : ToolboxWnd(ToolboxWindowType::Armor, ::LocationType::Armor), _inventory(inventory) {}

  void Initialize();  // shows what is worn and carried; being shown does it, too
  void Refresh() override { Initialize(); }
  void SetArmor(const SharedStack& stack);  // one of the inventory's own stacks
  void ClearArmorIcon(ArmorType type);      // nothing happens while the inventory is full

  Event<> ArmorChanged;

 protected:
  void Build(Ui ui) override;
  void OnShown() override { Initialize(); }

 private:
  struct ArmorIcon {
    ToolBtn* slot = nullptr;
    Ui shadow;  // of what belongs there, while it is empty
  };
  void OnArmorChanged();

  InventoryPlayer& _inventory;
  PlayerIcon* _figure = nullptr;
  std::array<ArmorIcon, 4> _icons;  // by ArmorType
  Palette* _palette = nullptr;
};
