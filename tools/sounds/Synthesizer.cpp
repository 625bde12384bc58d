#include "Synthesizer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <sstream>
#include <stdexcept>

#include "Filters.h"

namespace {

using Samples = std::vector<float>;

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// How one variant differs from the others: a little in pitch, in time and in the noise itself.
class Chance {
 public:
  Chance(const std::string& name, int variant) : _random(Seed(name, variant)) {}

  float Between(float low, float high) { return low + (high - low) * float(_random()) / 4294967296.0f; }
  float Noise() { return Between(-1, 1); }
  // A factor near 1.
  float About(float spread) { return std::exp2(Between(-spread, spread)); }

 private:
  static uint32_t Seed(const std::string& name, int variant) {
    uint32_t seed = 2166136261u + uint32_t(variant);
    for (char c : name) seed = (seed ^ uint32_t(c)) * 16777619u;
    return seed;
  }
  std::mt19937 _random;
};

// Rises softly, may stay, and dies away.
class Envelope {
 public:
  Envelope(const Layer& layer, float length)
      : _attack(std::max(layer.Number("attack", 2) / 1000, 0.0005f)),
        _hold(layer.Number("hold", 0) / 1000),
        _length(length) {}

  float At(float time) const {
    if (time < _attack) return 0.5f - 0.5f * std::cos(time / _attack * kTurn / 2);
    if (time < _attack + _hold) return 1;
    float fading = (time - _attack - _hold) / std::max(_length - _attack - _hold, 0.001f);
    return std::pow(0.01f, fading) * std::min((1 - fading) * 6, 1.0f);
  }

 private:
  float _attack, _hold, _length;
};

// The value of a line through evenly spaced points, such as a pitch that falls and rises again.
float Along(const std::vector<float>& points, float part) {
  float place = std::clamp(part, 0.0f, 1.0f) * float(points.size() - 1);
  size_t index = std::min(size_t(place), points.size() - 1);
  size_t next = std::min(index + 1, points.size() - 1);
  return std::lerp(points[index], points[next], place - float(index));
}

void ScaleToLevel(Samples& samples) {
  float sum = 0;
  for (float sample : samples) sum += sample * sample;
  float level = std::sqrt(sum / float(std::max<size_t>(samples.size(), 1)));
  if (level > 0) {
    for (float& sample : samples) sample /= level * 3;
  }
}

// ---- The kinds of layer ----

Samples PlayNoise(const Layer& layer, size_t length, Chance& chance) {
  std::vector<float> band = layer.Numbers("band", {200, 4000});
  float pitch = chance.About(0.1f);
  Filter filters[] = {Filter::HighPass(band[0] * pitch), Filter::HighPass(band[0] * pitch),
                      Filter::LowPass(band[1] * pitch), Filter::LowPass(band[1] * pitch)};
  Samples samples(length);
  for (float& sample : samples) {
    sample = chance.Noise();
    for (Filter& filter : filters) sample = filter(sample);
  }
  ScaleToLevel(samples);
  return samples;
}

// Many tiny stones, twigs or sparks, each a short ring somewhere in the band; more of them at the beginning.
Samples PlayGrains(const Layer& layer, size_t length, Chance& chance) {
  std::vector<float> band = layer.Numbers("band", {1000, 6000});
  float sharpness = layer.Number("ring", 2);
  Samples samples(length);
  for (int count = int(layer.Number("count", 12)); count > 0; --count) {
    float when = chance.Between(0, 1);
    auto start = size_t(when * chance.Between(0.5f, 1) * float(length));
    float frequency = band[0] * std::pow(band[1] / band[0], chance.Between(0, 1));
    Filter ring = Filter::Band(frequency, sharpness);
    float level = chance.Between(0.2f, 1);
    auto strike = size_t(kFrequency * chance.Between(0.001f, 0.004f));
    for (size_t i = 0; start + i < length && i < kFrequency / 20; ++i) {
      samples[start + i] += level * ring(i < strike ? chance.Noise() * (1 - float(i) / float(strike)) : 0);
    }
  }
  return samples;
}

// A struck body: its partials die away the faster the higher they are.
Samples PlayTone(const Layer& layer, size_t length, Chance& chance) {
  std::vector<float> pitch = layer.Numbers("pitch", {440}), partials = layer.Numbers("partials", {1});
  float detune = chance.About(layer.Number("spread", 0.06f));
  float darkness = layer.Number("dark", 1);
  Samples samples(length);
  for (size_t i = 0; i < partials.size(); ++i) {
    float level = 1 / std::pow(float(i + 1), darkness), phase = 0;
    for (size_t at = 0; at < length; ++at) {
      float part = float(at) / float(length);
      phase += Along(pitch, part) * detune * partials[i] / kFrequency;
      samples[at] += level * std::sin(phase * kTurn) * std::exp(-part * 3 * (partials[i] / partials[0] - 1));
    }
  }
  return samples;
}

struct Vowel {
  const char* name;
  float formants[3], levels[3];
};
constexpr Vowel kVowels[] = {
    {"a", {800, 1200, 2600}, {1, 0.6f, 0.25f}}, {"e", {500, 1900, 2600}, {1, 0.4f, 0.25f}},
    {"i", {300, 2300, 3000}, {1, 0.3f, 0.2f}},  {"o", {450, 850, 2500}, {1, 0.5f, 0.1f}},
    {"u", {320, 700, 2300}, {1, 0.3f, 0.05f}},
};

const Vowel& FindVowel(const std::string& name) {
  for (const Vowel& vowel : kVowels) {
    if (vowel.name == name) return vowel;
  }
  throw std::runtime_error("there is no vowel \"" + name + "\"");
}

// A throat: pulses of air through a mouth of some shape and size, trembling and rough as the creature likes.
Samples PlayVoice(const Layer& layer, size_t length, Chance& chance) {
  std::vector<float> pitch = layer.Numbers("pitch", {200});
  const Vowel& vowel = FindVowel(layer.Text("vowel", "a"));
  float size = layer.Number("size", 1), rough = layer.Number("rough", 0.1f);
  float tremble = layer.Number("tremble", 0), depth = layer.Number("depth", 0.3f);
  float tune = chance.About(0.08f), phase = 0, wander = 0;
  std::vector<Filter> mouth;
  for (float formant : vowel.formants) mouth.push_back(Filter::Band(formant / size * tune, 7));

  Samples samples(length);
  for (size_t at = 0; at < length; ++at) {
    float time = float(at) / kFrequency;
    float shake = tremble > 0 ? std::sin(time * tremble * kTurn) : 0;
    wander += (chance.Noise() - wander) * 0.002f;
    float frequency = Along(pitch, float(at) / float(length)) * tune * (1 + shake * depth * 0.06f + wander * rough * 4);
    phase += frequency / kFrequency;
    phase -= std::floor(phase);
    float pulse = phase < 0.6f ? std::sin(phase / 0.6f * kTurn / 2) * (1 - phase) - 0.4f : -0.4f;
    float breath = pulse * (1 - rough) + chance.Noise() * rough * (phase < 0.6f ? 0.8f : 0.2f);
    float sound = 0;
    for (size_t i = 0; i < mouth.size(); ++i) sound += mouth[i](breath) * vowel.levels[i];
    samples[at] = sound * (1 + shake * depth) / (1 + depth);
  }
  ScaleToLevel(samples);
  return samples;
}

Samples PlayLayer(const Layer& layer, size_t length, Chance& chance) {
  if (layer.kind == "noise") return PlayNoise(layer, length, chance);
  if (layer.kind == "grains") return PlayGrains(layer, length, chance);
  if (layer.kind == "tone") return PlayTone(layer, length, chance);
  if (layer.kind == "voice") return PlayVoice(layer, length, chance);
  throw std::runtime_error("there is no layer \"" + layer.kind + "\"");
}

// ---- The whole ----

void Mix(Samples& all, const Samples& part, size_t start) {
  if (all.size() < start + part.size()) all.resize(start + part.size());
  for (size_t i = 0; i < part.size(); ++i) all[start + i] += part[i];
}

// A small room of wood: a few soft echoes that feed each other.
void AddRoom(Samples& samples, float amount) {
  if (amount <= 0) return;
  constexpr float kEchoes[] = {0.0297f, 0.0371f, 0.0411f, 0.0437f};
  float seconds = 0.15f + amount * 2;
  const Samples dry = samples;
  samples.resize(dry.size() + size_t(seconds * kFrequency));
  for (float echo : kEchoes) {
    auto delay = size_t(echo * kFrequency);
    float kept = std::pow(0.001f, echo / seconds), dull = 0;
    Samples line(samples.size());
    for (size_t i = delay; i < line.size(); ++i) {
      dull += (line[i - delay] - dull) * 0.35f;
      line[i] = (i - delay < dry.size() ? dry[i - delay] : 0) + dull * kept;
      samples[i] += line[i] * amount;
    }
  }
}

// The level of the loudest twentieth of a second, as ears hear it: what is deep counts less.
float Loudness(const Samples& samples) {
  constexpr size_t kWindow = kFrequency / 20;
  Filter ear = Filter::HighPass(250);
  float loudest = 0, sum = 0;
  Samples heard;
  for (float sample : samples) heard.push_back(std::pow(ear(sample), 2.0f));
  for (size_t i = 0; i < heard.size(); ++i) {
    sum += heard[i];
    if (i >= kWindow) sum -= heard[i - kWindow];
    loudest = std::max(loudest, sum / kWindow);
  }
  return std::sqrt(loudest);
}

void Finish(Samples& samples, float loudness) {
  Filter rumble = Filter::HighPass(50), glare = Filter::LowPass(9000);
  for (float& sample : samples) sample = glare(rumble(sample));

  // What would be louder than a file can hold is rounded off instead of cut.
  float gain = std::pow(10.0f, loudness / 20) / std::max(Loudness(samples), 1e-6f);
  for (float& sample : samples) sample = 0.9f * std::tanh(sample * gain / 0.9f);

  while (!samples.empty() && std::abs(samples.back()) < 0.0004f) samples.pop_back();
  const size_t end = std::min<size_t>(samples.size(), kFrequency / 100);  // so that it never clicks
  for (size_t i = 0; i < end; ++i) samples[samples.size() - 1 - i] *= float(i) / float(end);
}

}  // namespace

std::vector<float> Play(const Sound& sound, int variant) {
  Chance chance(sound.name, variant);
  Samples samples;
  for (const Layer& layer : sound.layers) {
    float length = layer.length * chance.About(0.12f), start = layer.start * chance.About(0.12f);
    float level = layer.level * chance.About(0.2f);
    Samples part = PlayLayer(layer, size_t(length * kFrequency), chance);
    Envelope envelope(layer, length);
    for (size_t i = 0; i < part.size(); ++i) part[i] *= level * envelope.At(float(i) / kFrequency);
    Mix(samples, part, size_t(start * kFrequency));
  }
  AddRoom(samples, sound.room);
  Finish(samples, sound.loudness);
  return samples;
}
