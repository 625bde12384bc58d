#include "game/flows/BlockWindows.h"

#include "game/Game.h"
#include "game/PlayState.h"
#include "hud/HUD.h"
#include "hud/toolbox/ItemMoves.h"
#include "hud/toolbox/Toolbox.h"
#include "player/Player.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"

using WindowType = Toolbox::WindowType;

namespace {

template <typename Kind>
std::shared_ptr<Kind> TileEntityAt(const Map& map, Vector3i position) {
  return map.GetChunk(Chunk::ToChunkPosition(position))->GetChunkBlockTileEntity<Kind>(position);
}

}  // namespace

void BlockWindows::OnCreated() {
  Listen(Block::Clicked(), [this](uint8_t id, Vector3i position, int) { BlockOnClicked(id, position); });
  Listen(_hud.Toolbox().Hotkeys().ShowPaletteBtnClicked, [this] { ToolboxOnShowPaletteBtnClicked(); });
  Listen(ToolboxWnd::CloseButtonClicked, [this] { _playState.CloseToolbox(); });
  if (Globals::IsSurvival()) Listen(_hud.Initialized, [this] { BindSurvivalWindows(); });
}

void BlockWindows::BindSurvivalWindows() {
  Toolbox& toolbox = _hud.Toolbox();
  Listen(toolbox.Inventory().ArmorButtonClicked, [this] { _playState.ShowToolbox(WindowType::Armor); });
  Listen(toolbox.Inventory().CraftButtonClicked, [this, &toolbox] {
    if (_playState.ShowToolbox(WindowType::Craft)) toolbox.Craft()->SetRecipesList(CraftingFactory::SimpleRecipes());
  });
  Listen(toolbox.Craft()->CraftButtonClicked,
         [this](const Recipe& recipe) { ItemMoves::Craft(recipe, _game.Player().Inventory()); });
}

void BlockWindows::ToolboxOnShowPaletteBtnClicked() {
  _playState.ShowToolbox(ToolboxWnd::IsShowing() ? WindowType::None : WindowType::Inventory);
}

void BlockWindows::BlockOnClicked(uint8_t blockId, Vector3i position) {
  using namespace BlockSet;
  const Toolbox& toolbox = _hud.Toolbox();
  if (blockId == StandingSignId || blockId == WallSignId) {
    const auto sign = TileEntityAt<SignTileEntity>(_game.Map(), position);
    if (sign && _playState.ShowToolbox(WindowType::Sign)) toolbox.Sign().Initialize(sign);
  } else if (!Globals::IsSurvival()) {
    return;
  } else if (blockId == CHEST_ID) {
    const auto chest = TileEntityAt<ChestTileEntity>(_game.Map(), position);
    if (chest && _playState.ShowToolbox(WindowType::Chest)) toolbox.Chest()->Initialize(chest);
  } else if (blockId == FURNACE_ID || blockId == FURNACE_ACTIVE_ID) {
    const auto furnace = TileEntityAt<FurnaceTileEntity>(_game.Map(), position);
    if (furnace && _playState.ShowToolbox(WindowType::Furnace)) toolbox.Furnace()->Initialize(furnace);
  } else if (blockId == WORK_BENCH_ID) {
    if (_playState.ShowToolbox(WindowType::Craft)) toolbox.Craft()->SetRecipesList(CraftingFactory::AllRecipes());
  }
}
