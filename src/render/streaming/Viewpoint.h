// Where the world is seen from. The land round it is loaded, and what lies ahead is shown first.
#pragma once

#include <cmath>

#include "core/maths/Vector3i.h"
#include "engine/Maths.h"
#include "world/Chunklet.h"

struct Viewpoint {
  Vector3 position{0};  // in the scene
  Quaternion rotation{1, 0, 0, 0};

  Vector3i Cell() const { return Vector3i::Scene2MapPosition(position); }
  Vector3i ChunkletPosition() const { return Chunklet::ToChunkletPosition(Cell()); }

  // The player has come into another section or looks another way: other land is to be seen.
  bool HasMovedOn(const Viewpoint& other) const {
    constexpr float kCosine = 0.96592583f;  // of half of 30 degrees
    bool hasTurned = std::abs(glm::dot(rotation, other.rotation)) < kCosine;
    return hasTurned || ChunkletPosition() != other.ChunkletPosition();
  }
};
