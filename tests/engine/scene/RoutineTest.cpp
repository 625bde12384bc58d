/*
 * Checks when coroutines go on and when they end, by letting them write words into a list that is
 * compared afterwards. RunFrame plays one frame by hand and puts a bar between fixed step, frame
 * and end of frame, so the place of a word tells the part in which it was written. Routines are
 * started on a component and end with its object, and the destructor of a local shows the moment
 * at which a coroutine's memory is given back.
 */
#include "engine/scene/Routine.h"

#include <gmock/gmock.h>

#include "engine/Errors.h"
#include "engine/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTree.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Heard = std::vector<std::string>;

class Host : public Component {};

// Tells when the routine's locals go.
struct Local {
  Heard* heard;
  explicit Local(Heard& list) : heard(&list) {}
  ~Local() { heard->push_back("gone"); }
};

// The name is taken by value because the coroutine outlives the expression that starts it, and a
// reference would dangle after the first wait. There is a wait after the last step too, so the
// routine ends one frame later than its last word.
Routine Count(Heard* heard, std::string name, int steps) {
  for (int i = 1; i <= steps; ++i) {
    heard->push_back(name + std::to_string(i));
    co_await NextFrame();
  }
}

class RoutineTest : public testing::Test {
 protected:
  RoutineTest() : _object(SceneObject::Create("Host")), _host(_object->Add<Host>()) {}
  // Done here and not left to the members, since locals of routines still waiting write into
  // _heard when they go.
  ~RoutineTest() override { SceneTree::DestroyAll(); }

  Heard RunFrame() {
    Time::BeginFrame(1 / 60.0);
    Routines::RunFixedStep();
    _heard.push_back("|");
    Routines::RunFrame();
    _heard.push_back("|");
    Routines::RunEndOfFrame();
    SceneTree::FreeDestroyed();
    // Hands over the list and empties it. Words written between two frames thus stand before the
    // first bar of the next one.
    return std::exchange(_heard, {});
  }

  Heard _heard;
  Handle<SceneObject> _object;
  Handle<Host> _host;
};

}  // namespace

TEST_F(RoutineTest, RunsToItsFirstWaitAtOnceAndOnInLaterFrames) {
  const RoutineHandle routine = _host->Start(Count(&_heard, "a", 2));
  EXPECT_THAT(_heard, ElementsAre("a1"));
  _heard.clear();
  EXPECT_THAT(RunFrame(), ElementsAre("|", "a2", "|"));
  EXPECT_TRUE(routine.IsRunning());
  // The routine wakes once more, finds its loop finished and ends without a word.
  EXPECT_THAT(RunFrame(), ElementsAre("|", "|"));
  EXPECT_FALSE(routine.IsRunning());
}

TEST_F(RoutineTest, EachWaitEndsInItsPartOfTheFrame) {
  struct Waits {
    static Routine All(Heard* heard) {
      co_await EndOfFrame();
      heard->push_back("drawn");
      // Asked for during the end of a frame, this means the end of the next one.
      co_await EndOfFrame();
      heard->push_back("drawn again");
      co_await NextFixedStep();
      heard->push_back("step");
      // Even a wait of zero seconds does not end in the frame in which it began: asked for in the
      // fixed step, it ends in the next frame's middle part.
      co_await Seconds(0);
      heard->push_back("later");
      // At 1/60 s a frame, 0.017 s have passed after one frame and 0.033 s after two, so the
      // second one ends the wait.
      co_await Seconds(0.03f);
      heard->push_back("two frames on");
    }
  };
  _host->Start(Waits::All(&_heard));
  EXPECT_THAT(RunFrame(), ElementsAre("|", "|", "drawn"));
  EXPECT_THAT(RunFrame(), ElementsAre("|", "|", "drawn again"));
  EXPECT_THAT(RunFrame(), ElementsAre("step", "|", "|"));
  EXPECT_THAT(RunFrame(), ElementsAre("|", "later", "|"));
  EXPECT_THAT(RunFrame(), ElementsAre("|", "|"));
  EXPECT_THAT(RunFrame(), ElementsAre("|", "two frames on", "|"));
}

TEST_F(RoutineTest, GoesOnInTheFrameInWhichTheOtherEnds) {
  struct Outer {
    static Routine Wait(Handle<Host> host, Heard* heard) {
      co_await EndOf(host->Start(Count(heard, "inner", 1)));
      heard->push_back("outer");
      co_await EndOf(RoutineHandle());  // nothing to wait for
      heard->push_back("at once");
    }
  };
  _host->Start(Outer::Wait(_host, &_heard));
  // The inner routine ends in the middle part of the frame and the outer goes on in that same
  // part. An empty handle costs it no frame either.
  EXPECT_THAT(RunFrame(), ElementsAre("inner1", "|", "outer", "at once", "|"));
}

TEST_F(RoutineTest, EndsWithItsObjectAndGivesBackItsLocals) {
  struct Forever {
    static Routine Wait(Heard* heard) {
      Local local(*heard);
      while (true) co_await NextFrame();
    }
  };
  RoutineHandle stopped = _host->Start(Forever::Wait(&_heard));
  stopped.Stop();
  EXPECT_THAT(std::exchange(_heard, {}), ElementsAre("gone"));

  _host->Start(Forever::Wait(&_heard));
  _object->SetActive(false);
  EXPECT_THAT(std::exchange(_heard, {}), ElementsAre("gone"));
  // Started on an inactive object, a routine does not even reach its first wait: "off1" is missing
  // from the next frame's list. Switching the object on again does not revive the one cut off
  // before.
  EXPECT_FALSE(_host->Start(Count(&_heard, "off", 1)).IsRunning());
  _object->SetActive(true);
  EXPECT_THAT(RunFrame(), ElementsAre("|", "|"));

  _host->Start(Forever::Wait(&_heard));
  _object->Destroy();
  EXPECT_THAT(std::exchange(_heard, {}), ElementsAre("gone"));
}

TEST_F(RoutineTest, StoppedInsideItsOwnStepRunsOnToItsNextWait) {
  struct Suicide {
    static Routine Destroy(Handle<SceneObject> object, Heard* heard) {
      Local local(*heard);
      co_await NextFrame();
      // The coroutine is running at this moment, so its memory cannot be freed yet. It is cut off
      // at its next wait, hence "runs on" comes before "gone".
      object->Destroy();
      heard->push_back("runs on");
      co_await NextFrame();
      heard->push_back("never");
    }
  };
  const RoutineHandle routine = _host->Start(Suicide::Destroy(_object, &_heard));
  EXPECT_THAT(RunFrame(), ElementsAre("|", "runs on", "gone", "|"));
  EXPECT_FALSE(routine.IsRunning());
}

TEST_F(RoutineTest, ExceptionEndsThatRoutineOnly) {
  struct Failing {
    static Routine Throw() {
      co_await NextFrame();
      throw Error("Ouch");
    }
    static Routine Ask() {
      co_await NextFrame();
      // The condition answers false when first asked and throws when asked again, so the error
      // comes from a check made while the routine waits, not from its own body.
      co_await Until([asked = 0]() mutable { return asked++ ? throw Error("Ouch") : false; });
    }
  };
  const RoutineHandle first = _host->Start(Failing::Throw());
  const RoutineHandle second = _host->Start(Failing::Ask());
  // Writes a1 at once and a4 in the third frame, then waits once more, so it must still be running
  // after the loop.
  const RoutineHandle third = _host->Start(Count(&_heard, "a", 4));
  for (int i = 0; i < 3; ++i) RunFrame();
  EXPECT_FALSE(first.IsRunning());
  EXPECT_FALSE(second.IsRunning());
  EXPECT_TRUE(third.IsRunning());
}
