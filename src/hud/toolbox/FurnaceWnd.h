// A furnace: its source, fuel and result, its fire, and what the player carries that fits the slot that is selected.
// A press in the palette puts items in: the longer, the more. A tap selects the source or the fuel, and a second one
// takes it out.
//
//   toolbox.ShowToolboxWindow(Toolbox::WindowType::Furnace);
//   toolbox.Furnace()->Initialize(furnace);
#pragma once

#include <memory>
#include <vector>

#include "hud/toolbox/CraftDescriptionSection.h"
#include "hud/toolbox/Palette.h"
#include "hud/toolbox/ProgressSprite.h"
#include "hud/toolbox/ToolboxWnd.h"
#include "world/blocks/FurnaceTileEntity.h"

class FurnaceWnd : public ToolboxWnd {
 public:
  using ToolBtnType = FurnaceTileEntity::Slot;

  explicit FurnaceWnd(InventoryPlayer& inventory)
      : ToolboxWnd(ToolboxWindowType::Furnace, ::LocationType::Furnace), _inventory(inventory) {}

  // With none it keeps its furnace; an InvalidOperationError when it never had one.
  void Initialize(std::shared_ptr<FurnaceTileEntity> furnace = nullptr);
  void Refresh() override { InitPalette(); }
  void SetSourceOrFuel(const SharedStack& stack, uint8_t count);  // into the slot that is selected
  std::vector<SharedStack> GetItemList(bool isForSource) const;
  void InitPalette();
  void RefreshFurnace();

  Event<Chunk&> NotifyChunkChanged;  // it is marked to be saved already

 protected:
  void Build(Ui ui) override;
  void OnShown() override { Watch(); }
  void OnHidden() override { _burning = {}, _smelting = {}; }
  const TileEntity* Subject() const override { return _furnace.get(); }

 private:
  void Watch();
  void OnChangeBurnTime();
  void OnSlotsChanged();
  void OnSlotClicked(ToolBtnType type);
  void Select(ToolBtnType type);

  InventoryPlayer& _inventory;
  std::shared_ptr<FurnaceTileEntity> _furnace;
  Subscription _burning, _smelting;
  ToolBtnType _selected = ToolBtnType::Source;
  Palette* _palette = nullptr;
  ToolBtn *_source = nullptr, *_fuel = nullptr, *_result = nullptr;
  Control<FireIcon> _fire;
  Control<ProgressArrow> _arrow;
  CraftDescriptionSection _description;
};
