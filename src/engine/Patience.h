// How long the game waits, by the machine's clock, for a server or the disk. Each such limit passes through Stretch.
// For players it stays as it is. Tests stretch it, since on their machine any process may stand still for seconds,
// which is not to look like a dead link. Any thread.
#pragma once

#include <atomic>

namespace Patience {

inline std::atomic<int> Factor = 1;

// A duration, or a number in any unit.
template <typename Limit>
Limit Stretch(Limit limit) {
  return limit * Factor.load();
}

}  // namespace Patience
