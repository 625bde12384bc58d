// Keeps the land round the player loaded, lit and on screen. It moves the window of the map with him, and shows the
// sections that he sees before those beside and behind him. All of it happens on a worker; no frame waits for it.
//
//   MapOptimizer& streamer = world.Add<MapOptimizer>(map, views);
//   Listen(streamer.StartFound, [=](Vector3 point, std::optional<Vector3i> spawn) { player->SetPosition(point); });
//   Listen(streamer.InitialBuildCompleted, [=] { player->Enable(); });
//   streamer.Init(storage.Open(...), seed, level ? level->player.position : std::nullopt, Bounds2i::Infinite);
//
//   streamer.SetViewpoint({head.Position(), head.Rotation()});      // in each frame
//
// Main thread only.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <optional>

#include "core/maths/Bounds2i.h"
#include "core/maths/Vector3i.h"
#include "engine/scene/Component.h"
#include "render/streaming/ChunkletViews.h"
#include "render/streaming/Viewpoint.h"
#include "storage/ChunkProvider.h"
#include "world/ChunkletsBounds3i.h"
#include "world/Map.h"

class MapOptimizer : public Component {
 public:
  MapOptimizer(Map& map, ChunkletViews& views);

  // ---- The beginning ----
  // Loads the land round a point of the scene and shows all that is seen from there. A new world has no such point yet.
  // A world with limits is loaded whole and stays so. The provider must live as long as the threads of the scene.
  void Init(ChunkProvider& provider, int32_t seed, std::optional<Vector3> start, const Bounds2i& limits);

  // The ground is there: the player is to be put at this point. In a new world it was found for him; then the block is
  // where he comes back to life.
  Event<Vector3, std::optional<Vector3i>> StartFound;
  // From 20 to 95 while the land is built, which stays for two seconds, then 100.
  Event<int> InitialBuildProgressChanged;
  Event<> FirstViewShown;  // when those two seconds begin
  Event<> InitialBuildCompleted;

  // ---- The game ----
  // Heard from the end of the initial build.
  void SetViewpoint(const Viewpoint& viewpoint) { _viewpoint = viewpoint; }

  // Loads the land round a distant block of the map, then calls the function, which puts the player there.
  void LoadRespawnChunks(Vector3i block, std::function<void()> restorePlayer);

  // For good, before the last save. The task that runs ends soon.
  void Stop();

  // Holes in the land: sections near enough to be seen that have something to show, but don't. For tests.
  int CountMissing() const;

  void OnEarly() override;
  void OnLateFrame() override;
  void OnDestroyed() override;
  static constexpr int kFrameOrder = -950;  // what has arrived lives before anything moves

 private:
  Routine InitialBuild(std::optional<Vector3> start);
  Routine Respawn(Vector3i block, std::function<void()> restorePlayer);
  void Rebuild();

  // ---- On the worker ----
  void MoveWindow(Vector3i block);
  void LoadWindow();
  void BuildFirstView(const Viewpoint& from);
  void LightFirstView(const ChunkletsBounds3i& box);
  void Visit(const Viewpoint& from, uint32_t number);
  void HideOthers(const ChunkletsBounds3i& shown);
  void Load(Vector2i column);
  void Light(Vector2i column);
  bool IsStale(uint32_t number) const { return number != _newest; }

  Map& _map;
  ChunkletViews& _views;
  const int _radius;  // of what is shown, in sections; the window is one larger
  ChunkProvider* _provider = nullptr;

  bool _isStreaming = false;
  Viewpoint _viewpoint, _lastRebuilt;
  double _lastRebuild = 0;            // frame time
  std::atomic<uint32_t> _newest = 0;  // the number of the last rebuild: older ones stop
  std::atomic<uint32_t> _finished = 0;
  std::atomic<bool> _hasGaps = false;  // a chunk could not be loaded
};
