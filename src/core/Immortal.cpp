/*
 * Instance makes the object when its handle is empty and returns the same one afterwards; OnPause
 * writes to the log before it tells the settings.
 */
#include "core/Immortal.h"

#include "core/log/SLogger.h"
#include "core/settings/OptionsStorage.h"
#include "engine/scene/SceneObject.h"

Immortal& Immortal::Instance() {
  if (!_instance) {
    SceneObject& object = SceneObject::Create("Immortal");
    object.SurviveSceneChanges();
    _instance = &object.Add<Immortal>();
  }
  return *_instance;
}

void Immortal::OnPause(bool paused) {
  SLogger::Log(paused ? "Application paused True" : "Application paused False");
  OptionsStorage::OnApplicationPause(paused);
}
