/*
 * Builds the stars as one mesh, then fades and turns it as a whole. Add makes the mesh from the
 * seed, once; after that OnFrame changes just the renderer's state, the material's alpha and the
 * object's rotation.
 */
#include "render/sky/StarsController.h"

#include <cmath>
#include <memory>

#include "core/TimeController.h"
#include "core/maths/Randomizer.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"
#include "render/sky/SkyTimes.h"

namespace {

constexpr SkyTimes kStars{{19, 0, 0}, {20, 0, 0}, {4, 0, 0}, {5, 0, 0}};

MeshContent CreateStars(int32_t seed) {
  constexpr int kStarsCount = 100;
  constexpr float kStarsRadius = 77;
  // The order of the draws below is part of the result: another order, or one draw more, gives
  // every world other stars.
  Randomizer random(seed);
  MeshContent stars;
  for (int i = 0; i < kStarsCount; ++i) {
    const float a = glm::radians(static_cast<float>(random.Next(200)));
    const float b = glm::radians(static_cast<float>(random.Next(180)));
    const float size = 0.2f + 0.3f * random.NextFloat();
    // A direction of length 1, with a measured from the z axis: 90 and 90 degrees give (0, 1, 0),
    // straight up.
    const Vector3 way(std::sin(a) * std::cos(b), std::sin(a) * std::sin(b), std::cos(a));
    const Quaternion toEye = LookRotation(-way);
    // Size is half a side, so stars are 0.4 to 1 wide. The radius puts them just behind the sun
    // and the moon, which are at 75.
    const Vector3 right = toEye * Vector3(size, 0, 0), up = toEye * Vector3(0, size, 0), middle = way * kStarsRadius;
    stars.AddFace({{middle - right - up, middle - right + up, middle + right + up, middle + right - up}}, {0, 0, 1, 1});
  }
  return stars;
}

}  // namespace

void StarsController::Add(SceneObject& sky, int32_t seed) {
  const auto material =
      std::make_shared<Material>(Material{.shader = Shader::Stars, .texture = Texture::FromAsset("textures/star.png")});
  SceneObject& dome = SceneObject::Create("Stars", &sky);
  auto& stars = dome.Add<MeshRenderer>(std::make_shared<Mesh>(CreateStars(seed)), material);
  stars.SetLayer(Renderer::Layer::Sky);
  dome.Add<StarsController>(stars);
}

float StarsController::BrightnessAt(TimeDate time) {
  return kStars.ShareAt(time);
}

void StarsController::OnFrame() {
  constexpr float kTicksPerDegree = 100;
  const TimeController* clock = TimeController::Instance();
  const float brightness = clock ? BrightnessAt(clock->Now()) : 0;
  _stars.SetEnabled(brightness > 0);
  // Also covers a missing clock, whose brightness is 0, so the clock can be used below.
  if (brightness == 0) return;
  _stars.OwnMaterial().color.a = static_cast<uint8_t>(255 * brightness);
  // The remainder is taken in double, before the cast, so that the turning stays smooth at high
  // tick counts. 36000 ticks are a full turn; 45000 give 90 degrees.
  const double turn = std::fmod(static_cast<double>(clock->Ticks()) / kTicksPerDegree, 360);
  Object().SetLocalRotation(FromEuler({0, static_cast<float>(turn), 0}));
}
