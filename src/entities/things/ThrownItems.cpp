/*
 * Gives thrown items their look and decides what comes out when they break. ThrownItem handles the
 * hit for both kinds: it strikes the creature, calls the kind's own Break at the point of impact
 * and then disposes of itself. Both kinds bring their mobs into the world through Hatch.
 */
#include "entities/things/ThrownItems.h"

#include "core/settings/Globals.h"
#include "engine/Random.h"
#include "entities/EntityList.h"
#include "entities/LivingEntity.h"
#include "entities/mobs/MobGenerator.h"
#include "entities/models/GeneratedModel.h"
#include "render/BlockCrushParticles.h"
#include "render/building/ItemModels.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

void Hatch(std::string_view id, Vector3 point) {
  MobGenerator::ForceSpawnMob(EntityList::GetMobPrototypeById(id), point);
}

}  // namespace

void ThrownItem::AddBody(SceneObject& object, uint8_t itemId) {
  const Item& item = ItemSet::Get(itemId);
  GeneratedModel& model = GeneratedModel::Make(object);
  model.SetMesh(ItemModels::GetDrop(item, 0), ItemModels::GetMaterials(item));
  model.Object().SetLocalScale(item.DroppabelItemScale());
}

void ThrownItem::OnImpact(const Impact& hit) {
  // No damage is done, but the creature still learns who threw the item.
  if (hit.entity) hit.entity->DamageEntity(0, Thrower());
  Break(hit.point);
  Dispose();
}

Vector3 ThrownItem::LooksAlong() const {
  const LivingEntity* player = LivingEntity::LocalPlayer.Get();
  return player && player->Head ? player->Head->Position() - Position() : Vector3(0);
}

// ---- The egg ----

void EggEntity::AddBody(SceneObject& object) {
  ThrownItem::AddBody(object, BlockSet::Egg);
}

void EggEntity::Break(Vector3 point) {
  // The second chance is drawn only after the first succeeds: one egg in eight hatches, and four
  // chickens come from 0.125 * 0.03 = 0.00375 of the eggs, about one in 267. Outside survival none
  // hatch, though the egg still bursts into particles.
  constexpr float kHatches = 0.125f, kHasSiblings = 0.03f;
  if (Globals::IsSurvival() && Random::Float() < kHatches) {
    const int chickens = Random::Float() < kHasSiblings ? 4 : 1;
    for (int i = 0; i < chickens; ++i) Hatch("Chicken", point);
  }
  if (auto* particles = BlockCrushParticles::Instance())
    particles->ShowCrashParticles(point, ItemSet::Get(BlockSet::Egg), 1);
}

// ---- The spawner ----

void MobSpawnerEntity::AddBody(SceneObject& object) {
  ThrownItem::AddBody(object, BlockSet::MobSpawnerId);
}

void MobSpawnerEntity::Break(Vector3 point) {
  Hatch("Sheep", point);
}
