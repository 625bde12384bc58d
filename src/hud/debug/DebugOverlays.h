// Four lines for developers, each refreshed once a second: frame rate, pools, tasks, and where and when the player is.
// They exist in debug mode only; holding Tab hides and shows them, which is remembered.
#pragma once

#include <string>

#include "core/TimeDate.h"
#include "core/maths/Vector2i.h"
#include "ui/Ui.h"

class Player;

void AddDebugOverlays(const Ui& column, Player& player);
bool IsDebugInfoShown();

// On a label.
class DebugLine : public Component {
 public:
  float UpdateInterval = 1;
  void OnStarted() override { Start(RefreshRoutine()); }

 protected:
  virtual void Refresh(const Ui& label) = 0;

 private:
  Routine RefreshRoutine();
};

class FPSDebug : public DebugLine {
 public:
  static Color ColorOf(float fps);
  void OnFrame() override;

 private:
  void Refresh(const Ui& label) override;

  float _accum = 0;
  int _frames = 0;
};

// Free items and the most that are kept: mesh data, chunk contents and chunklet objects.
class PoolsDebug : public DebugLine {
  void Refresh(const Ui& label) override;
};

class ThreadsDebug : public DebugLine {
  void Refresh(const Ui& label) override;
};

// Also hears Tab for the whole panel.
class PlayerDebug : public DebugLine {
 public:
  PlayerDebug(Player& player, Ui panel) : _player(player), _panel(panel) {}
  static std::string TextOf(TimeDate now, Vector2i chunk);

 private:
  void Refresh(const Ui& label) override;

  Player& _player;
  Ui _panel;
};
