/*
 * Turns one colour into a row of tones: the constructor takes it from sRGB through linear light to
 * Oklab once, and Tone shifts it there and comes back the same way. Contrast scales each shift,
 * and DarkTone divides by it, so it must not be 0.
 */
#include "Colour.h"

#include <algorithm>
#include <cmath>

// Tones are mixed in Oklab, where equal steps look equal.
constexpr float kStep = 0.058f, kWarmth = 0.007f;

static float ToLinear(uint8_t value) {
  const float v = value / 255.0f;
  return v <= 0.04045f ? v / 12.92f : std::pow((v + 0.055f) / 1.055f, 2.4f);
}

static uint8_t FromLinear(float value) {
  // Strong tones can leave the range that a screen can show; clamping keeps them from wrapping
  // around in the byte.
  const float v = std::clamp(value, 0.0f, 1.0f);
  const float encoded = v <= 0.0031308f ? v * 12.92f : 1.055f * std::pow(v, 1 / 2.4f) - 0.055f;
  return uint8_t(std::lround(encoded * 255));
}

Ramp::Ramp(Colour middle, float contrast) : _contrast(contrast) {
  const float r = ToLinear(middle.red), g = ToLinear(middle.green), b = ToLinear(middle.blue);
  const float l = std::cbrt(0.41222147f * r + 0.53633254f * g + 0.05144599f * b);
  const float m = std::cbrt(0.21190350f * r + 0.68069955f * g + 0.10739696f * b);
  const float s = std::cbrt(0.08830246f * r + 0.28171884f * g + 0.62997870f * b);
  _lightness = 0.21045426f * l + 0.79361779f * m - 0.00407205f * s;
  _greenRed = 1.97799850f * l - 2.42859221f * m + 0.45059371f * s;
  _blueYellow = 0.02590404f * l + 0.78277177f * m - 0.80867577f * s;
}

int Ramp::DarkTone() const {
  constexpr float kLineLightness = 0.36f;
  // A middle of lightness 0.6 with contrast 1 gives -0.24 / 0.058, rounded to -4; one of 0.5 would
  // give -2 and is held to -3, so dark colours still get a line darker than themselves.
  return std::min(-3, int(std::lround((kLineLightness - _lightness) / (kStep * _contrast))));
}

Colour Ramp::Tone(int tone) const {
  const float steps = tone * _contrast;
  const float lightness = _lightness + steps * kStep;
  const float greenRed = _greenRed + steps * kWarmth * 0.15f;
  const float blueYellow = _blueYellow + steps * kWarmth;

  const float l = std::pow(lightness + 0.39633778f * greenRed + 0.21580376f * blueYellow, 3.0f);
  const float m = std::pow(lightness - 0.10556135f * greenRed - 0.06385417f * blueYellow, 3.0f);
  const float s = std::pow(lightness - 0.08948418f * greenRed - 1.29148555f * blueYellow, 3.0f);
  return {FromLinear(4.07674166f * l - 3.30771159f * m + 0.23096993f * s),
          FromLinear(-1.26843800f * l + 2.60975740f * m - 0.34131940f * s),
          FromLinear(-0.00419609f * l - 0.70341861f * m + 1.70761470f * s), 255};
}
