// Saves the world every 20 seconds, and when the program ends or goes to the background, which waits for it. Add it to
// the scene of a single player's game; stop its timer while the player is dead and before the last save.
//
//   auto& saver = game.Add<AutoSaver>([=] { return storage->Save(player->State(), clock->Ticks()); });
//   Listen(saver.Failed, [=](const std::exception& error) { Tell(error); });
#pragma once

#include <exception>
#include <functional>
#include <future>
#include <utility>

#include "engine/Event.h"
#include "engine/scene/Component.h"

class AutoSaver : public Component {
 public:
  static constexpr int AutoSaveSeconds = 20;

  explicit AutoSaver(std::function<std::shared_future<void>()> save) : _save(std::move(save)) {}

  void Save();  // now
  // The end of the program and the background save all the same.
  void SetTimerRunning(bool isRunning) { _isTimerRunning = isRunning; }

  // Main thread. The last save went wrong: play goes on, and the next one tries everything again.
  Event<const std::exception&> Failed;

  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnQuit() override;  // when this save fails, the program ends with an error

 private:
  std::function<std::shared_future<void>()> _save;
  std::shared_future<void> _saved;  // while its end has not been seen
  float _secondsLeft = AutoSaveSeconds;
  bool _isTimerRunning = true;
};
