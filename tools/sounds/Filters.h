// The few filters that shape noise into felt, gravel and voices.
#pragma once

#include <cmath>
#include <numbers>
#include <vector>

// A filter of second order; the factories set which frequencies it lets through.
class Filter {
 public:
  static Filter LowPass(float frequency, float sharpness = 0.707f) {
    Turn turn(frequency, sharpness);
    return {turn, (1 - turn.cosine) / 2, 1 - turn.cosine, (1 - turn.cosine) / 2};
  }
  static Filter HighPass(float frequency, float sharpness = 0.707f) {
    Turn turn(frequency, sharpness);
    return {turn, (1 + turn.cosine) / 2, -(1 + turn.cosine), (1 + turn.cosine) / 2};
  }
  // Lets a narrow band through; the sharper, the more it rings.
  static Filter Band(float frequency, float sharpness) {
    Turn turn(frequency, sharpness);
    return {turn, turn.width, 0, -turn.width};
  }

  // Leaves what is deep, and makes louder what lies above.
  static Filter HighShelf(float frequency, float decibels) {
    const Turn turn(frequency, 0.707f);
    const float gain = std::pow(10.0f, decibels / 40), edge = 2 * std::sqrt(gain) * turn.width;
    const float up = gain + 1, down = gain - 1, c = turn.cosine;
    return {up - down * c + edge,          2 * (down - up * c),         up - down * c - edge,
            gain * (up + down * c + edge), -2 * gain * (down + up * c), gain * (up + down * c - edge)};
  }

  // Moves on to other frequencies while it sounds.
  void Become(const Filter& other) {
    _b0 = other._b0, _b1 = other._b1, _b2 = other._b2, _a1 = other._a1, _a2 = other._a2;
  }

  float operator()(float in) {
    float out = _b0 * in + _b1 * _x1 + _b2 * _x2 - _a1 * _y1 - _a2 * _y2;
    _x2 = _x1, _x1 = in, _y2 = _y1, _y1 = out;
    return out;
  }

 private:
  struct Turn {
    Turn(float frequency, float sharpness) {
      float angle = 2 * std::numbers::pi_v<float> * std::fmin(frequency, 20000) / 44100;
      cosine = std::cos(angle);
      width = std::sin(angle) / (2 * sharpness);
    }
    float cosine, width;
  };

  Filter(Turn turn, float b0, float b1, float b2)
      : Filter(1 + turn.width, -2 * turn.cosine, 1 - turn.width, b0, b1, b2) {}
  Filter(float a0, float a1, float a2, float b0, float b1, float b2)
      : _b0(b0 / a0), _b1(b1 / a0), _b2(b2 / a0), _a1(a1 / a0), _a2(a2 / a0) {}

  float _b0, _b1, _b2, _a1, _a2;
  float _x1 = 0, _x2 = 0, _y1 = 0, _y2 = 0;
};
