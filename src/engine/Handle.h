// A reference that knows when its object is gone: it then reads as none. Scene objects and components are referred to
// by handles wherever a reference outlives the call; nothing keeps a raw pointer across frames.
//
// Copying and comparing handles is safe on any thread; following one is for the main thread.
#pragma once

#include <memory>

// The base of what handles can refer to.
class Tracked {
 public:
  Tracked() : _life(std::make_shared<Life>()) {}
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;

 protected:
  ~Tracked() { _life->alive = false; }
  // From here on every handle reads as none, though the memory may stay a little.
  void EndLife() { _life->alive = false; }

 private:
  template <typename T>
  friend class Handle;
  struct Life {
    bool alive = true;
  };
  std::shared_ptr<Life> _life;
};

template <typename T>
class Handle {
 public:
  Handle() = default;
  Handle(std::nullptr_t) {}
  Handle(T* object) : _object(object), _life(object ? object->_life : nullptr) {}
  Handle(T& object) : Handle(&object) {}

  T* Get() const { return _life && _life->alive ? _object : nullptr; }
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }
  explicit operator bool() const { return Get() != nullptr; }
  bool operator==(const Handle& other) const { return Get() == other.Get(); }

 private:
  T* _object = nullptr;
  std::shared_ptr<Tracked::Life> _life;
};
