/*
 * Checks how the device's facts are judged, and the rounding and interpolation helpers. The facts
 * are global, so both device tests save them first and set them back at the end. They use EXPECT
 * rather than ASSERT, which would leave the test before that last step.
 */
#include "core/settings/DeviceInfo.h"

#include <gtest/gtest.h>

#include "core/maths/EnhancedMath.h"
#include "core/maths/Interpolation.h"
#include "engine/platform/Device.h"

TEST(DeviceInfo, JudgesScreensAndStrength) {
  Device::Facts before = Device::Get();
  struct {
    // The diagonals are about 7.1, 4.6 and 9.7 inches, and only 2048 to 1536 is 4 to 3. Strength
    // needs both more than 1024 of memory and enough processors: 4096 with two is not enough.
    const char* facts;
    bool isTablet, isSquarish, isPowerful;
  } cases[]{{"platform=Android,screen=1280x800,dpi=213,memory=1024,processors=4", true, false, false},
            {"platform=Android,screen=1920x1080,dpi=480,memory=1025,processors=4", false, false, true},
            {"platform=Android,screen=1536x2048,dpi=264,memory=4096,processors=2", true, true, false}};
  for (const auto& [facts, isTablet, isSquarish, isPowerful] : cases) {
    Device::SetFromText(facts);
    EXPECT_EQ(DeviceInfo::IsTablet(), isTablet) << facts;
    EXPECT_EQ(DeviceInfo::IsSmallScreen(), !isTablet) << facts;
    EXPECT_EQ(DeviceInfo::Is3To4RatioOrBigger(), isSquarish) << facts;
    EXPECT_EQ(DeviceInfo::IsPowerfulDevice(), isPowerful) << facts;
  }
  Device::Set(before);
}

TEST(DeviceInfo, KnowsTwoKindsOfDesktop) {
  const Device::Facts before = Device::Get();
  using enum Device::Platform;
  for (Device::Platform platform : {Windows, MacOs, Linux, Android}) {
    Device::Facts facts = before;
    facts.platform = platform;
    Device::Set(facts);
    EXPECT_EQ(DeviceInfo::IsDesktop(), platform == Windows || platform == MacOs);
  }
  Device::Set(before);
}

TEST(EnhancedMath, RoundsInTheGivenDirection) {
  EXPECT_DOUBLE_EQ(EnhancedMath::RoundUp(0.7491, 3), 0.75);
  EXPECT_DOUBLE_EQ(EnhancedMath::RoundDown(0.7499, 3), 0.749);
  // Down means towards minus infinity, so -1.25 goes to -1.3 and not to -1.2. Negative digits
  // count to the left of the point: -2 rounds to hundreds.
  EXPECT_DOUBLE_EQ(EnhancedMath::RoundDown(-1.25, 1), -1.3);
  EXPECT_DOUBLE_EQ(EnhancedMath::RoundUp(1234, -2), 1300);
}

TEST(Interpolation, RunsBetweenTheCorners) {
  using namespace Interpolation;
  EXPECT_FLOAT_EQ(Lerp15(15, 2, 8), 8);
  // 5 is halfway from 0 to 10, so the result is halfway from 2 to 4.
  EXPECT_FLOAT_EQ(Lerp(5, 0, 10, 2, 4), 3);
  // 100 x + 10 y + z at each corner.
  for (float x : {0, 15}) {
    for (float y : {2, 4}) {
      for (float z : {0, 15}) {
        // x and z run from 0 to 15, but y between the last two arguments, 2 and 4. At x = 15, y =
        // 4, z = 0 this gives 100 + 10 + 0, the corner 110.
        EXPECT_FLOAT_EQ(TriLerp(x, y, z, 0, 1, 10, 11, 100, 101, 110, 111, 2, 4), 100 * x / 15 + 5 * (y - 2) + z / 15);
      }
    }
  }
}
