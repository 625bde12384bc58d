// What gives a scene object its life. A kind overrides only the hooks it needs; the engine calls no others.
//
//   class Bird : public Component {
//    public:
//     void OnStarted() override { Start(Sing()); }
//     void OnFrame() override { ... }
//   };
//
// In order: OnCreated (inside the call that makes the component), OnEnabled, OnStarted (once, before its first frame,
// only while active), then each frame OnEarly, OnFixedStep, OnFrame, OnLateFrame; OnDisabled, OnDestroyed (once).
// All components of a scene are created before any is started. An exception that leaves a hook is logged and the frame
// goes on; one that leaves OnCreated also keeps the component from ever starting.
#pragma once

#include "engine/Handle.h"
#include "engine/Routine.h"

class SceneObject;

class Component : public Tracked {
 public:
  virtual ~Component() = default;

  SceneObject& Object() const { return *_object; }
  // Whether it takes part in frames: neither it nor its object is switched off.
  bool IsActive() const;
  void SetEnabled(bool enabled);

  // Runs a routine up to its first wait and then on in later frames, until it ends or is stopped, or the object is
  // destroyed or switched off.
  RoutineHandle Start(Routine routine);
  void StopRoutines();

  // ---- Hooks ----
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnStarted() {}
  virtual void OnEarly() {}
  virtual void OnFixedStep() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}

  virtual void OnFocus(bool /*focused*/) {}
  virtual void OnPause(bool /*paused*/) {}
  virtual void OnLowMemory() {}
  virtual void OnQuit() {}

  // Lower numbers come first in each phase of a frame; equal ones in the order of creation. A kind that must not stand
  // at 0 hides this constant with its own.
  static constexpr int kFrameOrder = 0;

 private:
  friend class SceneObject;
  friend class SceneTree;
  SceneObject* _object = nullptr;
};
