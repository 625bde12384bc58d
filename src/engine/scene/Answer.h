// What somebody will say later, such as the player in a dialog. A routine awaits it; other code names a handler.
//
//   if (co_await _dialog.Show(title, question) == Result::LeftButton) Delete();
//   _dialog.Show(title, question).Then([this](Result result) { ... });
//   Recipe recipe = co_await Next(_craft.Chosen);     // whatever any event tells next
//
// When the question is dropped without an answer, the handler never runs and the routine that awaits it ends.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>

#include "engine/Event.h"

template <typename T>
class Answer {
 public:
  // Runs once, when the answer is given.
  void Then(std::function<void(const T&)> handler) { _state->handler = std::move(handler); }

  bool IsGiven() const { return _state->value.has_value(); }
  bool IsDropped() const { return _state->isDropped; }
  const T& Value() const { return *_state->value; }  // once it is given

 private:
  template <typename>
  friend class Question;
  struct State {
    std::optional<T> value;
    std::function<void(const T&)> handler;
    bool isDropped = false;
    Subscription source;
  };
  explicit Answer(std::shared_ptr<State> state) : _state(std::move(state)) {}
  std::shared_ptr<State> _state;
};

// The side that answers: one question at a time.
template <typename T>
class Question {
 public:
  Question() = default;
  Question(Question&&) noexcept = default;
  ~Question() { Drop(); }

  // Drops the one before.
  Answer<T> Ask() {
    Drop();
    _open = std::make_shared<State>();
    return Answer<T>(_open);
  }
  // Nothing happens when nobody has asked. The handler may ask again.
  void Reply(T value) {
    const std::shared_ptr<State> state = std::move(_open);
    if (!state) return;
    state->value = std::move(value);
    if (state->handler) std::exchange(state->handler, nullptr)(*state->value);
  }
  void Drop() {
    if (_open) std::exchange(_open, nullptr)->isDropped = true;
  }

  // See Next.
  template <typename... Args>
  static Answer<T> AskOf(Event<Args...>& event) {
    auto state = std::make_shared<State>();
    state->source = event.Subscribe([heard = state.get()](Args... args) {
      if (!heard->value) heard->value.emplace(args...);
    });
    return Answer<T>(std::move(state));
  }

 private:
  using State = typename Answer<T>::State;
  std::shared_ptr<State> _open;
};

// For routines: the argument of the event's next raise on the main thread; a tuple when it has none or several.
template <typename Arg>
Answer<std::decay_t<Arg>> Next(Event<Arg>& event) {
  return Question<std::decay_t<Arg>>::AskOf(event);
}
template <typename... Args>
Answer<std::tuple<std::decay_t<Args>...>> Next(Event<Args...>& event) {
  return Question<std::tuple<std::decay_t<Args>...>>::AskOf(event);
}
