/*
 * Lists recipes by group, with the chosen one's ingredients and description beside them.
 * SetRecipesList stores the recipes and opens the Block group; a tab calls ShowGroup, which fills
 * the rows and selects the first. Select is the one place that changes _selectedRecipe and brings
 * description, button and rows in line with it. The recipes are held by pointer throughout, so
 * they must outlive their stay in the window.
 */
#include "hud/toolbox/CraftWnd.h"

#include "core/Audio.h"
#include "player/InventoryPlayer.h"
#include "world/blocks/BlockIds.h"
#include "world/items/ItemSet.h"

namespace {

struct GroupTab {
  CraftGroup group;
  const char* name;
  uint8_t icon;
};

constexpr GroupTab kTabs[] = {
    {CraftGroup::Block, "Blocks", BlockSet::BRICK_BLOCK_ID},
    {CraftGroup::Tool, "Tools", BlockSet::IRON_PICK_ID},
    {CraftGroup::Armor, "Armor", BlockSet::IronChestPlate},
    {CraftGroup::Item, "Items", BlockSet::Bread},
};

}  // namespace

void CraftWnd::Build(Ui ui) {
  const Ui columns = MakeSheet(ui, Term("Game_CRAFT")).content.Row("Columns").Flex();
  const Ui left = columns.Column("Recipe").Width(Theme::SheetSection);
  _craftButton = &CraftButton::Make(left);
  Listen(_craftButton->Clicked, [this] { CraftButtonOnClicked(); });
  _description = CraftDescriptionSection(left);
  _description.Background().Inset();

  _list = columns.ScrollColumn("Recipes").Inset().Gap(Theme::SmallGap).Flex();
  _rows =
      RowPool<CraftListItem>([this](std::string name) -> auto& { return CraftListItem::Make(_list, std::move(name)); });

  const Ui tabs = columns.Column("Groups").Gap(Theme::SmallGap).Width(Theme::Control);
  for (const GroupTab& row : kTabs) {
    // The handler keeps a reference to the table's row, which works after the loop because kTabs
    // is static.
    const Ui tab = tabs.Tab(row.name, {}, {}, [this, &row] { ShowGroup(row.group); }).Flex();
    tab.Child<ItemIcon>("Icon", ItemSet::Find(row.icon)).Size(Vector2(Theme::Knob));
    if (row.group == CraftGroup::Block) _blockTab = tab;
  }
}

void CraftWnd::SetRecipesList(std::vector<const Recipe*> recipes) {
  _recipes = std::move(recipes);
  _blockTab->SetOn(true);
  // Called directly, so the list is filled anew even if the Block tab was on already.
  ShowGroup(CraftGroup::Block);
}

void CraftWnd::ShowGroup(CraftGroup group) {
  // The rows of the last group go back first, so that Count and the indices below cover this group
  // only.
  _rows.PutAllBack();
  for (const Recipe* recipe : _recipes) {
    if (recipe->group != group) continue;
    CraftListItem& row = _rows.Get();
    row.Init(*recipe, _inventory);
    row.OnClick([this, recipe](ListItem&) { Select(recipe); });
  }
  // An empty group selects nothing, which clears the description and the button.
  Select(_rows.Count() > 0 ? &_rows[0].GetRecipe() : nullptr);
  _list->ResetPosition();
}

void CraftWnd::Select(const Recipe* recipe) {
  _selectedRecipe = recipe;
  // Opening a group that has recipes sounds as well, since it selects the first one.
  if (recipe) Audio::PlayButtonClick();
  _description.SetText(recipe ? Computed([recipe] { return recipe->Description(); }) : Caption());
  _craftButton->Init(recipe, _inventory);
  // Recipes are compared by address, so one row at most is marked unless the list holds the same
  // pointer twice.
  for (size_t i = 0; i < _rows.Count(); i++) _rows[i].SetSelected(&_rows[i].GetRecipe() == recipe);
}

void CraftWnd::Initialize() {
  // Recounts what is on screen and leaves the group, the choice and the scroll position alone.
  for (size_t i = 0; i < _rows.Count(); i++) _rows[i].Refresh(_inventory);
  _craftButton->Init(_selectedRecipe, _inventory);
}

void CraftWnd::CraftButtonOnClicked() {
  Audio::PlayButtonClick();
  if (!_selectedRecipe) return;
  if (!_selectedRecipe->CanBeCrafted(_inventory)) {
    // When something is missing, the event carries what is short, and the window stays as it was.
    return CraftShortageRsources.Raise(_selectedRecipe->GetShortageRsources(_inventory));
  }
  // The inventory is not touched here; that is left to the listeners. The recount comes after
  // them, so that it shows what they changed.
  CraftButtonClicked.Raise(*_selectedRecipe);
  Initialize();
}
