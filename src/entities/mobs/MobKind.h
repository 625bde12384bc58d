// A kind of creature is a row: how large it is, what it eats, does and leaves behind. Mob and the classes built on it
// read the row; a kind has a class of its own only for what it alone does, such as exploding.
//
// For one more kind: a type in MobTypes.h, a row in MobKinds.cpp, and a body under its id in lower case
// (assets/models/cow.txt). Its voice is the sounds "CowIdle", "CowHurt", "CowDie" and "CowAttack".
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "entities/mobs/Loot.h"
#include "entities/mobs/MobTypes.h"
#include "entities/models/ModelAnimation.h"
#include "terrain/SpawnList.h"

class EntityAIBase;
class Mob;
class SceneObject;

struct MobKind {
  static std::span<const MobKind> All();  // in the order of the registry

  struct Task {
    int priority;  // smaller numbers matter more
    std::function<std::unique_ptr<EntityAIBase>(Mob&)> make;
  };
  enum class Attack : uint8_t {
    None,    // it has no clip for it; hurts at once
    Touch,   // hurts at once, unseen
    Scorch,  // hurts at once, with its voice
    Bite,    // hurts at once, with its clip and its voice
    Strike,  // plays its clip and turns to its victim; then hurts, with its voice
    Pounce,  // the same, but first it ends whatever it played
  };
  struct Size {
    float width, height;
  };
  struct Light {
    int least, most;
  };
  static constexpr int kAnyHeight = 1 << 20;

  const EntityType* type;
  Mob& (*make)(SceneObject& object, const MobKind& kind);  // gives the object a body and its life
  Size size = {0.6f, 1.8f};
  int health = 20;
  float moveSpeed = 0.7f;

  // ---- Fighting ----
  Attack attack = Attack::None;
  int attackPoints = 0;

  // ---- What it can, and cannot ----
  Light spawnLight = {9, 15};
  int safeFall = 3;  // blocks
  bool burnsInSunlight = false;
  bool breaksDoors = false;
  bool climbsWalls = false;
  bool swimsWithoutTask = false;  // finds its way in water though it doesn't keep afloat
  bool givesMilk = false;

  // ---- Its family ----
  std::vector<uint8_t> foods = {};  // lure it, and make it breed
  std::string_view child = {};      // the id of what it bears
  std::string_view adult = {};      // of a young kind: the id of what it grows into

  // ---- As a pet ----
  std::vector<uint8_t> tamingItems = {};
  bool handsOnOwner = false;                   // to its young, and to what it grows into
  std::vector<const EntityType*> spares = {};  // whom it does not attack for its owner

  // ---- What it does all day ----
  std::vector<ModelAnimation> idle = {};
  ModelAnimation eat = {};
  std::vector<Task> tasks = {};
  std::vector<Task> targetTasks = {};

  Loot loot = {};

  std::string_view Id() const { return type->name; }
  std::string BodyName() const;
  ::CreatureType CreatureType() const {
    return type->Is(MobTypes::Hostile) ? CreatureType::Monster : CreatureType::Creature;
  }
};
