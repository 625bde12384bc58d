// A reference that knows when its object is gone: it then reads as none. Scene objects and components are referred to
// by handles wherever a reference outlives the call; nothing keeps a raw pointer across frames.
//
// Copying and comparing handles is safe on any thread; following one is for the main thread.
#pragma once

#include <atomic>
#include <cstddef>
#include <memory>
#include <type_traits>

// The base of what handles can refer to.
class Tracked {
 public:
  Tracked() : _life(std::make_shared<Life>()) {}
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;

 protected:
  ~Tracked() { EndLife(); }
  // From here on every handle reads as none, though the memory may stay a little.
  void EndLife() { _life->isAlive = false; }

 private:
  template <typename T>
  friend class Handle;
  struct Life {
    std::atomic<bool> isAlive = true;
  };
  std::shared_ptr<Life> _life;
};

template <typename T>
class Handle {
 public:
  Handle() = default;
  Handle(std::nullptr_t) {}
  Handle(T* object) : _object(object) {
    if (object) _life = static_cast<const Tracked*>(object)->_life;
  }
  Handle(T& object) : Handle(&object) {}
  // A handle of a kind is also one of its base.
  template <typename Derived, typename = std::enable_if_t<std::is_convertible_v<Derived*, T*>>>
  Handle(const Handle<Derived>& other) : _object(other._object), _life(other._life) {}

  T* Get() const { return _life && _life->isAlive ? _object : nullptr; }
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }
  explicit operator bool() const { return Get() != nullptr; }
  bool operator==(const Handle& other) const { return Get() == other.Get(); }

 private:
  template <typename Other>
  friend class Handle;
  T* _object = nullptr;
  std::shared_ptr<Tracked::Life> _life;
};
