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

#include "engine/Handle.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"

class SceneObject final : public Tracked {
 public:
  // A new object at its parent's origin, or in the scene itself. Active.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }

  // ---- The tree ----
  SceneObject* Parent() const { return _parent; }
  const std::vector<SceneObject*>& Children() const { return _children; }

  // Moves below another parent, last of its children (none: into the scene itself), and keeps its place in the world
  // or the one to its parent.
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
  Vector3 Scale() const;  // inexact below a turned object with an uneven scale
  void SetPosition(Vector3 position);
  void SetRotation(Quaternion rotation);
  const Matrix4& LocalToWorld() const;

  Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
  void LookAt(Vector3 point);
  // Points between the world's space and this object's.
  Vector3 ToWorld(Vector3 point) const;
  Vector3 ToLocal(Vector3 point) const;

  // ---- On and off ----
  // What counts is the own switch and those of all parents.
  bool IsActive() const { return _isActive; }
  bool IsSwitchedOn() const { return _isSwitchedOn; }
  void SetActive(bool active);

  // ---- Components ----
  // Makes a component on this object. OnCreated and, on an active object, OnEnabled run inside this call; OnStarted
  // never does. What the constructor throws goes to the caller; what OnCreated throws is logged.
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
  template <typename T>
  void FindAllInChildren(std::vector<T*>& found) const;  // adds to the list

  // ---- The end ----
  // Destroys the object with all below it: subscriptions, routines and tweens end, OnDisabled and OnDestroyed run, and
  // every handle reads as none when this returns. The memory stays until the frame ends, so the caller runs on.
  void Destroy();
  // The same after so many seconds of frame time, also when inactive.
  void DestroyAfter(float seconds);
  bool IsDestroyed() const { return _isDestroyed; }

  // Keeps the object and its children when another scene is loaded in place of this one. Moves it out of its parent.
  void SurviveSceneChanges();

 private:
  friend class SceneTree;
  explicit SceneObject(std::string name) : _name(std::move(name)) {}
  ~SceneObject();

  void AddComponent(std::unique_ptr<Component> component, uint8_t frameHooks, int frameOrder);
  void MoveTo(SceneObject* parent);
  void PlaceChanged();
  void UpdateActive();
  void UpdateActive(bool isParentActive, std::vector<Component*>& changed);
  void CollectTree(std::vector<SceneObject*>& objects);

  std::string _name;
  SceneObject* _parent = nullptr;
  std::vector<SceneObject*> _children;
  std::vector<std::unique_ptr<Component>> _components;
  Vector3 _localPosition{0};
  Quaternion _localRotation{1, 0, 0, 0};
  Vector3 _localScale{1};
  mutable Matrix4 _localToWorld{1};
  mutable bool _isPlaceKnown = false;  // _localToWorld holds; then the parents' do too
  bool _isSwitchedOn = true, _isActive = false, _isDestroyed = false, _survives = false;
};

// ---- Templates ----

template <typename T, typename... Args>
T& SceneObject::Add(Args&&... args) {
  auto component = std::make_unique<T>(std::forward<Args>(args)...);
  T& added = *component;
  AddComponent(std::move(component), FrameHooksOf<T>(), T::kFrameOrder);
  return added;
}

template <typename T>
T* SceneObject::Find() const {
  for (const auto& component : _components) {
    if (T* found = dynamic_cast<T*>(component.get())) return found;
  }
  return nullptr;
}

template <typename T>
T* SceneObject::FindInChildren() const {
  if (T* found = Find<T>()) return found;
  for (const SceneObject* child : _children) {
    if (T* found = child->FindInChildren<T>()) return found;
  }
  return nullptr;
}

template <typename T>
T* SceneObject::FindInParents() const {
  for (const SceneObject* object = this; object; object = object->_parent) {
    if (T* found = object->Find<T>()) return found;
  }
  return nullptr;
}

template <typename T>
std::vector<T*> SceneObject::FindAllInChildren() const {
  std::vector<T*> found;
  FindAllInChildren(found);
  return found;
}

template <typename T>
void SceneObject::FindAllInChildren(std::vector<T*>& found) const {
  for (const auto& component : _components) {
    if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
  }
  for (const SceneObject* child : _children) child->FindAllInChildren(found);
}
