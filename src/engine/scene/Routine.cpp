#include "engine/scene/Routine.h"

#include <algorithm>
#include <vector>

#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

struct RoutineHandle::State {
  std::coroutine_handle<Routine::promise_type> coroutine;  // none once the routine has ended
  Component* owner = nullptr;                              // none likewise
  bool isStepping = false;
  bool isStopped = false;  // while stepping: ends at its next wait
  // When it began to wait.
  uint64_t pass = 0;
  int64_t frame = 0;
  double due = 0;
};

namespace {

using State = RoutineHandle::State;

struct AllRoutines {
  std::vector<std::shared_ptr<State>> states;  // an ended one stays until the next pass
  uint64_t pass = 0;                           // rises each time waiting routines are looked through
  bool hasEnded = false;                       // one or more since the last pass: others may wait for them
};

AllRoutines& All() {
  static auto& all = *new AllRoutines;
  return all;
}

}  // namespace

// ---- Waits ----

Wait NextFrame() {
  return Wait(Wait::Kind::Frame);
}
Wait EndOfFrame() {
  return Wait(Wait::Kind::EndOfFrame);
}
Wait NextFixedStep() {
  return Wait(Wait::Kind::FixedStep);
}
Wait Seconds(float seconds) {
  return Wait(Wait::Kind::Seconds, seconds);
}
Wait RealSeconds(float seconds) {
  return Wait(Wait::Kind::RealSeconds, seconds);
}

Wait Until(std::function<bool()> condition) {
  Wait wait(Wait::Kind::Until);
  wait.until = std::move(condition);
  return wait;
}

Wait EndOf(RoutineHandle routine) {
  Wait wait(Wait::Kind::Routine);
  wait.routine = std::move(routine);
  return wait;
}

// ---- The compiler's side ----

Routine::~Routine() {
  if (_coroutine) _coroutine.destroy();
}

void Routine::promise_type::unhandled_exception() {
  ReportFailure();
}

Routine::promise_type::Awaiter Routine::promise_type::await_transform(Wait next) {
  wait = std::move(next);
  const bool isReady = (wait.kind == Wait::Kind::Until && wait.until()) ||
                       (wait.kind == Wait::Kind::Routine && !wait.routine.IsRunning());
  return {isReady};
}

// ---- Life of a routine ----

bool RoutineHandle::IsRunning() const {
  return _state && _state->coroutine && !_state->isStopped;
}

void RoutineHandle::Stop() {
  if (!_state) return;
  const std::shared_ptr<State> state = _state;  // the routine may own this very handle
  if (state->isStepping) {
    state->isStopped = true;
  } else {
    Routines::End(*state);
  }
}

RoutineHandle Routines::Start(Component& owner, Routine routine) {
  if (!owner.Object().IsActive()) {
    Log::Warning("A routine cannot start on \"" + owner.Object().Name() + "\", which is switched off");
    return {};
  }
  const auto state = std::make_shared<State>();
  state->coroutine = std::exchange(routine._coroutine, nullptr);
  state->owner = &owner;
  owner._routines.push_back(state);
  All().states.push_back(state);
  Step(state);
  return RoutineHandle(state);
}

void Routines::Step(const std::shared_ptr<State>& state) {
  state->isStepping = true;
  state->coroutine.resume();
  state->isStepping = false;
  if (state->isStopped || state->coroutine.done()) return End(*state);

  const Wait& wait = state->coroutine.promise().wait;
  state->pass = All().pass;
  state->frame = Time::FrameCount();
  state->due = wait.seconds + (wait.kind == Wait::Kind::RealSeconds ? Time::RealSeconds() : Time::Seconds());
}

// Gives back the memory of the routine with all that its locals hold.
void Routines::End(State& state) {
  if (!state.coroutine) return;
  const auto coroutine = std::exchange(state.coroutine, nullptr);
  All().hasEnded = true;
  if (Component* owner = std::exchange(state.owner, nullptr)) {
    std::erase_if(owner->_routines, [&](const auto& own) { return own.get() == &state; });
  }
  coroutine.destroy();
}

void Routines::StopAll(Component& owner) {
  while (!owner._routines.empty()) {
    const std::shared_ptr<State> state = std::move(owner._routines.back());
    owner._routines.pop_back();
    state->owner = nullptr;
    RoutineHandle(state).Stop();
  }
}

// ---- Frames ----

// Steps the routines that are due, then those that only waited for one of them to end.
template <typename IsDue>
void Routines::StepThose(IsDue isDue) {
  StepOnce(isDue);
  while (std::exchange(All().hasEnded, false)) {
    StepOnce([](const State& state) {
      const Wait& wait = state.coroutine.promise().wait;
      return wait.kind == Wait::Kind::Routine && !wait.routine.IsRunning();
    });
  }
}

// Routines that start or begin to wait meanwhile are left for the next time.
template <typename IsDue>
void Routines::StepOnce(IsDue isDue) {
  AllRoutines& all = All();
  const uint64_t pass = ++all.pass;
  const size_t count = all.states.size();
  for (size_t i = 0; i < count; ++i) {
    const std::shared_ptr<State> state = all.states[i];
    if (state->coroutine && !state->isStepping && state->pass != pass && isDue(*state)) Step(state);
  }
  std::erase_if(all.states, [](const auto& state) { return !state->coroutine; });
}

void Routines::RunFixedStep() {
  StepThose([](const State& state) { return state.coroutine.promise().wait.kind == Wait::Kind::FixedStep; });
}

void Routines::RunEndOfFrame() {
  StepThose([](const State& state) { return state.coroutine.promise().wait.kind == Wait::Kind::EndOfFrame; });
}

void Routines::RunFrame() {
  StepThose([frame = Time::FrameCount()](State& state) {
    if (state.frame == frame) return false;
    switch (state.coroutine.promise().wait.kind) {
      case Wait::Kind::Frame:
        return true;
      case Wait::Kind::Seconds:
        return state.due <= Time::Seconds();
      case Wait::Kind::RealSeconds:
        return state.due <= Time::RealSeconds();
      case Wait::Kind::Until:
        return IsMet(state);
      default:
        return false;
    }
  });
}

// Asking counts as a step: what it throws ends the routine, and it may stop the routine itself.
bool Routines::IsMet(State& state) {
  bool isMet = false;
  state.isStepping = true;
  const bool hasAnswered = RunGuarded([&] { isMet = state.coroutine.promise().wait.until(); });
  state.isStepping = false;
  if (hasAnswered && !state.isStopped && !state.coroutine.promise().waitsInVain) return isMet;
  End(state);
  return false;
}
