#include "Synthesizer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <random>
#include <stdexcept>

#include "Filters.h"
#include "Meter.h"

namespace {

using Samples = std::vector<float>;

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// How one variant differs from the others: a little in pitch, in time and in the noise itself. A sound without variants
// is played as written.
class Chance {
 public:
  Chance(const Sound& sound, int variant) : _random(Seed(sound.name, variant)), _isStrict(sound.variants == 1) {}

  float Between(float low, float high) { return low + (high - low) * float(_random()) / 4294967296.0f; }
  float Noise() { return Between(-1, 1); }
  // A factor near 1.
  float About(float spread) { return _isStrict ? 1 : std::exp2(Between(-spread, spread)); }

 private:
  static uint32_t Seed(const std::string& name, int variant) {
    uint32_t seed = 2166136261u + uint32_t(variant);
    for (char c : name) seed = (seed ^ uint32_t(c)) * 16777619u;
    return seed;
  }
  std::mt19937 _random;
  bool _isStrict;
};

// How loud a layer is at a time after its start: it rises softly, may stay, and dies away.
float Envelope(const Layer& layer, float length, float time) {
  if (time < layer.attack) return 0.5f - 0.5f * std::cos(time / layer.attack * kTurn / 2);
  if (time < layer.attack + layer.hold) return 1;
  float fading = (time - layer.attack - layer.hold) / std::max(length - layer.attack - layer.hold, 0.001f);
  return std::pow(0.01f, fading) * std::clamp((1 - fading) * 6, 0.0f, 1.0f);
}

// The value of a smooth line through evenly spaced points, such as a pitch that falls and rises again. A voice that
// turned at corners would sound like a machine.
float Along(const std::vector<float>& points, float part) {
  if (points.size() == 1) return points[0];
  const float place = std::clamp(part, 0.0f, 1.0f) * float(points.size() - 1);
  const size_t index = std::min(size_t(place), points.size() - 2);
  const float from = points[index], to = points[index + 1];
  const float before = index > 0 ? points[index - 1] : 2 * from - to;
  const float after = index + 2 < points.size() ? points[index + 2] : 2 * to - from;
  const float slope = (to - before) / 2, nextSlope = (after - from) / 2;
  const float t = place - float(index), bend = from - to;
  return from + t * (slope + t * (-3 * bend - 2 * slope - nextSlope + t * (2 * bend + slope + nextSlope)));
}

void ScaleToPeak(Samples& samples) {
  float peak = 0;
  for (float sample : samples) peak = std::max(peak, std::abs(sample));
  if (peak > 0) {
    for (float& sample : samples) sample /= peak;
  }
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
  float pitch = layer.pitch * chance.About(0.1f);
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
  const float earliest = layer.IsSteady() ? 1 : 0.5f;
  Samples samples(length);
  for (int count = int(layer.Number("count", 12)); count > 0; --count) {
    float when = chance.Between(0, 1);
    auto start = size_t(when * chance.Between(earliest, 1) * float(length));
    float frequency = layer.pitch * band[0] * std::pow(band[1] / band[0], chance.Between(0, 1));
    Filter ring = Filter::Band(frequency, sharpness);
    float level = chance.Between(0.2f, 1);
    auto strike = size_t(kFrequency * chance.Between(0.001f, 0.004f));
    for (size_t i = 0; start + i < length && i < kFrequency / 20; ++i) {
      samples[start + i] += level * ring(i < strike ? chance.Noise() * (1 - float(i) / float(strike)) : 0);
    }
  }
  ScaleToPeak(samples);
  return samples;
}

// A struck body: its partials die away the faster the higher they are.
Samples PlayTone(const Layer& layer, size_t length, Chance& chance) {
  std::vector<float> pitch = layer.Numbers("pitch", {440}), partials = layer.Numbers("partials", {1});
  float detune = layer.pitch * chance.About(layer.Number("spread", 0.06f));
  float darkness = layer.Number("dark", 1);
  Samples samples(length);
  for (size_t i = 0; i < partials.size(); ++i) {
    float level = 1 / std::pow(float(i + 1), darkness), phase = 0;
    for (size_t at = 0; at < length; ++at) {
      float part = float(at) / float(length);
      phase += Along(pitch, part) * detune * partials[i] / kFrequency;
      phase -= std::floor(phase);
      samples[at] += level * std::sin(phase * kTurn) * std::exp(-part * 3 * (partials[i] / partials[0] - 1));
    }
  }
  return samples;
}

struct Vowel {
  char name;
  std::array<float, 3> formants, levels;
};
constexpr Vowel kVowels[] = {
    {'a', {800, 1200, 2600}, {1, 0.6f, 0.25f}}, {'e', {500, 1900, 2600}, {1, 0.4f, 0.25f}},
    {'i', {300, 2300, 3000}, {1, 0.3f, 0.2f}},  {'o', {450, 850, 2500}, {1, 0.8f, 0.2f}},
    {'u', {320, 700, 2300}, {1, 0.7f, 0.15f}},
};

// A mouth that says one vowel after the other.
class Mouth {
 public:
  Mouth(const std::string& vowels, float size) {
    for (char name : vowels) {
      auto vowel = std::ranges::find(kVowels, name, &Vowel::name);
      if (vowel == std::end(kVowels)) throw std::runtime_error(std::string("there is no vowel ") + name);
      for (size_t i = 0; i < 3; ++i) {
        _formants[i].push_back(vowel->formants[i] / size);
        _levels[i].push_back(vowel->levels[i]);
      }
    }
  }

  float Say(float breath, float part) {
    float sound = 0;
    for (size_t i = 0; i < 3; ++i) {
      if (_age % 64 == 0) _filters[i].Become(Filter::Band(Along(_formants[i], part), 7));
      sound += _filters[i](breath) * Along(_levels[i], part);
    }
    ++_age;
    return sound;
  }

 private:
  std::vector<float> _formants[3], _levels[3];
  Filter _filters[3] = {Filter::Band(500, 7), Filter::Band(500, 7), Filter::Band(500, 7)};
  int _age = 0;
};

// A throat: pulses of air through a mouth of some shape and size, trembling and rough as the creature likes.
Samples PlayVoice(const Layer& layer, size_t length, Chance& chance) {
  std::vector<float> pitch = layer.Numbers("pitch", {200});
  float rough = layer.Number("rough", 0.1f), tremble = layer.Number("tremble", 0), depth = layer.Number("depth", 0.3f);
  float tune = layer.pitch * chance.About(0.08f), phase = 0, wander = 0;
  Mouth mouth(layer.Text("vowel", "a"), layer.Number("size", 1) / std::sqrt(tune));

  Samples samples(length);
  for (size_t at = 0; at < length; ++at) {
    float part = float(at) / float(length);
    float shake = std::sin(float(at) / kFrequency * tremble * kTurn);
    wander += (chance.Noise() - wander) * 0.002f;
    phase += Along(pitch, part) * tune * (1 + shake * depth * 0.06f + wander * rough * 4) / kFrequency;
    phase -= std::floor(phase);
    bool isOpen = phase < 0.6f;
    float opening = phase / 0.6f, pulse = isOpen ? opening * (2 - 3 * opening) : 0;  // shuts with a snap
    float breath = pulse * (1 - rough) + chance.Noise() * rough * (isOpen ? 0.8f : 0.2f);
    samples[at] = mouth.Say(breath, part) * (1 + shake * depth) / (1 + depth);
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

// One that never begins nor ends: what comes after its end fades into its beginning.
Samples PlaySteadyLayer(const Layer& layer, size_t length, Chance& chance) {
  constexpr size_t kFading = kFrequency / 5;
  Samples samples = PlayLayer(layer, length + kFading, chance);
  for (size_t i = 0; i < kFading; ++i) {
    const float turn = float(i) / kFading * kTurn / 4;
    samples[i] = samples[i] * std::sin(turn) + samples[length + i] * std::cos(turn);
  }
  samples.resize(length);
  return samples;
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

// What sounds on after the end of a loop belongs to its beginning.
void CloseLoop(Samples& samples, float seconds) {
  const auto length = size_t(seconds * kFrequency);
  for (size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
  samples.resize(length);
}

// What would be louder than a file can hold is rounded off instead of cut, which takes some loudness away again.
void SetLoudness(Samples& samples, float loudness) {
  constexpr float kFull = 0.9f;
  ScaleToPeak(samples);
  const Samples clean = samples;
  float gain = 1, missing = loudness - Loudness(clean);
  for (int round = 0; round < 10 && std::abs(missing) > 0.05f; ++round) {
    gain *= std::pow(10.0f, missing / 20);
    for (size_t i = 0; i < clean.size(); ++i) samples[i] = kFull * std::tanh(clean[i] * gain / kFull);
    missing = loudness - Loudness(samples);
  }
}

void CutSilence(Samples& samples) {
  ScaleToPeak(samples);
  while (!samples.empty() && std::abs(samples.back()) < 0.002f) samples.pop_back();
  const size_t end = std::min<size_t>(samples.size(), kFrequency / 100);  // so that it never clicks
  for (size_t i = 0; i < end; ++i) samples[samples.size() - 1 - i] *= float(i) / float(end);
}

}  // namespace

std::vector<float> Play(const Sound& sound, int variant) {
  Chance chance(sound, variant);
  Samples samples;
  for (const Layer& layer : sound.layers) {
    float length = layer.length * chance.About(0.12f), start = layer.start * chance.About(0.12f);
    float level = layer.level * chance.About(0.2f);
    const auto count = size_t(length * kFrequency);
    const bool isSteady = layer.IsSteady();
    Samples part = isSteady ? PlaySteadyLayer(layer, count, chance) : PlayLayer(layer, count, chance);
    for (size_t i = 0; i < part.size(); ++i) {
      part[i] *= level * (isSteady ? 1 : Envelope(layer, length, float(i) / kFrequency));
    }
    Mix(samples, part, size_t(start * kFrequency));
  }
  AddRoom(samples, sound.room);
  Filter rumble = Filter::HighPass(50), glare[] = {Filter::LowPass(8500), Filter::LowPass(9000), Filter::LowPass(9500)};
  const auto soften = [&](float sample) { return glare[0](glare[1](glare[2](rumble(sample)))); };
  if (sound.loop > 0) {
    CloseLoop(samples, sound.loop);
    for (float sample : samples) soften(sample);  // a loop comes from its own end
  }
  for (float& sample : samples) sample = soften(sample);
  if (sound.loop == 0) CutSilence(samples);
  if (samples.empty()) throw std::runtime_error("the sound " + sound.name + " is silent");
  SetLoudness(samples, sound.loudness);
  return samples;
}
