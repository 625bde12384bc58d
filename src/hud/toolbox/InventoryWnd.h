// What the player carries; in creative games, all there is. In survival it also leads on to armour and crafting.
// The toolbox hears its slots.
#pragma once

#include "hud/toolbox/Palette.h"
#include "hud/toolbox/ToolboxWnd.h"

class InventoryWnd : public ToolboxWnd {
 public:
  explicit InventoryWnd(InventoryPlayer& inventory)
      : ToolboxWnd(ToolboxWindowType::Inventory, ::LocationType::Inventory), _inventory(inventory) {}

  void Initialize();  // fills the palette; being shown does it, too
  void Refresh() override { Initialize(); }
  ::Palette& Palette() const { return *_palette; }

  Event<> ArmorButtonClicked, CraftButtonClicked;

 protected:
  void Build(Ui ui) override;
  void OnShown() override { Initialize(); }

 private:
  InventoryPlayer& _inventory;
  ::Palette* _palette = nullptr;
};
