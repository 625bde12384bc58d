// Measures a sound as ears and a phone's speaker take it.
#pragma once

#include <string>
#include <vector>

#include "Recipes.h"

// Of the loudest 0.4 s, in LUFS.
float Loudness(const std::vector<float>& samples);

struct Measures {
  Measures(const Sound& sound, const std::vector<float>& samples);
  // What nobody should have to hear; empty when all is well.
  std::string Fault() const;

  // All in decibels.
  float loudness, wantedLoudness;
  float lostOnPhones;  // by how much it gets quieter on a speaker that plays nothing deep
  float peak;          // 0 is as loud as a file can be
  float edge;          // how far from silence it begins or ends, or jumps when it begins anew
  float seam = 0;      // by how much a loop is louder or quieter there than elsewhere
};
