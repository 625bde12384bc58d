// Shows the chunklets, the sections of the world, each by a mesh of its own, and keeps the meshes as the world is. Once
// a frame it takes the world's list of dirty sections and has the workers mesh them; what is ready appears at the
// beginning of the next frame, changes by the player first. The streamer brings new sections, meshed on whatever thread
// it likes:
//
//   auto& views = SceneObject::Create("Map").Add<ChunkletViews>();
//   if (auto build = chunklet->BeginBuild(); build.number) views.Build(chunklet, build);      // any thread
//
// Needs a ThreadProcessor. The scene's threads must end before it does.
#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <deque>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <vector>

#include "core/containers/PoolFill.h"
#include "core/containers/SceneObjectPool.h"
#include "engine/scene/Component.h"
#include "render/building/ChunkletBuilder.h"
#include "render/streaming/ChunkletGO.h"
#include "world/Chunklet.h"

class ChunkletViews : public Component {
 public:
  // ---- Any thread ----
  // Meshes a section at once and hands the mesh over. With the lights of the mesh that is shown, only new colours. What
  // fails is reported, and may be built again.
  void Build(const std::shared_ptr<Chunklet>& chunklet, Chunklet::Build build, const FaceLights& lights = nullptr);
  // Hands over what ChunkletBuilder has made. Meshes appear in the order in which they come.
  void Add(std::shared_ptr<Chunklet> chunklet, Chunklet::Build build, BuiltChunklet built);
  // Some sections are out of view, or have left the window.
  void DropDisabled() { _hasDisabled = true; }
  // How many meshes wait to appear.
  int WaitingCount() const { return _waitingCount; }

  // ---- Main thread ----
  // Gives all sections new colours: the time of day or the player's choice of dark has changed.
  void Relight();
  size_t ShownCount() const { return _shown.size(); }
  PoolFill ObjectPoolFill() const { return {_pool->Count(), _pool->MaxCapacity()}; }
  bool IsShown(Vector3i chunklet) const { return _shown.contains(chunklet); }

  static constexpr int kFrameOrder = -900;  // after what the workers have sent to the main thread
  void OnCreated() override;
  void OnEarly() override;
  void OnLateFrame() override;

 private:
  struct Built {
    std::shared_ptr<Chunklet> chunklet;
    Chunklet::Build build;
    BuiltChunklet content;
  };

  void HideDisabled();
  void ShowWhatIsReady();
  void Show(const Built& built);
  ChunkletGO& FindOrMake(const std::shared_ptr<Chunklet>& chunklet);
  void Hide(Vector3i position);

  std::unique_ptr<SceneObjectPool<ChunkletGO>> _pool;
  std::unordered_map<Vector3i, ChunkletGO*> _shown;
  std::vector<DirtyChunklet> _dirty;

  std::atomic<bool> _hasDisabled = false;
  std::atomic<int> _waitingCount = 0;
  std::mutex _mutex;                        // guards the next one
  std::array<std::deque<Built>, 3> _ready;  // urgent ones, whole meshes, colours
};
