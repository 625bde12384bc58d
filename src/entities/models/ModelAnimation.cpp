#include "entities/models/ModelAnimation.h"

#include "engine/Random.h"

std::vector<std::string> ModelAnimation::GetAnimation() const {
  std::vector<std::string> names;
  if (!begin.empty()) names.push_back(begin);
  if (!repeated.empty()) names.insert(names.end(), static_cast<size_t>(Random::Int(1, most + 1)), repeated);
  if (!end.empty()) names.push_back(end);
  return names;
}
