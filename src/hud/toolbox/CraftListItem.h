// A row of the list of recipes: what it makes, and how many of that the player has. Darker while something is missing.
#pragma once

#include "hud/toolbox/ToolBtn.h"

class InventoryPlayer;
struct Recipe;

class CraftListItem : public ListItem {
 public:
  static CraftListItem& Make(const Ui& list, std::string name);

  void Init(const Recipe& recipe, const InventoryPlayer& inventory);
  void Refresh(const InventoryPlayer& inventory);
  const Recipe& GetRecipe() const { return *_recipe; }
  void SetSelected(bool selected) { Button().SetChosen(selected); }

 private:
  const Recipe* _recipe = nullptr;
  ToolBtn* _result = nullptr;
  Control<UILabelAdvanced> _name;
};
