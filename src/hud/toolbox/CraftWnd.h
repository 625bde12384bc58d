// The recipes that can be made here, in four groups, and what the chosen one needs. It crafts nothing itself:
//
//   toolbox.ShowToolboxWindow(Toolbox::WindowType::Craft);
//   toolbox.Craft()->SetRecipesList(CraftingFactory::AllRecipes());
//   Listen(toolbox.Craft()->CraftButtonClicked, [&](const Recipe& recipe) { ItemMoves::Craft(recipe, inventory); });
#pragma once

#include <vector>

#include "hud/toolbox/CraftButton.h"
#include "hud/toolbox/CraftDescriptionSection.h"
#include "hud/toolbox/CraftListItem.h"
#include "hud/toolbox/ToolboxWnd.h"
#include "world/items/CraftingFactory.h"

class CraftWnd : public ToolboxWnd {
 public:
  explicit CraftWnd(InventoryPlayer& inventory)
      : ToolboxWnd(ToolboxWindowType::Craft, ::LocationType::Craft), _inventory(inventory) {}

  void SetRecipesList(std::vector<const Recipe*> recipes);  // and shows the blocks among them
  void Initialize();                                        // counts anew what the player has
  void Refresh() override { Initialize(); }
  const Recipe* SelectedRecipe() const { return _selectedRecipe; }  // none in an empty list

  Event<const Recipe&> CraftButtonClicked;
  Event<const std::vector<ItemStack>&> CraftShortageRsources;  // in its place: what is missing, and how much

 protected:
  void Build(Ui ui) override;
  void OnShown() override { Initialize(); }

 private:
  void ShowGroup(CraftGroup group);
  void Select(const Recipe* recipe);
  void CraftButtonOnClicked();

  InventoryPlayer& _inventory;
  std::vector<const Recipe*> _recipes;
  const Recipe* _selectedRecipe = nullptr;
  CraftButton* _craftButton = nullptr;
  CraftDescriptionSection _description;
  Control<UIScrollViewAdv> _list;
  RowPool<CraftListItem> _rows;
  Control<Toggle> _blockTab;
};
