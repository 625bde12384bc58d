/*
 * Counts a lit block of TNT down to its explosion, with the blinking, hiss, swelling and smoke
 * that go with it. Activate or Read starts the countdown; without it the block only falls. The
 * countdown runs on entity updates, while the blinking runs as a routine in seconds. Explode ends
 * both, and keeps the hidden object for a while so that smoke and sound can finish.
 */
#include "entities/things/TntEntity.h"

#include "core/Nbt.h"
#include "core/settings/OptionsStorage.h"
#include "engine/animation/Tween.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Texture.h"
#include "entities/models/GeneratedModel.h"
#include "render/building/ItemModels.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/Explosion.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

constexpr int kSwellingTicks = 10;
constexpr int kQuietTicks = 30;  // TNT lit by an explosion has no longer a fuse than this, and does not hiss

const AtlasResources::Materials& WhiteMaterials() {
  // Built on first use and never deleted, so every TNT shares one material, which lasts until the
  // program ends.
  static const auto& white = *new AtlasResources::Materials{std::make_shared<Material>()};
  return white;
}

const std::shared_ptr<Material>& SmokeMaterial() {
  static const auto& smoke = *new std::shared_ptr<Material>(std::make_shared<Material>(
      Material{.shader = Shader::Transparent, .texture = Texture::FromAsset("textures/smoke.png")}));
  return smoke;
}

constexpr ParticleLook kSmoke{
    .life = {0.6f, 1.6f}, .size = {0.6f, 1.4f}, .speed = {0.5f, 5}, .radius = 1.5f, .endSize = 1.6f, .fades = true};

}  // namespace

void TntEntity::AddBody(SceneObject& object) {
  GeneratedModel& model = GeneratedModel::Make(object);
  model.Object().SetLocalPosition({0, 0.5f, 0});
  model.SetMesh(ItemModels::GetTool(ItemSet::Get(BlockSet::TNT_ID), 0), AtlasResources::GetBlockMaterials());
  object.Add<Particles>(SmokeMaterial(), kSmoke);
}

void TntEntity::OnEnabled() {
  Start(Blink(static_cast<GeneratedModel&>(Model())));
}

// Behind the options the fuse hisses on, but no ticks pass.
void TntEntity::OnFrame() {
  SceneEntity::OnFrame();
  if (!OptionsStorage::IsSoundEnabled()) _voice.Stop();
}

Routine TntEntity::Blink(GeneratedModel& model) {
  while (true) {
    model.SetMaterials(AtlasResources::GetBlockMaterials());
    co_await Seconds(0.1f);
    model.SetMaterials(WhiteMaterials());
    co_await Seconds(0.5f);
  }
}

void TntEntity::Activate(int ticks) {
  _isActive = true;
  _ticksToExplosion = ticks;
}

void TntEntity::OnEntityUpdate() {
  constexpr float kGravity = 0.04f;
  SceneEntity::OnEntityUpdate();
  Motion.y -= kGravity;
  MoveEntity(Motion);
  if (!_isActive) return;
  // Asked on each tick, so a hiss that was stopped by the sound option starts again if more than
  // 30 ticks are left.
  if (_ticksToExplosion > kQuietTicks && !_voice.IsPlaying()) PlaySound("FuseBurning", true);
  // The equality lets this start once, and 10 ticks of 0.05 seconds make the growth last the 0.5
  // seconds left. A fuse set below 10 never passes this value and doesn't swell.
  if (_ticksToExplosion == kSwellingTicks)
    Tweens::Resize(Model().Object(), Vector3(1.3f), 0.05f * kSwellingTicks, {.easing = Easing::QuadIn});
  // Compared before it is lowered: after Activate(2) the updates see 2, 1 and 0, and the third one
  // explodes.
  if (_ticksToExplosion-- <= 0) Explode();
}

void TntEntity::Explode() {
  constexpr float kPower = 3, kSecondsOfSmoke = 2;
  // The countdown and routines end first, and the block leaves the world before the blast is
  // worked out, so it is no longer there as a target of its own explosion.
  _isActive = false;
  StopRoutines();
  LeaveWorld();
  static_cast<GeneratedModel&>(Model()).SetVisible(false);
  Object().DestroyAfter(kSecondsOfSmoke);

  Explosion::DoExplosion(*Map::Instance(), Position(), kPower);
  Object().Find<Particles>()->Emit(40);
  PlaySound("Explosion", false);
}

void TntEntity::PlaySound(const char* clip, bool isLoop) {
  // Comes before the check of the option, so the old sound ends even when no new one may start;
  // this is also how the bang replaces the looping hiss.
  _voice.Stop();
  if (!OptionsStorage::IsSoundEnabled()) return;
  _voice.SetVolume(OptionsStorage::SoundVolume());
  _voice.SetPosition(Position());
  _voice.SetLooping(isLoop);
  _voice.Play(SoundClip::Find(clip));
}

// ---- Records ----

void TntEntity::Write(NbtCompound& record) const {
  SceneEntity::Write(record);
  record.Add<int32_t>("TicksToExplosion", _ticksToExplosion);
}

void TntEntity::Read(const NbtCompound& record) {
  SceneEntity::Read(record);
  // A negative count becomes 0, which explodes on the first update.
  Activate(std::max(0, record.Number<int32_t>("TicksToExplosion")));
}
