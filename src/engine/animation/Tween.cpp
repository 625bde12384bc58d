/*
 * Moves values over time. Run puts a shared State into one list; Move, Turn, Resize and Blend hand
 * it a closure that holds the start value. Once a frame Tweens::Advance turns the clock into a
 * part of the way, shapes it with Eased and passes it to `apply`. Stop and Finish clear a flag in
 * the State that list and handles share, and the list drops such states after its loop.
 */
#include "engine/animation/Tween.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/Errors.h"
#include "engine/Time.h"
#include "engine/scene/SceneObject.h"

struct Tween::State {
  Handle<SceneObject> object;
  std::function<void(float)> apply;
  TweenOptions options;
  float seconds = 0;
  double begin = 0;
  bool isRunning = true;
};

namespace {

using State = Tween::State;

// Left on the heap, so static objects that end late can still reach it.
std::vector<std::shared_ptr<State>>& All() {
  static auto& all = *new std::vector<std::shared_ptr<State>>;
  return all;
}

// A frame's `apply` may end the tween, so ending it only marks it; its functions go with the next Advance.
void Finish(State& state) {
  // Cleared before the calls, so a `done` that calls Finish on this same tween does not start it
  // all over.
  state.isRunning = false;
  state.apply(1);
  if (state.options.done) state.options.done();
}

double Now(const TweenOptions& options) {
  return options.isInRealTime ? Time::RealSeconds() : Time::Seconds();
}

void Advance(State& state) {
  // Must come first: the closures of Move, Turn and Resize hold a bare reference to the object,
  // and the handle is what tells that it is gone.
  if (!state.object) state.isRunning = false;
  if (!state.isRunning) return;
  if (!state.object->IsActive()) {
    state.begin += Time::FrameSeconds();
    return;
  }
  // Negative during the delay: with 2 seconds and a delay of 1 it starts at -0.5, and nothing is
  // applied until it reaches 0.
  const double rounds = (Now(state.options) - state.begin) / state.seconds;
  float part = float(rounds);
  if (part > 0 && state.options.repeat == Repeat::Loop) part = float(std::fmod(rounds, 1));
  // Rises and falls in turn: 1.25 rounds give 0.75, 2.25 give 0.25.
  if (part > 0 && state.options.repeat == Repeat::BackAndForth) part = float(1 - std::abs(std::fmod(rounds, 2) - 1));
  // A length of 0 or less ends here whatever the division gave, infinity or NaN included, and even
  // for repeats.
  if ((part >= 1 && state.options.repeat == Repeat::Once) || state.seconds <= 0) {
    Finish(state);
  } else if (part >= 0) {
    state.apply(Eased(state.options.easing, part));
  }
}

// Four hops, each lower than the one before.
float Bounced(float part) {
  struct Hop {
    float end, middle, height;
  };
  // Each parabola reaches 1 at its end, as in 0.5 * 0.5 + 0.75, so the hops join without a jump.
  // Half the time is 1.375 of 2.75: the second hop, at 0.765625.
  static constexpr Hop kHops[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {2.75f, 2.625f, 0.984375f}};
  part *= 2.75f;
  for (const Hop& hop : kHops) {
    if (part < hop.end) return (part - hop.middle) * (part - hop.middle) + hop.height;
  }
  return 1;
}

}  // namespace

float Eased(Easing easing, float part) {
  const float rest = 1 - part;
  switch (easing) {
    case Easing::Linear:
      return part;
    case Easing::QuadIn:
      return part * part;
    case Easing::QuadOut:
      return 1 - rest * rest;
    case Easing::QuadInOut:
      return part < 0.5f ? 2 * part * part : 1 - 2 * rest * rest;
    case Easing::CubicOut:
      return 1 - rest * rest * rest;
    case Easing::SineInOut:
      return 0.5f - 0.5f * std::cos(part * 3.14159265f);
    case Easing::BackOut:
      // Overshoots before it settles: half the time gives about 1.09, so `apply` must bear parts
      // above 1.
      return 1 - rest * rest * (2.70158f * rest - 1.70158f);
    case Easing::BounceOut:
      return Bounced(part);
  }
  return part;
}

// ---- One tween ----

bool Tween::IsRunning() const {
  return _state && _state->isRunning && _state->object;
}

void Tween::Stop() {
  if (_state) _state->isRunning = false;
}

void Tween::Finish() {
  const std::shared_ptr<State> state = _state;  // what it calls may own this very tween
  if (IsRunning()) ::Finish(*state);
}

// ---- All tweens ----

namespace Tweens {

Tween Run(SceneObject& object, float seconds, std::function<void(float)> apply, TweenOptions options) {
  auto state = std::make_shared<Tween::State>();
  state->object = object;
  state->apply = std::move(apply);
  state->options = std::move(options);
  state->seconds = seconds;
  // Read from the state, since `options` was moved away.
  state->begin = Now(state->options) + state->options.delay;
  All().push_back(state);
  return Tween(std::move(state));
}

Tween Move(SceneObject& object, Vector3 position, float seconds, TweenOptions options) {
  // The start is taken now, not when the delay is over.
  const auto apply = [&object, from = object.LocalPosition(), position](float part) {
    object.SetLocalPosition(from + (position - from) * part);
  };
  return Run(object, seconds, apply, std::move(options));
}

Tween Turn(SceneObject& object, Quaternion rotation, float seconds, TweenOptions options) {
  const auto apply = [&object, from = object.LocalRotation(), rotation](float part) {
    object.SetLocalRotation(glm::slerp(from, rotation, part));
  };
  return Run(object, seconds, apply, std::move(options));
}

Tween Resize(SceneObject& object, Vector3 scale, float seconds, TweenOptions options) {
  const auto apply = [&object, from = object.LocalScale(), scale](float part) {
    object.SetLocalScale(from + (scale - from) * part);
  };
  return Run(object, seconds, apply, std::move(options));
}

Tween Blend(SceneObject& object, Color from, Color to, float seconds, std::function<void(Color)> apply,
            TweenOptions options) {
  const auto blend = [from, to, apply = std::move(apply)](float part) { apply(Blended(from, to, part)); };
  return Run(object, seconds, blend, std::move(options));
}

// Those that start meanwhile begin in the next frame.
void Advance() {
  auto& all = All();
  const size_t count = all.size();
  for (size_t i = 0; i < count; ++i) {
    // A copy, because a callback may start a tween and make the list move its elements.
    const std::shared_ptr<Tween::State> state = all[i];
    if (!RunGuarded([&] { ::Advance(*state); })) state->isRunning = false;
  }
  std::erase_if(all, [](const auto& state) { return !state->isRunning; });
}

}  // namespace Tweens
