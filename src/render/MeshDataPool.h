// A look into the pool that MeshData comes from.
#pragma once

#include "core/containers/PoolFill.h"

PoolFill MeshDataPoolFill();  // any thread
