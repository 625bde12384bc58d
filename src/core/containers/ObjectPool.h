// Nothing in the game uses this yet.
// A pool of plain objects, made with their default constructor. It owns them, so let it live as long as they are used.
#pragma once

#include <cstdint>

#include "core/containers/PoolBase.h"

template <typename T>
class ObjectPool final : public PoolBase<T> {
 public:
  ObjectPool(uint32_t startCapacity, uint32_t maxCapacity) : PoolBase<T>(startCapacity, maxCapacity) {
    this->FillCache(startCapacity);
  }
  ~ObjectPool() override {
    DropCache();
    for (T* item : this->ActiveItems()) delete item;
  }

 protected:
  T& Make() override { return *new T; }
  void Destroy(T& item) override { delete &item; }
  void DropCache() override {
    for (T* item : this->Cache) delete item;
    this->Cache.clear();
  }
};
