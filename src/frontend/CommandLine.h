// What the program is told when it starts. The game and the program that plays journeys take the same options.
//
//   int main(int count, char** words) { return RunWithCommandLine(count, words, Play); }
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "core/settings/Globals.h"

struct CommandLine {
  std::string scene;
  std::string world;  // none: the menu
  GameType game = GameType::Survival;
  MapType map = MapType::Random;
  std::optional<int32_t> seed;
  std::filesystem::path data;
  std::vector<std::string> online;  // "name=value" for OnlineSettings; the last one holds
  std::filesystem::path journey, pictures = "pictures";
};

// Reads the options and runs the program; what that throws is logged. Answers what `main` answers: the error of the
// program, or else the ExitCode.
int RunWithCommandLine(int count, char** words, int (*program)(const CommandLine&));
