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

  Filter(Turn turn, float b0, float b1, float b2) {
    float a0 = 1 + turn.width;
    _b0 = b0 / a0, _b1 = b1 / a0, _b2 = b2 / a0;
    _a1 = -2 * turn.cosine / a0, _a2 = (1 - turn.width) / a0;
  }

  float _b0, _b1, _b2, _a1, _a2;
  float _x1 = 0, _x2 = 0, _y1 = 0, _y2 = 0;
};
