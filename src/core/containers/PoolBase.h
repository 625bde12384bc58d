// What all pools share. A pool hands out items that it keeps for later instead of making them anew:
//
//   SceneObjectPool<Enemy> pool(MakeEnemy, scene, 10, 100);  // 10 made at once, at most 100 kept
//   Enemy& enemy = pool.Get();                                // never refuses: makes one when none is free
//   pool.Put(enemy);
//
// From the end of the scene host that was there when the pool was made it keeps nothing any more, so a pool belongs to
// one scene. Not safe to use from several threads.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "core/ScriptHost.h"
#include "engine/Errors.h"
#include "engine/Event.h"

// An item's place in the list of those that are handed out. Leaves it when it goes.
struct PoolLink {
  PoolLink* before = this;
  PoolLink* after = this;

  PoolLink() = default;
  PoolLink(const PoolLink&) = delete;
  PoolLink& operator=(const PoolLink&) = delete;
  ~PoolLink() { Leave(); }

  void Leave() {
    before->after = after;
    after->before = before;
    before = after = this;
  }
  void EnterBefore(PoolLink& next) {
    Leave();
    before = next.before;
    after = &next;
    before->after = next.before = this;
  }
};

// What a pool can hold: items reset themselves in these calls.
class IPoolable : private PoolLink {
 public:
  virtual ~IPoolable() = default;
  virtual void OnGetFromPool() = 0;
  virtual void OnPutToPool() = 0;

 private:
  template <typename T>
  friend class PoolBase;
};

template <typename T>
class PoolBase {
 public:
  PoolBase(const PoolBase&) = delete;
  PoolBase& operator=(const PoolBase&) = delete;
  virtual ~PoolBase() = default;

  T& Get() {
    T* item = nullptr;
    if (Cache.empty()) {
      item = &Make();
    } else {
      item = Cache.back();
      Cache.pop_back();
    }
    item->OnGetFromPool();
    LinkOf(*item).EnterBefore(_active);
    return *item;
  }

  // Only for items that came from here and were not put back yet.
  void Put(T& item) {
    item.OnPutToPool();
    LinkOf(item).Leave();
    if (Cache.size() < _maxCapacity && !_isDisposed) {
      Cache.push_back(&item);
    } else {
      Destroy(item);
    }
  }
  void PutAll() {
    for (T* item : ActiveItems()) Put(*item);
  }

  // Those handed out, the first one first.
  std::vector<T*> ActiveItems() const {
    std::vector<T*> items;
    for (PoolLink* link = _active.after; link != &_active; link = link->after) {
      items.push_back(static_cast<T*>(static_cast<IPoolable*>(link)));
    }
    return items;
  }

  // Those kept for later.
  size_t Count() const { return Cache.size(); }
  uint32_t MaxCapacity() const { return _maxCapacity; }

 protected:
  PoolBase(uint32_t startCapacity, uint32_t maxCapacity) : _maxCapacity(maxCapacity) {
    if (maxCapacity < startCapacity) {
      throw ArgumentError("maxCapacity", "Start capacity larger than maximum capacity");
    }
    if (ScriptHost* host = ScriptHost::Instance()) {
      _hostDestroying = host->OnDestroying.Subscribe([this] { Dispose(); });
    }
  }

  // Subclasses call it at the end of their constructors.
  void FillCache(uint32_t startCapacity) {
    for (uint32_t i = 0; i < startCapacity; ++i) {
      T& item = Make();
      item.OnPutToPool();
      Cache.push_back(&item);
    }
  }

  virtual T& Make() = 0;
  virtual void Destroy(T& item) = 0;
  // The pool keeps nothing any more.
  virtual void DropCache() { Cache.clear(); }

  std::vector<T*> Cache;

 private:
  static PoolLink& LinkOf(IPoolable& item) { return item; }

  void Dispose() {
    _isDisposed = true;
    DropCache();
  }

  uint32_t _maxCapacity;
  bool _isDisposed = false;
  PoolLink _active;
  Subscription _hostDestroying;
};
