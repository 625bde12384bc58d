// The store inside a game: the HUD's two buttons, the offer when a recipe lacks gold or diamonds, and the things that
// are bought. What does not fit into the inventory falls at the player's feet, and the world is saved at once.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "store/items/StoreItem.h"
#include "world/items/ItemStack.h"

class BuyItemWnd;
class Game;
class HUD;
class PlayState;

class Shopping : public Component {
 public:
  Shopping(Game& game, HUD& hud, PlayState& playState) : _game(game), _hud(hud), _playState(playState) {}

  void OnCreated() override;

 private:
  bool TakeResources(const std::vector<ItemStack>& stacks);
  void OnShortageResources(const std::vector<ItemStack>& missing);
  BuyItemWnd& MoreResourcesDialog();
  Routine ShowStoreWnd(StoreItemType type, uint8_t resType = 0);

  Game& _game;
  HUD& _hud;
  PlayState& _playState;
  Handle<BuyItemWnd> _moreResourcesDialog;
  uint8_t _missingResource = 0;  // that it offers
};
