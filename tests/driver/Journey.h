// Plays the real game from a text file, one step a line, at simulated time:
//
//   wait 10 frames
//   touch 640 360
//   expect scene = Menu
//   screenshot menu
//
// What a journey can do and ask in a folder of the game stands in that folder's file of steps, such as PlayerSteps.cpp:
//
//   const Journey::Steps kSteps([] {
//     Journey::AddStep("walk to", [](Journey::Words& words) {
//       ThePlayer().WalkTo(words.NextPoint());
//       Journey::RunUntil([] { return ThePlayer().HasArrived(); }, "The player did not arrive");
//     });
//     Journey::AddValue("health", [](Journey::Words&) { return ThePlayer().Health(); });
//   });
//
// A step runs between frames and lets as many pass as it takes. What it throws fails the journey, and so does every
// exception that nobody caught in the game. tests/journeys/README.md lists all steps and values.
#pragma once

#include <fmt/format.h>

#include <deque>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/Errors.h"
#include "engine/Maths.h"

namespace Journey {

// The rest of a line, taken word by word. What is missing or of the wrong kind is an ArgumentError.
class Words {
 public:
  explicit Words(std::string_view line);

  bool IsEmpty() const { return _words.empty(); }
  const std::string& Peek() const;
  std::string Next();
  std::string Rest();  // the line as it was written
  float NextNumber();
  int NextInt();
  Vector2 NextPixel();  // two numbers
  Vector3 NextPoint();  // three
  int NextFrames();     // "10 frames", "2 seconds", "5 minutes"
  // Takes the words of `name` when the line begins with them.
  bool Take(std::string_view name);

 private:
  std::deque<std::string> _words;
};

using Step = std::function<void(Words&)>;
void AddStep(std::string name, Step step);

void AddTextValue(std::string name, std::function<std::string(Words&)> value);
template <typename Value>  // returns a number, a bool or a text
void AddValue(std::string name, Value value) {
  AddTextValue(std::move(name), [value](Words& words) { return fmt::format("{}", value(words)); });
}

// Adds the steps and values of one file when the program starts.
struct Steps {
  explicit Steps(void (*add)()) { add(); }
};

// What a step throws when the journey asks for something that cannot be had there, such as a thing from an empty slot.
class NotPossibleError : public InvalidOperationError {
  using InvalidOperationError::InvalidOperationError;
};

// ---- For steps ----

// Does what a line of a journey says.
void Do(const std::string& line);
// What has gone wrong so far, the game's own exceptions too, also those that come after the last line.
int CountFailures();
// Where pictures go.
const std::filesystem::path& PictureFolder();

void RunFrames(int count);
// Runs frames until the condition holds. After a minute of simulated time, and kLongestWait of real time too, it throws
// what went wrong.
void RunUntil(const std::function<bool()>& condition, const std::string& whatWentWrong);
// Each frame first waits for the answers to all web requests, unless it is told that none may come.
void SetWebSilent(bool isSilent);

// ---- For the program ----

// Plays a journey in the running engine. Pictures go into the folder. False when anything failed; then the log names
// the file and the line.
bool Play(const std::filesystem::path& file, const std::filesystem::path& pictures);

}  // namespace Journey
