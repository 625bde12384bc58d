// What a mob sees. Each question costs a ray, so the answers are kept for one tick.
#pragma once

#include <vector>

#include "engine/Handle.h"

class LivingEntity;

class EntitySenses {
 public:
  explicit EntitySenses(const LivingEntity& owner) : _owner(owner) {}

  // Whether no block stands between their eyes.
  bool CanSee(const LivingEntity& target);
  void ClearSensingCache();

 private:
  struct Answer {
    Handle<const LivingEntity> target;
    bool isSeen;
  };

  const LivingEntity& _owner;
  std::vector<Answer> _answers;
};
