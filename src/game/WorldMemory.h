// What a player would miss if it were gone when he opens his world again: his place, what he carries, the land round
// him, and all that lives, lies and is kept in it.
//
//   const WorldMemory before(game);
//   ...                                                // left, and opened again
//   Tell(WorldMemory(game).Changes(before));           // "health was 20, is 12; block 3 64 5 was 46 0, is 0 0; "
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/Vector2i.h"

class Chunk;
class Game;
class Map;
class Player;

class WorldMemory {
 public:
  WorldMemory() = default;
  explicit WorldMemory(Game& game);

  // What is not as it was then; empty when everything is.
  std::string Changes(const WorldMemory& before) const;

 private:
  void RememberPlayer(const Map& map, Player& player);
  void RememberThings(const Chunk& chunk);
  void RememberLand(const Chunk& chunk);

  std::map<std::string, std::string> _facts;
  std::unordered_map<Vector2i, std::vector<uint16_t>> _land;  // of each chunk: ids and metadata
};
