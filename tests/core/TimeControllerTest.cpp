/*
 * Checks the game clock, which turns the seconds of frames into ticks of 0.05 seconds, and the
 * times of day counted in those ticks. The clock tests feed Advance with chosen frame lengths and
 * look at the tick count, the listeners or the phase of the day. Only one TimeController may live
 * at a time, so each test makes its own and lets it go at the end.
 */
#include "core/TimeController.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <tuple>
#include <vector>

TEST(TimeController, RaisesOneTickAFrameAndMakesUpForTheRest) {
  TimeController clock;
  // The first frame is worth 0.2 / 0.05 = 4 ticks but raises one, and the short frames after it
  // raise the other three, one each. The last number is the length of the frame in ticks, at most
  // 1: 0.001 / 0.05 = 0.02.
  for (auto [seconds, ticks, part] : std::vector<std::tuple<float, int, float>>{
           {0.2f, 1, 1}, {0.001f, 2, 0.02f}, {0.001f, 3, 0.02f}, {0.001f, 4, 0.02f}, {0.001f, 4, 0.02f}}) {
    clock.Advance(seconds);
    EXPECT_EQ(clock.Ticks(), ticks);
    EXPECT_FLOAT_EQ(clock.ElapsedPartialTicks(), part);
  }
}

TEST(TimeController, MakesUpForHalfASecondAtMost) {
  TimeController clock;
  // Thirty seconds are worth 600 ticks, but 100 frames raise only 100. Of the rest, half a second
  // or 10 ticks may be made up for. The short frames add 0.1 seconds or 2 ticks themselves, hence
  // at most 112.
  for (int i = 0; i < 100; ++i) clock.Advance(0.3f);  // half a minute at three frames a second
  EXPECT_EQ(clock.Ticks(), 100);
  for (int i = 0; i < 100; ++i) clock.Advance(0.001f);
  EXPECT_GT(clock.Ticks(), 105);
  EXPECT_LE(clock.Ticks(), 112);
}

TEST(TimeController, TellsListenersInOrder) {
  TimeController clock;
  std::string heard;
  Subscription third = clock.TickCustom(3).Subscribe([&] { heard += '3'; });
  // Throws on every tick, yet the listener subscribed after it must still be told.
  Subscription failing = clock.Tick.Subscribe([] { throw std::runtime_error("lost"); });
  Subscription each = clock.Tick.Subscribe([&] { heard += 't'; });
  Subscription second = clock.RedStoneTick.Subscribe([&] { heard += 'r'; });
  for (int i = 0; i < 6; ++i) clock.Advance(0.05f);
  // Tick by tick this is t, tr, t3, tr, t, t3r: redstone hears every second tick and the custom
  // listener every third. On the sixth all three are due.
  EXPECT_EQ(heard, "ttrt3trtt3r");

  TimeController::PauseTime();
  clock.Advance(1);
  TimeController::ResumeTime();
  // Less than one tick, so the count stays at 6 unless part of the paused second was counted.
  clock.Advance(0.04f);
  EXPECT_EQ(clock.Ticks(), 6);
  EXPECT_THROW(clock.TickCustom(0), ArgumentError);
  EXPECT_THROW(TimeController{}, InvalidOperationError);
  EXPECT_EQ(TimeController::Instance(), &clock);
}

TEST(TimeController, TellsThePhaseOfTheDay) {
  TimeController clock;
  for (auto [ticks, phase] : std::vector<std::pair<int, std::string>>{{0, "day"},
                                                                      {11999, "day"},
                                                                      {12000, "sunset"},
                                                                      {12540, "sunset"},
                                                                      {12541, "sunset, sleep"},
                                                                      {13800, "night, sleep"},
                                                                      {22199, "night, sleep"},
                                                                      {22200, "sunrise, sleep"},
                                                                      {23398, "sunrise, sleep"},
                                                                      {23399, "sunrise"}}) {
    // Three whole days of 24000 ticks come first, so the phase must depend on the tick within the
    // day and not on the total.
    clock.Init(72000 + ticks);
    std::string told;
    if (TimeController::IsDay()) told += "day";
    if (TimeController::IsSunSet()) told += "sunset";
    if (TimeController::IsNight()) told += "night";
    if (TimeController::IsSunRise()) told += "sunrise";
    if (TimeController::CanSleep()) told += ", sleep";
    EXPECT_EQ(told, phase) << ticks;
  }
}

TEST(TimeDate, CountsTicksFromSixInTheMorning) {
  // An hour has 1000 ticks and tick 0 is six o'clock, so half past four comes 22.5 hours later, at
  // 22500. Fractions are cut off: a minute is 16.67 ticks and gives 16.
  for (auto [hours, minutes, seconds, ticks] : std::vector<std::tuple<int, int, int, uint32_t>>{{6, 0, 0, 0},
                                                                                                {12, 0, 0, 6000},
                                                                                                {0, 0, 0, 18000},
                                                                                                {4, 30, 0, 22500},
                                                                                                {19, 30, 0, 13500},
                                                                                                {6, 1, 0, 16},
                                                                                                {23, 59, 59, 17999}})
    EXPECT_EQ(TimeDate(hours, minutes, seconds).Ticks(), ticks) << hours << ":" << minutes;
  EXPECT_EQ(TimeDate(0, 0, 0).Normalized(), 0.75f);
  // The ticks keep the day while the time shows only the hour: 30500 - 24000 = 6500, six and a
  // half hours after six.
  EXPECT_EQ(TimeDate(24000 + 6500).ToString(), "TimeDate: ticks = 30500, time = 12:30:00");
}

TEST(TimeDatePeriod, ComesEveryDayAndMayRunPastMidnight) {
  // Ends at tick 0, before its start at 22500, so it runs over the end of the day. Tick 23250 is
  // halfway from 22500 to 24000, which gives 0.5.
  constexpr TimeDatePeriod dawn(TimeDate(4, 30, 0), TimeDate(6, 0, 0), true);
  constexpr TimeDatePeriod day(TimeDate(6, 0, 0), TimeDate(18, 0, 0), true);
  constexpr TimeDatePeriod dusk(TimeDate(18, 0, 0), TimeDate(19, 30, 0), true);
  for (auto [ticks, isIn, part] : std::vector<std::tuple<uint32_t, bool, float>>{
           {22499, false, 0}, {23250, true, 0.5f}, {24000 + 23250, true, 0.5f}, {0, true, 0}, {1, false, 0}}) {
    EXPECT_EQ(dawn.IsContains(TimeDate(ticks)), isIn) << ticks;
    EXPECT_EQ(dawn.InverseLerp(TimeDate(ticks)), part) << ticks;
  }
  EXPECT_EQ(dawn + day + dusk, TimeDatePeriod(TimeDate(0), TimeDate(13500), true));
  // An end before the start is allowed only for a daily period, and a daily one cannot be added to
  // one that is not.
  EXPECT_THROW(TimeDatePeriod(TimeDate(2), TimeDate(1), false), ArgumentError);
  EXPECT_THROW(dawn + TimeDatePeriod(TimeDate(1), TimeDate(2), false), ArgumentError);
}
