#pragma once

#include "support/RealServer.h"

// The one that the journey has started; without it a NotPossibleError.
RealServer& TheServer();
