// A flat land in which entities live, at simulated time. The highest block is stone at 63, so feet stand at 63.5.
//
//   Meadow meadow;
//   Walker& walker = meadow.Add<Walker>({0, 63.5f, 0});
//   walker.MoveStrafing = 1;
//   meadow.Tick(20);
#pragma once

#include <gmock/gmock.h>

#include <string>

#include "core/TimeController.h"
#include "core/settings/Globals.h"
#include "engine/Engine.h"
#include "engine/Time.h"
#include "engine/scene/SceneObject.h"
#include "entities/EntityList.h"
#include "entities/LivingEntity.h"
#include "entities/models/ModelBase.h"
#include "support/World.h"

// Runs the engine in simulated time without output, so that a test can step a flat world frame by
// frame. Each frame reaches Housekeeper, which updates the map and moves the meadow's clock by the
// length of that frame; Tick watches this clock to know when to stop. Add builds an object, its
// body and then the entity, and In reads back what a chunk lists. The engine and LocalPlayer are
// shared by the whole program, so the destructor stops the one and clears the other.
inline constexpr float kGround = 63.5f;

// Does nothing by itself.
class Walker : public LivingEntity {
 public:
  static void AddBody(SceneObject& object) { SceneObject::Create("Model", &object).Add<ModelBase>(); }
  const EntityType& Type() const override { return *type; }
  std::string_view Id() const override { return "Walker"; }
  int MaxHealth() const override { return 20; }
  bool DamageEntity(int damage, Entity*) override {
    damages.push_back(damage);
    return true;
  }
  bool IsAfraidOfSunlight() const override { return isAfraid; }

  const EntityType* type = &EntityType::Living;
  bool isAfraid = false;
  std::vector<int> damages;
};

class Meadow {
 public:
  explicit Meadow(World::Options options = {}) {
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    Globals::GameType = GameType::Survival;
    world = std::make_unique<World>(options);
    SceneObject& object = SceneObject::Create("World");
    object.Add<Housekeeper>(*this);
    object.Add<EntityList>();
    for (const ChunkPtr& chunk : map().Chunks())
      for (int y = 0; y < 8; ++y) chunk->GetChunklet(y).Enable();
  }
  ~Meadow() {
    // The engine stops while world and clock still exist, because Housekeeper reaches both through
    // its reference to the meadow.
    Engine::Stop();
    LivingEntity::LocalPlayer = nullptr;
  }

  Map& map() { return world->map; }
  void Put(Vector3i position, int id, int metadata = 0) {
    map().SetBlockAndRecompute(Cell(id, metadata), position, Announce::No);
  }

  // T needs a static AddBody, as Walker has. It runs before T itself is added to the object.
  template <typename T>
  T& Add(Vector3 feet) {
    SceneObject& object = SceneObject::Create("Walker");
    object.SetLocalPosition(feet);
    T::AddBody(object);
    T& entity = object.Add<T>();
    entity.SetPosition(feet);
    return entity;
  }

  void Frame() { Engine::RunFrame(); }
  // Up to the frame in which so many more have passed.
  void Tick(int count = 1) {
    // Counts ticks, not frames: from tick 40, Tick(20) runs frames until the clock shows at least
    // 60. With 0 no frame runs.
    for (int64_t end = clock.Ticks() + count; clock.Ticks() < end;) Frame();
  }
  // All that the chunk lists.
  std::vector<std::string> In(Vector2i chunk) {
    std::vector<std::string> ids;
    for (Entity* entity : map().GetChunk(chunk)->Entities()) ids.emplace_back(SceneEntity::Of(*entity).Id());
    return ids;
  }

  std::unique_ptr<World> world;
  TimeController clock;

 private:
  struct Housekeeper : Component {
    explicit Housekeeper(Meadow& owner) : meadow(owner) {}
    void OnEarly() override {
      meadow.map().Update();
      meadow.clock.Advance(Time::FrameSeconds());
    }
    Meadow& meadow;
  };
};
