// Large objects that any thread takes and gives back, with the memory that they have grown. It must never end: threads
// may still give something back while the program does.
//
//   static auto& pool = *new SharedPool<MeshData>(32);    // the most that are kept
//   std::unique_ptr<MeshData> data = pool.Take();         // as it was given back, or new
//   pool.Give(std::move(data));
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "core/containers/PoolFill.h"
#include "engine/Mutex.h"

template <typename T>
class SharedPool {
 public:
  explicit SharedPool(size_t mostFree) : _mostFree(mostFree) {}

  std::unique_ptr<T> Take() {
    {
      const MutexLock lock(_mutex);
      if (!_free.empty()) {
        std::unique_ptr<T> item = std::move(_free.back());
        _free.pop_back();
        return item;
      }
    }
    return std::make_unique<T>();
  }

  void Give(std::unique_ptr<T> item) {
    const MutexLock lock(_mutex);
    if (_free.size() < _mostFree) _free.push_back(std::move(item));
  }

  PoolFill Fill() {
    const MutexLock lock(_mutex);
    return {_free.size(), _mostFree};
  }

 private:
  const size_t _mostFree;
  Mutex _mutex;
  std::vector<std::unique_ptr<T>> _free GUARDED_BY(_mutex);
};
