#pragma once

#include <algorithm>

#include "core/settings/OptionsStorage.h"

// Whether the player has muted another one: then chat, players list and avatar hide that one's words and name.
inline bool IsEnemyMuted(int playerId) {
  const std::vector<int64_t>& muted = OptionsStorage::MutedEnemyIds();
  return std::ranges::find(muted, playerId) != muted.end();
}
