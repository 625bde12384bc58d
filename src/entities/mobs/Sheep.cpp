#include "entities/mobs/Sheep.h"

#include <memory>

#include "entities/ai/LookTasks.h"
#include "entities/ai/MovementTasks.h"
#include "entities/models/ImportedModel.h"

void Sheep::AddBody(SceneObject& object) {
  BodyModel::Make<ImportedModel>(object, "sheep");
}

void Sheep::OnCreated() {
  Mob::OnCreated();
  IdleAnimations = {SimpleIdleAnimation("Idle1"), SimpleIdleAnimation("Idle2")};
  IdleSounds = SoundClip::FindAll("SheepIdle");
  Tasks().AddTask(0, std::make_unique<EntityAiSwimming>(*this));
  Tasks().AddTask(6, std::make_unique<EntityAiWander>(*this, 0.23f));
  Tasks().AddTask(8, std::make_unique<EntityAiLookIdle>(*this));
}
