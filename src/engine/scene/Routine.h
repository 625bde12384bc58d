// A routine is a coroutine: work that waits across frames, written as one function:
//
//   Routine Blink(Handle<Lamp> lamp, float seconds) {
//     while (lamp) {
//       lamp->Toggle();
//       co_await Seconds(seconds);
//     }
//   }
//   RoutineHandle blinking = Start(Blink(lamp, 0.5f));   // in a component
//
// A routine takes its parameters by value and is never a capturing lambda. An exception ends that routine only, and is
// logged. One that is stopped from inside its own step runs on to its next wait.
//
// Inside a `co_await` expression build no braced struct that owns memory and no lambda that captures such values:
// g++ 12 frees them twice. Give the struct a constructor, or name the value first.
#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <utility>

class Component;
template <typename T>
class Answer;

// Refers to a routine that was started; a default one refers to none.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool IsRunning() const;
  void Stop();

  struct State;
  explicit RoutineHandle(std::shared_ptr<State> state) : _state(std::move(state)) {}

 private:
  std::shared_ptr<State> _state;
};

// What a routine waits for: made by the functions below.
struct Wait {
  enum class Kind { Frame, EndOfFrame, FixedStep, Seconds, RealSeconds, Until, Routine };
  explicit Wait(Kind waitKind, float waitSeconds = 0) : kind(waitKind), seconds(waitSeconds) {}

  Kind kind;
  float seconds;
  std::function<bool()> until;
  RoutineHandle routine;
};

// Each of these waits at least until the next frame.
Wait NextFrame();
Wait Seconds(float seconds);      // of frame time
Wait RealSeconds(float seconds);  // of the clock on the wall; in a simulated run, of simulated time too

Wait NextFixedStep();
Wait EndOfFrame();  // after drawing

// These go on at once when there is nothing to wait for.
Wait Until(std::function<bool()> condition);  // asked once a frame
Wait EndOf(RoutineHandle routine);

class Routine {
 public:
  struct promise_type;
  explicit Routine(std::coroutine_handle<promise_type> coroutine) : _coroutine(coroutine) {}
  Routine(Routine&& other) noexcept : _coroutine(std::exchange(other._coroutine, nullptr)) {}
  Routine& operator=(Routine&&) = delete;
  ~Routine();

 private:
  friend class Routines;
  std::coroutine_handle<promise_type> _coroutine;
};

// How the compiler and the engine talk about a routine.
struct Routine::promise_type {
  struct Awaiter {
    bool isReady;
    bool await_ready() const noexcept { return isReady; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const noexcept {}
  };

  template <typename T>
  struct AnswerAwaiter : Awaiter {
    AnswerAwaiter(Awaiter waiting, Answer<T> awaited) : Awaiter(waiting), answer(std::move(awaited)) {}
    T await_resume() const { return answer.Value(); }
    Answer<T> answer;
  };

  Wait wait{Wait::Kind::Frame};
  bool waitsInVain = false;  // for an answer that will never come

  Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception();
  Awaiter await_transform(Wait next);
  template <typename T>
  AnswerAwaiter<T> await_transform(Answer<T> answer) {  // see Answer.h
    const auto isGiven = [this, answer] {
      waitsInVain = answer.IsDropped();
      return answer.IsGiven();
    };
    return AnswerAwaiter<T>(await_transform(Until(isGiven)), answer);
  }
};

// The engine's side: all routines that were started, in that order.
class Routines {
 public:
  static RoutineHandle Start(Component& owner, Routine routine);
  static void StopAll(Component& owner);

  // ---- In each frame ----
  static void RunFixedStep();
  static void RunFrame();
  static void RunEndOfFrame();

 private:
  friend class RoutineHandle;
  using State = RoutineHandle::State;
  static void Step(const std::shared_ptr<State>& state);
  static void End(State& state);
  static bool IsMet(State& state);
  template <typename IsDue>
  static void StepThose(IsDue isDue);
  template <typename IsDue>
  static void StepOnce(IsDue isDue);
};
