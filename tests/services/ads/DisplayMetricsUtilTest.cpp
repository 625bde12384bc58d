/*
 * Sets a made-up screen through Device and checks how DisplayMetricsUtil turns dp into pixels and
 * back. Each expected value follows from the screen set just before the call.
 */
#include "services/ads/DisplayMetricsUtil.h"

#include <gtest/gtest.h>

#include "engine/platform/Device.h"

TEST(DisplayMetricsUtil, SizesBannersByTheCorrectedScale) {
  struct Case {
    float dpi;
    int width, dp, pixels;
  };
  // Densities do not scale evenly: 200 and 240 dpi both turn 50 dp into 75 pixels, a factor of
  // 1.5.
  for (const Case& one : {Case{213, 1920, 50, 66},
                          {200, 1920, 50, 75},
                          {240, 1920, 50, 75},
                          {520, 1920, 50, 175},
                          {360, 1920, 50, 125},
                          {320, 1920, 320, 691},
                          {160, 1920, 100, 108},
                          {0, 1920, 100, 108},
                          {440, 2400, 50, 150},
                          {120, 2400, 100, 75}}) {
    Device::Set({.screenWidth = one.width, .screenHeight = 1080, .dpi = one.dpi});
    EXPECT_EQ(DisplayMetricsUtil::DpToPixelRound(one.dp), one.pixels) << one.dpi;
  }
  Device::Set({.dpi = 240});
  EXPECT_EQ(DisplayMetricsUtil::DpToPixel(Vector2(1, 50)), Vector2(2, 75));
  EXPECT_EQ(DisplayMetricsUtil::PixelToDp(3), 1);
  // Device is shared, so later tests need it reset.
  Device::Set({});
}
