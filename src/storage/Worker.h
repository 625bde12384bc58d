// A thread for one long piece of work on the disk, which tells the main thread how it goes.
//
//   _worker.Start([this] {
//     for (...) {
//       _worker.ThrowIfStopped();
//       ...
//     }
//     _worker.Tell([this] { Finished.Raise(); });
//   });
//
// Make it the last member of its owner, so that the work ends before anything that it uses.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <thread>

class Worker {
 public:
  // Unwinds the work. It is no std::exception, since nothing went wrong.
  struct Stopped {};

  ~Worker() { Stop(); }

  // ---- Main thread ----
  // Stops the work before it. What the new one throws is reported.
  void Start(std::function<void()> work);
  // Waits until the work has ended. What it told and has not arrived yet never arrives.
  void Stop();

  // ---- Inside the work ----
  void ThrowIfStopped() const;
  // Calls the function on the main thread, unless the worker is stopped before that.
  void Tell(std::function<void()> news) const;

 private:
  std::shared_ptr<std::atomic<bool>> _isStopped;  // news outlives the worker
  std::thread _thread;
};
