#include "entities/ai/RandomPositionGenerator.h"

#include "core/maths/Vector3i.h"
#include "engine/Random.h"
#include "entities/mobs/Mob.h"

namespace {

std::optional<Vector3> FindRandomTargetBlock(const Mob& mob, int width, int height, Vector3 direction) {
  constexpr int kTries = 10;
  std::optional<Vector3> best;
  float bestWeight = -99999;
  for (int i = 0; i < kTries; ++i) {
    const int x = Random::Int(-width, width), y = Random::Int(-height, height), z = Random::Int(-width, width);
    const Vector3 way(x, y, z);
    if (direction.x * way.x + direction.z * way.z < 0) continue;
    const Vector3 candidate = glm::floor(mob.Position()) + way;
    const float weight = mob.GetBlockPathWeight(Vector3i::Scene2MapPosition(candidate));
    if (weight <= bestWeight) continue;
    best = candidate;
    bestWeight = weight;
  }
  return best;
}

}  // namespace

std::optional<Vector3> RandomPositionGenerator::FindRandomTarget(const Mob& mob, int width, int height) {
  return FindRandomTargetBlock(mob, width, height, Vector3(0));
}

std::optional<Vector3> RandomPositionGenerator::FindRandomTargetBlockTowards(const Mob& mob, int width, int height,
                                                                             Vector3 point) {
  return FindRandomTargetBlock(mob, width, height, point - mob.Position());
}

std::optional<Vector3> RandomPositionGenerator::FindRandomTargetBlockAwayFrom(const Mob& mob, int width, int height,
                                                                              Vector3 point) {
  return FindRandomTargetBlock(mob, width, height, mob.Position() - point);
}
