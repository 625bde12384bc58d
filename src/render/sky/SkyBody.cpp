/*
 * Moves the sun and the moon by the clock. A Kind holds what differs between them, above all the
 * function that turns a time into a Look; OnFrame asks it each frame and applies the answer to
 * position, size and material. Add builds two objects, a body that carries this component and a
 * child with the picture, so that hiding the picture leaves the body active to notice the next
 * rise.
 */
#include "render/sky/SkyBody.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "core/TimeController.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"
#include "render/sky/SkyTimes.h"

namespace {

constexpr SkyTimes kSun{{4, 30, 0}, {6, 0, 0}, {18, 0, 0}, {19, 30, 0}};
constexpr SkyTimes kMoon{{19, 30, 0}, {20, 30, 0}, {4, 0, 0}, {5, 0, 0}};

constexpr Color kRed{255, 165, 0};

uint8_t Alpha(float part) {
  return static_cast<uint8_t>(255 * std::clamp(part, 0.0f, 1.0f));
}

SkyBody::Look SunAt(TimeDate time) {
  const float share = kSun.ShareAt(time);
  SkyBody::Look look{.isVisible = share > 0, .scale = 2 - share};
  float day = time.Normalized();
  // Keeps the angle continuous where Normalized starts again from 0: 0.9375 becomes -0.0625 and
  // gives about -6 degrees, just below the horizon. 0.25 gives 90, overhead.
  if (day > 0.75f) day -= 1;
  look.angle = (day + 1.0f / 24) * 308.6f;
  look.color = Blended(kRed, {}, 2 * share - 1);
  // Comes after the blend, which would overwrite it. The sun is opaque from a share of 0.1 on, so
  // that its growing and reddening can be seen, while the moon fades over its whole share.
  look.color.a = Alpha(10 * share);
  return look;
}

SkyBody::Look MoonAt(TimeDate time) {
  const float share = kMoon.ShareAt(time);
  SkyBody::Look look{.isVisible = share > 0, .scale = 2 - share};
  // Zero at 19:00 and 90 degrees six hours later, at 1:00. Needs no correction at the wrap, since
  // a full turn less is the same direction.
  look.angle = (time.Normalized() - TimeDate(19, 0, 0).Normalized()) * 360;
  look.color.a = Alpha(share);
  return look;
}

}  // namespace

constinit const SkyBody::Kind SkyBody::Sun{"textures/sun.png", 1, 16, SunAt};
constinit const SkyBody::Kind SkyBody::Moon{"textures/moon.png", 8, 10, MoonAt};

Vector3 SkyBody::WayTo(float angle) {
  return {std::cos(glm::radians(angle)), std::sin(glm::radians(angle)), 0};
}

void SkyBody::Add(SceneObject& sky, const Kind& kind) {
  MeshContent square;
  square.AddFace({{{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}}}, {0, 0, 1, 1});
  const auto material = std::make_shared<Material>(
      Material{.shader = Shader::Sky, .texture = Texture::FromAsset(kind.texture), .scale = {1.0f / kind.phases, 1}});

  SceneObject& body = SceneObject::Create(kind.texture, &sky);
  auto& picture = SceneObject::Create("Picture", &body).Add<MeshRenderer>(std::make_shared<Mesh>(square), material);
  picture.SetLayer(Renderer::Layer::Sky);
  picture.Object().SetActive(false);
  body.Add<SkyBody>(kind, picture);
}

void SkyBody::OnFrame() {
  constexpr float kDistance = 75;
  const TimeController* clock = TimeController::Instance();
  const Look look = clock ? _kind.at(clock->Now()) : Look();
  if (look.isVisible != _isVisible) {
    _isVisible = look.isVisible;
    _picture.Object().SetActive(_isVisible);
    // Counts risings, not days. The first moon has phase 1, as _phase starts at 0; with its single
    // phase the sun stays at 0.
    if (_isVisible) _phase = (_phase + 1) % _kind.phases;
  }
  if (!_isVisible) return;
  Object().SetLocalPosition(WayTo(look.angle) * kDistance);
  // The way lies in the plane of x and y, so z is at right angles to it at every angle and can
  // serve as the upward direction.
  Object().SetLocalRotation(LookRotation(-WayTo(look.angle), {0, 0, 1}));
  _picture.Object().SetLocalScale(Vector3(_kind.size * look.scale));
  Material& material = _picture.OwnMaterial();
  material.color = look.color;
  // Picks one strip of the texture, whose width Add has set by the scale: phase 3 of 8 begins at
  // 0.375.
  material.offset.x = static_cast<float>(_phase) / static_cast<float>(_kind.phases);
}
