// Lets plants grow and farmland dry in survival games.
#pragma once

class Map;

class RandomTicksController {
 public:
  explicit RandomTicksController(Map& map) : _map(map) {}

  // How often UpdateTick is due, in game ticks.
  static constexpr int Period = 5;
  // A random tick for three chunks in ten.
  void UpdateTick();

 private:
  Map& _map;
};
