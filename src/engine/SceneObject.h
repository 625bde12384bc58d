// A thing in the scene: a name, a place below its parent, children in order, and components that give it a life.
//
//   SceneObject& lamp = SceneObject::Create("Lamp", &room);
//   lamp.SetLocalPosition({0, 2, 0});
//   lamp.Add<Light>(Color{255, 240, 200});
//   Handle<Light> light = lamp.Find<Light>();   // reads as none once the lamp is destroyed
//
// Objects belong to the scene; nobody deletes them. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Handle.h"
#include "engine/Maths.h"

class SceneObject final : public Tracked {
 public:
  // A new object at its parent's origin, or in the scene itself. Active.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }

  // ---- The tree ----
  SceneObject* Parent() const { return _parent; }
  const std::vector<SceneObject*>& Children() const { return _children; }

  // Moves below another parent (none: into the scene itself), keeping the place in the world or the one to the parent.
  void AttachInPlace(SceneObject* parent);
  void Attach(SceneObject* parent);

  // The first object below this one with that name, depth first; inactive ones too. None when there is none.
  SceneObject* FindBelow(std::string_view name) const;
  // A child by its path, such as "Body/Head/Eye".
  SceneObject* FindPath(std::string_view path) const;

  // ---- The place ----
  Vector3 LocalPosition() const { return _localPosition; }
  Quaternion LocalRotation() const { return _localRotation; }
  Vector3 LocalScale() const { return _localScale; }
  void SetLocalPosition(Vector3 position);
  void SetLocalRotation(Quaternion rotation);
  void SetLocalScale(Vector3 scale);

  Vector3 Position() const;
  Quaternion Rotation() const;
  void SetPosition(Vector3 position);
  void SetRotation(Quaternion rotation);
  const Matrix4& LocalToWorld() const;

  // ---- On and off ----
  // What counts is the own switch and those of all parents.
  bool IsActive() const { return _activeInScene; }
  bool IsSwitchedOn() const { return _switchedOn; }
  void SetActive(bool active);

  // ---- Components ----
  // Makes a component on this object. OnCreated and, on an active object, OnEnabled run inside this call; OnStarted
  // never does.
  template <typename T, typename... Args>
  T& Add(Args&&... args);

  // The first component of the type on this object, on it or below it, on it or above it; inactive ones too.
  template <typename T>
  T* Find() const;
  template <typename T>
  T* FindInChildren() const;
  template <typename T>
  T* FindInParents() const;
  template <typename T>
  std::vector<T*> FindAllInChildren() const;

  // ---- The end ----
  // Destroys the object with all below it: subscriptions, routines and tweens end, OnDisabled and OnDestroyed run, and
  // every handle reads as none when this returns. The memory stays until the frame ends, so the caller runs on.
  void Destroy();
  // The same after so many seconds of frame time, also when inactive.
  void DestroyAfter(float seconds);
  bool IsDestroyed() const { return _destroyed; }

  // Keeps the object and its children when another scene is loaded in place of this one.
  void SurviveSceneChanges();

 private:
  friend class SceneTree;
  std::string _name;
  SceneObject* _parent = nullptr;
  std::vector<SceneObject*> _children;
  std::vector<std::unique_ptr<Component>> _components;
  Vector3 _localPosition{0};
  Quaternion _localRotation{1, 0, 0, 0};
  Vector3 _localScale{1};
  bool _switchedOn = true, _activeInScene = true, _destroyed = false;
};
