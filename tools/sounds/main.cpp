// Makes every sound of the game from the recipes in assets/sounds, as NAME.wav or, with variants, NAME1.wav and so on:
//   sounds OUTPUT RECIPES...

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <future>
#include <stdexcept>
#include <string>
#include <vector>

#include "Recipes.h"
#include "Synthesizer.h"

namespace fs = std::filesystem;

static void Append(std::string& file, uint32_t number, int bytes) {
  for (int i = 0; i < bytes; ++i) file += char(number >> (8 * i) & 0xFF);
}

// 16 bits, one channel.
static void WriteWav(const fs::path& path, const std::vector<float>& samples) {
  const auto length = uint32_t(samples.size() * 2);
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
  for (float sample : samples) Append(file, uint16_t(int16_t(std::clamp(sample, -1.0f, 1.0f) * 32767)), 2);

  std::ofstream stream(path, std::ios::binary);
  if (!stream.write(file.data(), std::streamsize(file.size())).flush()) {
    throw std::runtime_error("cannot write " + path.string());
  }
}

static void Make(const Sound& sound, const fs::path& output) {
  for (int variant = 1; variant <= sound.variants; ++variant) {
    std::string number = sound.variants > 1 ? std::to_string(variant) : "";
    WriteWav(output / (sound.name + number + ".wav"), Play(sound, variant));
  }
}

int main(int argc, char** argv) {
  if (argc < 3) {
    std::fprintf(stderr, "sounds OUTPUT RECIPES...\n");
    return 2;
  }
  try {
    fs::create_directories(argv[1]);
    std::vector<Sound> sounds;
    for (int i = 2; i < argc; ++i) ReadRecipes(argv[i], sounds);
    std::vector<std::future<void>> made;
    made.reserve(sounds.size());
    for (const Sound& sound : sounds) made.push_back(std::async([&] { Make(sound, argv[1]); }));
    for (auto& sound : made) sound.get();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
