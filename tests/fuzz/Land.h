// One chunk of flat land with a player, where creatures live, furnaces burn and signs are read: as much of a game as
// can be made anew for each input.
#pragma once

#include "engine/Random.h"
#include "player/Player.h"
#include "player/SurvivalController.h"
#include "render/building/ChunkletBuilder.h"
#include "render/building/SignTexts.h"
#include "support/Meadow.h"
#include "world/blocks/BlockKeeper.h"

class Land : public Meadow {
 public:
  static constexpr Vector3 kMiddle{-8, kGround, 8};  // in the scene

  explicit Land(const PlayerState& state = {.position = kMiddle}, GameType type = GameType::Survival)
      : Meadow({.radius = 0}), player(Player::Make()), _keeper(map()) {
    Globals::GameType = type;
    player.Restore(state);
    player.SetCurrentItem(state.currentItem);
    player.SetTakesPart(true);
    if (type == GameType::Survival) SceneObject::Create("Survival").Add<SurvivalController>(player);
    SceneObject::Create("Signs").Add<SignTexts>(map(), *player.Head);
    clock.Init(1000);
    _ticks = clock.Tick.Subscribe([this] { _keeper.Tick(); });
  }

  // The sections round the ground.
  void BuildMeshes() {
    for (int y : {3, 4}) ChunkletBuilder::Build(*map().GetChunkletData({0, y, 0}));
  }

  Player& player;

 private:
  BlockKeeper _keeper;
  Subscription _ticks;
};
