// The windows of the toolbox, full of things, for an inventory of their own.
#include "core/settings/DeviceInfo.h"
#include "driver/Sweep.h"
#include "hud/toolbox/Toolbox.h"
#include "support/Carrier.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

using namespace BlockSet;
using Type = Toolbox::WindowType;

// The toolbox is built on the inventory inside this Carrier, so the Carrier has to stay until the
// toolbox is destroyed.
std::optional<Carrier> player;
Handle<Toolbox> made;

// The count is cut to what the item can stack to, so callers may ask for 64 of anything.
SharedStack New(int id, int count) {
  const Item& item = ItemSet::Get(uint8_t(id));
  const auto stack = std::make_shared<ItemStack>(item, uint8_t(std::min(count, item.MaxStackSize())));
  // The last digit of the uncut count sets the wear in tenths: 24 gives 4 tenths, so an item with
  // a durability of 250 gets 100 damage. A count that ends in 0 leaves it whole.
  stack->DamageItem(int16_t(item.MaxDurability() * (count % 10) / 10));
  return stack;
}

// Fills every slot of the span by a fixed rule, so each run shows the same picture. The ids repeat
// after the last one, and the counts stay within 1 to 64: the first three slots ask for 24, 47 and
// 6.
void Fill(std::span<SharedStack> slots) {
  constexpr int kIds[] = {IRON_PICK_ID, WOOD_ID,    Coal,         IRON_ORE_ID,    SAND_ID,      STICK_ID, SLAB_ID,
                          PUMPKIN_ID,   GoldHelmet, LeatherBoots, IronChestPlate, Bread,        TNT_ID,   WOOD_PICK_ID,
                          DIRT_ID,      GoldBoots,  IronLeggins,  GOLD_INGOT_ID,  DiamondHelmet};
  for (size_t i = 0; i < slots.size(); i++) slots[i] = New(kIds[i % std::size(kIds)], int(1 + (i + 1) * 23 % 64));
}

// Makes a new player, and a toolbox on his inventory with the wanted window open. In Creative
// nothing is filled in or worn. What an earlier call made must be undone first, since emplace
// destroys the Carrier that the old toolbox refers to.
Toolbox& Open(Type type, GameType game = GameType::Survival) {
  InventoryPlayer& inventory = player.emplace(game).Inventory();
  if (game == GameType::Survival) {
    Fill(inventory.Contents());
    for (int i = 0; i < InventoryPlayer::MaxHotBarSize; i++) inventory.AddItemStackToHotBar(inventory.GetItem(i));
    // These indices rely on the order of kIds: Fill has put IronChestPlate in slot 10 and
    // DiamondHelmet in slot 18. Whoever reorders that list must change them too.
    for (int i : {10, 18}) inventory.WearArmor(inventory.GetItem(i));
  }
  inventory.SetCurrentItem(inventory.HotBar()[0]);
  Hotkeys::Count = 8;
  Toolbox& toolbox = *Ui(Interface::Root()).Layers("Toolbox").Add<Toolbox>(inventory);
  if (DeviceInfo::IsTablet()) toolbox.SetScale(1);
  toolbox.Init();
  toolbox.Reposition(toolbox.Container().Size().x, 0);
  toolbox.ShowToolboxWindow(type);
  made = &toolbox;
  return toolbox;
}

void Add(std::string name, std::function<void()> show) {
  const auto undo = [] {
    // The toolbox goes before the player whose inventory it refers to. The test covers a show that
    // failed before it had a toolbox.
    if (made) made->Object().Destroy();
    player.reset();
  };
  Sweep::Add(std::move(name), std::move(show), {.undo = undo});
}

const Journey::Steps kWindows([] {
  Add("InventoryWnd", [] { Open(Type::Inventory); });
  Add("InventoryWnd-creative", [] { Open(Type::Inventory, GameType::Creative); });
  Add("ArmorWnd", [] { Open(Type::Armor); });
  Add("CraftWnd", [] { Open(Type::Craft).Craft()->SetRecipesList(CraftingFactory::AllRecipes()); });
  for (const std::string group : {"Tools", "Armor", "Items"}) {
    // The group is captured by value, because the loop's variable is gone by the time the sweep
    // shows the window.
    Add("CraftWnd-" + group, [group] {
      CraftWnd& craft = *Open(Type::Craft).Craft();
      craft.SetRecipesList(CraftingFactory::AllRecipes());
      // The toggle is looked up by its name in the window, so the three group names must match
      // those of the toggles.
      Control<Toggle>(Ui(craft.Object())[group])->OnClick();
    });
  }
  Add("ChestWnd", [] {
    ChestWnd& window = *Open(Type::Chest).Chest();
    const auto chest = std::make_shared<ChestTileEntity>();
    // Only the first 17 slots are filled, so that full and empty ones show side by side.
    Fill(chest->Contents().first(17));
    window.Initialize(chest);
  });
  Add("FurnaceWnd", [] {
    const auto furnace = std::make_shared<FurnaceTileEntity>();
    furnace->SetItem(FurnaceTileEntity::Source, New(IRON_ORE_ID, 12));
    furnace->SetItem(FurnaceTileEntity::Fuel, New(Coal, 64));
    furnace->Restore(800, 120);
    Open(Type::Furnace).Furnace()->Initialize(furnace);
  });
  Add("SignWnd", [] {
    Open(Type::Sign).Sign().Initialize(std::make_shared<SignTileEntity>());
    // The text goes to whichever field is selected, so this counts on the sign's window having
    // selected its own. It mixes a long run without a break, an umlaut and Cyrillic.
    InputField::Selected()->SetText("WWWWWWWWWWWWWWWWelcome home,  mind the sheep!Grüße, привет");
  });
});

}  // namespace
