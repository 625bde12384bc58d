#include "engine/Engine.h"

#include <chrono>
#include <thread>

#include "engine/Completions.h"
#include "engine/Input.h"
#include "engine/Interface.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "engine/Routine.h"
#include "engine/SceneTree.h"
#include "engine/Scenes.h"
#include "engine/Sound.h"
#include "engine/Time.h"
#include "engine/Tween.h"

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
    if (paused) Preferences::Flush();
  }));
  state.notices.push_back(
      Input::MemoryRanLow.Subscribe([] { SceneTree::TellAll([](Component& component) { component.OnLowMemory(); }); }));
  state.notices.push_back(Input::QuitAsked.Subscribe(Quit));
}

void BeginTime() {
  State& state = All();
  const Clock::time_point now = Clock::now();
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
  SceneTree::RunPhase(FramePhase::Input);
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
  All().isSimulated ? Graphics::SkipFrame() : Graphics::DrawFrame();
  Sounds::Advance(Time::FrameSeconds());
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

void Run() {
  while (!IsQuitting()) {
    RunFrame();
    if (!IsSimulated()) std::this_thread::sleep_until(All().frameBegan + kShortestFrame);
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
  All().notices.clear();
  RunGuarded([] { Scenes::Leaving.Raise(); });
  SceneTree::DestroyAll();
  Preferences::Flush();
  Graphics::Stop();
}

}  // namespace Engine
