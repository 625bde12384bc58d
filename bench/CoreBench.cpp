// Clipping a movement, beside the same comparisons on bare floats, and handing a task to a worker, beside a bare
// wake-up.

#include <benchmark/benchmark.h>

#include <array>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

#include "core/ThreadProcessor.h"
#include "core/maths/AABB.h"
#include "core/maths/Randomizer.h"
#include "engine/scene/SceneObject.h"

namespace {

// The blocks round a body that walks.
std::vector<AABB> Obstacles() {
  Randomizer random(1);
  std::vector<AABB> boxes;
  for (int i = 0; i < 64; ++i) {
    auto x = static_cast<float>(random.Next(-3, 3)), y = static_cast<float>(random.Next(-3, 3));
    auto z = static_cast<float>(random.Next(-3, 3));
    boxes.emplace_back(x, y, z, x + 1, y + 1, z + 1);
  }
  return boxes;
}

void ClipMovement(benchmark::State& state) {
  std::vector<AABB> obstacles = Obstacles();
  AABB body(0.2f, 0, 0.2f, 0.8f, 1.8f, 0.8f);
  for (auto _ : state) {
    float way = -4;
    for (const AABB& obstacle : obstacles) way = obstacle.CalculateXOffset(body, way);
    benchmark::DoNotOptimize(way);
  }
  state.SetItemsProcessed(state.iterations() * 64);
}
BENCHMARK(ClipMovement);

void ClipMovementOnBareFloats(benchmark::State& state) {
  std::vector<std::array<float, 6>> obstacles;
  for (const AABB& box : Obstacles()) obstacles.push_back({box.MinX, box.MinY, box.MinZ, box.MaxX, box.MaxY, box.MaxZ});
  std::array<float, 6> body{0.2f, 0, 0.2f, 0.8f, 1.8f, 0.8f};
  for (auto _ : state) {
    float way = -4;
    for (const auto& box : obstacles) {
      if (body[4] <= box[1] || body[1] >= box[4] || body[5] <= box[2] || body[2] >= box[5]) continue;
      if (way > 0 && body[3] <= box[0] && box[0] - body[3] < way) way = box[0] - body[3];
      if (way < 0 && body[0] >= box[3] && box[3] - body[0] > way) way = box[3] - body[0];
    }
    benchmark::DoNotOptimize(way);
  }
  state.SetItemsProcessed(state.iterations() * 64);
}
BENCHMARK(ClipMovementOnBareFloats);

void TaskOnAWorker(benchmark::State& state) {
  SceneObject& object = SceneObject::Create("Scheduler");
  object.Add<ThreadProcessor>();
  std::atomic<bool> isDone = false;
  for (auto _ : state) {
    isDone = false;
    ThreadProcessor::AddTask(
        [&] {
          isDone = true;
          isDone.notify_one();
        },
        ThreadProcessor::Priority::High);
    isDone.wait(false);
  }
  ThreadProcessor::Finish();
  object.Destroy();
}
BENCHMARK(TaskOnAWorker)->UseRealTime();

void BareWakeUp(benchmark::State& state) {
  std::atomic<int> turn = 0;
  std::thread other([&] {
    for (turn.wait(0); turn != 2; turn.wait(0)) {
      turn = 0;
      turn.notify_one();
    }
  });
  for (auto _ : state) {
    turn = 1;
    turn.notify_one();
    turn.wait(1);
  }
  turn = 2;
  turn.notify_one();
  other.join();
}
BENCHMARK(BareWakeUp)->UseRealTime();

}  // namespace
