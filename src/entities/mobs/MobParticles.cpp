/*
 * Gives a mob short-lived or steady particles by hanging a child object with an emitter on it,
 * from one fixed look and picture per effect.
 */
#include "entities/mobs/MobParticles.h"

#include "engine/drawing/Particles.h"
#include "engine/drawing/Texture.h"
#include "entities/mobs/Mob.h"

namespace {

// clang-format off
constexpr ParticleLook kHearts{.life = {0.9f, 1.3f}, .size = {0.22f, 0.32f}, .speed = {0.2f, 0.5f}, .radius = 0.4f,
                               .gravity = 1.1f, .perSecond = 3, .fades = true};
constexpr ParticleLook kMagic {.life = {0.8f, 1.6f}, .size = {0.15f, 0.3f}, .speed = {0.2f, 0.8f}, .radius = 0.7f,
                               .gravity = 0.7f, .endSize = 0.3f, .fades = true};
constexpr ParticleLook kFire  {.life = {0.25f, 0.55f}, .size = {0.7f, 1.4f}, .speed = {1, 4}, .radius = 0.8f,
                               .endSize = 1.5f, .fades = true};
constexpr ParticleLook kSmoke {.life = {0.6f, 1.6f}, .size = {0.5f, 1.1f}, .speed = {0.5f, 3}, .radius = 1.1f,
                               .gravity = 0.8f, .endSize = 1.6f, .fades = true};
// clang-format on

// The height is a part of the mob's own.
Particles& AddEmitter(Mob& mob, const char* picture, const ParticleLook& look, float height) {
  SceneObject& object = SceneObject::Create("Particles", &mob.Object());
  // Relative to the mob, so the emitter moves with it. For a mob 2 blocks high, hearts at 1.1
  // start at 2.2, just above the head, and magic at 0.6 starts at 1.2.
  object.SetLocalPosition({0, mob.Height() * height, 0});
  const Material material{.shader = Shader::Transparent, .texture = Texture::FromAsset(picture)};
  return object.Add<Particles>(std::make_shared<Material>(material), look);
}

}  // namespace

Particles& MobParticles::AddHearts(Mob& mob) {
  return AddEmitter(mob, "textures/heart.png", kHearts, 1.1f);
}

Particles& MobParticles::AddMagic(Mob& mob) {
  return AddEmitter(mob, "textures/magic.png", kMagic, 0.6f);
}

// Both emitters are fired once, with 24 and 16 particles. The longest life is the 1.6 seconds of
// smoke, which keeps the blast within the two seconds promised in the header.
void MobParticles::ShowBlast(Mob& mob) {
  AddEmitter(mob, "textures/smoke.png", kSmoke, 1).Emit(24);
  AddEmitter(mob, "textures/blast.png", kFire, 1).Emit(16);
}
