// Starts the game, or lets it play a journey by itself.

#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "core/ThreadProcessor.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Errors.h"
#include "engine/Folders.h"
#include "engine/Journey.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Scenes.h"
#include "game/Flight.h"
#include "game/Showcase.h"

namespace {

struct Options {
  std::string scene = "Showcase";
  std::filesystem::path journey, pictures = "pictures";
  std::string seed, data;
};

struct Option {
  const char* name;
  const char* value;
  const char* help;
  void (*take)(Options&, const std::string& value);
};

// clang-format off
constexpr Option kOptions[] = {
    {"--size", "WxH", "the size of the window in pixels, such as 1280x720",
     [](Options&, const std::string& value) { Device::SetFromText("screen=" + value); }},
    {"--device", "FACTS", "what the game thinks it runs on: phone, tablet, desktop, or dpi=320,memory=2048,...",
     [](Options&, const std::string& value) { Device::SetFromText(value); }},
    {"--scene", "NAME", "the first scene",
     [](Options& options, const std::string& value) { options.scene = value; }},
    {"--data", "FOLDER", "where worlds and settings are kept",
     [](Options& options, const std::string& value) { options.data = value; }},
    {"--seed", "NUMBER", "makes chance the same at each start",
     [](Options& options, const std::string& value) { options.seed = value; }},
    {"--journey", "FILE", "plays a text file without a window, see tests/journeys/README.md",
     [](Options& options, const std::string& value) { options.journey = value; }},
    {"--pictures", "FOLDER", "where a journey puts its screenshots",
     [](Options& options, const std::string& value) { options.pictures = value; }},
};
// clang-format on

void PrintHelp() {
  std::printf("Tarnwick, a world of blocks.\n\n");
  for (const Option& option : kOptions) {
    std::printf("  %-20s %s\n", (std::string(option.name) + " " + option.value).c_str(), option.help);
  }
}

Options ReadOptions(const std::vector<std::string>& words) {
  Options options;
  for (size_t i = 0; i < words.size(); i += 2) {
    const Option* known = nullptr;
    for (const Option& option : kOptions) {
      if (words[i] == option.name) known = &option;
    }
    if (!known) throw ArgumentError(words[i], "There is no option " + words[i] + "; --help lists them");
    if (i + 1 == words.size()) throw ArgumentError(words[i], words[i] + " needs a value: " + known->value);
    known->take(options, words[i + 1]);
  }
  return options;
}

// A journey begins as a new player would, whatever was played before.
std::filesystem::path EmptyFolder() {
  std::string folder = (std::filesystem::temp_directory_path() / "tarnwick-XXXXXX").string();
  if (!mkdtemp(folder.data())) throw IoError("Cannot make a folder for the journey in " + folder);
  return folder;
}

bool PlayJourney(const Options& options) {
  const std::filesystem::path folder = options.data.empty() ? EmptyFolder() : std::filesystem::path(options.data);
  Folders::SetPersistent(folder);
  ThreadProcessor::SetSimulated(true);
  Engine::Start({.output = Graphics::Output::Memory, .isSimulated = true});
  if (!options.seed.empty()) Random::SetSeed(std::stoull(options.seed));
  Scenes::Load(options.scene);
  const bool isFine = Journey::Play(options.journey, options.pictures);
  Engine::Stop();
  if (options.data.empty()) Folders::DeleteTree(folder);
  return isFine;
}

void PlayGame(const Options& options) {
  if (!options.data.empty()) Folders::SetPersistent(options.data);
  Engine::Start({});
  if (!options.seed.empty()) Random::SetSeed(std::stoull(options.seed));
  Scenes::Load(options.scene);
  Engine::Run();
  Engine::Stop();
}

}  // namespace

int main(int count, char** words) {
  try {
    const std::vector<std::string> arguments(words + 1, words + count);
    if (!arguments.empty() && arguments[0] == "--help") {
      PrintHelp();
      return 0;
    }
    const Options options = ReadOptions(arguments);
    Scenes::Register("Showcase", BuildShowcase);
    Scenes::Register("Flight", BuildFlight);
    if (!options.journey.empty()) return PlayJourney(options) ? 0 : 1;
    PlayGame(options);
    return 0;
  } catch (const std::exception& error) {
    Log::Error(error.what());
    return 1;
  }
}
