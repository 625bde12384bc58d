// Makes every sound of the game from the recipes in assets/sounds, as NAME.wav or, with variants, NAME1.wav and so on:
//   sounds OUTPUT RECIPES...
// It fails when one of them should not be heard as it is. For whoever changes a recipe, how all of them sound to ears
// and on a phone's speaker:
//   sounds --measure RECIPES...

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <future>
#include <stdexcept>
#include <string>
#include <vector>

#include "Meter.h"
#include "Recipes.h"
#include "Synthesizer.h"

namespace fs = std::filesystem;

static void Append(std::string& file, uint32_t number, int bytes) {
  for (int i = 0; i < bytes; ++i) file += char(number >> (8 * i) & 0xFF);
}

// 16 bits, one channel, every second sample.
static void WriteWav(const fs::path& path, const std::vector<float>& samples) {
  constexpr int kFileFrequency = kFrequency / 2;
  const auto length = uint32_t((samples.size() + 1) / 2 * 2);
  std::string file = "RIFF";
  Append(file, 36 + length, 4);
  file += "WAVEfmt ";
  Append(file, 16, 4);  // the length of the format
  Append(file, 1, 2);   // plain numbers
  Append(file, 1, 2);   // channels
  Append(file, kFileFrequency, 4);
  Append(file, kFileFrequency * 2, 4);  // bytes a second
  Append(file, 2, 2);                   // bytes a sample
  Append(file, 16, 2);                  // bits a sample
  file += "data";
  Append(file, length, 4);
  for (size_t i = 0; i < samples.size(); i += 2) {
    Append(file, uint16_t(int16_t(std::clamp(samples[i], -1.0f, 1.0f) * 32767)), 2);
  }

  std::ofstream stream(path, std::ios::binary);
  if (!stream.write(file.data(), std::streamsize(file.size())).flush()) {
    throw std::runtime_error("cannot write " + path.string());
  }
}

struct Clip {
  std::string name;
  Measures measures;
};

// Without an output they are only measured.
static std::vector<Clip> Make(const Sound& sound, const fs::path& output) {
  std::vector<Clip> clips;
  for (int variant = 1; variant <= sound.variants; ++variant) {
    const std::string name = sound.name + (sound.variants > 1 ? std::to_string(variant) : "");
    const std::vector<float> samples = Play(sound, variant);
    clips.push_back({name, Measures(sound, samples)});
    if (!output.empty()) WriteWav(output / (name + ".wav"), samples);
  }
  return clips;
}

int main(int argc, char** argv) {
  if (argc < 3) {
    std::fprintf(stderr, "sounds OUTPUT RECIPES...\nsounds --measure RECIPES...\n");
    return 2;
  }
  try {
    const bool isMeasuring = std::string(argv[1]) == "--measure";
    const fs::path output = isMeasuring ? "" : argv[1];
    if (!isMeasuring) fs::create_directories(output);
    std::vector<Sound> sounds;
    for (int i = 2; i < argc; ++i) ReadRecipes(argv[i], sounds);
    std::vector<std::future<std::vector<Clip>>> made;
    made.reserve(sounds.size());
    for (const Sound& sound : sounds) made.push_back(std::async([&] { return Make(sound, output); }));

    bool isWell = true;
    if (isMeasuring) std::printf("%-26s LUFS  lost on phones  peak  edge  seam  (decibels)\n", "");
    for (auto& sound : made) {
      for (const auto& [name, heard] : sound.get()) {
        const std::string fault = heard.Fault();
        if (isMeasuring) {
          std::printf("%-26s %4.0f  %14.1f  %4.0f  %4.0f  %4.0f  %s\n", name.c_str(), heard.loudness,
                      heard.lostOnPhones, heard.peak, heard.edge, heard.seam, fault.c_str());
        } else if (!fault.empty()) {
          std::fprintf(stderr, "The sound %s %s.\n", name.c_str(), fault.c_str());
        }
        isWell &= fault.empty();
      }
    }
    return isWell ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
