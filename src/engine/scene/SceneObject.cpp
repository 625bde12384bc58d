/*
 * Keeps a tree of objects with their places, activity and components. A change to a place only
 * marks cached world matrices as unknown, from that object down; the next read builds them again,
 * parents first. Attaching, switching and destroying first settle the flags and lists of the
 * subtree and then hand the affected components or objects to SceneTree, so that code run from
 * there meets a finished tree.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <glm/gtc/matrix_inverse.hpp>

#include "engine/Errors.h"
#include "engine/Time.h"
#include "engine/scene/SceneTree.h"

// ---- The tree ----

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
  if (parent && parent->_isDestroyed) {
    throw InvalidOperationError("No object \"" + name + "\" can be made below a destroyed one");
  }
  auto* object = new SceneObject(std::move(name));
  object->MoveTo(parent);
  object->_isActive = !parent || parent->_isActive;
  return *object;
}

// In reverse, as members of a class go.
SceneObject::~SceneObject() {
  while (!_components.empty()) _components.pop_back();
}

void SceneObject::MoveTo(SceneObject* parent) {
  _parent = parent;
  SceneTree::Siblings(parent).push_back(this);
}

void SceneObject::Attach(SceneObject* parent) {
  if (parent == _parent || _isDestroyed) return;
  // Starts at the new parent itself, so an object cannot be its own parent either. Both checks
  // come before the lists change, so a throw leaves the tree as it was.
  for (const SceneObject* object = parent; object; object = object->_parent) {
    if (object == this) throw ArgumentError("parent", "An object cannot hang below itself");
  }
  if (parent && parent->_isDestroyed) throw ArgumentError("parent", "The new parent is destroyed");

  std::erase(SceneTree::Siblings(_parent), this);
  MoveTo(parent);
  PlaceChanged();
  UpdateActive();
}

void SceneObject::AttachInPlace(SceneObject* parent) {
  if (parent == _parent) return;
  const Vector3 position = Position();
  const Quaternion rotation = Rotation();
  const Vector3 scale = Scale();
  Attach(parent);
  SetPosition(position);
  SetRotation(rotation);
  const Vector3 parentScale = _parent ? _parent->Scale() : Vector3(1);
  for (int axis = 0; axis < 3; ++axis) {
    // World scale 2 below a parent of scale 4 gives a local 0.5. An axis on which the parent's
    // scale is 0 keeps its local value, as no factor could restore it.
    if (parentScale[axis] != 0) _localScale[axis] = scale[axis] / parentScale[axis];
  }
  PlaceChanged();
}

SceneObject* SceneObject::FindBelow(std::string_view name) const {
  for (SceneObject* child : _children) {
    if (child->_name == name) return child;
    if (SceneObject* found = child->FindBelow(name)) return found;
  }
  return nullptr;
}

SceneObject* SceneObject::FindPath(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  for (SceneObject* child : _children) {
    if (child->_name != name) continue;
    // Only the first child of that name is followed: if two are called "Body" and just the second
    // has a "Head", "Body/Head" finds none.
    return slash == path.npos ? child : child->FindPath(path.substr(slash + 1));
  }
  return nullptr;
}

void SceneObject::CollectTree(std::vector<SceneObject*>& objects) {
  objects.push_back(this);
  for (SceneObject* child : _children) child->CollectTree(objects);
}

// ---- The place ----

void SceneObject::SetLocalPosition(Vector3 position) {
  _localPosition = position;
  PlaceChanged();
}

void SceneObject::SetLocalRotation(Quaternion rotation) {
  _localRotation = rotation;
  PlaceChanged();
}

void SceneObject::SetLocalScale(Vector3 scale) {
  _localScale = scale;
  PlaceChanged();
}

// LocalToWorld makes the parent's matrix known before its own, so below an unknown one nothing is
// known and the walk can stop there.
void SceneObject::PlaceChanged() {
  if (!_isPlaceKnown) return;  // then it is not known below either
  _isPlaceKnown = false;
  for (SceneObject* child : _children) child->PlaceChanged();
}

const Matrix4& SceneObject::LocalToWorld() const {
  if (_isPlaceKnown) return _localToWorld;
  const glm::mat3 axes = glm::mat3_cast(_localRotation);
  // Scales, then turns, then moves: with scale 2, no turn and position (5, 0, 0), the point (1, 0,
  // 0) lands on (7, 0, 0).
  const Matrix4 toParent(Vector4(axes[0] * _localScale.x, 0), Vector4(axes[1] * _localScale.y, 0),
                         Vector4(axes[2] * _localScale.z, 0), Vector4(_localPosition, 1));
  _localToWorld = _parent ? _parent->LocalToWorld() * toParent : toParent;
  _isPlaceKnown = true;
  return _localToWorld;
}

Vector3 SceneObject::Position() const {
  return Vector3(LocalToWorld()[3]);
}

Quaternion SceneObject::Rotation() const {
  return _parent ? glm::normalize(_parent->Rotation() * _localRotation) : _localRotation;
}

Vector3 SceneObject::Scale() const {
  return _parent ? _parent->Scale() * _localScale : _localScale;
}

void SceneObject::SetPosition(Vector3 position) {
  SetLocalPosition(_parent ? _parent->ToLocal(position) : position);
}

void SceneObject::SetRotation(Quaternion rotation) {
  // World rotation is the parent's times the local one, so the parent's inverse goes on the left;
  // quaternion products depend on order.
  SetLocalRotation(_parent ? glm::normalize(glm::inverse(_parent->Rotation()) * rotation) : rotation);
}

void SceneObject::LookAt(Vector3 point) {
  SetRotation(LookRotation(point - Position()));
}

Vector3 SceneObject::ToWorld(Vector3 point) const {
  return Vector3(LocalToWorld() * Vector4(point, 1));
}

Vector3 SceneObject::ToLocal(Vector3 point) const {
  const Matrix4& toWorld = LocalToWorld();
  if (glm::determinant(glm::mat3(toWorld)) == 0) return Vector3(0);  // scaled to nothing: all points are one
  return Vector3(glm::affineInverse(toWorld) * Vector4(point, 1));
}

// ---- On and off ----

void SceneObject::SetActive(bool active) {
  if (_isSwitchedOn == active || _isDestroyed) return;
  _isSwitchedOn = active;
  UpdateActive();
}

// The switches of the whole tree are set before the first component hears of it.
void SceneObject::UpdateActive() {
  std::vector<Component*> changed;
  UpdateActive(!_parent || _parent->_isActive, changed);
  for (Component* component : changed) SceneTree::Refresh(*component);
}

void SceneObject::UpdateActive(bool isParentActive, std::vector<Component*>& changed) {
  const bool isActive = _isSwitchedOn && isParentActive;
  // Children depend on this object only through _isActive, so when that stays the same nothing
  // below can change, and the walk ends.
  if (isActive == _isActive) return;
  _isActive = isActive;
  for (const auto& component : _components) changed.push_back(component.get());
  for (SceneObject* child : _children) child->UpdateActive(isActive, changed);
}

// ---- Components ----

void SceneObject::AddComponent(std::unique_ptr<Component> added, uint8_t frameHooks, int frameOrder) {
  if (_isDestroyed) throw InvalidOperationError("\"" + _name + "\" is destroyed and takes no more components");
  static uint64_t newest = 0;
  Component& component = *added;
  component._object = this;
  component._number = ++newest;
  component._frameHooks = frameHooks;
  component._frameOrder = frameOrder;
  // In the list before OnCreated runs, so that the hook can find it. If the hook adds more
  // components and the vector grows, the reference stays good, as only the unique_ptrs move.
  _components.push_back(std::move(added));

  component._isCreated = RunGuarded([&] { component.OnCreated(); });
  component._hasFailed = !component._isCreated;
  SceneTree::Refresh(component);
}

// ---- The end ----

void SceneObject::Destroy() {
  if (_isDestroyed) return;
  std::vector<SceneObject*> tree;
  CollectTree(tree);
  // Only the top leaves its parent's list; links inside the subtree stay. Every object is marked
  // before EndLives, so from then on Create and AddComponent refuse them all.
  std::erase(SceneTree::Siblings(_parent), this);
  for (SceneObject* object : tree) {
    object->_isDestroyed = true;
    object->_isActive = false;
  }
  SceneTree::EndLives(tree);
}

void SceneObject::SurviveSceneChanges() {
  AttachInPlace(nullptr);
  _survives = true;
}

void SceneObject::DestroyAfter(float seconds) {
  SceneTree::DestroyAt(Time::Seconds() + seconds, *this);
}
