// The strip at the bottom of the screen: the slots of the hot bar, the bag that opens the inventory, and the name of
// what was chosen above them. The toolbox fills it.
#pragma once

#include "hud/toolbox/BlockNameLabel.h"
#include "hud/toolbox/ToolBtn.h"

class Hotkeys : public Component {
 public:
  static constexpr float kSlotWidth = Theme::SmallestTouch, kCellSpacing = Theme::SmallGap / 2;  // at each side
  // Slots beside the bag, 2 to 8. The HUD sets it, and Toolbox::Reposition follows.
  static inline int Count = 8;

  static Hotkeys& Make(const Ui& parent);
  ToolBtn& AddSlot();

  Event<> ShowPaletteBtnClicked;
  Event<bool> ShowPaletteBtnPressed;
  UIButtonAdv& ShowPaletteBtn() const { return *_bag; }  // for the key that stands for it
  ::BlockNameLabel& BlockNameLabel() const { return *_name; }

  bool Enabled() const { return Object().IsSwitchedOn(); }
  void SetEnabled(bool enabled) { Object().SetActive(enabled); }
  // Of the middle of its lower edge, from that of the toolbox.
  Vector2 Position() const;
  void SetPosition(Vector2 position);
  float TopInPixels() const;

  void OnCreated() override;

 private:
  Ui _slots;
  Control<UIButtonAdv> _bag;
  Control<::BlockNameLabel> _name;
};
