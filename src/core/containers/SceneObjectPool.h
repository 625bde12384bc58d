// A pool of components, each on a scene object of its own below one container. The scene owns them.
//
//   SceneObjectPool<Avatar> pool(MakeAvatar, container, 0, 40);      // Avatar& MakeAvatar(SceneObject& parent)
#pragma once

#include <cstdint>
#include <functional>
#include <utility>

#include "core/containers/PoolBase.h"
#include "engine/scene/SceneObject.h"

template <typename T>
class SceneObjectPool final : public PoolBase<T> {
 public:
  SceneObjectPool(std::function<T&(SceneObject&)> make, SceneObject& container, uint32_t startCapacity,
                  uint32_t maxCapacity)
      : PoolBase<T>(startCapacity, maxCapacity), _make(std::move(make)), _container(container) {
    this->FillCache(startCapacity);
  }

 protected:
  T& Make() override { return _make(_container); }
  void Destroy(T& item) override { item.Object().Destroy(); }

 private:
  std::function<T&(SceneObject&)> _make;
  SceneObject& _container;
};
