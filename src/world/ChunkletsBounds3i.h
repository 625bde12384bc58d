// A box of chunklets, both corners included; its height stays within the world.
#pragma once

#include <vector>

#include "core/maths/Vector3i.h"

struct ChunkletsBounds3i {
  Vector3i Min, Max;

  ChunkletsBounds3i(Vector3i min, Vector3i max);
  ChunkletsBounds3i(Vector3i center, int extends);

  bool Contains(Vector3i chunklet) const;
  // Each fills the list anew: x by x, then y by y, then z by z.
  void GetVectorsIntoList(std::vector<Vector3i>& list) const;
  void Substract(const ChunkletsBounds3i& other, std::vector<Vector3i>& list) const;

  bool operator==(const ChunkletsBounds3i&) const = default;
};
