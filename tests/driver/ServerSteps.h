#pragma once

#include "support/RealServer.h"

// The one that the journey has started; without it a NotPossibleError.
RealServer& TheServer();
// Whether the journey has stopped, killed or frozen it.
bool IsLinkLost();
// A NotPossibleError unless it answers.
void RequireLink();
