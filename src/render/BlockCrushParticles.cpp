#include "render/BlockCrushParticles.h"

#include <algorithm>

#include "core/settings/Globals.h"
#include "engine/Errors.h"
#include "engine/Random.h"
#include "engine/drawing/Particles.h"
#include "engine/scene/SceneObject.h"
#include "render/AtlasResources.h"
#include "world/Block.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"

namespace {

Handle<BlockCrushParticles> instance;

constexpr float kWidest = 0.1f;  // they begin at arm's length, and some fly past the eye

// clang-format off
constexpr ParticleLook kBurst{.life = {0.5f, 0.9f}, .size = {0.12f, 0.21f}, .speed = {1.8f, 3.8f}, .spread = 80, .radius = 0.4f, .gravity = -12, .endSize = 0.6f, .widest = kWidest};
constexpr ParticleLook kChips{.life = {0.35f, 0.6f}, .size = {0.08f, 0.13f}, .speed = {1.2f, 2.4f}, .spread = 80, .radius = 0.05f, .gravity = -9, .widest = kWidest};
// clang-format on

constexpr int kBurstCount = 7, kChipCount = 3;
constexpr size_t kWithHoles = 1;  // the material for leaves, glass and plants

// At the lower left corner of the picture, or up to 0.04 from there.
Rectangle CutOut(const Rectangle& picture, float size) {
  const float jitter = std::clamp(Random::Float() / 10 - 0.03f, 0.0f, 0.04f);
  return {picture.x + jitter, picture.y + jitter, size, size};
}

Color GreyOf(float brightness) {
  const auto share = static_cast<uint8_t>(std::clamp(brightness, 0.0f, 1.0f) * 255);
  return {share, share, share, 255};
}

void Throw(Particles& fragments, const Rectangle& picture) {
  fragments.SetFragment(picture);
  fragments.Emit(1);
}

}  // namespace

BlockCrushParticles* BlockCrushParticles::Instance() {
  return instance.Get();
}

void BlockCrushParticles::OnCreated() {
  if (instance) throw InvalidOperationError("Duplicate BlockData Crush Particles");
  instance = this;
  const auto& withHoles = AtlasResources::GetBlockMaterials()[kWithHoles];
  _burst = &SceneObject::Create("Burst", &Object()).Add<Particles>(withHoles, kBurst);
  _burst->Object().SetRotation(LookRotation({0, 1, 0}, {0, 0, 1}));
  _chips = &SceneObject::Create("Chips", &Object()).Add<Particles>(withHoles, kChips);
  Listen(_map.BlockCrushed, [this](Vector3i position, BlockData cell, float brightness) {
    ShowCrashParticles(position, cell, brightness);
  });
}

float BlockCrushParticles::BrightnessAt(const Map& map, const RayBoxCollision::Hit& hit) {
  const BlockData struck = map.GetBlockData(hit.block);
  const Vector3i lit = struck.IsSeeThrough() ? hit.block : hit.InFront();
  return map.IsLoaded(lit) ? LightComputer::LightCoef(LightComputer::GetBlockLightLevel(lit)) : 1;
}

void BlockCrushParticles::ShowHit(const Ray& ray) {
  const auto hit = RayBoxCollision::Cast(_map, ray, Globals::InteractionDistance());
  if (!hit) return;
  const BlockData cell = _map.GetBlockData(hit->block);
  Hit.Raise(static_cast<uint8_t>(cell.Id()));
  if (!cell.Block()) return;

  _chips->Object().SetPosition(hit->point);
  _chips->Object().SetRotation(LookRotation(-ray.direction));
  _chips->SetColor(GreyOf(BrightnessAt(_map, *hit)));
  for (int i = 0; i < kChipCount; ++i) Throw(*_chips, GetCrashParticleFace(cell, SmallParticle));
}

// ---- Bursts ----

void BlockCrushParticles::ShowCrashParticles(Vector3i position, BlockData cell, float brightness) {
  if (!cell.Block()) return;
  constexpr Vector3 kHigh{0, 0.35f, 0};  // in the upper half, so that they come out of a hole in the ground
  BeginBurst(Vector3i::Map2ScenePosition(position) + kHigh, brightness);
  _burst->SetMaterial(AtlasResources::GetBlockMaterials()[kWithHoles]);
  for (int i = 0; i < kBurstCount; ++i) Throw(*_burst, GetCrashParticleFace(cell));
}

void BlockCrushParticles::ShowCrashParticles(Vector3 point, const Item& item, float brightness) {
  BeginBurst(point, brightness);
  _burst->SetMaterial(AtlasResources::GetItemMaterials().front());
  for (int i = 0; i < kBurstCount; ++i) Throw(*_burst, GetCrashParticleFace(item));
}

void BlockCrushParticles::BeginBurst(Vector3 point, float brightness) {
  _burst->Clear();
  _burst->Object().SetPosition(point);
  _burst->SetColor(GreyOf(brightness));
}

// ---- What they show ----

Rectangle BlockCrushParticles::GetCrashParticleFace(BlockData cell, float size) {
  const Block& block = *cell.Block();
  const bool isFlat = block.Shape() == Shape::Bed || block.Shape() == Shape::TrapDoor;
  const Rectangle picture = block.GetPreviewFace(isFlat ? CubeFace::Top : CubeFace::Left, cell.Data());
  // Where plants surely have leaves.
  if (block.Id() == BlockSet::GRASS_ID) return {picture.x + 0.025f, picture.y + 0.015f, size, size};
  if (block.Shape() == Shape::Cross) return {picture.x + 0.025f, picture.y + 0.025f, size, size};
  return CutOut(picture, size);
}

Rectangle BlockCrushParticles::GetCrashParticleFace(const Item& item, float size) {
  return CutOut(item.GetPreviewFace(CubeFace::Left), size);
}
