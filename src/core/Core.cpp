#include "core/Core.h"

#include "core/settings/OptionsStorage.h"
#include "engine/platform/Device.h"

void InitCore() {
  Device::LoadId();
  OptionsStorage::IsDebugBuild.Load();  // switches the log on for what follows
  OptionsStorage::Load();
}
