#pragma once

#include <cstdint>

struct Colour {
  uint8_t red = 0, green = 0, blue = 0, alpha = 0;
};

// The tones of one colour: tone 0 is the colour itself, +1, +2... are lighter and warmer, -1, -2... darker and cooler.
// Steps are even to the eye, whatever the colour.
class Ramp {
 public:
  // `contrast` is the distance between neighbouring tones: 1 for most things, less for what covers whole hillsides.
  Ramp(Colour middle, float contrast);

  Colour Tone(int tone) const;

  // The tone for lines around things: dark, whatever the colour.
  int DarkTone() const;

 private:
  float _lightness, _greenRed, _blueYellow;
  float _contrast;
};
