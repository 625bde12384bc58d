/*
 * Builds a separate scene for the sky, with a camera of its own, and sets the global fog for each
 * frame. Init must come before the first useful OnLateFrame, which does nothing without _sky;
 * OnStarted adds the stars to the objects that Init made. OnLateFrame copies the head's rotation
 * to the sky camera, then takes the time and the block at the head and combines them into fog,
 * visibility and cloud colour. OnDestroyed resets the fog, since that is global and would outlast
 * this component.
 */
#include "render/sky/Environment.h"

#include <array>
#include <memory>

#include "core/TimeController.h"
#include "core/maths/Vector3i.h"
#include "core/settings/OptionsStorage.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "render/Torchlight.h"
#include "render/sky/CloudController.h"
#include "render/sky/SkyBody.h"
#include "render/sky/StarsController.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"

namespace {

constexpr Color kInAir{183, 212, 236}, kInWater{107, 158, 158}, kInLava{185, 50, 50};

float Light() {
  return LightComputer::GetLightIntensity(LightComputer::SkyLightOffset());
}

Color Dimmed(Color color, float light) {
  return Blended({0, 0, 0, 255}, color, light);
}

// So far away that nothing of it shows but the fog, which has the colours of the sky.
void AddDome(SceneObject& sky) {
  // The corners lie 190 times the root of 3, about 329, from the middle, which is within the range
  // of 400 that Init gives the sky camera.
  constexpr float kSize = 190;
  MeshContent dome;
  for (const Vector3 way : {Vector3(1, 0, 0), {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}) {
    // The second vector must not be parallel to the first, so the faces above and below take z in
    // place of y.
    const Quaternion turn = LookRotation(way, way.y == 0 ? Vector3(0, 1, 0) : Vector3(0, 0, 1));
    const auto corner = [&](float x, float y) { return turn * Vector3(x, y, 1) * kSize; };
    dome.AddFace({{corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1)}}, {});
  }
  const auto material = std::make_shared<Material>(Material{.shader = Shader::Opaque});
  SceneObject::Create("Dome", &sky)
      .Add<MeshRenderer>(std::make_shared<Mesh>(dome), material)
      .SetLayer(Renderer::Layer::Sky);
}

}  // namespace

void Environment::Init(bool isSurvivalMode) {
  constexpr float kCloudHeight = 28, kFarthest = 400;
  _hasDays = isSurvivalMode;
  AddDome(Object());
  _sky = &SceneObject::Create("Sky", &Object());
  if (isSurvivalMode) {
    SkyBody::Add(*_sky, SkyBody::Sun);
    SkyBody::Add(*_sky, SkyBody::Moon);
  }
  // As children of _sky the clouds vanish with it under water and in lava. The dome hangs on this
  // object instead and stays, to show the fog there too.
  SceneObject& clouds = SceneObject::Create("Clouds", _sky);
  clouds.SetLocalPosition({0, kCloudHeight, 0});
  _clouds = &clouds.Add<CloudController>();

  _skyCamera = &SceneObject::Create("SkyCamera", &Object());
  auto& camera = _skyCamera->Add<Camera>(Renderer::Layer::Sky);
  camera.SetBackground(Color{0, 0, 0});
  camera.SetRange(0.1f, kFarthest);
}

// By now the map has its seed.
void Environment::OnStarted() {
  if (_hasDays) StarsController::Add(*_sky, _map.Seed());
}

EnvironmentType Environment::GetEnvironment(BlockData cell) {
  if (!cell.IsFluid()) return EnvironmentType::Air;
  // Relies on the order of the ids: a fluid up to still water is water, and one above it is lava.
  return cell.Id() <= BlockSet::STILL_WATER_ID ? EnvironmentType::Water : EnvironmentType::Lava;
}

Graphics::Fog Environment::FogIn(EnvironmentType medium, const SkyColors& colors) {
  const auto distance = static_cast<float>(OptionsStorage::FogDistance());
  const float light = Light();
  switch (medium) {
    case EnvironmentType::Water:
      return {.start = 0, .end = 0.3f * distance, .color = Dimmed(kInWater, light)};
    case EnvironmentType::Lava:
      return {.start = 0, .end = 2, .color = Dimmed(kInLava, light)};
    case EnvironmentType::Air:
      break;
  }
  // At a fog distance of 100 the land is clear up to 90 and gone at 100; water would end at 30,
  // and lava at 2 whatever the setting.
  return {.start = 0.9f * distance,
          .end = distance,
          .haze = 0.6f,
          .color = Dimmed(kInAir, light),
          .overhead = colors.overhead,
          .glow = colors.glow};
}

// At night they are thinner, too.
Color Environment::CloudsColor() {
  // Alpha is blended together with the colour, so half the light gives about half of both.
  return Blended({0, 0, 0, 0}, {255, 255, 255, 255}, Light());
}

void Environment::OnLateFrame() {
  if (!_sky || !_head) return;
  constexpr float kHeightShare = 0.05f;  // of the player's way up, so that clouds come a little nearer
  _skyCamera->SetLocalRotation(_head->Rotation());
  // Walking does not move the sky camera, so one never gets nearer to the sky sideways. A height
  // of 64 lifts it by 3.2, while the clouds begin at 28.
  _skyCamera->SetLocalPosition({0, _head->Position().y * kHeightShare, 0});

  const TimeController* clock = _hasDays ? TimeController::Instance() : nullptr;
  // Noon also stands in when there is no clock yet.
  const TimeDate time = clock ? clock->Now() : TimeDate(12, 0, 0);
  const SkyColors colors = SkyColors::At(time);
  const EnvironmentType medium = GetEnvironment(_map.GetBlockData(Vector3i::Scene2MapPosition(_head->Position())));
  Graphics::Fog fog = FogIn(medium, colors);
  fog.sun = SkyBody::WayTo(SkyBody::Sun.at(time).angle);
  fog.light = colors.light;
  fog.brightest = Light();
  fog.lamplight = kTorchlight;
  Graphics::SetFog(fog);

  _sky->SetActive(medium == EnvironmentType::Air);
  _clouds->Object().SetActive(OptionsStorage::EnableClouds());
  _clouds->SetColor(CloudsColor());
}

void Environment::OnDestroyed() {
  Graphics::SetFog({});
}
