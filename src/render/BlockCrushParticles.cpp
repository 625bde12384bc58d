#include "render/BlockCrushParticles.h"

#include <algorithm>

#include "core/Globals.h"
#include "engine/Errors.h"
#include "engine/Random.h"
#include "engine/SceneObject.h"
#include "engine/drawing/Particles.h"
#include "render/AtlasResources.h"
#include "world/Block.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/items/Item.h"

namespace {

Handle<BlockCrushParticles> instance;

// clang-format off
constexpr ParticleLook kBurst{.life = {0.5f, 0.9f}, .size = {0.14f, 0.24f}, .speed = {2, 4}, .spread = 70, .radius = 0.4f, .gravity = -12, .endSize = 0.6f};
constexpr ParticleLook kChips{.life = {0.35f, 0.6f}, .size = {0.08f, 0.13f}, .speed = {1.2f, 2.4f}, .spread = 80, .radius = 0.05f, .gravity = -9};
// clang-format on

constexpr size_t kWithHoles = 1;  // the material for leaves, glass and plants

// How much of the whole texture a fragment shows; a tile is 0.0625 wide.
constexpr float kBurstPart = 0.0225f, kChipPart = 0.0125f;

// A piece of a tile, at its lower left corner or up to 0.04 from there.
Rectangle CutOut(const Rectangle& tile, float size) {
  const float jitter = std::clamp(Random::Float() / 10 - 0.03f, 0.0f, 0.04f);
  return {tile.x + jitter, tile.y + jitter, size, size};
}

Rectangle CutOut(BlockData cell, float size) {
  const Block& block = *cell.Block();
  const bool isFlat = block.Shape() == Shape::Bed || block.Shape() == Shape::TrapDoor;
  const Rectangle tile = block.GetPreviewFace(isFlat ? CubeFace::Top : CubeFace::Left, cell.Data());
  // Where plants surely have leaves.
  if (block.Id() == BlockSet::GRASS_ID) return {tile.x + 0.025f, tile.y + 0.015f, size, size};
  if (block.Shape() == Shape::Cross) return {tile.x + 0.025f, tile.y + 0.025f, size, size};
  return CutOut(tile, size);
}

Color GreyOf(float brightness) {
  const auto share = static_cast<uint8_t>(std::clamp(brightness, 0.0f, 1.0f) * 255);
  return {share, share, share, 255};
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
  const bool isLitInside = struck.IsTransparent() || struck.IsPartlyTransparent();
  const Vector3i lit = isLitInside ? hit.block : hit.InFront();
  return map.IsLoaded(lit) ? LightComputer::LightCoef(LightComputer::GetBlockLightLevel(lit)) : 1;
}

void BlockCrushParticles::ShowHit(const Ray& ray) {
  const auto hit = RayBoxCollision::Cast(_map, ray, Globals::InteractionDistance());
  if (!hit) return;
  const BlockData cell = _map.GetBlockData(hit->block);
  Hit.Raise(static_cast<uint8_t>(cell.Id()));
  if (!cell.Block()) return;

  constexpr int kCount = 3;
  _chips->Object().SetPosition(hit->point);
  _chips->Object().SetRotation(LookRotation(-ray.direction));
  _chips->SetColor(GreyOf(BrightnessAt(_map, *hit)));
  for (int i = 0; i < kCount; ++i) {
    _chips->SetFragment(CutOut(cell, kChipPart));
    _chips->Emit(1);
  }
}

// ---- Bursts ----

void BlockCrushParticles::ShowCrashParticles(Vector3i position, BlockData cell, float brightness) {
  if (!cell.Block()) return;
  constexpr Vector3 kHigh{0, 0.35f, 0};  // in the upper half, so that they come out of a hole in the ground
  Burst(Vector3i::Map2ScenePosition(position) + kHigh, AtlasResources::GetBlockMaterials()[kWithHoles], brightness,
        [&] { return CutOut(cell, kBurstPart); });
}

void BlockCrushParticles::ShowCrashParticles(Vector3 point, const Item& item, float brightness) {
  Burst(point, AtlasResources::GetItemMaterials().front(), brightness, [&] { return GetCrashParticleFace(item); });
}

Rectangle BlockCrushParticles::GetCrashParticleFace(const Item& item) {
  return CutOut(item.GetPreviewFace(CubeFace::Left), kBurstPart);
}

template <typename Fragment>
void BlockCrushParticles::Burst(Vector3 point, const std::shared_ptr<Material>& material, float brightness,
                                Fragment nextFragment) {
  constexpr int kCount = 7;
  _burst->Clear();
  _burst->Object().SetPosition(point);
  _burst->SetMaterial(material);
  _burst->SetColor(GreyOf(brightness));
  for (int i = 0; i < kCount; ++i) {
    _burst->SetFragment(nextFragment());
    _burst->Emit(1);
  }
}
