#include "render/streaming/ChunkletViews.h"

#include <chrono>
#include <utility>

#include "core/OptionsStorage.h"
#include "core/ThreadProcessor.h"
#include "engine/Engine.h"
#include "engine/Errors.h"
#include "engine/SceneObject.h"
#include "world/LightComputer.h"

using Priority = ThreadProcessor::Priority;
using Clock = std::chrono::steady_clock;

void ChunkletViews::OnCreated() {
  const auto mostKept = static_cast<uint32_t>(OptionsStorage::ChunkletLookRadius() * 16 + 8);
  _pool = std::make_unique<SceneObjectPool<ChunkletGO>>(ChunkletGO::Make, Object(), 0, mostKept);
}

// ---- Building ----

namespace {

struct Task {
  std::shared_ptr<Chunklet> chunklet;
  Chunklet::Build build;
  FaceLights lights;  // for new colours alone
};

// An exception lets the section be built again.
BuiltChunklet BuildGuarded(const Task& task) {
  try {
    return task.lights ? ChunkletBuilder::BuildLight(*task.chunklet, task.lights)
                       : ChunkletBuilder::Build(*task.chunklet);
  } catch (...) {
    task.chunklet->FailBuild(task.build);
    throw;
  }
}

}  // namespace

void ChunkletViews::Build(const std::shared_ptr<Chunklet>& chunklet, Chunklet::Build build) {
  Add(chunklet, build, BuildGuarded({chunklet, build, nullptr}));
}

void ChunkletViews::Add(std::shared_ptr<Chunklet> chunklet, Chunklet::Build build, BuiltChunklet built) {
  const size_t queue = build.IsUrgent() ? 0 : build.OnlyLight() ? 2 : 1;
  ++_waitingCount;
  std::lock_guard lock(_mutex);
  _ready[queue].push_back({std::move(chunklet), build, std::move(built)});
}

void ChunkletViews::OnLateFrame() {
  _map.TakeDirtyChunklets(_dirty);
  if (_dirty.empty()) return;
  std::vector<Task> urgent, others;
  for (Map::DirtyChunklet& dirty : _dirty) {
    const auto shown = dirty.build.OnlyLight() ? _shown.find(dirty.chunklet->Position()) : _shown.end();
    FaceLights lights = shown == _shown.end() ? nullptr : shown->second->lights;
    (dirty.build.IsUrgent() ? urgent : others).push_back({std::move(dirty.chunklet), dirty.build, std::move(lights)});
  }
  _dirty.clear();
  for (auto [tasks, priority] : {std::pair(&urgent, Priority::High), std::pair(&others, Priority::Normal)}) {
    if (tasks->empty()) continue;
    const auto build = [this, tasks = std::move(*tasks)] {
      for (const Task& task : tasks) {
        RunGuarded([&] { Add(task.chunklet, task.build, BuildGuarded(task)); });
      }
    };
    ThreadProcessor::AddTask(build, priority);
  }
}

void ChunkletViews::Relight() {
  for (const auto& [position, view] : _shown) view->Chunklet()->SetLightDirty();
}

// ---- Showing ----

void ChunkletViews::OnEarly() {
  if (_hasDisabled.exchange(false)) HideDisabled();
  if (_waitingCount > 0) ShowWhatIsReady();
}

void ChunkletViews::HideDisabled() {
  std::erase_if(_shown, [&](const auto& entry) {
    if (entry.second->Chunklet()->IsNearPlayer()) return false;
    _pool->Put(*entry.second);
    return true;
  });
}

void ChunkletViews::ShowWhatIsReady() {
  constexpr std::chrono::milliseconds kLongest(3);  // in a frame that also has to do everything else
  const Clock::time_point start = Clock::now();
  do {
    Built next;
    {
      std::lock_guard lock(_mutex);
      auto queue = std::ranges::find_if(_ready, [](const auto& built) { return !built.empty(); });
      if (queue == _ready.end()) return;
      next = std::move(queue->front());
      queue->pop_front();
    }
    Show(next);
    --_waitingCount;
  } while (Engine::IsSimulated() || Clock::now() - start < kLongest);
}

void ChunkletViews::Show(const Built& built) {
  const BuiltChunklet& content = built.content;
  const Vector3i position = built.chunklet->Position();
  if (!built.chunklet->FinishBuild(built.build, content.IsEmpty(), {})) return;
  if (content.IsEmpty()) return Hide(position);

  ChunkletGO& view = FindOrMake(built.chunklet);
  if (!content.mesh->ToMesh(view.OwnMesh())) return built.chunklet->SetDirty();
  view.lights = content.lights;
  if (content.skyLightOffset != LightComputer::SkyLightOffset()) built.chunklet->SetLightDirty();
}

ChunkletGO& ChunkletViews::FindOrMake(const std::shared_ptr<Chunklet>& chunklet) {
  ChunkletGO*& view = _shown[chunklet->Position()];
  if (!view) view = &_pool->Get();
  if (view->Chunklet() != chunklet) view->SetChunklet(chunklet);
  return *view;
}

void ChunkletViews::Hide(Vector3i position) {
  const auto shown = _shown.find(position);
  if (shown == _shown.end()) return;
  _pool->Put(*shown->second);
  _shown.erase(shown);
}
