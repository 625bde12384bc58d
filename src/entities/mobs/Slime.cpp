/*
 * Derives width, health and attack points from one stored size, and breaks a larger slime into
 * smaller ones when it is killed. The size is drawn in the constructor, but reaches the box and
 * the model only in OnCreated, through SetSlimeSize, which splitting and loading use as well.
 */
#include "entities/mobs/Slime.h"

#include <algorithm>

#include "core/Nbt.h"
#include "core/log/SLogger.h"
#include "engine/Random.h"
#include "entities/mobs/MobGenerator.h"
#include "entities/models/ModelBase.h"

namespace {

struct Build {
  float width;
  int health, attackPoints;
};

// A file may tell any size.
Build BuildOf(int size) {
  if (size == 1) return {0.5f, 1, 0};
  if (size == 2) return {1, 4, 2};
  if (size == 3 || size == 4) return {2, 16, 4};
  return {2, 1, 0};
}

}  // namespace

Slime::Slime(const MobKind& kind) : EntityMob(kind), _size(Random::GetRandomItem(Sizes)) {}

void Slime::OnCreated() {
  EntityMob::OnCreated();
  SetSlimeSize(_size);
}

void Slime::SetSlimeSize(int size) {
  _size = size;
  const float width = BuildOf(size).width;
  SetSize(width, width);
  BoundingBox.TranslateEntityBB(NextPosition());
  Model().Object().SetLocalScale(Vector3(width));
}

int Slime::MaxHealth() const {
  return BuildOf(_size).health;
}

int Slime::AttackPoints() const {
  return BuildOf(_size).attackPoints;
}

// ---- Splitting ----

void Slime::Kill() {
  if (_size > 1) Split();
  EntityMob::Kill();
}

void Slime::Split() {
  const int count = Random::Int(2, 5), size = SmallerSize();
  // Size 2 gives a spread of 0.25 and size 4 one of 0.75; anything larger counts as 4.
  const float spread = static_cast<float>(std::min(_size, Sizes.back()) - 1) * 0.25f;
  for (int i = 0; i < count; ++i) {
    auto* child = static_cast<Slime*>(MobGenerator::SpawnMobAt(Id(), NextPosition()));
    if (!child) return;
    child->SetSlimeSize(size);
    // Four children stand at (-0.5, -0.5), (0.5, 0), (-0.5, 0.5) and (0.5, 1), before the spread
    // is applied.
    const float x = static_cast<float>(i % 2) - 0.5f, z = 0.5f * static_cast<float>(i) - 0.5f;
    child->MoveEntity({x * spread, 0.5f, z * spread});  // as far as walls let it
    child->SetRotation({0, Random::Int(-180, 180), 0});
    child->SetPosition(child->NextPosition());
  }
}

int Slime::SmallerSize() const {
  // The search begins at the second size, so that own - 1 exists. 4 gives 2 and 2 gives 1; a
  // stored 3 is not found, is logged and gives 1.
  const auto own = std::find(Sizes.begin() + 1, Sizes.end(), _size);
  if (own != Sizes.end()) return *(own - 1);
  SLogger::LogError(LogComponents::Mobs, "sizeIndex < 0 in Kill");
  return Sizes.front();
}

// ---- Records ----

void Slime::Write(NbtCompound& record) const {
  EntityMob::Write(record);
  record.Add<int32_t>("SlimeSize", _size);
}

// The size first: it tells how much health there may be.
void Slime::Read(const NbtCompound& record) {
  SetSlimeSize(record.Number<int32_t>("SlimeSize", _size));
  EntityMob::Read(record);
}
