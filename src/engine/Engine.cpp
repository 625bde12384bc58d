/*
 * Drives the program from start to stop. One shared state holds the mode, the quit flag, the time
 * the last frame began and the subscriptions to system notices. Run repeats RunFrame until the
 * quit flag is set, and RunFrame takes its steps in a fixed order. Start must come first, because
 * it resets that state and starts drawing and sound.
 */
#include "engine/Engine.h"

#include <algorithm>
#include <chrono>
#include <thread>
#include <utility>
#include <vector>

#include "engine/Completions.h"
#include "engine/ExitCode.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/animation/Tween.h"
#include "engine/interface/Interface.h"
#include "engine/interface/Pointer.h"
#include "engine/platform/Input.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Sound.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneTree.h"
#include "engine/scene/Scenes.h"

namespace Engine {
namespace {

using Clock = std::chrono::steady_clock;
constexpr std::chrono::duration<double> kShortestFrame(1 / 60.0);
constexpr uint64_t kSimulatedSeed = 1;

struct State {
  bool isSimulated = false;
  bool isQuitting = false;
  Clock::time_point frameBegan;
  std::vector<Subscription> notices;
};

State& All() {
  static auto& state = *new State;
  return state;
}

void ListenToTheSystem() {
  State& state = All();
  state.notices.push_back(Input::FocusChanged.Subscribe(
      [](bool focused) { SceneTree::TellAll([=](Component& component) { component.OnFocus(focused); }); }));
  state.notices.push_back(Input::PauseChanged.Subscribe([](bool paused) {
    SceneTree::TellAll([=](Component& component) { component.OnPause(paused); });
    // After the components, so that what they change in OnPause is written too: a paused program
    // may be ended without another notice.
    if (paused) Preferences::Flush();
  }));
  state.notices.push_back(
      Input::MemoryRanLow.Subscribe([] { SceneTree::TellAll([](Component& component) { component.OnLowMemory(); }); }));
  state.notices.push_back(Input::QuitAsked.Subscribe(Quit));
}

void BeginTime() {
  State& state = All();
  const Clock::time_point now = Clock::now();
  // One reading of the clock ends the last frame and begins this one, so no time is lost between
  // them. A simulated run ignores the measured time.
  const std::chrono::duration<double> sinceLast = now - std::exchange(state.frameBegan, now);
  Time::BeginFrame(state.isSimulated ? kShortestFrame.count() : sinceLast.count());
}

void TakeInput() {
  Input::Poll();
  Completions::Deliver();
}

void RunGame() {
  SceneTree::StartNewComponents();
  SceneTree::RunPhase(FramePhase::Early);
  Pointer::Run();
  SceneTree::RunPhase(FramePhase::Input);
  // Components made in the early or input phase start here, so they join the fixed step and frame
  // of this same frame.
  SceneTree::StartNewComponents();
  SceneTree::RunPhase(FramePhase::FixedStep);
  Routines::RunFixedStep();
  SceneTree::RunPhase(FramePhase::Frame);
  Routines::RunFrame();
  Tweens::Advance();
  SceneTree::RunPhase(FramePhase::LateFrame);
}

void Show() {
  Interface::Layout();
  Sounds::Advance(Time::FrameSeconds());  // first: drawing waits for the screen
  All().isSimulated ? Graphics::SkipFrame() : Graphics::DrawFrame();
}

void EndFrame() {
  Routines::RunEndOfFrame();
  SceneTree::DestroyWhatIsDue();
  SceneTree::FreeDestroyed();
  Preferences::SaveIfDue();
}

}  // namespace

void Start(const Options& options) {
  State& state = All();
  // Clears what an earlier run left: a quit flag still set would make Run return without a single
  // frame.
  state = State();
  state.isSimulated = options.isSimulated;
  state.frameBegan = Clock::now();
  if (options.isSimulated) Random::SetSeed(kSimulatedSeed);
  Graphics::Start(options.output);
  options.isSimulated ? Sounds::StartInMemory() : Sounds::Start();
  ListenToTheSystem();
}

bool IsSimulated() {
  return All().isSimulated;
}

// Frames are due at a steady pace, not so long after the last one began: late wakings would add up, and every few
// seconds a picture would miss its turn on the screen. At most half a frame is made up for.
void Run() {
  constexpr auto kPace = std::chrono::duration_cast<Clock::duration>(kShortestFrame);
  Clock::time_point due = Clock::now();
  while (!IsQuitting()) {
    RunFrame();
    // With a pace of 16.7 ms and a frame due at 100 that ends at 130, the choice is between 116.7
    // and 121.7. The later wins, so the next frame begins at once and only 8.3 ms of the delay are
    // carried on.
    due = std::max(due + kPace, Clock::now() - kPace / 2);
    if (!IsSimulated()) std::this_thread::sleep_until(due);
  }
}

void RunFrame() {
  Scenes::RunDueLoads();
  BeginTime();
  TakeInput();
  RunGame();
  Show();
  EndFrame();
}

void Quit() {
  All().isQuitting = true;
}
bool IsQuitting() {
  return All().isQuitting;
}

void Stop() {
  SceneTree::TellAll([](Component& component) { component.OnQuit(); });
  // No system notice may reach the components from here on, as they are about to be destroyed.
  All().notices.clear();
  // Guarded, so that an exception from a handler cannot skip the destruction and saving below.
  RunGuarded([] { Scenes::Leaving.Raise(); });
  SceneTree::DestroyAll();
  // Only after the scenes are gone, so that settings changed during their destruction are saved as
  // well.
  if (!Preferences::Flush()) ExitCode::Fail("The settings were not saved.");
  Graphics::Stop();
}

}  // namespace Engine
