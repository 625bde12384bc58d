// A player among creatures, on flat land at simulated time. What they leave or give falls to the ground.
//
//   Pasture pasture;
//   auto& cow = pasture.Spawn<AnimalEntity>("Cow", {0, kGround, 3});
//   pasture.Hold(BlockSet::Wheat);
//   pasture.Tap(cow);
//   pasture.Within(100, [&] { return cow.IsInLove(); });
#pragma once

#include <functional>
#include <map>

#include "core/Nbt.h"
#include "engine/Random.h"
#include "entities/mobs/Mob.h"
#include "entities/things/DroppableItem.h"
#include "player/SurvivalController.h"
#include "support/Camp.h"

class Pasture : public Camp {
 public:
  Pasture() {
    Random::SetSeed(1);
    SceneObject::Create("Survival").Add<SurvivalController>(player);
  }
  ~Pasture() { LightComputer::SetSkyLightOffset(0); }

  template <typename Class = Mob>
  Class& Spawn(std::string_view id, Vector3 feet = {0, kGround, 4}) {
    return dynamic_cast<Class&>(EntityList::Instance()->Instantiate(id, feet));
  }
  // One that stands where it is put, whatever happens.
  template <typename Class = Mob>
  Class& SpawnDull(std::string_view id, Vector3 feet = {0, kGround, 4}) {
    Class& mob = Spawn<Class>(id, feet);
    mob.Tasks().Clear();
    mob.TargetTasks().Clear();
    return mob;
  }
  // As if its chunk were stored and loaded. The old one is gone.
  template <typename Class>
  Class& Reload(Class& mob) {
    const auto record = mob.Record();
    const ChunkPtr chunk = mob.OwnerChunk();
    mob.Dispose();
    return dynamic_cast<Class&>(*Entity::Restore(*record, *chunk));
  }

  bool Tap(Mob& mob, int damage = 1) { return mob.DamageEntity(damage, &player); }
  void LetNightFall() {
    clock.Init(18000);
    LightComputer::SetSkyLightOffset(-11);
  }
  void Fill(Vector3i from, Vector3i to, int id) {
    for (int x = from.x; x <= to.x; ++x)
      for (int y = from.y; y <= to.y; ++y)
        for (int z = from.z; z <= to.z; ++z) Put({x, y, z}, id);
  }

  // After how many ticks it holds; -1 when it never does in so many.
  int Within(int ticks, const std::function<bool()>& holds) {
    for (int tick = 0; tick <= ticks; ++tick, Tick()) {
      if (holds()) return tick;
    }
    return -1;
  }

  template <typename Class = Mob>
  std::vector<Class*> Every(std::string_view id) {
    std::vector<Class*> found;
    for (const ChunkPtr& chunk : map().Chunks()) {
      for (Entity* entity : chunk->Entities()) {
        if (SceneEntity::Of(*entity).Id() == id) found.push_back(&dynamic_cast<Class&>(*entity));
      }
    }
    return found;
  }
  // How many of each item.
  std::map<int, int> Lying() {
    std::map<int, int> counts;
    for (auto* item : Every<DroppableItem>("Item")) counts[item->Stack()->ItemId()] += item->Stack()->StackSize();
    return counts;
  }
};

// The same record with one tag changed or, for none, left out.
inline NbtCompound Changed(const NbtCompound& record, std::string_view name, std::optional<NbtValue> value) {
  NbtCompound changed;
  for (const NbtTag& tag : record.Tags()) {
    if (tag.name != name || value) changed.Add(tag.name, tag.name == name ? *value : tag.value);
  }
  return changed;
}
