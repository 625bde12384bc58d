/*
 * Converts between pixels and density-independent units by the device's dpi, with a second,
 * adjusted scale that DpToPixelRound alone uses.
 */
#include "services/ads/DisplayMetricsUtil.h"

#include <cmath>

#include <fmt/format.h>

#include "engine/Log.h"
#include "engine/platform/Device.h"

namespace {

float Dpi() {
  return Device::Get().dpi < 1 ? DisplayMetricsUtil::DefaultDPI : Device::Get().dpi;
}

// The first matching case wins, so the order matters. At 420 dpi the scale is 2.625: a screen of
// 1920 by 1080, with a ratio of 1.78, makes it 2.835, while one of 2400 by 1080, with a ratio of
// 2.22, rounds it to 3. A height of 50 units then gives 142 or 150 pixels.
float CorrectedScale(float scale) {
  const Device::Facts& device = Device::Get();
  if (scale >= 1.25f && scale <= 1.5f) return std::abs(Dpi() - 213) < 0.001f ? 1.32f : 1.5f;
  if (scale >= 3.25f && scale <= 3.5f) return 3.5f;
  if (std::abs(scale - 2.25f) < 1e-5f) return 2.5f;
  if (float(device.screenWidth) / float(device.screenHeight) < 2.15f) return scale * 1.08f;
  return scale > 1 ? std::nearbyint(scale) : scale;
}

}  // namespace

float DisplayMetricsUtil::GetScale() {
  return Dpi() / DefaultDPI;
}

int DisplayMetricsUtil::DpToPixel(float dp) {
  return int(dp * GetScale() + 0.5f);
}

Vector2 DisplayMetricsUtil::DpToPixel(Vector2 dp) {
  return Vector2(DpToPixel(dp.x), DpToPixel(dp.y));
}

int DisplayMetricsUtil::PixelToDp(float px) {
  return int(px / GetScale() - 0.5f);
}

int DisplayMetricsUtil::DpToPixelRound(int dp) {
  const float scale = GetScale(), corrected = CorrectedScale(scale);
  Log::Info(fmt::format(
      "DpToPixelRound: initial scale: {}; corrected scale: {}; _screenSize.width: {}; _screenSize.height: {}", scale,
      corrected, Device::Get().screenWidth, Device::Get().screenHeight));
  return int(float(dp) * corrected + 0.5f);
}
