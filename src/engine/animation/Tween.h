// Tweens are values that glide to a goal: an item flies into the hand, a window fades in.
//
//   Tweens::Move(item, {0, 0, 0}, 0.3f, {.easing = Easing::QuadOut, .done = [this] { PickUp(); }});
//   _flash = Tweens::Blend(body, red, grey, 1, [this](Color color) { SetColor(color); });   // a member, to stop it
//
// A tween begins in the next frame, after the frame calls, so it wins over what they do to the same value. It ends with
// its object, without a word; it waits while its object is switched off.
#pragma once

#include <functional>
#include <memory>

#include "engine/Maths.h"

class SceneObject;

enum class Easing { Linear, QuadIn, QuadOut, QuadInOut, CubicOut, SineInOut, BackOut, BounceOut };

// How far a movement has come, from 0 to 1, when this part of its time is over.
float Eased(Easing easing, float part);

enum class Repeat { Once, Loop, BackAndForth };  // the last two until they are stopped

struct TweenOptions {
  Easing easing = Easing::Linear;
  float delay = 0;                  // seconds before it begins
  bool isInRealTime = false;        // also counts what a frame takes beyond 1/3 s
  std::function<void()> done = {};  // called once the goal is reached
  Repeat repeat = Repeat::Once;
};

// Refers to a tween that was started; a default one refers to none.
class Tween {
 public:
  Tween() = default;
  bool IsRunning() const;
  void Stop();    // where it is, without calling `done`
  void Finish();  // at its goal, and calls `done`

  struct State;
  explicit Tween(std::shared_ptr<State> state) : _state(std::move(state)) {}

 private:
  std::shared_ptr<State> _state;
};

namespace Tweens {

// Of the place below the parent.
Tween Move(SceneObject& object, Vector3 position, float seconds, TweenOptions options = {});
Tween Turn(SceneObject& object, Quaternion rotation, float seconds, TweenOptions options = {});
Tween Resize(SceneObject& object, Vector3 scale, float seconds, TweenOptions options = {});

Tween Blend(SceneObject& object, Color from, Color to, float seconds, std::function<void(Color)> apply,
            TweenOptions options = {});
// Anything else: `apply` hears how far it has come, from 0 to 1.
Tween Run(SceneObject& object, float seconds, std::function<void(float)> apply, TweenOptions options = {});

// The engine's call in each frame.
void Advance();

}  // namespace Tweens
