// Ads, analytics, sign-in and problem reports as a whole. StartApplication starts them, after the engine and the core.
#pragma once

#include "services/platform/PlatformServices.h"

// Begins anew with these services of a phone; all must be there. From now on the log is kept for problem reports, and
// an uncaught exception sends one. No ad is loaded and no event is counted until the menu starts their sessions.
void StartServices(PlatformServices platform);
