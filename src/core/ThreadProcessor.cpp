#include "core/ThreadProcessor.h"

#include <pthread.h>
#include <sys/resource.h>

#include <array>
#include <atomic>
#include <chrono>
#include <deque>
#include <exception>
#include <iterator>
#include <string>
#include <thread>
#include <utility>

#include "core/log/SLogger.h"
#include "engine/Engine.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/Mutex.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"

namespace {

using Clock = std::chrono::steady_clock;
using TaskType = ThreadProcessor::TaskType;

constexpr std::chrono::milliseconds kMainThreadTasksTimeout(15);

struct InputTask {
  std::function<void()> task, completionCallback;
  TaskType type;
};
using Queue = std::deque<InputTask>;

// Never held while a task runs or goes. Never destroyed, as the scheduler.
Mutex& mutex = *new Mutex;

struct Worker {
  const char* name;
  int niceness;  // lets work of a higher priority have the processor first
  Queue input GUARDED_BY(mutex){};
  bool isRunning GUARDED_BY(mutex) = false;
  Condition wake{};
  std::thread thread{};  // main thread
};

enum class State { Stopped, Running, Stopping };

struct Scheduler {
  State state GUARDED_BY(mutex) = State::Stopped;
  std::array<Worker, 4> workers{{{"High", 0}, {"Normal", 2}, {"BelowNormal", 6}, {"Low", 10}}};
  Queue mainThreadInput GUARDED_BY(mutex);
  Condition taskEnded;

  bool isSimulated GUARDED_BY(mutex) = false;
  Worker* turn GUARDED_BY(mutex) = nullptr;  // who may run in simulated time

  std::atomic<std::thread::id> mainThread;
  std::atomic<int> finishedTasksCount = 0;
};

// Never destroyed: threads may add tasks to the very end.
Scheduler& All() {
  static Scheduler& scheduler = *new Scheduler;
  return scheduler;
}

// NOLINTNEXTLINE(performance-unnecessary-value-param): what the task holds goes when it has run
void Run(InputTask task, const char* errorPrefix) {
  try {
    task.task();
    ++All().finishedTasksCount;
    if (task.completionCallback) task.completionCallback();
  } catch (const std::exception& error) {
    SLogger::LogError(errorPrefix + Describe(error));
  } catch (...) {
    SLogger::LogError(errorPrefix + std::string("unknown"));
  }
}

InputTask TakeFirst(Queue& queue) {
  InputTask first = std::move(queue.front());
  queue.pop_front();
  return first;
}

bool MayRunTask(const Worker& worker) REQUIRES(mutex) {
  return !worker.input.empty() && (!All().isSimulated || All().turn == &worker);
}

void Work(Worker& worker) {
#ifdef __linux__
  pthread_setname_np(pthread_self(), worker.name);
  setpriority(PRIO_PROCESS, 0, worker.niceness);  // of this thread alone
#endif
  Scheduler& all = All();
  MutexLock lock(mutex);
  while (true) {
    while (all.state != State::Stopped && !MayRunTask(worker)) worker.wake.Wait(lock);
    if (all.state == State::Stopped) return;

    worker.isRunning = true;
    InputTask task = TakeFirst(worker.input);
    lock.Unlock();
    Run(std::move(task), "ThreadProcessor task exception: ");
    lock.Lock();
    worker.isRunning = false;
    if (all.turn == &worker) all.turn = nullptr;
    all.taskEnded.NotifyAll();
  }
}

int CountQueuedTasks() REQUIRES(mutex) {
  size_t count = All().mainThreadInput.size();
  for (const Worker& worker : All().workers) count += worker.input.size();
  return static_cast<int>(count);
}

bool IsAnyWorkerBusy() REQUIRES(mutex) {
  for (const Worker& worker : All().workers) {
    if (worker.isRunning || !worker.input.empty()) return true;
  }
  return false;
}

// In simulated time: lets the most urgent worker run one task, unless one runs already.
void GiveTurn() REQUIRES(mutex) {
  for (const Worker& worker : All().workers) {
    if (worker.isRunning) return;
  }
  for (Worker& worker : All().workers) {
    if (worker.input.empty()) continue;
    All().turn = &worker;
    worker.wake.NotifyOne();
    return;
  }
}

void WaitForWorkers() {
  Scheduler& all = All();
  MutexLock lock(mutex);
  while (IsAnyWorkerBusy()) {
    if (all.isSimulated) GiveTurn();
    all.taskEnded.Wait(lock);
  }
}

// False when there is none.
bool RunMainThreadTask() {
  Scheduler& all = All();
  MutexLock lock(mutex);
  if (all.mainThreadInput.empty()) return false;
  InputTask task = TakeFirst(all.mainThreadInput);
  lock.Unlock();
  Run(std::move(task), "ThreadProcessot task exception: ");
  return true;
}

void StartWorkers() {
  Scheduler& all = All();
  const MutexLock lock(mutex);
  all.mainThread = std::this_thread::get_id();
  all.state = State::Running;
  for (Worker& worker : all.workers) worker.thread = std::thread(Work, std::ref(worker));
}

void StopWorkers() {
  Scheduler& all = All();
  {
    const MutexLock lock(mutex);
    if (all.state == State::Stopped) return;
    all.state = State::Stopping;
  }
  ThreadProcessor::Clear();
  ThreadProcessor::Finish();
  {
    const MutexLock lock(mutex);
    all.state = State::Stopped;
    for (Worker& worker : all.workers) worker.wake.NotifyOne();
  }
  for (Worker& worker : all.workers) worker.thread.join();
}

// Moves what is to go into `dropped`, so that it goes outside the lock; the order of the others stays.
template <typename Condition>
void Drop(Queue& queue, Queue& dropped, Condition isDropped) {
  Queue kept;
  for (InputTask& task : queue) (isDropped(task.type) ? dropped : kept).push_back(std::move(task));
  queue = std::move(kept);
}

}  // namespace

void ThreadProcessor::AddTask(std::function<void()> task, Priority priority, std::function<void()> completionCallback,
                              TaskType type) {
  if (priority < Priority::MainThread || priority > Priority::Low) throw IndexOutOfRangeError("No such priority");
  Scheduler& all = All();
  MutexLock lock(mutex);
  if (all.state == State::Stopped) {
    lock.Unlock();
    Log::Error("ThreadProcessor is not initialized  yet");
    return;
  }
  if (all.state == State::Stopping && type != TaskType::Lasting) return;

  InputTask input{std::move(task), std::move(completionCallback), type};
  if (priority == Priority::MainThread) {
    all.mainThreadInput.push_back(std::move(input));
  } else {
    Worker& worker = all.workers[static_cast<size_t>(priority)];
    worker.input.push_back(std::move(input));
    worker.wake.NotifyOne();
  }
}

bool ThreadProcessor::IsMainThread() {
  std::thread::id mainThread = All().mainThread;
  return mainThread == std::thread::id() || mainThread == std::this_thread::get_id();
}

void ThreadProcessor::Clear() {
  Queue dropped;
  const MutexLock lock(mutex);
  auto isDropped = [](TaskType type) { return type != TaskType::Lasting; };
  Drop(All().mainThreadInput, dropped, isDropped);
  for (Worker& worker : All().workers) Drop(worker.input, dropped, isDropped);
}

void ThreadProcessor::Clear(TaskType type) {
  Queue dropped;
  const MutexLock lock(mutex);
  Drop(All().mainThreadInput, dropped, [](TaskType other) { return other != TaskType::Lasting; });
  for (Worker& worker : All().workers) Drop(worker.input, dropped, [=](TaskType other) { return other == type; });
}

bool ThreadProcessor::IsEnding() {
  const MutexLock lock(mutex);
  return All().state == State::Stopping;
}

void ThreadProcessor::Finish() {
  do {
    WaitForWorkers();
  } while (RunMainThreadTask());
}

int ThreadProcessor::QueuedTasksCount() {
  const MutexLock lock(mutex);
  return CountQueuedTasks();
}

int ThreadProcessor::UnfinishedTasksCount() {
  const MutexLock lock(mutex);
  int count = CountQueuedTasks();
  for (const Worker& worker : All().workers) count += worker.isRunning;
  return count;
}

int ThreadProcessor::FinishedTasksCount() {
  return All().finishedTasksCount;
}

void ThreadProcessor::SetSimulated(bool simulated) {
  const MutexLock lock(mutex);
  All().isSimulated = simulated;
  for (Worker& worker : All().workers) worker.wake.NotifyOne();
}

void ThreadProcessor::OnCreated() {
  {
    const MutexLock lock(mutex);
    _isCurrent = All().state == State::Stopped;
  }
  if (!_isCurrent) return Object().Destroy();
  Listen(Scenes::Leaving, [] { StopWorkers(); });
  SetSimulated(Engine::IsSimulated());
  StartWorkers();
}

void ThreadProcessor::OnEarly() {
  bool isSimulated;
  {
    const MutexLock lock(mutex);
    isSimulated = All().isSimulated;
  }
  if (isSimulated) WaitForWorkers();
  Clock::time_point start = Clock::now();
  while (RunMainThreadTask() && (isSimulated || Clock::now() - start < kMainThreadTasksTimeout)) {
  }
}

void ThreadProcessor::OnDestroyed() {
  if (_isCurrent) StopWorkers();
}
