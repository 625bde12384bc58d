/*
 * Turns game times into text that shows the raw tick count beside the clock time.
 */
#include "core/TimeDate.h"

#include <fmt/format.h>

std::string TimeDate::ToString() const {
  constexpr int kSecondsPerHour = 3600, kHoursPerDay = 24, kFirstHour = 6;
  int seconds = static_cast<int>(static_cast<double>(_ticks % TicksPerDay) * kSecondsPerHour / TicksPerHour);
  // Tick 18500 is 66600 seconds into the day: 18 + 6 wraps to 0, giving 00:30:00.
  int hour = (seconds / kSecondsPerHour + kFirstHour) % kHoursPerDay;
  return fmt::format("TimeDate: ticks = {}, time = {:02}:{:02}:{:02}", _ticks, hour, seconds / 60 % 60, seconds % 60);
}

std::string TimeDatePeriod::ToString() const {
  return fmt::format("TimeDate: start {}, end {}", _start.ToString(), _stop.ToString());
}
