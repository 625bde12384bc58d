// What the six windows of the toolbox share: each is a sheet above the hot bar, and at most one is open.
//
// No window closes itself. Its close button, the back key, and a chest, furnace or sign that has left the world all
// raise CloseButtonClicked; whoever has opened the window then calls Toolbox::ShowToolboxWindow(None).
#pragma once

#include <cstdint>
#include <vector>

#include "services/ads/AdConfig.h"
#include "ui/Window.h"
#include "world/items/ItemStack.h"

class InventoryPlayer;
class TileEntity;

enum class ToolboxWindowType : uint8_t { None, Inventory, Craft, Furnace, Chest, Armor, Sign };

class ToolboxWnd : public Window {
 public:
  static ToolboxWindowType ActiveWindow() { return _activeWindow; }
  static bool IsShowing() { return _activeWindow != ToolboxWindowType::None; }
  static inline Event<> CloseButtonClicked;

  ToolboxWindowType WindowType() const { return _type; }
  ::LocationType LocationType() const { return _location; }  // which stands for it in the rules of ads
  bool Enabled() const { return IsShown(); }
  void SetEnabled(bool enabled);  // a change hides all banners

  virtual void Refresh() {}  // the inventory has changed

  void OnBack() override { CloseButtonClicked.Raise(); }
  void OnFrame() override;

 protected:
  ToolboxWnd(ToolboxWindowType type, ::LocationType location) : Window(Role::Sheet), _type(type), _location(location) {}

  SheetUi MakeSheet(const Ui& ui, Caption title);
  virtual void OnCloseButtonClicked();
  virtual const TileEntity* Subject() const { return nullptr; }  // the window lasts as long as that is in the world

  // The stacks of the main slots that pass a test, in their order and without gaps.
  static std::vector<SharedStack> StacksOf(InventoryPlayer& inventory, bool (*fits)(const ItemStack*));

 private:
  friend class Toolbox;
  static inline ToolboxWindowType _activeWindow = ToolboxWindowType::None;

  ToolboxWindowType _type;
  ::LocationType _location;
};
