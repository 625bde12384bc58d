// The button that crafts. It holds the ingredients of a recipe, each with how many the player has and needs: "3/4".
// It is darker while something is missing.
#pragma once

#include <array>

#include "hud/toolbox/ToolBtn.h"

class InventoryPlayer;
struct Recipe;

class CraftButton : public Component {
 public:
  static CraftButton& Make(const Ui& column);

  void Init(const Recipe* recipe, const InventoryPlayer& inventory);  // none clears it
  void Clear();
  Event<> Clicked;

  void OnCreated() override;

 private:
  Control<UIButtonAdv> _button;
  std::array<ToolBtn*, 3> _items{};
};
