// The scheduler of tasks: short pieces of work, run beside the game or handed back to it. There is one worker thread
// for each priority, so the tasks of one priority run one after another, in the order in which they were added.
//
//   ThreadProcessor::AddTask([=] { Compute(light); }, Priority::Low);
//   ThreadProcessor::AddTask([=] { Apply(mesh); }, Priority::MainThread);    // scene objects: main thread only
//
// Add it once to a scene: the workers live from its creation until the scene is left or the component destroyed. Main
// thread tasks run at the beginning of each frame, as many as fit into 15 ms; the rest waits for the next. An exception
// ends its task only, and is logged. No task may wait for another.
//
// AddTask and the questions are for any thread, all else is for the main thread.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/scene/Component.h"

class ThreadProcessor : public Component {
 public:
  enum class Priority : int32_t { MainThread = -1, High, Normal, BelowNormal, Low };

  enum class TaskType : int32_t {
    Default,
    AutoSave,
    Lasting,  // saves or attaches what players made: never dropped, not even at the end
  };

  // The callback runs after the task, on the same thread, unless the task threw. Without a live scheduler the task is
  // dropped, and the log says so.
  static void AddTask(std::function<void()> task, Priority priority, std::function<void()> completionCallback = nullptr,
                      TaskType type = TaskType::Default);

  // True as well while no scheduler has ever lived.
  static bool IsMainThread();

  // Drops all tasks that wait, but lasting ones. What runs, runs on.
  static void Clear();
  // Drops the workers' tasks of this type, and all of the main thread.
  static void Clear(TaskType type);

  // Whether the scene is being left, and waits for the tasks that run. A long one asks now and then, and gives up.
  static bool IsEnding();

  // Runs everything that waits to its end, the main thread's tasks too, and what these add. The only way to wait for a
  // task on the main thread: in simulated time nothing else would run it.
  static void Finish();

  static int QueuedTasksCount();
  static int UnfinishedTasksCount();  // with those that run right now
  static int FinishedTasksCount();    // since the start; failed ones don't count

  // In simulated time the workers run only at the beginning of each frame, one task at a time by priority, until none
  // is left, and the main thread's tasks have no time limit: the same steps always lead to the same world. Follows the
  // engine, unless a test wants it otherwise.
  static void SetSimulated(bool simulated);

  static constexpr int kFrameOrder = -1000;  // before the clock of the game
  void OnCreated() override;
  void OnEarly() override;
  void OnDestroyed() override;

 private:
  bool _isCurrent = false;
};
