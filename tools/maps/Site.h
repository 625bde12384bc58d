// The blocks of a premade map while it is built. Points are a recipe's: x east and z north from the middle, y up from
// even ground. What lies outside the map reads as air and is not built.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "storage/PlayerState.h"
#include "world/Map.h"

class Site {
 public:
  static constexpr int kChunks = 8, kHalf = kChunks * 8, kGround = 32;

  Site();

  int IdAt(Vector3i point) const;
  int Top(int x, int z) const;  // y of the highest block

  void Put(BlockData cell, Vector3i point);
  // What looks to a side; doors and beds get their second cell.
  void Put(uint8_t id, Vector3i point, CardinalDirections side);
  void PutSign(Vector3i point, CardinalDirections side, std::string text);
  void SetStart(Vector3i feet, float yaw, float pitch);

  // Lights it and writes the level file and the region file. What would not stand is an InvalidOperationError.
  void Save(const std::filesystem::path& folder);

 private:
  static Vector3i ToMap(Vector3i point) { return {kHalf - 1 - point.x, point.y + kGround, point.z + kHalf}; }
  void Light();
  void CheckThatAllStands();

  Map _map;
  PlayerState _player;
  std::vector<Vector3i> _attached;  // points of what needs a floor or a wall
};
