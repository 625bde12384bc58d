// What gives a scene object its life. A subclass overrides only the hooks it needs; the engine calls no others.
//
//   class Bird : public Component {
//    public:
//     void OnStarted() override { Start(Sing()); }
//     void OnFrame() override { ... }
//   };
//
// In order: OnCreated (inside the call that makes the component), OnEnabled, OnStarted (once, before its first frame,
// only while active), then each frame OnEarly, OnInput, OnFixedStep, OnFrame, OnLateFrame; OnDisabled, OnDestroyed
// (once). All components of a scene are created before any is started. An exception that leaves a hook is logged and
// the frame goes on; after one that leaves OnCreated no other hook is ever called, OnDestroyed neither.
//
// Hooks are public: which ones a subclass overrides is found when `SceneObject::Add<Bird>` is compiled.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "engine/Event.h"
#include "engine/Handle.h"
#include "engine/scene/Routine.h"

class SceneObject;

// The hooks that a frame calls, in this order.
enum class FramePhase : uint8_t { Early, Input, FixedStep, Frame, LateFrame };

class Component : public Tracked {
 public:
  Component();
  virtual ~Component();

  SceneObject& Object() const { return *_object; }
  // Whether it takes part in frames: neither it nor its object is switched off.
  bool IsActive() const;
  void SetEnabled(bool enabled);
  // Destroys this component alone, as SceneObject::Destroy does it with all of them.
  void Remove();

  // Runs a routine up to its first wait and then on in later frames, until it ends or is stopped, or the object is
  // destroyed or switched off. On an object that is switched off it does not begin.
  RoutineHandle Start(Routine routine);
  void StopRoutines();

  // Subscribes until the component is destroyed.
  template <typename... Args, typename Handler>
  void Listen(Event<Args...>& event, Handler handler) {
    _subscriptions.push_back(event.Subscribe(std::move(handler)));
  }

  // ---- Hooks ----
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnStarted() {}
  virtual void OnEarly() {}
  virtual void OnInput() {}  // touches: the interface takes them before gestures do
  virtual void OnFixedStep() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}

  // Told to active components only.
  virtual void OnFocus(bool /*focused*/) {}
  virtual void OnPause(bool /*paused*/) {}
  virtual void OnLowMemory() {}
  virtual void OnQuit() {}

  // Lower numbers come first in each phase of a frame; equal ones in the order of creation. A subclass that must not
  // stand at 0 hides this constant with its own.
  static constexpr int kFrameOrder = 0;

 private:
  friend class SceneObject;
  friend class SceneTree;
  friend class Routines;

  SceneObject* _object = nullptr;
  uint64_t _number = 0;  // rises with each component made
  int _frameOrder = 0;
  uint8_t _frameHooks = 0;  // one bit for each FramePhase whose hook the kind overrides
  bool _isEnabled = true;
  bool _isCreated = false;  // OnCreated ran to its end
  bool _hasFailed = false;  // OnCreated threw
  bool _isRemoved = false;
  bool _isRunning = false;  // OnEnabled was told last, not OnDisabled
  bool _isStarted = false;
  std::vector<std::shared_ptr<RoutineHandle::State>> _routines;
  std::vector<Subscription> _subscriptions;
};

// The FramePhases whose hook T or one of its bases overrides, as bits.
template <typename T>
constexpr uint8_t FrameHooksOf() {
  using Inherited = void (Component::*)();  // the type of a hook that nobody overrides
  return (!std::is_same_v<decltype(&T::OnEarly), Inherited> << int(FramePhase::Early)) |
         (!std::is_same_v<decltype(&T::OnInput), Inherited> << int(FramePhase::Input)) |
         (!std::is_same_v<decltype(&T::OnFixedStep), Inherited> << int(FramePhase::FixedStep)) |
         (!std::is_same_v<decltype(&T::OnFrame), Inherited> << int(FramePhase::Frame)) |
         (!std::is_same_v<decltype(&T::OnLateFrame), Inherited> << int(FramePhase::LateFrame));
}
