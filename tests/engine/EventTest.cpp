/*
 * Holds Event to its promises about who is told, when captured values die and what End waits for.
 * Handlers act on the event from inside a raise: they end or add subscriptions, throw, or destroy
 * the event itself. The last two tests do so across threads. Where a handler must capture a
 * Subscription, that is declared empty first and filled afterwards.
 */
#include "engine/Event.h"

#include <gmock/gmock.h>

#include <thread>
#include <vector>

using testing::ElementsAre;

TEST(Event, TellsThoseWhoWereThereWhenTheRaiseBegan) {
  Event<int> event;
  std::vector<std::string> heard;
  Subscription late, third;
  Subscription first = event.Subscribe([&](int value) {
    heard.push_back("first " + std::to_string(value));
    // Raise(1) must skip third, which ends here before its turn, and must not reach late yet. By
    // Raise(2) late is set, so it is not subscribed twice.
    third.End();
    if (!late) late = event.Subscribe([&](int) { heard.push_back("late"); });
  });
  Subscription second = event.Subscribe([&](int) { heard.push_back("second"); });
  third = event.Subscribe([&](int) { heard.push_back("third"); });
  event.Raise(1);
  event.Raise(2);
  EXPECT_THAT(heard, ElementsAre("first 1", "second", "first 2", "second", "late"));
}

TEST(Event, HandlerMayEndItselfAndWhatItCapturedGoesWhenItReturns) {
  Event<> event;
  auto life = std::make_shared<int>(0);
  const std::weak_ptr<int> watch = life;
  Subscription once;
  once = event.Subscribe([&once, life] {
    once.End();
    ++*life;  // still there
  });
  // Leaves the handler's copy as the only owner, so watch tells when the captures are destroyed.
  life = nullptr;
  event.Raise();
  EXPECT_TRUE(watch.expired());
  EXPECT_FALSE(event.HasHandlers());
}

TEST(Event, EndsBeforeItsSubscriptionsEvenDuringARaise) {
  auto event = std::make_unique<Event<>>();
  int heard = 0;
  Subscription first = event->Subscribe([&] {
    ++heard;
    // second must still hear this raise, hence 2, and both subscriptions end later without an
    // event.
    event = nullptr;
  });
  Subscription second = event->Subscribe([&] { ++heard; });
  event->Raise();
  EXPECT_EQ(heard, 2);
}

TEST(Event, ExceptionEndsTheRaiseButNotOneToAll) {
  Event<> event;
  int heard = 0;
  Subscription first = event.Subscribe([] { throw Error("Ouch"); });
  Subscription second = event.Subscribe([&] { ++heard; });
  EXPECT_THROW(event.Raise(), Error);
  EXPECT_EQ(heard, 0);
  event.RaiseToAll();
  EXPECT_EQ(heard, 1);
}

TEST(Event, EndingWaitsForTheHandlerOnAnotherThread) {
  Event<> event;
  std::atomic<bool> isInside = false, hasLeft = false;
  Subscription subscription = event.Subscribe([&] {
    isInside = true;
    // Gives an End that does not wait the time to return while hasLeft is still false.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    hasLeft = true;
  });
  std::thread raiser([&] { event.Raise(); });
  while (!isInside) std::this_thread::yield();
  subscription.End();
  EXPECT_TRUE(hasLeft);
  raiser.join();
}

// For the thread sanitizer: subscribers come and go on several threads while others raise.
TEST(Event, ManyThreadsSubscribeEndAndRaise) {
  Event<int> event;
  std::atomic<int> heard = 0;
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([&] {
      std::vector<Subscription> own;
      for (int round = 0; round < 500; ++round) {
        auto count =
            std::make_unique<std::atomic<int>>(0);  // gone right after the subscription: nobody may still touch it
        Subscription subscription = event.Subscribe([&heard, counted = count.get()](int value) {
          *counted += value;
          ++heard;
        });
        event.Raise(1);
        if (round % 10 == 0) own.push_back(event.Subscribe([&](int) { ++heard; }));
        subscription.End();
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
  // Each round's raise reaches at least the round's own handler: 4 threads times 500 rounds.
  EXPECT_GE(heard, 2000);
  EXPECT_FALSE(event.HasHandlers());
}
