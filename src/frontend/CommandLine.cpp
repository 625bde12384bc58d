/*
 * Turns the words of the command line into a CommandLine and runs the program with it. One table,
 * kOptions, drives both the reading and the help, so a new option needs only a new row there.
 * ReadOptions takes the words in pairs and hands each value to its row's function, which stores
 * it, passes it to Device or throws. RunWithCommandLine catches what is thrown and turns it into
 * an exit code.
 */
#include "frontend/CommandLine.h"

#include <charconv>
#include <cstdio>
#include <initializer_list>
#include <utility>
#include <vector>

#include "core/text/StringUtils.h"
#include "engine/Errors.h"
#include "engine/ExitCode.h"
#include "engine/Log.h"
#include "engine/platform/Device.h"

namespace {

// Compares exactly, capitals included. The names are gathered during the search, so by the time it
// fails the message can list them all: "hard" for the game gives "It is survival or creative, not
// hard".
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
  // Both checks are needed: "12x" reads as 12 without an error but leaves the x over, while an
  // empty text or 3000000000, too big for 32 bits, sets the error.
  if (error != std::errc() || rest != end) throw ArgumentError(value, "It is a whole number, not " + value);
  return number;
}

// One row of the table. The function is a plain pointer, so the lambdas in the rows must not
// capture anything; they get the options to fill as an argument.
struct Option {
  const char* name;
  const char* value;
  const char* help;
  void (*take)(CommandLine&, const std::string& value);
};

// clang-format off
constexpr Option kOptions[] = {
    {"--world", "NAME", "goes past the menu into this world; a new one is made when there is none of that name",
     [](CommandLine& options, const std::string& value) {
       if (!StringUtils::IsAllowedName(value)) throw ArgumentError(value, "A world cannot be called " + value);
       options.world = value;
     }},
    {"--game", "TYPE", "survival or creative",
     [](CommandLine& options, const std::string& value) {
       // The type is named because the compiler cannot work it out from a nested list in braces.
       options.game = Choose<GameType>(value, {{"survival", GameType::Survival}, {"creative", GameType::Creative}});
     }},
    {"--map", "TYPE", "of a new world: random or flat",
     [](CommandLine& options, const std::string& value) {
       options.map = Choose<MapType>(value, {{"random", MapType::Random}, {"flat", MapType::Flat}});
     }},
    {"--seed", "NUMBER", "of a new world; the same number makes the same land, and chance the same at each start",
     [](CommandLine& options, const std::string& value) { options.seed = ReadNumber(value); }},
    {"--size", "WxH", "the size of the window in pixels, such as 1280x720",
     [](CommandLine&, const std::string& value) { Device::SetFromText("screen=" + value); }},
    {"--device", "FACTS", "what the game thinks it runs on: phone, tablet, desktop, or dpi=320,memory=2048,...",
     [](CommandLine&, const std::string& value) { Device::SetFromText(value); }},
    {"--scene", "NAME", "the first scene",
     [](CommandLine& options, const std::string& value) { options.scene = value; }},
    {"--data", "FOLDER", "where worlds and settings are kept",
     [](CommandLine& options, const std::string& value) { options.data = value; }},
    {"--server", "HOST", "the machine on which a friend runs ./play --serve",
     [](CommandLine& options, const std::string& value) { options.online.push_back("server=" + value); }},
    {"--online", "NAME=VALUE", "one address by itself, see docs/settings.md",
     [](CommandLine& options, const std::string& value) { options.online.push_back(value); }},
    {"--journey", "FILE", "plays a text file without a window, see tests/journeys/README.md",
     [](CommandLine& options, const std::string& value) { options.journey = value; }},
    {"--pictures", "FOLDER", "where a journey puts its screenshots",
     [](CommandLine& options, const std::string& value) { options.pictures = value; }},
};
// clang-format on

void PrintHelp() {
  std::printf("Tarnwick, a world of blocks.\n\n");
  for (const Option& option : kOptions) {
    // Name and value are joined first, so that the padding to 20 columns covers both and the help
    // texts line up.
    std::printf("  %-20s %s\n", (std::string(option.name) + " " + option.value).c_str(), option.help);
  }
}

CommandLine ReadOptions(const std::vector<std::string>& words) {
  CommandLine options;
  // Every option takes exactly one value, hence the steps of two. They are applied in order, so
  // when one that sets a single field is repeated, the last holds.
  for (size_t i = 0; i < words.size(); i += 2) {
    const Option* known = nullptr;
    for (const Option& option : kOptions) {
      if (words[i] == option.name) known = &option;
    }
    if (!known) throw ArgumentError(words[i], "There is no option " + words[i] + "; --help lists them");
    // An option at the very end has no word after it, and reading one would run past the list.
    if (i + 1 == words.size()) throw ArgumentError(words[i], words[i] + " needs a value: " + known->value);
    known->take(options, words[i + 1]);
    // A game or map type alone also skips the menu, into a world called "World". A --world given
    // before is kept, and one given later replaces this name.
    if (options.world.empty() && (words[i] == "--game" || words[i] == "--map")) options.world = "World";
  }
  return options;
}

}  // namespace

int RunWithCommandLine(int count, char** words, int (*program)(const CommandLine&)) {
  Device::ShareHeaps();
  try {
    const std::vector<std::string> arguments(words + 1, words + count);
    // Looked for only as the first word, before the pairs are read, since it has no value and no
    // row in the table.
    if (!arguments.empty() && arguments[0] == "--help") {
      PrintHelp();
      return 0;
    }
    const int answer = program(ReadOptions(arguments));
    // The program's own error comes first; the ExitCode counts only when the program answers 0.
    return answer != 0 ? answer : ExitCode::Get();
  } catch (const std::exception& error) {
    Log::Error(error.what());
    return 1;
  }
}
