/*
 * Keeps a stored flag that is true while the application is in front and false once it leaves or
 * quits in order. A flag still true at the next start means a crash, which CheckLastRun reports
 * once, lowering the view distance. Separately, it raises an event on low memory, which a
 * subscriber can have reported.
 */
#include "game/MemoryController.h"

#include <fmt/format.h>

#include <string>
#include <utility>

#include "core/log/SLogger.h"
#include "core/settings/Globals.h"
#include "core/settings/OptionsStorage.h"
#include "engine/platform/Device.h"
#include "engine/platform/Heap.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/SceneObject.h"
#include "services/reports/AnalyticsWrapper.h"

namespace {

// Multiplayer is asked first and wins, whatever IsSurvival says.
const char* GameMode() {
  if (Globals::IsMultiplayerMode) return "Multiplayer";
  return Globals::IsSurvival() ? "Survival" : "Singleplayer";
}

void ReportWarning() {
  const Device::Facts& device = Device::Get();
  const Heap heap = Heap::Measure();
  SLogger::Log(fmt::format("Memory is low. Heap: {} bytes, used: {}", heap.reserved, heap.allocated));
  AnalyticsWrapper::LogEventWithParameters("MemoryWarning",
                                           {{"GameMode", GameMode()},
                                            {"DeviceModel", device.model},
                                            {"OSversion", device.system},
                                            {"UnusedMemory", std::to_string(heap.reserved - heap.allocated)},
                                            {"AllocatedMemory", std::to_string(heap.allocated)},
                                            {"ReservedMemory", std::to_string(heap.reserved)},
                                            {"SystemMemory", std::to_string(device.memoryMegabytes)},
                                            {"MapName", Globals::WorldName}});
  // Comes after the measuring and the report, so that the numbers show the heap as it was at the
  // warning. With 500 reserved and 420 allocated, 80 are reported as unused.
  Device::ReturnFreeMemory();
}

}  // namespace

// The first call makes the object, and with it reads the flag of the last run. It must outlive
// scene changes to go on following the focus.
MemoryController& MemoryController::Instance() {
  if (!_instance) {
    SceneObject& object = SceneObject::Create("MemoryController");
    object.SurviveSceneChanges();
    _instance = &object.Add<MemoryController>();
  }
  return *_instance;
}

// ---- Crashes ----

void MemoryController::OnCreated() {
  // Read before OnFocus(true), which overwrites the flag with that of this run; in the other order
  // each start would look like one after a crash.
  _showCrashMessage = OptionsStorage::IsApplicationStarted();
  OnFocus(true);
}

void MemoryController::OnFocus(bool focused) {
  OptionsStorage::IsApplicationStarted.Set(focused);
  // Written out at once, because a process that is killed gets no later chance to do it.
  Preferences::Flush();
  if (!focused) SLogger::Log("ApplicationEnterBackground!!! False");
}

void MemoryController::CheckLastRun() {
  if (std::exchange(_showCrashMessage, false)) ApplicationCrashedLastTime();
}

void MemoryController::ApplicationCrashedLastTime() {
  const Device::Facts& device = Device::Get();
  AnalyticsWrapper::LogEventWithParameters("ApplicationCrashedLastTime",
                                           {{"DeviceModel", device.model},
                                            {"OSversion", device.system},
                                            {"SystemMemory", std::to_string(device.memoryMegabytes)}});
  const int before = OptionsStorage::ChunkletLookRadius();
  DecrementChunkletLookRadius();
  const int after = OptionsStorage::ChunkletLookRadius();
  // Raised within CheckLastRun, so whoever wants to hear it must subscribe before that call. A
  // radius of 5 gives (5, 4); one already at the minimum stays as it is, and nothing is raised.
  if (after != before) ViewDistanceReduced.Raise(before, after);
}

void MemoryController::DecrementChunkletLookRadius() {
  const int radius = OptionsStorage::ChunkletLookRadius();
  if (radius > OptionsStorage::MinChunkRadius) OptionsStorage::ChunkletLookRadius.Set(radius - 1);
}

void MemoryController::OnChangeViewDistanceClicked() {
  SLogger::Log("Change Clicked");
  ChangeViewDistanceClicked.Raise();
}

// ---- Low memory ----

Subscription MemoryController::ReportNextWarning() {
  // The flag lives in the closure, so each subscription reports its own first warning, even if an
  // earlier one has already reported.
  return MemoryWarning.Subscribe([isReported = false]() mutable {
    if (!std::exchange(isReported, true)) ReportWarning();
  });
}
