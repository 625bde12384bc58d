// What the bodies of 200 mixed creatures cost in a frame while they walk, without their logic and without the driver:
// all before the camera, and all behind it.
#include <benchmark/benchmark.h>

#include <vector>

#include "engine/Engine.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "entities/models/ImportedModel.h"

namespace {

constexpr const char* kKinds[] = {"sheep", "cow",    "pig",      "chicken", "horse",
                                  "wolf",  "zombie", "skeleton", "spider",  "slime"};

void FrameOfBodies(benchmark::State& state, float ahead) {
  Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
  SceneObject::Create("Eye").Add<Camera>(Renderer::Layer::World);
  std::vector<SceneObject*> walkers;
  for (int i = 0; i < 200; ++i) {
    walkers.push_back(&SceneObject::Create("Walker"));
    walkers.back()->SetLocalPosition(Vector3(i % 20 - 10, 0, ahead + static_cast<float>(i) / 20));
    BodyModel::Make<ImportedModel>(*walkers.back(), kKinds[i % 10]).Play("Walk");
  }
  for (auto _ : state) {
    for (SceneObject* walker : walkers) walker->SetLocalPosition(walker->LocalPosition() + Vector3(0, 0, 0.0001f));
    Engine::RunFrame();
  }
  Engine::Stop();
}
BENCHMARK_CAPTURE(FrameOfBodies, Seen, 40.0f)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameOfBodies, Unseen, -60.0f)->Unit(benchmark::kMicrosecond);

}  // namespace
