// What a player would miss if it were gone when he opens his world again: his place, what he carries, the land that is
// loaded, and all that lives, lies and is kept in it.
//
//   const WorldMemory before(game);
//   ...                                                // left, and opened again
//   Tell(WorldMemory(game).Changes(before));           // "health was 20, is 12; block 3 64 5 was 46 0, is 0 0; "
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/maths/Vector2i.h"
#include "engine/Maths.h"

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

  // What the player has, and all that is stored of a chunk but for what moves, in a line each.
  static std::string Describe(Player& player);
  static std::string Describe(const Chunk& chunk);
  // How many there are of each item in the bag, or in a chunk: in chests and furnaces, and on the ground.
  using Counts = std::map<int, int>;
  static Counts CountThings(Player& player);
  static Counts CountThings(const Chunk& chunk);

 private:
  using Facts = std::map<std::string, std::multiset<std::string>>;  // several things may lie in a cell
  struct ChunkMemory {
    std::vector<uint16_t> cells;  // ids and metadata; empty where nothing is loaded
    Facts things;                 // that live and lie there
    Facts kept;                   // by its chests, furnaces and signs
  };
  void RememberPlayer(const Map& map, Player& player);
  void RememberThings(const Chunk& chunk);
  static Facts FactsOf(Player& player);
  static std::vector<uint16_t> CellsOf(const Chunk& chunk);
  static std::string Compare(const Facts& before, const Facts& now);
  static std::string Compare(Vector2i chunk, const std::vector<uint16_t>& before, const std::vector<uint16_t>& now);

  bool IsLoaded(Vector2i chunk) const;
  bool HasSameNeighbours(const WorldMemory& before, Vector2i chunk) const;
  std::string CompareLook(const WorldMemory& before) const;

  Facts _player;
  std::optional<Quaternion> _look;  // none for a rider, who is mounted again and then looks where the horse does
  std::unordered_map<Vector2i, ChunkMemory> _chunks;
};
