#include "core/Core.h"

#include "core/settings/OptionsStorage.h"

void InitCore() {
  OptionsStorage::IsDebugBuild.Load();  // switches the log on for what follows
  OptionsStorage::Load();
}
