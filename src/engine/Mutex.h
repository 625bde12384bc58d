// A mutex that knows what it guards: clang refuses code that touches it without the lock, as `./check tidy` does.
//
//   Mutex _mutex;
//   Condition _added;
//   std::vector<Letter> _letters GUARDED_BY(_mutex);
//   void Sort() REQUIRES(_mutex);
//
//   MutexLock lock(_mutex);                        // to the end of its scope
//   while (_letters.empty()) _added.Wait(lock);    // a lambda would not know of the lock
#pragma once

#include <condition_variable>
#include <mutex>

#ifdef __clang__
#define GUARDED_BY(mutex) __attribute__((guarded_by(mutex)))
#define REQUIRES(mutex) __attribute__((requires_capability(mutex)))
#define LOCK_ATTRIBUTE(name) __attribute__((name))
#else
#define GUARDED_BY(mutex)
#define REQUIRES(mutex)
#define LOCK_ATTRIBUTE(name)
#endif

class LOCK_ATTRIBUTE(capability("mutex")) Mutex {
  friend class MutexLock;
  std::mutex _mutex;
};

class LOCK_ATTRIBUTE(scoped_lockable) MutexLock {
 public:
  explicit MutexLock(Mutex& mutex) LOCK_ATTRIBUTE(acquire_capability(mutex)) : _lock(mutex._mutex) {}
  ~MutexLock() LOCK_ATTRIBUTE(release_capability()) {}

  // In the middle of its scope.
  void Unlock() LOCK_ATTRIBUTE(release_capability()) { _lock.unlock(); }
  void Lock() LOCK_ATTRIBUTE(acquire_capability()) { _lock.lock(); }

 private:
  friend class Condition;
  std::unique_lock<std::mutex> _lock;
};

class Condition {
 public:
  void Wait(MutexLock& lock) { _condition.wait(lock._lock); }
  void NotifyOne() { _condition.notify_one(); }
  void NotifyAll() { _condition.notify_all(); }

 private:
  std::condition_variable _condition;
};
