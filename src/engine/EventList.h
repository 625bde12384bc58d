// The part of Event that is the same for all arguments: linked handlers with rising numbers.
//
// A raise remembers the newest number it began with and stops there. The lock is held only between calls; meanwhile the
// running handler stays linked, even when its subscription ends, so the raise always finds the next one.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

struct EventHandlers;

// One subscriber of one event. Belongs to its Subscription.
struct EventHandler {
  virtual ~EventHandler() = default;

  std::shared_ptr<EventHandlers> list;  // outlives the event while anyone still needs it
  EventHandler* previous = nullptr;
  EventHandler* next = nullptr;
  uint64_t number = 0;
  int running = 0;        // calls under way, on all threads
  bool hasEnded = false;  // is called no more
  bool isOrphan = false;  // ended from inside itself: the last call to leave deletes it
};

// Takes the handler out of its list and deletes it, waiting for calls on other threads.
void EndHandler(EventHandler* handler);

class EventList {
 public:
  EventList() = default;
  ~EventList();
  EventList(const EventList&) = delete;
  EventList& operator=(const EventList&) = delete;

  EventHandler* Add(std::unique_ptr<EventHandler> handler);
  bool IsEmpty() const;

 private:
  friend class EventRaise;
  // Made by the first subscriber: most events never have one.
  std::atomic<EventHandlers*> _handlers = nullptr;
};

// One walk over the handlers. Next leaves the handler it gave before.
class EventRaise {
 public:
  explicit EventRaise(const EventList& list);
  ~EventRaise();
  EventRaise(const EventRaise&) = delete;
  EventRaise& operator=(const EventRaise&) = delete;

  EventHandler* Next();

  // How many calls of the handler this thread is inside of.
  static int OwnCalls(const EventHandler& handler);

 private:
  std::shared_ptr<EventHandlers> _list;
  EventHandler* _current = nullptr;
  uint64_t _newest = 0;
  EventRaise* _outer;  // the raise on this thread that this one runs inside of
};
