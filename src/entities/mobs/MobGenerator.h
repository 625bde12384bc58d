// Brings creatures into a survival world: animals onto new land and every 20 seconds, monsters every 10 unless the
// world is peaceful, as long as there are not too many. Each chunk may get one group of a kind that its biome lists,
// where the light suits the kind and the player is not near.
//
//   auto& mobs = game.Add<MobGenerator>(map, clock);                  // switched off, it brings nobody
//   MapGenerator land(type, seed, false, mobs.CreaturePass());
//
//   MobGenerator::ForceSpawnMob(EntityList::GetMobPrototypeById("Sheep"), point);     // in any game
#pragma once

#include <memory>
#include <string_view>

#include "engine/scene/Component.h"
#include "terrain/MapGenerator.h"
#include "terrain/SpawnList.h"

class Mob;
struct MobKind;
class TimeController;

class MobGenerator : public Component {
 public:
  static constexpr int MinMobGenerationDistanceSqr = 256;  // from the player

  // Takes its caps from the settings and from Globals as they are now.
  MobGenerator(Map& map, TimeController& clock);

  // Hears of new chunks on any thread. Each gets its animals once, on the first tick that finds it in the window.
  MapGenerator::CreaturePass CreaturePass() const;

  // ---- Passes ----
  void GenerateMobs(CreatureType type);  // over the loaded chunks, until the cap is reached
  void Decorate(Chunk& chunk, Randomizer& random, CreatureType type);
  // The surface of a column, or one time in three its lowest cave; 0 where a tree stands.
  static int GetSpawnHeight(const Chunk& chunk, Randomizer& random, int x, int z);

  // ---- Beyond the caps; none for no kind, and outside the loaded world ----
  static Mob* ForceSpawnMob(const MobKind* kind, Vector3 point);  // in the middle of the cell there
  static Mob* SpawnMobAt(std::string_view id, Vector3 feet);      // exactly there

  // ---- How many there are, and may be. Every mob counts, however it came ----
  static int GetMobCountOnMap(CreatureType type);
  int GetMaxMobCountOnMap(CreatureType type) const;
  int GetAvailableGenerationAmount(CreatureType type) const;  // negative above the cap
  bool CanInstantiateMob(std::string_view id) const;          // true for what is no mob
  // Mobs call these. Only monsters and creatures are counted: any other type is a NotImplementedError.
  static void IncrementMobsCount(CreatureType type);
  static void DecrementMobsCount(CreatureType type);

  void OnCreated() override;

 private:
  struct NewChunks;
  void PopulateNewChunks();
  bool CanSpawn(const MobKind& kind, Vector3i cell) const;

  Map& _map;
  TimeController& _clock;
  int _creatureMaxCount, _monsterMaxCount;
  std::shared_ptr<NewChunks> _newChunks;
};
