// The clock of an open world: 20 ticks a second drive everything that lives in it. The game's scene owns one and
// advances it in each frame; whoever lives on the tick listens:
//
//   Listen(TimeController::Instance()->Tick, [this] { Think(); });
//   Listen(TimeController::Instance()->TickCustom(5), [this] { LookAround(); });    // on ticks 5, 10, 15 ...
//
// A day has 24000 ticks (see TimeDate.h): day, sunset from 12000, night from 13800, sunrise from 22200. Main thread
// only. What a handler throws is reported, and the others still hear.
#pragma once

#include <cstdint>
#include <map>

#include "core/TimeDate.h"
#include "engine/Event.h"

class TimeController {
 public:
  static constexpr int DayStart = 0, EveningStart = 12000, NightStart = 13800, MorningStart = 22200;
  static constexpr int TickPerSecond = 20;

  TimeController();
  ~TimeController();
  TimeController(const TimeController&) = delete;
  TimeController& operator=(const TimeController&) = delete;

  // The clock of the open world; none in the menu.
  static TimeController* Instance() { return _instance; }

  // Sets the game time, as the world's file tells it, or on waking up.
  void Init(int64_t ticks) { _ticks = ticks; }

  // Once in each frame: raises at most one tick. Time beyond that is made up for in the frames that follow, but never
  // more than half a second: after slow minutes the world would run at triple speed for as long.
  void Advance(float frameSeconds);

  // ---- Pause; without a clock nothing happens ----
  static void PauseTime();
  static void ResumeTime();
  bool IsPaused() const { return _isPaused; }

  // ---- What time it is ----
  int64_t Ticks() const { return _ticks; }  // since the world began
  TimeDate Now() const { return TimeDate(static_cast<uint32_t>(_ticks)); }
  int DayTicks() const { return static_cast<int>(_ticks % TimeDate::TicksPerDay); }
  // How much of a tick the last frame took, at most 1: what moves tick by tick is shown this part of the way on.
  float ElapsedPartialTicks() const { return _elapsedPartialTicks; }
  // The part of the way left to its place of the last tick that a body goes in this frame. So it moves evenly however
  // frames and ticks fall, and comes to rest while the game is paused.
  float GlidePart() const;

  // Only while there is a clock.
  static bool IsDay() { return _instance->DayTicks() < EveningStart; }
  static bool IsSunSet() { return IsBetween(EveningStart, NightStart); }
  static bool IsNight() { return IsBetween(NightStart, MorningStart); }
  static bool IsSunRise() { return _instance->DayTicks() >= MorningStart; }
  static bool CanSleep() { return IsBetween(12541, 23399); }

  // ---- Ticks ----
  Event<> Tick;
  // Raised after Tick, when the count is a multiple of the period. Throws ArgumentError for a period below 1.
  Event<>& TickCustom(int period);
  Event<> RedStoneTick;  // every other tick, last

 private:
  static bool IsBetween(int start, int end) {
    int ticks = _instance->DayTicks();
    return start <= ticks && ticks < end;
  }

  static inline TimeController* _instance = nullptr;

  int64_t _ticks = 0;
  float _currentTime = 0;  // seconds gathered for the next tick
  float _elapsedPartialTicks = 0;
  bool _isPaused = false;
  std::map<int, Event<>> _tickCustom;
};
