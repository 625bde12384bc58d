// The shapes of clouds: flat patches of squares, cut out of noise.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/drawing/Mesh.h"

namespace CloudGenerator {

// Size x size cells, x by x; 1 where the cloud is. The middle one always is.
std::vector<uint8_t> GenerateCloud(int size, float density);

// Cell (x, z) of the cloud is the unit square round that point.
MeshContent RenderCloud(const std::vector<uint8_t>& cloud, int size);

}  // namespace CloudGenerator
