// Callbacks for the main thread: a download has ended, a picture was chosen, a purchase went through. They wait in a
// queue of their own that nobody clears, also not when a scene ends, so who posts makes sure that the receiver is still
// there.
#pragma once

#include <functional>

namespace Completions {

// Any thread.
void Post(std::function<void()> callback);

// Once a frame, on the main thread: what was posted before this call, in order. An exception ends one callback only.
void Deliver();

}  // namespace Completions
