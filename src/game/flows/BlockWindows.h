// Opens and closes the windows of the toolbox: the bag and what it leads to, and those of blocks. Chests, furnaces and
// the workbench open on a tap, in survival only; a sign is written when it is placed, in every world.
#pragma once

#include <cstdint>

#include "core/maths/Vector3i.h"
#include "engine/scene/Component.h"

class Game;
class HUD;
class PlayState;

class BlockWindows : public Component {
 public:
  BlockWindows(Game& game, HUD& hud, PlayState& playState) : _game(game), _hud(hud), _playState(playState) {}

  void OnCreated() override;

 private:
  void BindSurvivalWindows();
  void ToolboxOnShowPaletteBtnClicked();
  void BlockOnClicked(uint8_t blockId, Vector3i position);

  Game& _game;
  HUD& _hud;
  PlayState& _playState;
};
