// What a PC has in place of a phone's services. There are no real ads and no real payments, and nothing leaves the
// machine; whatever shows something says that it is a stand-in.
#pragma once

#include "services/platform/PlatformServices.h"

// May be called before the engine starts.
PlatformServices StandIns();
