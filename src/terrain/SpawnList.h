// Which creatures may appear in a biome, each as often as its weight says.
//
//   const SpawnList& list = biome.GetSpawnableList(CreatureType::Creature);
//   if (list.TotalWeight() > 0) Spawn(list.GetRandomItemWeighted(random).mob);
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "core/maths/Randomizer.h"
#include "engine/Errors.h"
#include "engine/Random.h"

enum class CreatureType : int32_t { Monster, Creature, WaterCreature, Ambient };

struct SpawnListEntry {
  std::string_view mob;  // the id under which it spawns
  int itemWeight;
  int minGroupCount, maxGroupCount;
};

class SpawnList {
 public:
  constexpr SpawnList() = default;
  template <size_t count>
  constexpr SpawnList(const SpawnListEntry (&entries)[count]) : _entries(entries) {
    for (const SpawnListEntry& entry : entries) _totalWeight += entry.itemWeight;
  }

  constexpr auto begin() const { return _entries.begin(); }
  constexpr auto end() const { return _entries.end(); }
  constexpr int TotalWeight() const { return _totalWeight; }  // 0 for a list without entries

  // One entry of a list that has some.
  const SpawnListEntry& GetRandomItemWeighted(Randomizer& random) const {
    int rest = random.Next(_totalWeight);
    for (const SpawnListEntry& entry : _entries) {
      if (rest < entry.itemWeight) return entry;
      rest -= entry.itemWeight;
    }
    throw ArgumentError("Weights or Entries lists are incorrect");
  }
  // Nothing uses these yet: each as often as any other; without a generator, by the shared chance.
  const SpawnListEntry& GetRandomItem(Randomizer& random) const {
    if (_entries.empty()) throw MissingArgumentError("entries", "List is empty");
    return _entries[static_cast<size_t>(random.Next(static_cast<int32_t>(_entries.size())))];
  }
  const SpawnListEntry& GetRandomItem() const { return Random::GetRandomItem(_entries); }

 private:
  std::span<const SpawnListEntry> _entries;
  int _totalWeight = 0;
};
