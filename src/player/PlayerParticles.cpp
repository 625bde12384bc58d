#include "player/PlayerParticles.h"

#include <utility>

#include "engine/Random.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"
#include "entities/models/ModelBase.h"
#include "player/HeldItem.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "render/AtlasResources.h"
#include "render/BlockCrushParticles.h"
#include "world/LightComputer.h"
#include "world/items/Item.h"

namespace {

constexpr ParticleLook kCrumbs{.life = {0.35f, 0.6f},
                               .size = {0.02f, 0.035f},
                               .speed = {0.3f, 0.7f},
                               .spread = 70,
                               .radius = 0.03f,
                               .gravity = -3};
constexpr ParticleLook kSwirls{.life = {0.9f, 1.5f},
                               .size = {0.1f, 0.16f},
                               .speed = {0.05f, 0.25f},
                               .radius = 0.45f,
                               .gravity = 0.5f,
                               .endSize = 0.5f,
                               .fades = true};

// Red, green and blue from 0 to 1.
Color Lit(Vector4 color, int light) {
  const Vector4 lit = color * (255 * static_cast<float>(light) / LightComputer::MAX_LIGHT);
  return {static_cast<uint8_t>(lit.r), static_cast<uint8_t>(lit.g), static_cast<uint8_t>(lit.b), 255};
}

}  // namespace

PlayerParticles::PlayerParticles(Player& player, PlayerInput& input, HeldItem& hand)
    : _player(player), _input(input), _hand(hand) {}

void PlayerParticles::OnCreated() {
  SceneObject& mouth = SceneObject::Create("Crumbs", _hand->Object().Parent());
  mouth.SetLocalPosition({0, -0.22f, 0.6f});
  _crumbs = &mouth.Add<Particles>(AtlasResources::GetItemMaterials().front(), kCrumbs);
  _crumbs->SetLayer(Renderer::Layer::Hand);

  SceneObject& front = SceneObject::Create("Swirls", _player->Head.Get());
  front.SetLocalPosition({0, -0.3f, 1});
  _swirls =
      &front.Add<Particles>(std::make_shared<Material>(Material{.shader = Shader::Transparent,
                                                                .texture = Texture::FromAsset("textures/swirl.png")}),
                            kSwirls);

  Listen(_input->DigStart, [this](const Ray& ray) { _digRay = ray; });
  Listen(_input->Select, [this](const Ray& ray) { _digRay = ray; });
  Listen(_input->DigStop, [this](const Ray*) { _digRay.reset(); });
  Listen(_hand->HitTargetBlock, [this] { Strike(); });
  Listen(_hand->Eat, [this] {
    if (!_eating.IsRunning()) _eating = Start(ShowCrumbs());
  });
}

void PlayerParticles::OnStarted() {
  Start(ShowPotions());
}

void PlayerParticles::Strike() {
  BlockCrushParticles* fragments = BlockCrushParticles::Instance();
  if (_digRay && _player && fragments && !_player->ReadyToEat()) fragments->ShowHit(*_digRay);
}

// A bite within 1.2 seconds of the last one shows nothing.
Routine PlayerParticles::ShowCrumbs() {
  constexpr int kCount = 4;
  constexpr float kBetween = 0.2f, kAll = 1.2f;
  const SharedStack food = _player ? _player->Inventory().CurrentItem() : nullptr;
  if (const Item* item = food ? food->GetItem() : nullptr) {
    _crumbs->SetColor(Lit(Vector4(1), _player->Model().GetLight()));
    for (int i = 0; i < kCount; ++i) {
      _crumbs->SetFragment(BlockCrushParticles::GetCrashParticleFace(*item));
      _crumbs->Emit(1);
      co_await Seconds(kBetween);
    }
  }
  co_await Seconds(kAll - kCount * kBetween);
}

// Four swirls, a pause, and so on while any effect lasts, in the colour of the newest.
Routine PlayerParticles::ShowPotions() {
  constexpr int kCount = 4;
  constexpr float kBetween = 0.2f, kLongestPause = 2;
  while (true) {
    co_await Until([this] { return _player && !_player->ActivePotions().empty(); });
    const Potion* potion = Potion::GetPotion(_player->ActivePotions().back().potionId);
    if (potion) _swirls->SetColor(Lit(potion->color, _player->Model().GetLight()));
    for (int i = 0; i < kCount; ++i) {
      if (i > 0) co_await Seconds(kBetween);
      _swirls->Emit(1);
    }
    co_await Seconds(Random::Float(0, kLongestPause));
  }
}
