#include "Meter.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "Filters.h"
#include "Synthesizer.h"

namespace {

using Samples = std::vector<float>;

float Decibels(float factor) {
  return 20 * std::log10(std::max(factor, 1e-6f));
}

// Of a tenth of a second, which may reach over the end of a loop.
float Level(const Samples& loop, size_t from) {
  constexpr size_t kLength = kFrequency / 10;
  float sum = 0;
  for (size_t i = from; i < from + kLength; ++i) sum += std::pow(loop[i % loop.size()], 2.0f);
  return Decibels(std::sqrt(sum / kLength));
}

// By how much a loop gets louder or quieter around the place where it begins anew than it ever is in its middle.
float Seam(const Samples& loop) {
  constexpr size_t kStep = kFrequency / 20, kAround = kFrequency / 4;
  float quietest = 0, loudest = Decibels(0), most = 0;
  for (size_t from = loop.size() / 4; from < loop.size() * 3 / 4; from += kStep) {
    quietest = std::min(quietest, Level(loop, from));
    loudest = std::max(loudest, Level(loop, from));
  }
  for (size_t from = loop.size() - kAround; from < loop.size() + kAround; from += kStep) {
    const float level = Level(loop, from), difference = level - std::clamp(level, quietest, loudest);
    if (std::abs(difference) > std::abs(most)) most = difference;
  }
  return most;
}

// How far it jumps where it begins anew, beyond what it does from sample to sample anyway.
float Jump(const Samples& loop) {
  float usual = 0;
  for (size_t i = 1; i < loop.size(); ++i) usual = std::max(usual, std::abs(loop[i] - loop[i - 1]));
  return std::max(std::abs(loop.front() - loop.back()) - usual, 0.0f);
}

// A phone's speaker plays little below 600 Hz. Blows are played slower, and so deeper, than they are recorded.
Samples OnPhone(const Sound& sound, Samples samples) {
  const float deepest = sound.name.starts_with("Dig") ? 600 / 0.65f : 600;
  Filter speaker[] = {Filter::HighPass(deepest, 0.54f), Filter::HighPass(deepest, 1.31f)};
  for (float& sample : samples) sample = speaker[1](speaker[0](sample));
  return samples;
}

}  // namespace

// As broadcasters measure it (ITU-R BS.1770): ears hear high sounds better than deep ones.
float Loudness(const Samples& samples) {
  constexpr size_t kWindow = kFrequency * 2 / 5;
  Filter head = Filter::HighShelf(1682, 4), ear = Filter::HighPass(38, 0.5f);
  std::vector<double> power;
  power.reserve(samples.size());
  double sum = 0, loudest = 0;
  for (float sample : samples) {
    const double heard = ear(head(sample));
    power.push_back(heard * heard);
    sum += power.back();
    if (power.size() > kWindow) sum -= power[power.size() - 1 - kWindow];
    loudest = std::max(loudest, sum);
  }
  return float(10 * std::log10(std::max(loudest / kWindow, 1e-12)) - 0.691);
}

Measures::Measures(const Sound& sound, const Samples& samples)
    : loudness(Loudness(samples)),
      wantedLoudness(sound.loudness),
      lostOnPhones(loudness - Loudness(OnPhone(sound, samples))),
      peak(Decibels(std::abs(*std::ranges::max_element(samples, {}, [](float sample) { return std::abs(sample); })))) {
  const bool isLoop = sound.loop > 0;
  edge = Decibels(isLoop ? Jump(samples) : std::max(std::abs(samples.front()), std::abs(samples.back())));
  if (isLoop) seam = Seam(samples);
}

std::string Measures::Fault() const {
  if (std::abs(loudness - wantedLoudness) > 1) return "cannot be made so loud";
  if (lostOnPhones > 6) return "is too deep for phones";
  if (peak > 0) return "is cut off";
  if (edge > peak - 20) return "clicks";
  if (std::abs(seam) > 3) return "pumps";
  return "";
}
