// Looks after what blocks are beyond their cells: tile entities, growth and drops. One for each game, on the main
// thread:
//
//   BlockKeeper keeper(map);
//   keeper.Tick();              // each game tick
//
// It gives chests and furnaces their slots, lets furnaces burn and plants grow, spills the slots of removed containers,
// lets harvested blocks drop what they yield, and takes the text of a removed sign away. In creative games only signs
// keep anything, and nothing drops or ticks.
#pragma once

#include <vector>

#include "core/maths/Vector3i.h"
#include "engine/Event.h"
#include "world/blocks/RandomTicksController.h"
#include "world/blocks/TileEntity.h"

class BlockData;
class Map;

class BlockKeeper {
 public:
  explicit BlockKeeper(Map& map);
  void Tick();

 private:
  void OnBlockAdded(Vector3i position, BlockData cell);
  void OnBlockRemoved(Vector3i position, BlockData old);
  void Watch(const SharedTileEntity& tileEntity);

  Map& _map;
  RandomTicksController _randomTicks;
  int _ticks = 0;
  std::vector<SharedTileEntity> _tileEntities;  // those that tick
  Subscription _added, _removed, _harvested, _arrived;
};
