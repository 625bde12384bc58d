/*
 * Plays a journey: reads a text file line by line and does what each line says while it runs the
 * engine frame by frame. Play prepares the shared state, PlayLines hands each line to Do, and Do
 * finds the step by its name and lets it take its arguments from the remaining words. Steps and
 * values stand in two maps, filled here and by other files through AddStep and AddValue. An
 * expectation that does not hold is counted and the journey goes on, but an exception from a step
 * ends it. Whatever sends input also decides how many frames run before the next line.
 */
#include "driver/Journey.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <fstream>
#include <map>
#include <optional>
#include <sstream>

#include "engine/Engine.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Texture.h"
#include "engine/platform/Device.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Input.h"
#include "engine/platform/Sound.h"
#include "engine/scene/Scenes.h"
#include "support/WaitFor.h"

namespace Journey {

// ---- Words ----

Words::Words(std::string_view line) {
  // Splits at any run of blanks, so Rest() gives the words back with single ones between them.
  std::istringstream words{std::string(line)};
  for (std::string word; words >> word;) _words.push_back(word);
}

const std::string& Words::Peek() const {
  if (_words.empty()) throw ArgumentError("words", "The line ends too early");
  return _words.front();
}

std::string Words::Next() {
  // Copied before pop_front destroys the word that Peek refers to.
  std::string word = Peek();
  _words.pop_front();
  return word;
}

// Takes all words away. Whoever only wants to look calls it on a copy, as in Words(words).Rest().
std::string Words::Rest() {
  std::string rest;
  while (!_words.empty()) rest += (rest.empty() ? "" : " ") + Next();
  return rest;
}

static std::optional<float> AsNumber(const std::string& word) {
  char* end = nullptr;
  const float number = std::strtof(word.c_str(), &end);
  // The whole word has to be used up: "12px" stops at the p and is no number. An empty word would
  // otherwise pass as 0, since its end is also its beginning.
  if (word.empty() || *end) return {};
  return number;
}

float Words::NextNumber() {
  const std::string word = Next();
  const std::optional<float> number = AsNumber(word);
  if (!number) throw ArgumentError("words", "\"" + word + "\" is no number");
  return *number;
}

int Words::NextInt() {
  // Rounds to the nearest whole number, halves away from zero: "2.5" gives 3 and "-2.5" gives -3.
  return int(std::lround(NextNumber()));
}

Vector2 Words::NextPixel() {
  const float x = NextNumber();
  return {x, NextNumber()};
}

Vector3 Words::NextPoint() {
  const Vector2 xy = NextPixel();
  return {xy, NextNumber()};
}

// "2 minutes" are 7200 frames, and "0.5" without a unit is 30. The unit may be left out only at
// the end of a line, because any word that follows is read as one. Parts of a frame are cut off.
int Words::NextFrames() {
  constexpr float kInSecond = 60;
  const float count = NextNumber();
  const std::string unit = IsEmpty() ? "seconds" : Next();
  if (unit == "frames" || unit == "frame") return int(count);
  if (unit == "seconds" || unit == "second") return int(std::lround(count * kInSecond));
  if (unit == "minutes" || unit == "minute") return int(std::lround(count * kInSecond * 60));
  throw ArgumentError("words", "Time passes in frames, seconds or minutes, not in " + unit);
}

// Takes either all words of the name or none, and compares whole words: "wait until" leaves "wait
// 2" untouched.
bool Words::Take(std::string_view name) {
  const Words wanted(name);
  // Has to come before std::equal, which reads as many words from this line as the name has.
  if (wanted._words.size() > _words.size()) return false;
  if (!std::equal(wanted._words.begin(), wanted._words.end(), _words.begin())) return false;
  _words.erase(_words.begin(), _words.begin() + int(wanted._words.size()));
  return true;
}

// ---- What a journey can do and ask ----

namespace {

using Value = std::function<std::string(Words&)>;

// Shared by all journeys of a run. Play resets what belongs to one journey, but the steps, the
// values and the silence of the web stay.
struct State {
  std::map<std::string, Step> steps;
  std::map<std::string, Value> values;
  std::map<std::string, int> heard;  // how often each sound has begun, whichever variant
  std::filesystem::path pictures;
  std::atomic<int> failures = 0;  // exceptions of other threads count too
  std::atomic<bool> forgivesErrors = false;
  Subscription exceptions;  // until the next journey, so that those of the game's end count too
  bool isWebSilent = false;
  std::filesystem::path folder;  // of the journey
  std::string place;             // file and line, for messages
};

State& All() {
  // Made at the first call, so static objects of other files can add their steps in any order. It
  // is never destroyed, so threads and destructors that run at the end can still use it.
  static auto& state = *new State;
  return state;
}

// Counts even while errors are forgiven; that flag concerns only what the game itself logs.
void Fail(const std::string& message) {
  ++All().failures;
  Log::Error(All().place + ": " + message);
}

// The longest name that the line begins with.
template <typename Named>
const Named& Choose(const std::map<std::string, Named>& all, Words& words, const char* what) {
  // In a sorted map a name stands before the longer ones that begin with it. Going backwards thus
  // meets "wait until" before "wait", which would otherwise take the line and choke on "until".
  for (auto named = all.rbegin(); named != all.rend(); ++named) {
    if (words.Take(named->first)) return named->second;
  }
  std::string known;
  for (const auto& [name, named] : all) known += (known.empty() ? "" : ", ") + name;
  throw ArgumentError("words", fmt::format("There is no {} \"{}\", only {}", what, words.Rest(), known));
}

// ---- Comparing ----

bool IsComparison(const std::string& word) {
  static constexpr std::string_view kAll[] = {"=", "!=", "<", ">", "<=", ">=", "contains"};
  return std::find(std::begin(kAll), std::end(kAll), word) != std::end(kAll);
}

bool Holds(const std::string& actual, const std::string& comparison, const std::string& expected) {
  // Compares as text even when both sides are numbers, so it is asked before they are parsed.
  if (comparison == "contains") return actual.find(expected) != actual.npos;
  const std::optional<float> a = AsNumber(actual), b = AsNumber(expected);
  if (a && b) {
    const float difference = *a - *b;
    // Allows for rounding, in proportion to the expected number but never below 0.0001: for 64 the
    // difference may be 0.0064, for 0.5 it may be 0.0001.
    const bool isEqual = std::abs(difference) <= 1e-4f * std::max(1.0f, std::abs(*b));
    if (comparison == "=") return isEqual;
    if (comparison == "!=") return !isEqual;
    if (comparison == "<=") return isEqual || difference < 0;
    if (comparison == ">=") return isEqual || difference > 0;
    // Strict and without that allowance: 4.99999 is both "= 5" and "< 5".
    return comparison == "<" ? difference < 0 : difference > 0;
  }
  if (comparison == "=") return actual == expected;
  if (comparison == "!=") return actual != expected;
  throw ArgumentError("words", fmt::format("\"{}\" and \"{}\" are not both numbers", actual, expected));
}

// "block 3 64 -2 = Stone": asked anew each time.
struct Expectation {
  // The line is declared before the value and so is copied first, before Choose takes the name out
  // of the words.
  explicit Expectation(Words& words) : line(Words(words).Rest()), value(Choose(All().values, words, "value")) {
    // Of "block 3 64 -2 = Stone", the name is gone by now; "3 64 -2" become the arguments, "=" the
    // comparison and "Stone" what is expected. A line without a comparison fails at words.Next()
    // below.
    std::string asked;
    while (!words.IsEmpty() && !IsComparison(words.Peek())) asked += words.Next() + " ";
    arguments = Words(asked);
    comparison = words.Next();
    expected = words.Rest();
  }

  bool IsMet() {
    // A copy, because the value takes its words away and the next try needs them again.
    Words rest = arguments;
    actual = value(rest);
    return Holds(actual, comparison, expected);
  }
  // Tells what the last IsMet() found, so it makes sense only after one.
  std::string Failure() const { return "Expected " + line + ", but it is " + actual; }

  std::string line;
  // May be a reference because a std::map leaves its entries in place when others are added.
  const Value& value;
  Words arguments{""};
  std::string comparison, expected, actual;
};

}  // namespace

// A name that is there already is replaced, so Play can add the engine's own steps again for each
// journey.
void AddStep(std::string name, Step step) {
  All().steps[std::move(name)] = std::move(step);
}
void AddTextValue(std::string name, Value value) {
  All().values[std::move(name)] = std::move(value);
}

// ---- Time ----

void SetWebSilent(bool isSilent) {
  All().isWebSilent = isSilent;
}

static void RunFrame() {
  if (!All().isWebSilent) WaitForTheWeb();
  Engine::RunFrame();
}

void RunFrames(int count) {
  // Ends early when the program quits, so callers cannot rely on the full count.
  for (int i = 0; i < count && !Engine::IsQuitting(); ++i) RunFrame();
}

// Asks before the first frame, so a condition that holds already costs none. A program that is
// quitting throws even then.
void RunUntil(const std::function<bool()>& condition, const std::string& whatWentWrong) {
  constexpr double kPatience = 60;
  // Both the engine's time and the real clock have to run out. Frames may pass much faster than
  // real time, while threads and the disk need real time; a single slow frame, in turn, should not
  // use up the patience.
  const double frameTime = Time::Seconds();
  const int64_t clock = Time::ClockMilliseconds();
  for (;; RunFrame()) {
    if (Engine::IsQuitting()) throw InvalidOperationError("The program was asked to end");
    if (condition()) return;
    const bool isTooLate =
        Time::Seconds() - frameTime > kPatience && Time::ClockMilliseconds() - clock > kLongestWait.count() * 1000;
    if (isTooLate) throw TimeoutError(whatWentWrong);
  }
}

// ---- The engine's own steps ----

namespace {

void Touch(Words& words) {
  const Vector2 pixel = words.NextPixel();
  const int frames = words.Take("for") ? words.NextFrames() : 2;
  Input::SimulateTouchDown(0, pixel);
  RunFrames(frames);
  Input::SimulateTouchUp(0, pixel);
  // Lets the game see the finger lifted before the next line, as in the other steps that press
  // something.
  RunFrames(1);
}

void Drag(Words& words) {
  const Vector2 from = words.NextPixel();
  if (!words.Take("to")) throw ArgumentError("words", "Expected \"drag X Y to X Y\"");
  const Vector2 to = words.NextPixel();
  const int frames = words.Take("in") ? words.NextFrames() : 15;
  Input::SimulateTouchDown(0, from);
  // The touch begins in a frame of its own, so that the first move is seen as a move.
  RunFrames(1);
  for (int i = 1; i <= frames; ++i) {
    // From 0 to 300 in the usual 15 frames, each step is 20 pixels and the last lands exactly on
    // the end. With 0 frames the loop and its division are skipped, and the finger lifts at the
    // end at once.
    Input::SimulateTouchMove(0, from + (to - from) * (float(i) / float(frames)));
    RunFrames(1);
  }
  Input::SimulateTouchUp(0, to);
  RunFrames(1);
}

void Pause(Words& words) {
  // Without "for" no frame runs in between, so the game is paused and resumed before the same
  // frame.
  const int frames = words.Take("for") ? words.NextFrames() : 0;
  Input::SimulatePause(true);
  RunFrames(frames);
  Input::SimulatePause(false);
  RunFrames(1);
}

// Key names may have blanks: "key Left Shift for 2 seconds".
void PressKey(Words& words) {
  std::string name;
  while (!words.IsEmpty() && words.Peek() != "for") name += (name.empty() ? "" : " ") + words.Next();
  // Read before the key goes down, so a line with a wrong time leaves no key pressed.
  const int frames = words.Take("for") ? words.NextFrames() : 1;
  const Key key = Input::KeyNamed(name);
  Input::SimulateKeyDown(key);
  RunFrames(frames);
  Input::SimulateKeyUp(key);
  RunFrames(1);
}

void TakePicture(Words& words) {
  std::filesystem::create_directories(All().pictures);
  const std::filesystem::path path = All().pictures / (words.Next() + ".png");
  Graphics::SavePicture(path);
  Log::Info("Picture: " + path.string());
}

// Asks once. A failure is counted and the journey goes on, unlike in WaitUntil, where running out
// of time throws and ends it.
void Expect(Words& words) {
  Expectation expectation(words);
  if (!expectation.IsMet()) Fail(expectation.Failure());
}

void WaitUntil(Words& words) {
  Expectation expectation(words);
  RunUntil([&] { return expectation.IsMet(); }, "It never came to that");
}

int UsedMegabytes() {
  // For pages of 4 KB. The second number in statm is what really lies in memory; where the file
  // cannot be read, the answer is 0.
  constexpr int kPagesInMegabyte = 256;
  int64_t program = 0, inMemory = 0;  // pages
  std::ifstream("/proc/self/statm") >> program >> inMemory;
  return int(inMemory / kPagesInMegabyte);
}

// Of the whole picture, from 0 to 255.
float Brightness() {
  const std::shared_ptr<Texture> picture = Graphics::Picture();
  if (!picture) throw NotPossibleError("Nothing is drawn");
  // A double, since a float would lose small additions once the sum over a whole picture is large.
  // A picture all in pure red comes to 255 / 3 = 85.
  double sum = 0;
  for (Color pixel : picture->Pixels()) sum += pixel.r + pixel.g + pixel.b;
  return float(sum / 3 / double(picture->Pixels().size()));
}

constexpr std::string_view kEnd = "expect the end";

Words StepOf(const std::string& line) {
  // A # begins a comment anywhere in the line, so no step can be given one as an argument.
  return Words(line.substr(0, line.find('#')));
}

void PlayLines(const std::filesystem::path& file) {
  std::ifstream lines(file);
  if (!lines) throw IoError("Cannot read this journey");
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    // Set before the line is done, so that a failure names this line. Counts from 1.
    All().place = fmt::format("{}:{}", file.string(), ++number);
    Words step = StepOf(line);
    // After the game has quit, only blank lines, comments and "expect the end" may follow. Take
    // works on this copy of the words; Do splits the line anew.
    if (Engine::IsQuitting() && !step.IsEmpty() && !step.Take(kEnd)) throw InvalidOperationError("The game has ended");
    Do(line);
  }
}

void AddOwnSteps() {
  // Looked for in the folder of the journey itself, also when the including file lies elsewhere.
  AddStep("include", [](Words& words) { PlayLines(All().folder / words.Next()); });
  AddStep("errors may come", [](Words&) { All().forgivesErrors = true; });
  AddStep("no more errors", [](Words&) { All().forgivesErrors = false; });
  AddStep("wait", [](Words& words) { RunFrames(words.NextFrames()); });
  AddStep("wait until", WaitUntil);
  AddStep("load", [](Words& words) {
    Scenes::Load(words.Next());
    RunFrames(1);
  });
  AddStep("touch", Touch);
  AddStep("drag", Drag);
  AddStep("finger down", [](Words& words) {
    // Read in a statement of its own, because C++ does not fix the order in which the arguments of
    // a call are evaluated.
    const int finger = words.NextInt();
    Input::SimulateTouchDown(finger, words.NextPixel());
  });
  AddStep("finger move", [](Words& words) {
    const int finger = words.NextInt();
    Input::SimulateTouchMove(finger, words.NextPixel());
  });
  AddStep("finger up", [](Words& words) {
    const int finger = words.NextInt();
    Input::SimulateTouchUp(finger, words.NextPixel());
  });
  AddStep("wheel", [](Words& words) { Input::SimulateWheel(words.NextNumber()); });
  AddStep("key", PressKey);
  AddStep("key down", [](Words& words) { Input::SimulateKeyDown(Input::KeyNamed(words.Rest())); });
  AddStep("key up", [](Words& words) { Input::SimulateKeyUp(Input::KeyNamed(words.Rest())); });
  AddStep("type", [](Words& words) {
    Input::SimulateText(words.Rest());
    RunFrames(1);
  });
  AddStep("pause", Pause);
  AddStep("screen", [](Words& words) {
    Device::SetFromText("screen=" + words.Next());
    RunFrames(2);
  });
  AddStep("run low on memory", [](Words&) { Input::MemoryRanLow.Raise(); });
  AddStep("chance", [](Words& words) { Random::SetSeed(uint64_t(words.NextInt())); });
  AddStep("screenshot", TakePicture);
  AddStep("expect", Expect);
  AddStep(std::string(kEnd), [](Words&) {
    if (!Engine::IsQuitting()) Fail("The game goes on");
  });
  AddStep("print", [](Words& words) {
    // Kept before Choose takes the name away, so that the whole question is printed in front of
    // its answer.
    const std::string line = Words(words).Rest();
    Log::Info(line + ": " + Choose(All().values, words, "value")(words));
  });

  AddValue("scene", [](Words&) { return Scenes::ActiveName(); });
  AddValue("memory", [](Words&) { return UsedMegabytes(); });
  AddValue("brightness", [](Words&) { return Brightness(); });
  AddValue("frame", [](Words&) { return Time::FrameCount(); });
  // A sound that has not begun yet answers 0, as the map makes a new entry for it.
  AddValue("heard", [](Words& words) { return All().heard[words.Next()]; });
  AddValue("has object", [](Words& words) { return Scenes::Find(words.Rest()) != nullptr; });
  AddValue("is active", [](Words& words) {
    const SceneObject* object = Scenes::Find(words.Rest());
    return object && object->IsActive();
  });
}

}  // namespace

void Do(const std::string& line) {
  Words words = StepOf(line);
  if (words.IsEmpty()) return;
  Choose(All().steps, words, "step")(words);
  // Words left over are noticed only after the step was done, since only the step knows how many
  // it needs.
  if (!words.IsEmpty()) throw ArgumentError("words", "What does \"" + words.Rest() + "\" mean here?");
}

int CountFailures() {
  return All().failures;
}

const std::filesystem::path& PictureFolder() {
  return All().pictures;
}

// ---- The journey ----

bool Play(const std::filesystem::path& file, const std::filesystem::path& pictures) {
  State& state = All();
  state.failures = 0;
  state.pictures = pictures;
  state.place = file.string();
  AddOwnSteps();
  // Replaces the subscription of the journey before, so that errors are not counted twice. Errors
  // with a trace count even when the game has caught them and no step fails.
  state.exceptions = Log::Written.Subscribe([&state](Log::Kind kind, const std::string&, const std::string& trace) {
    if (kind == Log::Kind::Error && !trace.empty() && !state.forgivesErrors) ++state.failures;
  });

  state.heard.clear();
  const Subscription sounds = Sounds::Begun.Subscribe([&state](const SoundClip& clip) {
    // Cuts off the digits at the end, so that variants count as one sound: "step12" and "step3"
    // are both heard as "step".
    ++state.heard[clip.Name().substr(0, clip.Name().find_last_not_of("0123456789") + 1)];
  });

  state.forgivesErrors = false;
  state.folder = file.parent_path();
  try {
    PlayLines(file);
  } catch (const std::exception& error) {
    // The rest of the file is not played. The exception counts as one failure, at the line that
    // was reached last.
    Fail(error.what());
  }
  Log::Info(state.failures == 0 ? file.string() + ": all as expected"
                                : fmt::format("{}: {} failed", file.string(), state.failures.load()));
  return state.failures == 0;
}

}  // namespace Journey
