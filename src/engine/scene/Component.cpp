/*
 * Passes requests on to SceneTree and Routines, which do the work. The destructor stops the
 * routines first, because the state of each running one holds a plain pointer to its component.
 */
#include "engine/scene/Component.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTree.h"

Component::Component() = default;
Component::~Component() {
  StopRoutines();
}

bool Component::IsActive() const {
  return _isEnabled && !_hasFailed && !_isRemoved && _object && _object->IsActive();
}

void Component::SetEnabled(bool enabled) {
  _isEnabled = enabled;
  SceneTree::Refresh(*this);
}

void Component::Remove() {
  SceneTree::Remove(*this);
}

RoutineHandle Component::Start(Routine routine) {
  return Routines::Start(*this, std::move(routine));
}
void Component::StopRoutines() {
  Routines::StopAll(*this);
}
