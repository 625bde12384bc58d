// Pictures of the scene, side by side and below each other.
#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "engine/Maths.h"

class Texture;

struct Eye {
  Vector3 place, angles;
  float width = 30;  // degrees from top to bottom

  static Eye Towards(Vector3 place, Vector3 target, float width = 30) {
    return {place, ToEuler(LookRotation(target - place)), width};
  }
};

class Sheet {
 public:
  Sheet() = default;  // for small ones, four in a row
  Sheet(int columns, int width, int height) : _columns(columns), _width(width), _height(height) {}
  explicit Sheet(const Eye& eye);  // a large one

  void Add(const Eye& eye);
  void Save(const std::filesystem::path& file) const;

 private:
  int _columns = 4;
  int _width = 480, _height = 360;  // of each
  std::vector<std::shared_ptr<Texture>> _pictures;
};
