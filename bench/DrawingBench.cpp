// What drawing costs the main thread. 1,000 objects with meshes, most of them out of view, should stay below 1 ms a
// frame besides the graphics driver's own time: SkipFrame does all but draw, DrawFrame includes the driver.
#include <benchmark/benchmark.h>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/interface/Interface.h"
#include "engine/interface/Label.h"
#include "engine/interface/Sprite.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTree.h"

namespace {

constexpr int kObjects = 1000;

// Boxes in rings around a camera that sees a sixth of them.
void BuildScene() {
  MeshContent box;
  box.AddFace({Vector3(-1, -1, 0), Vector3(-1, 1, 0), Vector3(1, 1, 0), Vector3(1, -1, 0)}, {0, 0, 1, 1});
  auto mesh = std::make_shared<Mesh>(box);
  auto material = std::make_shared<Material>();
  SceneObject::Create("Eye").Add<Camera>(Renderer::Layer::World).SetVerticalAngle(40);
  for (int i = 0; i < kObjects; i++) {
    SceneObject& object = SceneObject::Create("Box");
    Quaternion turn = FromEuler({0, float(i) * 360 / kObjects * 7, 0});
    object.SetPosition(turn * Vector3(0, 0, 10 + float(i % 50)));
    object.SetRotation(turn);
    object.Add<MeshRenderer>(mesh, material);
  }
}

void EndScene() {
  SceneTree::DestroyAll();
  SceneTree::FreeDestroyed();
}

void ThousandObjectsWithoutDriver(benchmark::State& state) {
  BuildScene();
  for (auto _ : state) Graphics::SkipFrame();
  state.counters["in view"] = Graphics::LastFrame().renderersInView;
  EndScene();
}
BENCHMARK(ThousandObjectsWithoutDriver)->Unit(benchmark::kMicrosecond);

// The least that must be done: each box against the six sides of the view.
void ThousandBoxesBareLoop(benchmark::State& state) {
  struct Item {
    Vector3 center, half;
  };
  std::vector<Item> boxes;
  for (int i = 0; i < kObjects; i++) boxes.push_back({Vector3(float(i), 0, float(i % 50)), Vector3(1)});
  std::array<Vector4, 6> planes;
  planes.fill({0.6f, 0, 0.8f, 1});
  for (auto _ : state) {
    int inView = 0;
    for (const Item& box : boxes) {
      bool isInside = true;
      for (const Vector4& plane : planes) {
        Vector3 normal(plane);
        isInside &= glm::dot(normal, box.center) + glm::dot(glm::abs(normal), box.half) + plane.w >= 0;
      }
      inView += isInside;
    }
    benchmark::DoNotOptimize(inView);
  }
}
BENCHMARK(ThousandBoxesBareLoop)->Unit(benchmark::kMicrosecond);

void ThousandObjectsWithDriver(benchmark::State& state) {
  Device::Facts facts = Device::Get();
  facts.screenWidth = facts.screenHeight = 16;  // hardly any pixels
  Device::Set(facts);
  Graphics::Start(Graphics::Output::Memory);
  BuildScene();
  for (auto _ : state) Graphics::DrawFrame();
  state.counters["draw calls"] = Graphics::LastFrame().drawCalls;
  EndScene();
  Graphics::Stop();
  Device::Set({});
}
BENCHMARK(ThousandObjectsWithDriver)->Unit(benchmark::kMicrosecond);

// An inventory's worth of slots, each held in its place.
void LayoutOfFiveHundredWidgets(benchmark::State& state) {
  for (int i = 0; i < 250; i++) {
    SceneObject& slot = SceneObject::Create("Slot", &Interface::Root());
    slot.Add<Sprite>().SetAnchors({.left = {&Interface::Root(), 0, float(i)}, .top = {&Interface::Root(), 1, -10}});
    SceneObject::Create("Count", &slot).Add<Label>("64");
  }
  for (auto _ : state) Interface::Layout();
  EndScene();
}
BENCHMARK(LayoutOfFiveHundredWidgets)->Unit(benchmark::kMicrosecond);

}  // namespace
