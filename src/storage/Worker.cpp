/*
 * Runs one piece of work at a time on a thread; stopping it is cooperative, by a shared flag.
 */
#include "storage/Worker.h"

#include <utility>

#include "engine/Completions.h"
#include "engine/Errors.h"

void Worker::Start(std::function<void()> work) {
  Stop();
  // A new flag, not a reset one: news of the earlier work may still be queued and must keep seeing
  // true.
  _isStopped = std::make_shared<std::atomic<bool>>(false);
  _thread = std::thread([work = std::move(work)] {
    try {
      work();
    } catch (const Stopped&) {
    } catch (...) {
      ReportFailure();
    }
  });
}

void Worker::Stop() {
  if (!_thread.joinable()) return;
  *_isStopped = true;
  _thread.join();
}

void Worker::ThrowIfStopped() const {
  if (*_isStopped) throw Stopped();
}

void Worker::Tell(std::function<void()> news) const {
  Completions::Post([isStopped = _isStopped, news = std::move(news)] {
    if (!*isStopped) news();
  });
}
