// A chest beside what the player carries. A press on a slot moves items to the other side: the longer, the more.
//
//   toolbox.ShowToolboxWindow(Toolbox::WindowType::Chest);
//   toolbox.Chest()->Initialize(chest);
#pragma once

#include <memory>

#include "hud/toolbox/Palette.h"
#include "hud/toolbox/ToolboxWnd.h"
#include "world/blocks/ChestTileEntity.h"

class ChestWnd : public ToolboxWnd {
 public:
  explicit ChestWnd(InventoryPlayer& inventory)
      : ToolboxWnd(ToolboxWindowType::Chest, ::LocationType::Chest), _inventory(inventory) {}

  // With none it keeps its chest; an InvalidOperationError when it never had one.
  void Initialize(std::shared_ptr<ChestTileEntity> chest = nullptr);
  void Refresh() override;
  void MoveItem(const SharedStack& stack, uint8_t count, bool isInventoryPalette);

  Event<Chunk&> NotifyChunkChanged;  // it is marked to be saved already

 protected:
  void Build(Ui ui) override;
  const TileEntity* Subject() const override { return _chest.get(); }

 private:
  void InitPalettes();

  InventoryPlayer& _inventory;
  std::shared_ptr<ChestTileEntity> _chest;
  Palette *_inventoryPalette = nullptr, *_chestPalette = nullptr;
};
