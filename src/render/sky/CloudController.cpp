/*
 * Keeps a set of cloud objects drifting along x. BuildCloud makes an object with a random mesh and
 * returns its renderer with its relative size; OnCreated fills the list with these. OnFrame moves
 * each entry, replaces it once it is past the edge, and then has Paint colour it. Paint reads
 * _color anew every frame, so a call to SetColor shows from the next OnFrame on.
 */
#include "render/sky/CloudController.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "render/sky/CloudGenerator.h"

void CloudController::OnCreated() {
  const auto anywhere = [] { return static_cast<float>(Random::Int(-SkySize, SkySize + 1)); };
  for (int i = 0; i < MaxClouds; ++i) {
    const float x = anywhere();
    _clouds.push_back(BuildCloud({x, anywhere()}));
  }
}

CloudController::CloudInfo CloudController::BuildCloud(Vector2 place) {
  constexpr float kDensity = 0.5f, kHeights = 10;
  const int cells = Random::Int(MinCloudSize, MaxCloudSize + 1);
  const auto mesh =
      std::make_shared<Mesh>(CloudGenerator::RenderCloud(CloudGenerator::GenerateCloud(cells, kDensity), cells));
  SceneObject& cloud = SceneObject::Create("Cloud", &Object());
  cloud.SetLocalPosition({place.x, kHeights * Random::Float(), place.y});
  auto& picture = cloud.Add<MeshRenderer>(mesh, std::make_shared<Material>(Material{.shader = Shader::Sky}));
  picture.SetLayer(Renderer::Layer::Sky);
  // 10 cells give 0, 20 give 0.5 and 30 give 1.
  return {&picture, static_cast<float>(cells - MinCloudSize) / (MaxCloudSize - MinCloudSize)};
}

void CloudController::OnFrame() {
  constexpr float kSpeed = 0.5f;  // a second
  for (CloudInfo& info : _clouds) {
    SceneObject& cloud = info.cloud->Object();
    cloud.SetLocalPosition(cloud.LocalPosition() + Vector3(kSpeed * Time::FrameSeconds(), 0, 0));
    if (cloud.LocalPosition().x > SkySize) {
      cloud.Destroy();
      // Overwrites the entry in place, so the list keeps no pointer to the destroyed cloud and
      // Paint below gets the new one. At -SkySize its alpha is 0, so it does not pop up.
      info = BuildCloud({-SkySize, Random::Float(-SkySize, SkySize)});
    }
    Paint(info);
  }
}

void CloudController::Paint(const CloudInfo& info) const {
  constexpr float kFading = 15;  // where they come and go
  const float toEdge = SkySize - std::abs(info.cloud->Object().LocalPosition().x);
  // With white and a size of 0.5, grey is 255 and darker about 19, which leaves 235 in each
  // channel.
  const float grey = 0.299f * _color.r + 0.587f * _color.g + 0.114f * _color.b, darker = 0.15f * grey * info.size;
  const auto darkened = [=](uint8_t channel) { return static_cast<uint8_t>(std::max(0.0f, channel - darker)); };
  info.cloud->OwnMaterial().color = {
      darkened(_color.r), darkened(_color.g), darkened(_color.b),
      static_cast<uint8_t>(_color.a * (1 - info.size) * std::clamp(toEdge / kFading, 0.0f, 1.0f))};
}
