/*
 * Checks which holiday's pictures belong to a date, and how a picture is scaled down for the
 * screen. Both are plain functions, tested with tables of values at the edges of their ranges.
 */
#include "windows/base/SeasonalTexturesLoader.h"

#include <gtest/gtest.h>

using namespace SeasonalTexturesLoader;

TEST(SeasonalTexturesLoader, DecoratesFromAWeekBeforeUntilAWeekAfter) {
  struct Case {
    int month, day, hour, minute;
    std::optional<Holiday> holiday;
  };
  const Case cases[] = {{10, 23, 23, 59, {}},
                        {10, 24, 0, 0, Holiday::Halloween},
                        {11, 7, 0, 0, Holiday::Halloween},
                        {11, 7, 0, 1, {}},
                        {12, 17, 23, 59, {}},
                        {12, 18, 0, 0, Holiday::Christmas},
                        {1, 1, 12, 0, {}},
                        {12, 31, 23, 59, Holiday::Christmas}};
  for (const Case& one : cases) {
    // The month counts from 0 and the year from 1900, so 130 is 2030. With -1 for daylight saving
    // mktime finds out itself whether it applies, and the hours stay those of the local clock.
    std::tm date{.tm_min = one.minute,
                 .tm_hour = one.hour,
                 .tm_mday = one.day,
                 .tm_mon = one.month - 1,
                 .tm_year = 130,
                 .tm_isdst = -1};
    EXPECT_EQ(HolidayNear(std::mktime(&date)), one.holiday) << one.day << "." << one.month;
  }
}

TEST(SeasonalTexturesLoader, KeepsPicturesSmallAndInProportion) {
  const Vector2 screen(1280, 720);
  EXPECT_EQ(FitToScreen({200, 100}, screen), Vector2(200, 100));
  // A side may take up to 90 percent of the screen, here 1152 by 648. The height of 800 shrinks to
  // 648, a factor of 0.81, and the width follows from 100 to 81.
  EXPECT_EQ(FitToScreen({100, 800}, screen), Vector2(81, 648));
  EXPECT_EQ(FitToScreen({1600, 100}, screen), Vector2(1152, 72));
  // Both sides are within 1152 and 648, yet the square shrinks, so the area is limited too: 371 *
  // 371 = 137641 is just under 15 percent of 1280 * 720.
  EXPECT_EQ(FitToScreen({600, 600}, screen), Vector2(371, 371));
}
