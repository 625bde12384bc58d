/*
 * Gives a sheep its imported body model, its idle animations and sounds, and its tasks for
 * swimming, wandering and looking about.
 */
#include "entities/Sheep.h"

#include <memory>

#include "entities/ImportedModel.h"
#include "entities/LookTasks.h"
#include "entities/MovementTasks.h"

void Sheep::AddBody(SceneObject& object) {
  BodyModel::Make<ImportedModel>(object, "sheep");
}

void Sheep::OnCreated() {
  Mob::OnCreated();
  // Assigned after the base's setup, so these replace any that it chose.
  IdleAnimations = {SimpleIdleAnimation("Idle1"), SimpleIdleAnimation("Idle2")};
  IdleSounds = SoundClip::FindAll("SheepIdle");
  Tasks().AddTask(0, std::make_unique<EntityAiSwimming>(*this));
  Tasks().AddTask(6, std::make_unique<EntityAiWander>(*this, 0.23f));
  Tasks().AddTask(8, std::make_unique<EntityAiLookIdle>(*this));
}
