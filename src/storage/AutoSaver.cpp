/*
 * Starts saves through a callback and keeps the future of the last one until a frame has seen it
 * end; a timed save is skipped while one is still under way.
 */
#include "storage/AutoSaver.h"

#include "core/log/SLogger.h"
#include "engine/ExitCode.h"
#include "engine/Time.h"
#include "storage/SaveFailureText.h"
#include "storage/WorldStorage.h"

void AutoSaver::OnFrame() {
  if (_saved.valid() && IsReady(_saved)) {
    // Emptied before get() can throw, so that one failure is raised once and the timer may save
    // again.
    const std::shared_future<void> saved = std::exchange(_saved, {});
    try {
      saved.get();
    } catch (const std::exception& error) {
      Failed.Raise(error);
    }
  }
  if (!_isTimerRunning) return;
  _secondsLeft -= Time::FrameSeconds();
  if (_secondsLeft > 0) return;
  _secondsLeft = AutoSaveSeconds;
  if (!_saved.valid()) Save();
}

// Once the notice has returned, the program may be ended without another word.
void AutoSaver::OnPause(bool paused) {
  if (!paused) return;
  Save();
  WaitBeforePause(_saved);
}

void AutoSaver::OnQuit() {
  try {
    Save();
    _saved.get();
  } catch (const std::exception& error) {
    ExitCode::Fail(SaveFailureText(error));
  }
}

void AutoSaver::Save() {
  SLogger::Log(LogComponents::IO, "AUTOSAVING!");
  _saved = _save();
}
