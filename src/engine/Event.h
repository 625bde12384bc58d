// An ordered list of handlers that are told when something happened.
//
//   Event<int> Hurt;                                                    // a public member of who raises it
//   Subscription _hurt = mob.Hurt.Subscribe([this](int damage) {...});  // a member of who listens
//   Hurt.Raise(3);
//
// Components subscribe with Component::Listen instead: that ends with Destroy, not only with the memory.
//
// A raise calls the handlers that were there when it began, in the order in which they subscribed: one added
// meanwhile waits for the next raise, one removed meanwhile is skipped. An exception in a handler ends that raise and
// goes on to the caller. Raising allocates nothing.
//
// Subscribing, ending a subscription and raising are safe from any thread. Event and subscription may end in either
// order, even during a raise. Ending a subscription from another thread waits while its handler runs, so never do it
// while holding a lock that the handler takes.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <utility>

#include "engine/Errors.h"
#include "engine/EventList.h"

// Ends when it goes or when End is called. Moves, never copies.
class Subscription {
 public:
  Subscription() = default;
  Subscription(Subscription&& other) noexcept : _handler(other._handler.exchange(nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept;
  ~Subscription() { End(); }

  // From when this returns, the handler is neither running nor called again. Inside the handler itself it returns at
  // once, and the handler runs on to its end.
  void End();
  explicit operator bool() const { return _handler != nullptr; }

 private:
  template <typename... Args>
  friend class Event;
  explicit Subscription(EventHandler* handler) : _handler(handler) {}

  std::atomic<EventHandler*> _handler = nullptr;
};

template <typename... Args>
class Event {
 public:
  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  [[nodiscard]] Subscription Subscribe(std::function<void(Args...)> handler) {
    return Subscription(_handlers.Add(std::make_unique<Handler>(std::move(handler))));
  }

  void Raise(Args... args) {
    for (EventRaise raise(_handlers); EventHandler* handler = raise.Next();) {
      static_cast<Handler*>(handler)->call(args...);
    }
  }

  // The same, but an exception in a handler is reported and the others still hear.
  void RaiseToAll(Args... args) {
    for (EventRaise raise(_handlers); EventHandler* handler = raise.Next();) {
      RunGuarded([&] { static_cast<Handler*>(handler)->call(args...); });
    }
  }

  bool HasHandlers() const { return !_handlers.IsEmpty(); }

 private:
  struct Handler : EventHandler {
    explicit Handler(std::function<void(Args...)> function) : call(std::move(function)) {}
    std::function<void(Args...)> call;
  };
  EventList _handlers;
};
