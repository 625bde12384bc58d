// The part of the HUD with which the player handles items: the hot bar, and the windows that open above it.
//
//   Control<Toolbox> toolbox = hud.Layers("Toolbox").Add<Toolbox>(player.Inventory());
//   Hotkeys::Count = 6;
//   toolbox->Init();
//   toolbox->Reposition(availableLength, leftIndent);                 // again when there is more room, or less
//   Listen(toolbox->Select, [&](const SharedStack& stack, bool) { player.SetCurrentItem(stack); });
//   Listen(ToolboxWnd::CloseButtonClicked, [&] { toolbox->ShowToolboxWindow(Toolbox::WindowType::None); });
//
// It spans the safe area less the screen's margin, and follows the inventory and the hand by itself. It only tells
// what the player has chosen: taking it into the hand, throwing it away and opening windows are its listeners' work.
// How items move between slots is in ItemMoves.h.
#pragma once

#include <span>
#include <vector>

#include "hud/toolbox/ArmorWnd.h"
#include "hud/toolbox/ChestWnd.h"
#include "hud/toolbox/CraftWnd.h"
#include "hud/toolbox/FurnaceWnd.h"
#include "hud/toolbox/Hotkeys.h"
#include "hud/toolbox/InventoryWnd.h"
#include "hud/toolbox/SignWnd.h"

class Toolbox : public Component {
 public:
  using WindowType = ToolboxWindowType;

  explicit Toolbox(InventoryPlayer& inventory) : _inventory(inventory) {}

  // ---- Start-up and layout, in units ----
  void Init();  // makes the windows, once; not while it is disabled
  // Gives the hot bar Hotkeys::Count slots, here and in the inventory, and centres it in a span that begins
  // `leftIndent` from the container's left edge.
  void Reposition(float availableLength, float leftIndent);
  Event<float> Initialized;   // by each Reposition, with the hot bar's upper edge in pixels
  Widget& Container() const;  // laid out
  // Of the hot bar and the windows; at first Theme::ToolboxScale.
  float Scale() const { return _scale; }
  void SetScale(float scale);

  // While it is not, nothing of it is seen; a window that was open comes back with it.
  bool Enabled() const { return Object().IsSwitchedOn(); }
  void SetEnabled(bool enabled) { Object().SetActive(enabled); }

  // ---- What the player does ----
  Event<const SharedStack&, bool> Select;  // none is the bare hand; whether it was a tap on the hot bar
  Event<const SharedStack&> LongPress;     // on the hot bar or in the inventory, in survival
  Event<> ArmorChanged;
  void OnArmorChanged() { ArmorChanged.Raise(); }

  // ---- The hot bar ----
  ::Hotkeys& Hotkeys() const { return *_hotkeys; }
  const std::vector<ToolBtn*>& HotkeysItems() const { return _hotkeysItems; }
  ToolBtn& GetHotkey(int pos) const;  // past the end, the last. Keys and the wheel call its ClickByKey
  int ActiveHotkey() const;           // the one with the frame, or -1
  void SetActiveHotkey(int index);    // below 0, the first empty one
  void SetActiveHotkey(ToolBtn& button);
  void HideAllHotkeysFrames();
  void SetHotkeys(std::span<const SharedStack> stacks);
  // For changes of which the inventory has not told. Slots that show the right thing are left alone.
  void SyncHudWithHotBar();
  void SyncWithInventory();  // also the open window

  // ---- The windows, after Init ----
  void ShowToolboxWindow(WindowType type);  // and closes the others
  InventoryWnd& Inventory() const { return *_inventoryWnd; }
  SignWnd& Sign() const { return *_sign; }
  // None in creative games.
  CraftWnd* Craft() const { return _craft; }
  FurnaceWnd* Furnace() const { return _furnace; }
  ChestWnd* Chest() const { return _chest; }
  ArmorWnd* Armor() const { return _armor; }

  void OnCreated() override;
  void OnEnabled() override { ShowActiveWindow(); }
  void OnDisabled() override { ShowActiveWindow(); }
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  template <typename T, typename... Args>
  T* AddWindow(Args&... args);
  void ShowActiveWindow();
  void FitHotkeys();
  void HotkeyOnClick(ToolBtn& button);
  void PaletteOnClick(ToolBtn& button);
  void OnLongPress(ToolBtn& button);
  ToolBtn* FindHotkey(const SharedStack& stack) const;

  InventoryPlayer& _inventory;
  float _scale = Theme::ToolboxScale;
  ::Hotkeys* _hotkeys = nullptr;
  std::vector<ToolBtn*> _hotkeysItems;
  std::vector<Handle<ToolboxWnd>> _windows;
  InventoryWnd* _inventoryWnd = nullptr;
  SignWnd* _sign = nullptr;
  CraftWnd* _craft = nullptr;
  FurnaceWnd* _furnace = nullptr;
  ChestWnd* _chest = nullptr;
  ArmorWnd* _armor = nullptr;
};
