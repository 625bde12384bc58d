/*
 * Gives a living witch a chance of 0.0005 at each update, about one in 2000, to emit 20 purple
 * sparks.
 */
#include "entities/mobs/Witch.h"

#include "engine/Random.h"
#include "engine/drawing/Particles.h"
#include "entities/mobs/MobParticles.h"

void Witch::OnLivingUpdate() {
  constexpr float kChanceToEmitParticle = 0.0005f;
  if (IsEntityAlive() && Random::GetBoolWithProbability(kChanceToEmitParticle)) {
    if (!_purpleMagic) _purpleMagic = MobParticles::AddMagic(*this);
    _purpleMagic->Emit(20);
  }
  EntityMob::OnLivingUpdate();
}
