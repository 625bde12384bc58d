/*
 * Takes dirty sections to the workers and finished meshes back to the scene. OnLateFrame sorts the
 * dirty ones into two batches, whose tasks call Build; Build hands its result to Add, which queues
 * it under the mutex. OnEarly then first returns views that are no longer near the player to the
 * pool, and shows what is queued. _shown and the pool belong to the main thread, and workers share
 * just the queues and the two atomics.
 */
#include "render/streaming/ChunkletViews.h"

#include <chrono>
#include <utility>

#include "core/ThreadProcessor.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Engine.h"
#include "engine/Errors.h"
#include "engine/scene/SceneObject.h"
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

// Begun builds. Those that no worker comes to, because the scheduler was cleared, are asked for again.
struct Batch {
  std::vector<Task> tasks;
  size_t begun = 0;

  // Runs when the last holder lets go. After a finished task begun equals the size and nothing
  // happens; otherwise each remaining build is ended first and its section then marked for a new
  // one.
  ~Batch() {
    for (; begun < tasks.size(); ++begun) {
      tasks[begun].chunklet->FailBuild(tasks[begun].build);
      tasks[begun].chunklet->SetDirty();
    }
  }
};

}  // namespace

void ChunkletViews::Build(const std::shared_ptr<Chunklet>& chunklet, Chunklet::Build build, const FaceLights& lights) {
  try {
    // Without lights there is no shown mesh to recolour, so even a build for light alone makes a
    // whole mesh.
    BuiltChunklet built = lights ? ChunkletBuilder::BuildLight(*chunklet, lights) : ChunkletBuilder::Build(*chunklet);
    if (!built.mesh) return chunklet->FailBuild(build);
    Add(chunklet, build, std::move(built));
  } catch (...) {
    chunklet->FailBuild(build);
    ReportFailure();
  }
}

void ChunkletViews::Add(std::shared_ptr<Chunklet> chunklet, Chunklet::Build build, BuiltChunklet built) {
  const size_t queue = build.IsUrgent() ? 0 : build.OnlyLight() ? 2 : 1;
  // Counted before it is queued, so that the count never falls short of what the queues hold.
  ++_waitingCount;
  std::lock_guard lock(_mutex);
  _ready[queue].push_back({std::move(chunklet), build, std::move(built)});
}

void ChunkletViews::OnLateFrame() {
  Chunklet::TakeDirty(_dirty);
  if (_dirty.empty()) return;
  const auto urgent = std::make_shared<Batch>(), others = std::make_shared<Batch>();
  for (DirtyChunklet& dirty : _dirty) {
    const auto shown = dirty.build.OnlyLight() ? _shown.find(dirty.chunklet->Position()) : _shown.end();
    // Looked up here and copied into the task, because workers must not touch _shown. The position
    // is read before the section is moved away below.
    FaceLights lights = shown == _shown.end() ? nullptr : shown->second->lights;
    const auto& batch = dirty.build.IsUrgent() ? urgent : others;
    batch->tasks.push_back({std::move(dirty.chunklet), dirty.build, std::move(lights)});
  }
  _dirty.clear();
  for (const auto& [batch, priority] : {std::pair(urgent, Priority::High), std::pair(others, Priority::Normal)}) {
    if (batch->tasks.empty()) continue;
    const auto build = [this, batch = batch] {
      while (batch->begun < batch->tasks.size()) {
        const Task& task = batch->tasks[batch->begun++];
        Build(task.chunklet, task.build, task.lights);
      }
    };
    // The task holds its batch, so if it is thrown away unrun, the batch goes too and its
    // destructor asks for the builds again.
    ThreadProcessor::AddTask(build, priority);
  }
}

void ChunkletViews::Relight() {
  // Reaches just the sections on show. Those still being built are caught in Show, which compares
  // offsets.
  for (const auto& [position, view] : _shown) view->Chunklet()->SetLightDirty();
}

// ---- Showing ----

void ChunkletViews::OnEarly() {
  // The flag is cleared before the work, so a request that comes in meanwhile is kept for the next
  // frame.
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
  constexpr int kMostColors = 60;                   // at dusk all have new ones, and each must be sent for drawing
  const Clock::time_point start = Clock::now();
  int colors = 0;
  do {
    Built next;
    {
      std::lock_guard lock(_mutex);
      // Searched afresh for every mesh, so an urgent one that arrives during the loop is next. The
      // lock ends before Show, and workers can go on adding.
      auto queue = std::ranges::find_if(_ready, [](const auto& built) { return !built.empty(); });
      if (queue == _ready.end()) return;
      next = std::move(queue->front());
      queue->pop_front();
    }
    Show(next);
    --_waitingCount;
    // The limits are checked after showing, so each frame makes some progress even if one mesh
    // takes longer than 3 ms. Simulated time ignores them and empties the queues.
    colors += next.build.OnlyLight();
  } while (Engine::IsSimulated() || (colors < kMostColors && Clock::now() - start < kLongest));
}

void ChunkletViews::Show(const Built& built) {
  const BuiltChunklet& content = built.content;
  const Vector3i position = built.chunklet->Position();
  // If the section does not accept this build, the result is dropped and the view stays as it is.
  if (!built.chunklet->FinishBuild(built.build, content.IsEmpty())) return;
  if (content.IsEmpty()) return Hide(position);

  ChunkletGO& view = FindOrMake(built.chunklet);
  if (!content.mesh->ToMesh(view.OwnMesh())) return built.chunklet->SetDirty();
  // Stored after the mesh has been taken over, so that the lights fit the mesh that is shown; the
  // next recolouring builds on them.
  view.lights = content.lights;
  // The time of day moved on while this was being built, so its colours are already old. It is
  // shown all the same and recoloured later.
  if (content.skyLightOffset != LightComputer::SkyLightOffset()) built.chunklet->SetLightDirty();
}

ChunkletGO& ChunkletViews::FindOrMake(const std::shared_ptr<Chunklet>& chunklet) {
  // A new entry starts as null and is filled from the pool. A known position keeps its view, even
  // if another chunklet object has taken the place.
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
