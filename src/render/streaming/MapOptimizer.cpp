/*
 * Feeds the map window, the light and the mesh builds from a viewpoint: coroutines and frame
 * callbacks stay on the main thread, and the heavy work runs in ThreadProcessor tasks. Init comes
 * first, for it sets the provider that Load uses; InitialBuild then loads, lights and builds a
 * whole view before it turns _isStreaming on. From then on OnLateFrame queues a Rebuild when one
 * is due. Each rebuild has a number and stops when that is no longer _newest. The threads share
 * _newest, _finished and _hasGaps as atomics, and the tasks work on a copy of the viewpoint.
 */
#include "render/streaming/MapOptimizer.h"

#include <algorithm>
#include <memory>
#include <unordered_set>
#include <utility>
#include <vector>

#include <fmt/format.h>

#include "core/ThreadProcessor.h"
#include "core/log/SLogger.h"
#include "core/settings/Globals.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Time.h"
#include "render/streaming/AllCores.h"
#include "render/streaming/StartPlace.h"
#include "render/streaming/VisibilityOrder.h"
#include "world/LightComputer.h"

using Priority = ThreadProcessor::Priority;

namespace {

constexpr Vector3i kDefaultStart(58, 80, 68);

// Walls of a room deep in the rock are seen only from inside.
bool HasSomethingToSee(const Chunklet& chunklet, const Viewpoint& from) {
  const bool isInside = chunklet.Position() == from.ChunkletPosition();
  return isInside ? !chunklet.IsEmpty() && !chunklet.IsHidden() : chunklet.IsVisible();
}

}  // namespace

MapOptimizer::MapOptimizer(Map& map, ChunkletViews& views)
    : _map(map), _views(views), _radius(OptionsStorage::ChunkletLookRadius()) {}

void MapOptimizer::Init(ChunkProvider& provider, int32_t seed, std::optional<Vector3> start, const Bounds2i& limits) {
  _provider = &provider;
  const Vector3i block = start ? Vector3i::Scene2MapPosition(*start) : kDefaultStart;
  const bool isWholeLoaded = limits != Bounds2i::Infinite;
  // The window is one chunk wider than what is shown, because a section at the edge needs loaded
  // land beside it. With limits the window is the whole world, and MoveWindow then leaves it
  // alone.
  _map.Init(isWholeLoaded ? limits : Bounds2i(Chunk::ToChunkPosition(block), _radius + 1), limits, seed);
  Start(InitialBuild(start));
}

void MapOptimizer::OnEarly() {
  _map.Update();
}

void MapOptimizer::OnLateFrame() {
  constexpr double kPauseAfterFailure = 2;
  if (!_isStreaming) return;
  const bool triesAgain = _hasGaps && Time::Seconds() - _lastRebuild > kPauseAfterFailure;
  // A rebuild that threw or never ran leaves _finished behind _newest. With no task left nothing
  // would catch up, so another one is queued.
  const bool wasDropped = _finished != _newest && ThreadProcessor::UnfinishedTasksCount() == 0;
  if (triesAgain || wasDropped || _viewpoint.HasMovedOn(_lastRebuilt)) Rebuild();
}

void MapOptimizer::Stop() {
  // Ends a build or respawn that still waits, which would otherwise turn _isStreaming on again.
  // The new number then makes a running Visit return.
  StopRoutines();
  _isStreaming = false;
  ++_newest;
}

void MapOptimizer::OnDestroyed() {
  _map.Clear();  // else what still waits for a mesh would come up in the next world
}

// ---- Arriving ----

namespace {

// Asks whether the work is done. Work that throws never is.
std::function<bool()> RunOnWorker(std::function<void()> work) {
  // The flag is shared, so it lasts until both the waiting routine and the task have let go of it.
  auto isDone = std::make_shared<std::atomic<bool>>(false);
  ThreadProcessor::AddTask(std::move(work), Priority::Normal, [isDone] { *isDone = true; });
  return [isDone] { return isDone->load(); };
}

}  // namespace

Routine MapOptimizer::InitialBuild(std::optional<Vector3> start) {
  constexpr float kSecondsToRead = 2;
  const std::function<bool()> isLoaded = RunOnWorker([this] { LoadWindow(); });
  co_await Until(isLoaded);

  std::optional<Vector3i> spawn;
  if (!start) {
    spawn = StartPlace::Find(_map, kDefaultStart);
    start = Vector3i::Map2ScenePosition(*spawn);
  }
  _viewpoint.position = StartPlace::MakeFree(_map, *start);
  StartFound.Raise(_viewpoint.position, spawn);
  InitialBuildProgressChanged.Raise(20);

  // The task gets its own copy, since SetViewpoint may change _viewpoint meanwhile.
  const std::function<bool()> isBuilt = RunOnWorker([this, from = _viewpoint] { BuildFirstView(from); });
  co_await Until(isBuilt);
  const std::function<bool()> isShown = [this] { return _views.WaitingCount() == 0; };
  co_await Until(isShown);

  FirstViewShown.Raise();
  co_await Seconds(kSecondsToRead);
  InitialBuildProgressChanged.Raise(100);
  co_await NextFrame();
  // Else OnLateFrame would compare with a default viewpoint and could rebuild at once what has
  // just been built.
  _lastRebuilt = _viewpoint;
  _isStreaming = true;
  InitialBuildCompleted.Raise();
}

void MapOptimizer::LoadRespawnChunks(Vector3i block, std::function<void()> restorePlayer) {
  Start(Respawn(block, std::move(restorePlayer)));
}

Routine MapOptimizer::Respawn(Vector3i block, std::function<void()> restorePlayer) {
  // Keeps OnLateFrame from queueing a rebuild for the old place while the window moves.
  _isStreaming = false;
  ++_newest;  // stops the one that runs
  const std::function<bool()> isLoaded = RunOnWorker([this, block] {
    MoveWindow(block);
    LoadWindow();
  });
  co_await Until(isLoaded);
  restorePlayer();
  _viewpoint.position = Vector3i::Map2ScenePosition(block);  // until the player reports a position
  _isStreaming = true;
  Rebuild();
}

void MapOptimizer::LoadWindow() {
  std::vector<Vector2i> columns;
  Bounds2i(_map.MinChunk(), _map.MaxChunk()).GetVectorsIntoList(columns);
  OnAllCores(columns.size(), [&](size_t i) {
    if (!ThreadProcessor::IsEnding()) Load(columns[i]);
  });
}

void MapOptimizer::BuildFirstView(const Viewpoint& from) {
  const ChunkletsBounds3i box = ViewBox(from, _radius);
  LightFirstView(box);

  struct Section {
    std::shared_ptr<Chunklet> chunklet;
    Chunklet::Build build;
    BuiltChunklet built;
  };
  std::vector<Section> sections;
  std::vector<Vector3i> positions;
  box.GetVectorsIntoList(positions);
  const auto distance = [&](Vector3i position) { return position.DistanceSquared(from.ChunkletPosition()); };
  std::ranges::sort(positions, {}, distance);  // should there be too many faces, the farthest are missing
  int empty = 0, solid = 0, surrounded = 0;
  for (Vector3i position : positions) {
    std::shared_ptr<Chunklet> chunklet = _map.GetChunkletData(position);
    if (chunklet->Chunk().IsStub()) continue;
    empty += chunklet->IsEmpty();
    solid += chunklet->IsSolid();
    surrounded += chunklet->IsSurroundedBySolids();
    chunklet->Enable();
    // Builds are begun here one after another; only the meshes are made on all cores, each into
    // its own element. Each build begun here ends below in Add or, without a mesh, in FailBuild.
    if (HasSomethingToSee(*chunklet, from)) sections.push_back({chunklet, chunklet->BeginBuild()});
  }
  OnAllCores(sections.size(), [&](size_t i) { sections[i].built = ChunkletBuilder::Build(*sections[i].chunklet); });
  for (Section& section : sections) {
    if (section.built.mesh) {
      _views.Add(std::move(section.chunklet), section.build, std::move(section.built));
    } else {
      section.chunklet->FailBuild(section.build);
    }
  }
  SLogger::Log(fmt::format("Total: {}, empty: {}, solids: {}, surr: {}", positions.size(), empty, solid, surrounded));
}

void MapOptimizer::LightFirstView(const ChunkletsBounds3i& box) {
  std::vector<Vector2i> columns;
  Bounds2i({box.Min.x, box.Min.z}, {box.Max.x, box.Max.z}).GetVectorsIntoList(columns);
  int reported = 0;
  for (size_t i = 0; i < columns.size(); ++i) {
    Light(columns[i]);
    // Rounded up, so the last column gives 100. With 289 columns the 70th is the first to give 25,
    // and the quarters are reported as 38, 57, 76 and 95. With fewer than 100 columns a quarter
    // can be jumped over.
    const auto percent = static_cast<int>((100 * (i + 1) + columns.size() - 1) / columns.size());
    if (percent == reported || percent % 25 != 0) continue;
    reported = percent;
    const int progress = std::min(20 + 75 * percent / 100, 95);
    ThreadProcessor::AddTask([=, this] { InitialBuildProgressChanged.Raise(progress); }, Priority::MainThread);
  }
}

// ---- Streaming ----

void MapOptimizer::Rebuild() {
  _lastRebuilt = _viewpoint;
  _lastRebuild = Time::Seconds();
  // Taking a number makes older rebuilds stale: one still queued returns at once, one under way
  // stops at its next section.
  const uint32_t number = ++_newest;
  const auto rebuild = [this, number, from = _viewpoint] {
    if (IsStale(number)) return;
    // Cleared before Visit, because Load sets it again when a chunk is still missing; OnLateFrame
    // then tries again after a pause.
    _hasGaps = false;
    MoveWindow(from.Cell());
    Visit(from, number);
    // A stale visit has not gone through its whole box, and the player may be elsewhere by now, so
    // hiding is left to the newer rebuild.
    if (!IsStale(number)) HideOthers(ViewBox(from, _radius));
    _views.DropDisabled();
    _finished = number;
  };
  ThreadProcessor::AddTask(rebuild, Priority::Normal);
}

void MapOptimizer::MoveWindow(Vector3i block) {
  const bool isWholeLoaded = _map.Limits() != Bounds2i::Infinite;
  if (!isWholeLoaded) _map.Resize(Bounds2i(Chunk::ToChunkPosition(block), _radius + 1));
}

void MapOptimizer::Visit(const Viewpoint& from, uint32_t number) {
  std::unordered_set<Vector2i> prepared;
  for (Vector3i position : VisibilityOrder(from, _radius)) {
    if (IsStale(number)) return;
    const Vector2i column(position);
    // A column is prepared once, at its first section in the order, so land in view is loaded
    // before land behind. Its neighbours come before any mesh, as sections need loaded land beside
    // them.
    if (prepared.insert(column).second) {
      Load(column);
      for (Vector2i way : Vector2i::Directions) Load(column + way);
      Light(column);
    }
    const std::shared_ptr<Chunklet> chunklet = _map.GetChunkletData(position);
    chunklet->Enable();
    // Sections with a mesh are passed over, so the visit after an interrupted one goes on with
    // what that one left.
    if (!HasSomethingToSee(*chunklet, from) || !chunklet->IsMeshEmpty() || chunklet->IsBuilding()) continue;
    if (const Chunklet::Build build = chunklet->BeginBuild(); build.number) _views.Build(chunklet, build);
  }
}

void MapOptimizer::HideOthers(const ChunkletsBounds3i& shown) {
  // The whole window is searched, not just the former box, since rebuilds that were cut short may
  // have enabled other sections.
  for (const ChunkPtr& chunk : _map.Chunks()) {
    for (int y = 0; y < Map::MaxChunkletY; ++y) {
      Chunklet& chunklet = chunk->GetChunklet(y);
      if (chunklet.IsNearPlayer() && !shown.Contains(chunklet.Position())) chunklet.Disable();
    }
  }
}

// ---- Columns ----

void MapOptimizer::Load(Vector2i column) {
  if (!_map.IsCorrectChunkPosition(column) || _map.IsChunkPresent(column)) return;
  std::vector<ChunkPtr> loaded = _provider->GetChunks({&column, 1});
  if (loaded.empty()) {
    _hasGaps = true;
    return;
  }
  _map.SetChunk(std::move(loaded.front()));
  // Sections are shown only beside loaded land, so these have waited for it in vain.
  for (Vector2i way : Vector2i::Directions) {
    const ChunkPtr beside = _map.GetChunk(column + way);
    for (int y = 0; y < Map::MaxChunkletY; ++y) {
      if (!beside->GetChunklet(y).IsMeshEmpty()) beside->GetChunklet(y).SetDirty();
    }
  }
}

void MapOptimizer::Light(Vector2i column) {
  // In a room every player sees the light that its host has stored.
  if (!Globals::IsMultiplayerMode) LightComputer::ComputeLightForChunk(column, Chunklet::DirtyStatus::LightDirty);
}

int MapOptimizer::CountMissing() const {
  const auto reach = static_cast<float>(OptionsStorage::FogDistance() - 1);  // what is farther has the fog's colour
  const Vector3 eye = _viewpoint.position;
  int missing = 0;
  for (Vector3i position : VisibilityOrder(_viewpoint, _radius)) {
    const std::shared_ptr<Chunklet> chunklet = _map.GetChunkletData(position);
    // Blocks are centred on whole coordinates, and x runs the other way in the scene. So a section
    // reaches from 15.5 below its first block to 0.5 above it on x, but from 0.5 below to 15.5
    // above on y and z. An eye inside has distance 0.
    const Vector3 corner = Vector3i::Map2ScenePosition(position * 16) - Vector3(15.5f, 0.5f, 0.5f);
    const bool isNear = glm::distance(eye, glm::clamp(eye, corner, corner + 16.0f)) < reach;
    if (!isNear || !_map.Limits().Contains(Vector2i(position))) continue;
    missing += chunklet->Chunk().IsStub() || (HasSomethingToSee(*chunklet, _viewpoint) && !_views.IsShown(position));
  }
  return missing;
}
