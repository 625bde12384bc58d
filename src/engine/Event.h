// An ordered list of handlers that are told when something happened.
//
//   Event<int> Hurt;                                                  // a public member of who raises it
//   Subscription _hurt = mob.Hurt.Subscribe([this](int damage) {...});  // a member of who listens
//   Hurt.Raise(3);
//
// A raise calls the handlers that were there when it began, in the order in which they subscribed: one added
// meanwhile waits for the next raise, one removed meanwhile is skipped. An exception in a handler ends that raise and
// goes on to the caller. Raising allocates nothing.
//
// Subscribing, ending a subscription and raising are safe from any thread. Event and subscription may end in either
// order, even during a raise. Ending a subscription from another thread waits while its handler runs, so never do it
// while holding a lock that the handler takes.
#pragma once

#include <functional>
#include <memory>
#include <utility>

// Ends when it goes or when End is called. Moves, never copies.
class Subscription {
 public:
  Subscription() = default;
  Subscription(Subscription&&) noexcept = default;
  Subscription& operator=(Subscription&& other) noexcept;
  ~Subscription() { End(); }

  void End();
  explicit operator bool() const { return _handler != nullptr; }

  // One subscriber of one event; belongs to Event.
  struct Handler {
    virtual ~Handler() = default;
    virtual void End() = 0;
  };
  explicit Subscription(std::shared_ptr<Handler> handler) : _handler(std::move(handler)) {}

 private:
  std::shared_ptr<Handler> _handler;
};

template <typename... Args>
class Event {
 public:
  Event();
  ~Event();
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  [[nodiscard]] Subscription Subscribe(std::function<void(Args...)> handler);
  void Raise(Args... args);

  bool HasHandlers() const;
};
