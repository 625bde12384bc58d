/*
 * Plays short bursts of flame and smoke at points of the scene and reuses the objects that show
 * them. On clock ticks the chunks round the viewer are asked, and what the map announces through
 * ParticleWanted goes to GenerateParticle, which takes a resting effect of that kind or makes one.
 * An effect counts as playing until a later tick finds it over or its block is removed; then it is
 * switched off and stays in the list for the next call.
 */
#include "render/ParticleGenerator.h"

#include <algorithm>
#include <array>
#include <map>
#include <memory>

#include "core/TimeController.h"
#include "core/settings/Globals.h"
#include "engine/Random.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"
#include "world/Map.h"

namespace {

struct Puff {
  const char* texture;
  ParticleLook look;
};
struct EffectKind {
  const char* name;
  std::array<Puff, 2> puffs;  // the second follows the first
};

// clang-format off
constexpr ParticleLook kTorchFlame   {.life = {0.5f, 0.9f}, .size = {0.1f, 0.16f},  .speed = {0.05f, 0.2f}, .radius = 0.05f, .gravity = 0.6f, .endSize = 0.2f};
constexpr ParticleLook kTorchSmoke   {.life = {0.9f, 1.5f}, .size = {0.09f, 0.14f}, .speed = {0.03f, 0.12f}, .radius = 0.04f, .gravity = 0.6f, .endSize = 1.8f, .fades = true};
constexpr ParticleLook kFurnaceFlame {.life = {0.5f, 0.9f}, .size = {0.16f, 0.26f}, .speed = {0.2f, 0.5f}, .spread = 70, .radius = 0.2f, .gravity = 0.6f, .endSize = 0.2f};
constexpr ParticleLook kFurnaceSmoke {.life = {1, 1.8f},    .size = {0.16f, 0.26f}, .speed = {0.2f, 0.5f}, .spread = 70, .radius = 0.2f, .gravity = 0.9f, .endSize = 2, .fades = true};

constexpr EffectKind kKinds[] = {
  {"TorchParticle",   {{{"textures/flame.png", kTorchFlame},   {"textures/smoke.png", kTorchSmoke}}}},
  {"FurnaceParticle", {{{"textures/flame.png", kFurnaceFlame}, {"textures/smoke.png", kFurnaceSmoke}}}},
};
// clang-format on

const std::shared_ptr<Material>& MaterialOf(const char* texture) {
  // The keys are views of the literals in kKinds, which live as long as the program. Effects with
  // the same texture share one material.
  static auto& materials = *new std::map<std::string_view, std::shared_ptr<Material>>;
  std::shared_ptr<Material>& material = materials[texture];
  if (!material) {
    material =
        std::make_shared<Material>(Material{.shader = Shader::Transparent, .texture = Texture::FromAsset(texture)});
  }
  return material;
}

}  // namespace

// What one block gives off. It bursts once; when that is over it is switched off, and may serve another block.
class ParticleGenerator::Effect : public Component {
 public:
  explicit Effect(const EffectKind& kind) : _kind(kind) {}
  const EffectKind& Kind() const { return _kind; }
  Vector3i Block() const { return _block; }

  void Play(Vector3 point, float degrees) {
    // FindPlaying compares this cell later, so it has to be set anew for each burst.
    _block = Vector3i::Scene2MapPosition(point);
    Object().SetPosition(point);
    Object().SetLocalRotation(FromEuler({0, degrees, 0}));
    Object().SetActive(true);
    _bursts = Start(Burst());
  }
  void Rest() { Object().SetActive(false); }

  // The object's own switch is the only record of whether the effect is in use.
  bool IsPlaying() const { return Object().IsSwitchedOn(); }
  bool IsOver() const {
    // The first puff may have died while the routine still waits to emit the second, so both are
    // asked.
    return !_bursts.IsRunning() &&
           std::none_of(_puffs.begin(), _puffs.end(), [](auto* puff) { return puff->IsAlive(); });
  }

  void OnCreated() override {
    for (const Puff& puff : _kind.puffs)
      _puffs.push_back(&SceneObject::Create("Puff", &Object()).Add<Particles>(MaterialOf(puff.texture), puff.look));
  }

 private:
  Routine Burst() {
    for (Particles* puff : _puffs) {
      // The first puff comes at once, the next after a random wait, so that smoke trails the
      // flame.
      if (puff != _puffs.front()) co_await Seconds(Random::Float());
      puff->Emit(Random::Int(3, 5));
    }
  }

  // A row of the static table, which outlives the effect.
  const EffectKind& _kind;
  std::vector<Particles*> _puffs;  // on children
  Vector3i _block;
  RoutineHandle _bursts;
};

void ParticleGenerator::OnCreated() {
  if (Globals::IsMultiplayerMode) return;
  // A finished effect still holds its block until the slower tick puts it to rest, so a new burst
  // there can be refused for up to 20 ticks.
  constexpr int kAskEvery = 5, kRestEvery = 20;  // ticks
  TimeController& clock = *TimeController::Instance();
  Listen(clock.TickCustom(kAskEvery), [this] { AskBlocks(); });
  Listen(clock.TickCustom(kRestEvery), [this] { RestFinished(); });
  Listen(_map.ParticleWanted,
         [this](std::string_view kind, Vector3 point, float degrees) { GenerateParticle(kind, point, degrees); });
  Listen(_map.BlockRemoved, [this](Vector3i position, BlockData) {
    // One call is enough, since GenerateParticle lets no second effect play in the same block.
    if (Effect* effect = FindPlaying(position)) effect->Rest();
  });
}

void ParticleGenerator::AskBlocks() {
  if (!_viewer) return;
  const Vector3i position = Vector3i::Scene2MapPosition(_viewer->Position());
  const Vector2i chunk = Chunk::ToChunkPosition(position);
  // The viewer's chunk and the eight round it, each told the viewer's cell.
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z) _map.GetChunk({chunk.X + x, chunk.Z + z})->GenerateParticles(position);
}

void ParticleGenerator::GenerateParticle(std::string_view kind, Vector3 point, float degrees) {
  if (FindPlaying(Vector3i::Scene2MapPosition(point))) return;
  if (Effect* effect = TakeResting(kind)) effect->Play(point, degrees);
}

ParticleGenerator::Effect* ParticleGenerator::FindPlaying(Vector3i block) const {
  for (Effect* effect : _effects) {
    if (effect->IsPlaying() && effect->Block() == block) return effect;
  }
  return nullptr;
}

// Makes one when all of the kind play. None for a kind that is not in the table.
ParticleGenerator::Effect* ParticleGenerator::TakeResting(std::string_view kind) {
  for (Effect* effect : _effects) {
    // The puffs are made once for a kind, so an effect can only serve that kind again.
    if (!effect->IsPlaying() && kind == effect->Kind().name) return effect;
  }
  for (const EffectKind& row : kKinds) {
    // The row itself is passed on, not the caller's text, which need not live longer than this
    // call.
    if (kind == row.name) return _effects.emplace_back(&SceneObject::Create(row.name, &Object()).Add<Effect>(row));
  }
  return nullptr;
}

void ParticleGenerator::RestFinished() {
  for (Effect* effect : _effects) {
    if (effect->IsPlaying() && effect->IsOver()) effect->Rest();
  }
}

// Effects that are over but not yet put to rest are counted too.
int ParticleGenerator::PlayingCount() const {
  return static_cast<int>(
      std::count_if(_effects.begin(), _effects.end(), [](auto* effect) { return effect->IsPlaying(); }));
}
