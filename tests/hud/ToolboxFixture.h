// A player on flat land with a toolbox, wired as the game does it, beside a chest, a furnace and a sign.
#pragma once

#include <map>

#include "hud/toolbox/ItemMoves.h"
#include "hud/toolbox/Toolbox.h"
#include "support/Camp.h"
#include "support/Screen.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"

// Base for tests that need a toolbox together with its player; a test can also build one directly
// to choose another game type. Members are initialized in the order of their declaration, so the
// containers stand in the world before the toolbox is made.
class ToolboxCamp : public Camp {
 public:
  using Type = Toolbox::WindowType;
  // They lie in chunk (0, 0), the one Place adds its containers to.
  static constexpr Vector3i kChest{3, 64, 0}, kFurnace{4, 64, 0}, kSign{5, 64, 0};

  explicit ToolboxCamp(GameType type = GameType::Survival, int hotkeys = 4)
      : Camp(type),
        chest(Place<ChestTileEntity>(kChest, BlockSet::CHEST_ID)),
        furnace(Place<FurnaceTileEntity>(kFurnace, BlockSet::FURNACE_ID)),
        sign(Place<SignTileEntity>(kSign, BlockSet::StandingSignId)),
        toolbox(*Ui(Interface::Root()).Layers("Toolbox").Add<Toolbox>(Bag())) {
    // Records a copy of what falls, which keeps its size even if the stack is changed later. No
    // entity is made, so callers get null.
    Entity::Drop = [this](const ItemStack& stack, Vector3, bool) -> Entity* {
      fallen.push_back(stack.Copy());
      return nullptr;
    };
    // Set ahead of Init. The tests of the hot bar count on the default of four slots.
    Hotkeys::Count = hotkeys;
    toolbox.Init();
    toolbox.Reposition(700, 300);
    // Stands in for the game: a chosen stack goes into the player's hand.
    toolbox.Listen(toolbox.Select, [this](const SharedStack& stack, bool) { player.SetCurrentItem(stack); });
    toolbox.Listen(ToolboxWnd::CloseButtonClicked, [this] { Open(Type::None); });
    // Null in creative, where nothing is crafted.
    if (CraftWnd* craft = toolbox.Craft()) {
      toolbox.Listen(craft->CraftButtonClicked, [this](const Recipe& recipe) { ItemMoves::Craft(recipe, Bag()); });
    }
    Frame();
  }

  // Shows the window first and then hands it its container or recipes. Craft must not be opened in
  // creative, as there is no such window.
  void Open(Type type) {
    toolbox.ShowToolboxWindow(type);
    if (type == Type::Chest) toolbox.Chest()->Initialize(chest);
    if (type == Type::Furnace) toolbox.Furnace()->Initialize(furnace);
    if (type == Type::Sign) toolbox.Sign().Initialize(sign);
    if (type == Type::Craft) toolbox.Craft()->SetRecipesList(CraftingFactory::AllRecipes());
  }

  // Both numbers are cut to eight bits, so a count above 255 would wrap around.
  static SharedStack New(int id, int count = 1) {
    return std::make_shared<ItemStack>(ItemSet::Get(uint8_t(id)), uint8_t(count));
  }
  // Into the first empty slot, and not into the hot bar.
  SharedStack Give(int id, int count = 1) {
    // The bag needs an empty slot, since the index is negative when it is full. The returned stack
    // is what the tests then name as the one to move.
    const SharedStack stack = New(id, count);
    Bag().SetItem(Bag().GetFirstEmptyStackIndex(), stack);
    return stack;
  }
  // Each turn takes one empty slot, and the loop ends when the index turns negative. Stacks of 64
  // leave no room for more of the same item.
  void FillTheBag(int id = BlockSet::DIRT_ID) {
    while (Bag().GetFirstEmptyStackIndex() >= 0) Give(id, 64);
  }
  int Count(int id) { return Bag().GetItemCount(uint8_t(id), 0); }
  // The chunk forgets the container, but the shared pointers of the fixture keep the object itself
  // alive.
  static void Destroy(TileEntity& container) { container.OwnerChunk()->RemoveTileEntity(container); }

  // ---- Fingers ----
  static Ui Top() { return Ui(Window::Top()->Object()); }
  static Ui UiOf(const ToolBtn& slot) { return Ui(slot.Object()); }
  static void Tap(const Ui& ui) { Screen::Click(ui); }
  // Holds a finger still, at 60 frames a second: 2.5 seconds are 150 frames.
  static void Rest(const Ui& ui, float seconds) {
    const Vector2 place = Screen::MiddleOf(ui);
    Screen::Down(place);
    Screen::RunFrames(int(seconds * 60));
    Screen::Up(place);
  }
  // A hidden label counts as empty, whatever text it still has.
  static std::string TextOf(const Ui& label) { return label.IsShown() ? Control<Label>(label)->Text() : ""; }

  std::shared_ptr<ChestTileEntity> chest;
  std::shared_ptr<FurnaceTileEntity> furnace;
  std::shared_ptr<SignTileEntity> sign;
  Toolbox& toolbox;
  // In the order in which they fell.
  std::vector<SharedStack> fallen;

 private:
  // The block is put first and its container is then added for the same cell. The chunk is fixed,
  // so the cell has to lie in it.
  template <typename T>
  std::shared_ptr<T> Place(Vector3i cell, int block) {
    Put(cell, block);
    const auto container = std::make_shared<T>();
    map().GetChunk({0, 0})->AddTileEntity(container, cell);
    return container;
  }
};
