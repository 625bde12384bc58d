#include "core/ScriptHost.h"

#include "engine/Errors.h"

void ScriptHost::OnCreated() {
  if (_instance) throw InvalidOperationError("ScriptHost must be singletone");
  _instance = this;
}

void ScriptHost::OnDestroyed() {
  OnDestroying.Raise();
  _instance = nullptr;
}
