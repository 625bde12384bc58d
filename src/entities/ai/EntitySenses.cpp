/*
 * Answers whether a mob sees another by a ray between their eyes, and keeps each answer, yes or
 * no, until ClearSensingCache; moves in between go unnoticed.
 */
#include "entities/ai/EntitySenses.h"

#include "entities/LivingEntity.h"
#include "world/Map.h"
#include "world/RayBoxCollision.h"

namespace {

Vector3 EyeOf(const LivingEntity& entity) {
  return entity.Position() + Vector3(0, entity.EyeHeight(), 0);
}

}  // namespace

bool EntitySenses::CanSee(const LivingEntity& target) {
  for (const Answer& answer : _answers) {
    if (answer.target.Get() == &target) return answer.isSeen;
  }
  const bool isSeen = !RayBoxCollision::IsBlocked(*Map::Instance(), EyeOf(_owner), EyeOf(target));
  _answers.push_back({&target, isSeen});
  return isSeen;
}

void EntitySenses::ClearSensingCache() {
  _answers.clear();
}
