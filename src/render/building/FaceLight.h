// What lights a face of a section's mesh. Kept beside the mesh, it is all that is needed to give it new colours.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/maths/Directions.h"
#include "core/maths/Vector3i.h"

struct FaceLight {
  uint8_t x, y, z;  // of the cell in the map, counted from the one before the section's corner
  uint8_t share;    // how much of its light is seen, of 255

  // Most on what looks up, least on what looks down or along x.
  static FaceLight Of(Vector3i cell, CubeFace side) {
    constexpr uint8_t kShares[] = {230, 230, 205, 205, 255, 205};
    return {static_cast<uint8_t>(cell.x), static_cast<uint8_t>(cell.y), static_cast<uint8_t>(cell.z),
            kShares[static_cast<size_t>(side)]};
  }
};
using FaceLights = std::shared_ptr<const std::vector<FaceLight>>;
