// Starts the game, or lets it play a journey by itself.

#include <charconv>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <initializer_list>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/Constants.h"
#include "core/Core.h"
#include "core/Globals.h"
#include "core/StringUtils.h"
#include "core/ThreadProcessor.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Errors.h"
#include "engine/Folders.h"
#include "engine/Journey.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Scenes.h"
#include "game/Game.h"
#include "game/journey/Flight.h"
#include "game/journey/GameSteps.h"
#include "game/journey/Showcase.h"

namespace {

const std::string kMenu(Constants::Scenes::MainApplication);

struct Options {
  std::string scene;
  std::string world = "World";
  GameType game = GameType::Survival;
  MapType map = MapType::Random;
  std::filesystem::path journey, pictures = "pictures";
  std::optional<int32_t> seed;
  std::string data;
};

template <typename Choice>
Choice Choose(const std::string& value, std::initializer_list<std::pair<const char*, Choice>> choices) {
  std::string all;
  for (const auto& [name, choice] : choices) {
    if (value == name) return choice;
    all += std::string(all.empty() ? "" : " or ") + name;
  }
  throw ArgumentError(value, "It is " + all + ", not " + value);
}

int32_t ReadNumber(const std::string& value) {
  int32_t number = 0;
  const char* end = value.data() + value.size();
  const auto [rest, error] = std::from_chars(value.data(), end, number);
  if (error != std::errc() || rest != end) throw ArgumentError(value, "It is a whole number, not " + value);
  return number;
}

struct Option {
  const char* name;
  const char* value;
  const char* help;
  void (*take)(Options&, const std::string& value);
};

// clang-format off
constexpr Option kOptions[] = {
    {"--world", "NAME", "the world to play; a new one is made when there is none of that name",
     [](Options& options, const std::string& value) {
       if (!StringUtils::IsAllowedName(value)) throw ArgumentError(value, "A world cannot be called " + value);
       options.world = value;
     }},
    {"--game", "TYPE", "survival or creative",
     [](Options& options, const std::string& value) {
       options.game = Choose<GameType>(value, {{"survival", GameType::Survival}, {"creative", GameType::Creative}});
     }},
    {"--map", "TYPE", "of a new world: random or flat",
     [](Options& options, const std::string& value) {
       options.map = Choose<MapType>(value, {{"random", MapType::Random}, {"flat", MapType::Flat}});
     }},
    {"--seed", "NUMBER", "of a new world; the same number makes the same land, and chance the same at each start",
     [](Options& options, const std::string& value) { options.seed = ReadNumber(value); }},
    {"--size", "WxH", "the size of the window in pixels, such as 1280x720",
     [](Options&, const std::string& value) { Device::SetFromText("screen=" + value); }},
    {"--device", "FACTS", "what the game thinks it runs on: phone, tablet, desktop, or dpi=320,memory=2048,...",
     [](Options&, const std::string& value) { Device::SetFromText(value); }},
    {"--scene", "NAME", "the first scene",
     [](Options& options, const std::string& value) { options.scene = value; }},
    {"--data", "FOLDER", "where worlds and settings are kept",
     [](Options& options, const std::string& value) { options.data = value; }},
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

void StartGame(const Options& options, const Engine::Options& engine) {
  Engine::Start(engine);
  InitCore();
  Game::NewWorldSeed = options.seed;
  if (options.seed) Random::SetSeed(static_cast<uint64_t>(*options.seed));
}

bool PlayJourney(const Options& options) {
  const std::filesystem::path folder = options.data.empty() ? EmptyFolder() : std::filesystem::path(options.data);
  Folders::SetPersistent(folder);
  ThreadProcessor::SetSimulated(true);
  StartGame(options, {.output = Graphics::Output::Memory, .isSimulated = true});
  Scenes::Register(kMenu, [] {});  // journeys leave worlds and open others
  Scenes::Load(options.scene.empty() ? kMenu : options.scene);
  AddGameSteps();
  AddFlight();
  const bool isFine = Journey::Play(options.journey, options.pictures);
  Engine::Stop();
  if (options.data.empty()) Folders::DeleteTree(folder);
  return isFine;
}

// Until there is a menu, the command line says which world to play, and leaving it ends the program.
void PlayGame(const Options& options) {
  if (!options.data.empty()) Folders::SetPersistent(options.data);
  StartGame(options, {});
  Scenes::Register(kMenu, [] { Engine::Quit(); });
  ChooseWorld(options.world, options.game, options.map);
  Scenes::Load(options.scene.empty() ? Constants::Scenes::Game : options.scene);
  Engine::Run();
  Engine::Stop();
}

}  // namespace

int main(int count, char** words) {
  Device::ShareHeaps();
  try {
    const std::vector<std::string> arguments(words + 1, words + count);
    if (!arguments.empty() && arguments[0] == "--help") {
      PrintHelp();
      return 0;
    }
    const Options options = ReadOptions(arguments);
    Scenes::Register(std::string(Constants::Scenes::Game), BuildGame);
    Scenes::Register("Showcase", BuildShowcase);
    if (!options.journey.empty()) return PlayJourney(options) ? 0 : 1;
    PlayGame(options);
    return 0;
  } catch (const std::exception& error) {
    Log::Error(error.what());
    return 1;
  }
}
