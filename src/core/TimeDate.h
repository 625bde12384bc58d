// Times of the game's clock. A day has 24000 ticks and begins at 06:00: tick 6000 is noon, 12000 is 18:00, 18000 is
// midnight.
//
//   constexpr TimeDatePeriod kDusk(TimeDate(18, 0, 0), TimeDate(19, 30, 0), true);
//   if (kDusk.IsContains(now)) sky = Blended(day, night, kDusk.InverseLerp(now));
#pragma once

#include <compare>
#include <cstdint>
#include <string>

#include "engine/Errors.h"

class TimeDate {
 public:
  static constexpr uint32_t TicksPerDay = 24000;
  static constexpr int TicksPerHour = 1000;
  static constexpr float TicksPerMinute = 16.666666f;
  static constexpr float TicksPerSeconds = 0.27777776f;

  constexpr explicit TimeDate(uint32_t ticks = 0) : _ticks(ticks) {}
  // A time of day, on the clock of 24 hours.
  constexpr TimeDate(int hours, int minutes, int seconds) {
    float ticks = static_cast<float>(minutes) * TicksPerMinute;
    ticks += static_cast<float>(hours * TicksPerHour);
    ticks += static_cast<float>(seconds) * TicksPerSeconds;
    ticks += -6000;
    constexpr int day = static_cast<int>(TicksPerDay);
    _ticks = static_cast<uint32_t>((static_cast<int>(ticks) % day + day) % day);
  }

  constexpr uint32_t Ticks() const { return _ticks; }
  constexpr TimeDate ToTime() const { return TimeDate(_ticks % TicksPerDay); }  // without the days before
  constexpr float Normalized() const { return static_cast<float>(_ticks % TicksPerDay) / TicksPerDay; }

  constexpr auto operator<=>(const TimeDate&) const = default;
  constexpr TimeDate operator+(TimeDate other) const { return TimeDate(_ticks + other._ticks); }

  std::string ToString() const;

 private:
  uint32_t _ticks;
};

// From one time to another, both included. One that ignores the date comes every day, and may run past midnight.
class TimeDatePeriod {
 public:
  constexpr TimeDatePeriod(TimeDate start, TimeDate stop, bool ignoreDate)
      : _start(start), _stop(stop), _ignoreDate(ignoreDate) {
    if (!ignoreDate && stop < start) throw ArgumentError("stop", "Start is greater than stop");
  }

  constexpr TimeDate Start() const { return _start; }
  constexpr TimeDate Stop() const { return _stop; }

  constexpr bool IsContains(TimeDate time) const {
    if (!_ignoreDate) return _start <= time && time <= _stop;
    TimeDate start = _start.ToTime(), stop = _stop.ToTime(), now = time.ToTime();
    return start <= stop ? start <= now && now <= stop : start <= now || now <= stop;
  }

  // How much of the period is over, from 0 to 1. In one that runs past midnight the times after midnight count as
  // before its start.
  constexpr float InverseLerp(TimeDate time) const {
    uint32_t start = Counted(_start), stop = Counted(_stop), now = Counted(time);
    if (_ignoreDate && stop < start) stop += TimeDate::TicksPerDay;
    if (now < start) return 0;
    return now < stop ? static_cast<float>(now - start) / static_cast<float>(stop - start) : 1;
  }

  // From the earlier start to the later stop, as the counts of ticks say.
  constexpr TimeDatePeriod operator+(const TimeDatePeriod& other) const {
    if (_ignoreDate != other._ignoreDate) throw ArgumentError("other", "Time periods of different types");
    return {_start < other._start ? _start : other._start, _stop < other._stop ? other._stop : _stop, _ignoreDate};
  }

  constexpr bool operator==(const TimeDatePeriod& other) const {
    return _start == other._start && _stop == other._stop;
  }

  std::string ToString() const;

 private:
  constexpr uint32_t Counted(TimeDate time) const { return (_ignoreDate ? time.ToTime() : time).Ticks(); }

  TimeDate _start, _stop;
  bool _ignoreDate;
};
