// Rewrites a world of an old build in today's format, in the background.
//
//   Listen(_converter.ProgressChanged, [=](int progress) { bar.SetProgress(start + progress); });
//   Listen(_converter.Finished, [](ConvertMapState state) { ... });     // Ok: open the world
//   _converter.Start(*Globals::SavedGame);                              // one that NeedsConverting
//
// However it ends, no world is lost: after a failure the old one is back in its place at once, after the end of the
// program with the next GetSavedGames. See WorldBackup.h. Nobody else may list or open worlds while it runs.
//
// Main thread only; the events arrive there.
#pragma once

#include <filesystem>
#include <functional>
#include <optional>

#include "core/settings/Globals.h"
#include "engine/Event.h"
#include "storage/SavedGame.h"
#include "storage/Worker.h"

class WorldConverter {
 public:
  static constexpr int FullProgress = 85;  // of the loading bar's 100

  ~WorldConverter() { Cancel(); }

  void Start(const SavedGame& game);
  // Returns when the old world is back in its place, after one more chunk at most. No event follows. Does nothing once
  // Finished was raised.
  void Cancel();

  Event<int> ProgressChanged;  // up to FullProgress
  // After Ok the world's folder holds the new world; a SavedGame of it needs to Init again.
  Event<ConvertMapState> Finished;

 private:
  std::optional<std::filesystem::path> _converted;  // from when the worker has made it until Finished tells so
  Worker _worker;
};

// The work itself, on the calling thread. It tells its progress after each chunk. Failures are logged; what is thrown
// from there and is no std::exception goes on to the caller, once the old world is back.
ConvertMapState ConvertWorld(const std::filesystem::path& world, const std::function<void(int progress)>& tell);
