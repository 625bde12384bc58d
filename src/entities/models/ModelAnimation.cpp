/*
 * Lists the clips of an animation in order, with a random count of the middle one.
 */
#include "entities/models/ModelAnimation.h"

#include "engine/Random.h"

ClipNames ModelAnimation::GetAnimation() const {
  ClipNames names;
  if (!begin.empty()) names.Add(begin);
  // The upper bound is left out: a most of 3 gives 1 to 3. With a most of 5 and both ends the list
  // reaches 7, all that ClipNames holds.
  for (int left = repeated.empty() ? 0 : Random::Int(1, most + 1); left > 0; --left) names.Add(repeated);
  if (!end.empty()) names.Add(end);
  return names;
}
