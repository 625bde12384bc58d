// A look into the pool that ChunkContent comes from.
#pragma once

#include "core/containers/PoolFill.h"

PoolFill ChunkContentPoolFill();  // any thread
