/*
 * Keeps the handlers of an event in a linked list and lets several threads walk, extend and
 * shorten it at once. Add links a handler at the end, EventRaise steps from one to the next, and
 * EndHandler removes one after its calls on other threads have left. The lock is free while a
 * handler runs; its count of running calls keeps it linked meanwhile.
 */
#include "engine/Event.h"

#include <condition_variable>
#include <mutex>

struct EventHandlers {
  std::mutex mutex;  // guards all below and the links of the handlers
  std::condition_variable handlerLeft;
  EventHandler* first = nullptr;
  EventHandler* last = nullptr;
  uint64_t newest = 0;
  std::atomic<int> count = 0;
  // Points to its own object, which therefore lives until the event drops this share and the last
  // handler or raise lets go.
  std::shared_ptr<EventHandlers> ofEvent;  // the event's own share, dropped with the event

  void Link(EventHandler* handler) {
    handler->number = ++newest;
    handler->previous = last;
    (last ? last->next : first) = handler;
    last = handler;
    ++count;
  }

  void Unlink(EventHandler* handler) {
    (handler->previous ? handler->previous->next : first) = handler->next;
    (handler->next ? handler->next->previous : last) = handler->previous;
    --count;
  }
};

// ---- Subscription ----

Subscription& Subscription::operator=(Subscription&& other) noexcept {
  if (this != &other) {
    End();
    _handler = other._handler.exchange(nullptr);
  }
  return *this;
}

void Subscription::End() {
  if (EventHandler* handler = _handler.exchange(nullptr)) EndHandler(handler);
}

void EndHandler(EventHandler* handler) {
  const std::shared_ptr<EventHandlers> list = handler->list;
  const int ownCalls = EventRaise::OwnCalls(*handler);
  std::unique_lock lock(list->mutex);
  handler->hasEnded = true;
  // Calls on this thread cannot end while it waits, so they are left out: with one call here and
  // one elsewhere, running is 2 and the wait ends at 1.
  list->handlerLeft.wait(lock, [&] { return handler->running == ownCalls; });
  if (ownCalls > 0) {
    handler->isOrphan = true;
    return;
  }
  list->Unlink(handler);
  lock.unlock();
  delete handler;  // without the lock: what it captured may end other subscriptions
}

// ---- EventList ----

EventList::~EventList() {
  // The share moves to a temporary first, so the member is already empty if this frees the object
  // that contains it.
  if (EventHandlers* handlers = _handlers) std::shared_ptr<EventHandlers>().swap(handlers->ofEvent);
}

EventHandler* EventList::Add(std::unique_ptr<EventHandler> handler) {
  if (!_handlers) {
    auto made = std::make_shared<EventHandlers>();
    made->ofEvent = made;
    EventHandlers* none = nullptr;
    // Emptying the loser's own share breaks its circle, so it is freed.
    if (!_handlers.compare_exchange_strong(none, made.get())) made->ofEvent = nullptr;  // another thread was first
  }
  EventHandlers& handlers = *_handlers;
  handler->list = handlers.ofEvent;
  const std::lock_guard lock(handlers.mutex);
  handlers.Link(handler.get());
  return handler.release();
}

bool EventList::IsEmpty() const {
  const EventHandlers* handlers = _handlers;
  return !handlers || handlers->count == 0;
}

// ---- EventRaise ----

static thread_local EventRaise* innermostRaise = nullptr;

EventRaise::EventRaise(const EventList& list) : _outer(innermostRaise) {
  innermostRaise = this;
  if (list.IsEmpty()) return;
  _list = list._handlers.load()->ofEvent;
  const std::lock_guard lock(_list->mutex);
  _newest = _list->newest;
}

EventRaise::~EventRaise() {
  // Numbers begin at 1, so with 0 the call of Next below leaves the current handler and enters no
  // other.
  _newest = 0;  // an exception ended the raise
  if (_current) Next();
  innermostRaise = _outer;
}

EventHandler* EventRaise::Next() {
  if (!_list) return nullptr;
  // Declared before the lock, so the handler is deleted after the lock is released.
  std::unique_ptr<EventHandler> orphan;
  const std::lock_guard lock(_list->mutex);

  EventHandler* next = _list->first;
  if (_current) {
    next = _current->next;
    --_current->running;
    if (_current->isOrphan && _current->running == 0) {
      _list->Unlink(_current);
      orphan.reset(_current);
    } else if (_current->hasEnded) {
      _list->handlerLeft.notify_all();
    }
  }
  while (next && next->hasEnded) next = next->next;
  // Numbers rise along the list: if the raise began at 3, a handler added since has 4 and ends the
  // walk.
  _current = next && next->number <= _newest ? next : nullptr;
  if (_current) ++_current->running;
  return _current;
}

int EventRaise::OwnCalls(const EventHandler& handler) {
  int calls = 0;
  // Raises nest when a handler raises again, so the same handler can count more than once.
  for (const EventRaise* raise = innermostRaise; raise; raise = raise->_outer) calls += raise->_current == &handler;
  return calls;
}
