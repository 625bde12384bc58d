/*
 * Checks the scheduler that runs tasks on four workers and on the main thread. Tests queue tasks
 * that write words into a Diary, let them run through Frame or ThreadProcessor::Finish, and
 * compare the words. To look at queues at rest, Block occupies a worker until OpenGate lets it go
 * on. The fixture turns simulation off, so real threads are at work unless a test turns it on.
 */
#include "core/ThreadProcessor.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <future>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "core/log/SLogger.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/scene/SceneObject.h"

namespace {

using Priority = ThreadProcessor::Priority;
using TaskType = ThreadProcessor::TaskType;
using namespace std::chrono_literals;

// The values of these four serve as indexes into arrays of four in the first test, so they must
// stay below 4.
constexpr Priority kWorkers[]{Priority::High, Priority::Normal, Priority::BelowNormal, Priority::Low};

// What tasks did, in order, written from any thread.
class Diary {
 public:
  void Write(std::string entry) {
    std::lock_guard lock(_mutex);
    _entries.push_back(std::move(entry));
  }
  // Also empties the diary, so the next check sees only what came after this one.
  std::vector<std::string> Read() {
    std::lock_guard lock(_mutex);
    return std::exchange(_entries, {});
  }

 private:
  std::mutex _mutex;
  std::vector<std::string> _entries;
};

class ThreadProcessorTest : public testing::Test {
 protected:
  ThreadProcessorTest() { ThreadProcessor::SetSimulated(false); }
  ~ThreadProcessorTest() override {
    // A test may have destroyed the object already to watch the end.
    if (!_object.IsDestroyed()) _object.Destroy();
  }

  void Frame() { _scheduler.OnEarly(); }
  // A worker with its task holds its queue until the gate opens.
  void Block(Priority priority) {
    // Waits until the task has begun. From then on it counts as unfinished but no longer as
    // queued, and what is added next stays behind it.
    std::promise<void> started;
    ThreadProcessor::AddTask(
        [this, &started] {
          started.set_value();
          _gate.wait();
        },
        priority);
    started.get_future().wait();
  }
  void OpenGate() { _opened.set_value(); }
  std::function<void()> Entry(std::string entry) {
    return [this, entry] { _diary.Write(entry); };
  }

  // Members go in reverse order and only after the destructor has ended the workers, so the diary
  // and the gate outlive the tasks that use them. The object must stand before the scheduler that
  // is added to it.
  Diary _diary;
  SceneObject& _object = SceneObject::Create("Scheduler");
  ThreadProcessor& _scheduler = _object.Add<ThreadProcessor>();
  std::promise<void> _opened;
  std::shared_future<void> _gate = _opened.get_future().share();
};

}  // namespace

TEST_F(ThreadProcessorTest, EachWorkerKeepsTheOrderAndRunsOneTaskAtATime) {
  constexpr int kTasks = 200;
  // No lock is needed: each worker writes only to its own vector, and the test reads them after
  // Finish.
  std::vector<int> order[4];
  std::atomic<int> running[4]{}, overlaps = 0;
  for (int i = 0; i < kTasks; ++i) {
    for (Priority priority : kWorkers) {
      auto worker = static_cast<size_t>(priority);
      ThreadProcessor::AddTask(
          [&, worker, i] {
            // The counter is above 0 only if another task of the same worker is still running.
            if (running[worker]++ > 0) ++overlaps;
            order[worker].push_back(i);
            --running[worker];
          },
          priority);
    }
  }
  ThreadProcessor::Finish();
  EXPECT_EQ(overlaps, 0);
  for (const std::vector<int>& numbers : order) {
    ASSERT_EQ(numbers.size(), size_t{kTasks});
    EXPECT_TRUE(std::is_sorted(numbers.begin(), numbers.end()));
  }
}

TEST_F(ThreadProcessorTest, CallbacksFollowOnTheSameThread) {
  std::thread::id taskThread, callbackThread;
  ThreadProcessor::AddTask([&] { taskThread = std::this_thread::get_id(); }, Priority::Low,
                           [&] { callbackThread = std::this_thread::get_id(); });
  ThreadProcessor::Finish();
  EXPECT_EQ(taskThread, callbackThread);
  EXPECT_NE(taskThread, std::this_thread::get_id());
}

TEST_F(ThreadProcessorTest, TheMainThreadTakesNoNewTaskAfterFifteenMilliseconds) {
  ThreadProcessor::AddTask(Entry("short"), Priority::MainThread);
  // Sleeps past the limit of 15 milliseconds, so the frame completes this task with its callback
  // and leaves the third for the next one.
  ThreadProcessor::AddTask([] { std::this_thread::sleep_for(16ms); }, Priority::MainThread, Entry("long"));
  ThreadProcessor::AddTask(Entry("next frame"), Priority::MainThread);
  const auto start = std::chrono::steady_clock::now();
  Frame();
  EXPECT_GE(std::chrono::steady_clock::now() - start, 15ms);
  // A count of 2 means that "short" alone used up the time and both others still wait, so one more
  // frame is needed before the check.
  if (ThreadProcessor::QueuedTasksCount() == 2) Frame();  // on a busy machine the short one took as long
  EXPECT_EQ(_diary.Read(), std::vector<std::string>({"short", "long"}));
  Frame();
  EXPECT_EQ(_diary.Read(), std::vector<std::string>({"next frame"}));
}

TEST_F(ThreadProcessorTest, AFailingTaskEndsAloneAndIsLogged) {
  Diary errors;
  Subscription listening =
      Log::Written.Subscribe([&](Log::Kind, const std::string& message, const std::string&) { errors.Write(message); });
  SLogger::SetEnabled(true);
  // The count may include earlier tasks, so only the difference is checked. Four tasks are added
  // and two of them throw, which leaves 2: a failed task is not counted, and its callback does not
  // run.
  int finished = ThreadProcessor::FinishedTasksCount();
  for (Priority priority : {Priority::Normal, Priority::MainThread}) {
    ThreadProcessor::AddTask([] { throw IoError("no disk"); }, priority, Entry("callback"));
    ThreadProcessor::AddTask(Entry("next"), priority);
    ThreadProcessor::Finish();
  }
  SLogger::SetEnabled(false);
  EXPECT_EQ(_diary.Read(), std::vector<std::string>({"next", "next"}));
  EXPECT_EQ(ThreadProcessor::FinishedTasksCount() - finished, 2);
  std::vector<std::string> messages = errors.Read();
  ASSERT_EQ(messages.size(), 2u);
  // A result of 0 means that the message begins with this text. The messages follow the loop,
  // first the worker's and then the main thread's.
  EXPECT_EQ(messages[0].find("W>Errors: ThreadProcessor task exception: "), 0u) << messages[0];
  EXPECT_EQ(messages[1].find("W>Errors: ThreadProcessot task exception: "), 0u) << messages[1];
  EXPECT_NE(messages[0].find("no disk"), std::string::npos);
}

TEST_F(ThreadProcessorTest, ClearDropsAllButLastingTasks) {
  // Without a type, Clear drops auto-saves as well as default tasks; with TaskType::Default the
  // auto-save stays.
  struct {
    std::function<void()> clear;
    std::vector<std::string> left;
  } cases[]{{[] { ThreadProcessor::Clear(); }, {"lasting", "lasting on main"}},
            {[] { ThreadProcessor::Clear(TaskType::Default); }, {"auto-save", "lasting", "lasting on main"}}};
  for (auto& [clear, left] : cases) {
    // A promise can be fulfilled only once, so each round needs a new one, with its gate in place
    // before Block hands out tasks that wait for it.
    _opened = {};
    _gate = _opened.get_future().share();
    for (Priority priority : kWorkers) Block(priority);
    for (Priority priority : kWorkers) ThreadProcessor::AddTask(Entry("default"), priority);
    ThreadProcessor::AddTask(Entry("auto-save"), Priority::BelowNormal, nullptr, TaskType::AutoSave);
    ThreadProcessor::AddTask(Entry("lasting"), Priority::BelowNormal, nullptr, TaskType::Lasting);
    ThreadProcessor::AddTask(Entry("default on main"), Priority::MainThread);
    ThreadProcessor::AddTask(Entry("lasting on main"), Priority::MainThread, nullptr, TaskType::Lasting);
    // Four default tasks on the workers, the auto-save, the lasting one and two on the main thread
    // make 8. The four that hold the workers are already running, hence 12 unfinished.
    EXPECT_EQ(ThreadProcessor::QueuedTasksCount(), 8);
    EXPECT_EQ(ThreadProcessor::UnfinishedTasksCount(), 12);

    clear();
    EXPECT_EQ(ThreadProcessor::QueuedTasksCount(), int(left.size()));
    OpenGate();
    ThreadProcessor::Finish();
    EXPECT_EQ(_diary.Read(), left);
    EXPECT_EQ(ThreadProcessor::UnfinishedTasksCount(), 0);
  }
}

TEST_F(ThreadProcessorTest, TheEndWaitsForLastingTasksAndJoinsTheWorkers) {
  Block(Priority::Normal);
  ThreadProcessor::AddTask(Entry("dropped"), Priority::Normal);
  ThreadProcessor::AddTask(
      [this] {
        // Adds tasks while the end is under way: the default one is dropped, but the lasting one
        // still runs on the main thread before Destroy returns.
        _diary.Write("saved");
        ThreadProcessor::AddTask(Entry("dropped"), Priority::Normal);
        ThreadProcessor::AddTask(Entry("attached"), Priority::MainThread, nullptr, TaskType::Lasting);
      },
      Priority::Normal, nullptr, TaskType::Lasting);
  // Two tasks are queued behind the blocked worker. The count falls to 1 when Destroy drops the
  // default one, and only then may the gate open; any sooner, "dropped" could run before the end
  // begins. This needs a thread of its own, since Destroy waits for the lasting task.
  std::thread opener([this] {
    while (ThreadProcessor::QueuedTasksCount() > 1) std::this_thread::yield();  // until the end begins
    OpenGate();
  });
  _object.Destroy();
  opener.join();
  EXPECT_EQ(_diary.Read(), std::vector<std::string>({"saved", "attached"}));

  Diary errors;
  Subscription listening =
      Log::Written.Subscribe([&](Log::Kind, const std::string& message, const std::string&) { errors.Write(message); });
  // With no scheduler the task is logged and lost. It must not turn up in the diary when another
  // scheduler starts below.
  ThreadProcessor::AddTask(Entry("too late"), Priority::High);
  EXPECT_EQ(errors.Read(), std::vector<std::string>{"ThreadProcessor is not initialized  yet"});

  SceneObject& another = SceneObject::Create("Next scene");
  another.Add<ThreadProcessor>();
  ThreadProcessor::AddTask(Entry("next scene"), Priority::High);
  ThreadProcessor::Finish();
  EXPECT_EQ(_diary.Read(), std::vector<std::string>{"next scene"});
  // The fixture destroys only its own object, so this one has to go here.
  another.Destroy();
}

TEST_F(ThreadProcessorTest, ASecondSchedulerGoesAndTheFirstRunsOn) {
  SceneObject& second = SceneObject::Create("Second");
  // The surplus scheduler takes its whole object with it, so it must not be added to one that is
  // needed for something else.
  second.Add<ThreadProcessor>();
  EXPECT_TRUE(second.IsDestroyed());
  ThreadProcessor::AddTask(Entry("task"), Priority::Low);
  ThreadProcessor::Finish();
  EXPECT_EQ(_diary.Read().size(), 1u);
}

TEST_F(ThreadProcessorTest, SimulatedTimeRunsOneTaskAtATimeByPriority) {
  ThreadProcessor::SetSimulated(true);
  for (int i = 0; i < 2; ++i) {
    ThreadProcessor::AddTask(Entry("main"), Priority::MainThread);
    ThreadProcessor::AddTask(Entry("low"), Priority::Low);
    ThreadProcessor::AddTask(
        [&] {
          // In simulated time, too, a worker's task must get the answer it would get on a real
          // worker.
          EXPECT_FALSE(ThreadProcessor::IsMainThread());
          _diary.Write("normal");
          ThreadProcessor::AddTask(Entry("high"), Priority::High);
        },
        Priority::Normal);
  }
  // Real time passes and nothing may run, as simulated work is done only within a frame.
  std::this_thread::sleep_for(5ms);
  EXPECT_TRUE(_diary.Read().empty());
  Frame();
  // The first "normal" adds a "high", which overtakes the second "normal"; that one adds another.
  // Then come both "low" and last the main thread's tasks, though "main" was queued first.
  EXPECT_EQ(_diary.Read(),
            std::vector<std::string>({"normal", "high", "normal", "high", "low", "low", "main", "main"}));
}
