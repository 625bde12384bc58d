/*
 * Checks the engine's frame loop with simulated time and without graphics. The tests cover the
 * order in which a frame serves components, routines, tweens and posted news, that one component's
 * exception does not end the frame for another, and that a steady scene allocates nothing. The
 * fixture starts the engine before each test and stops it afterwards. For the order, Clerk and its
 * helper write a word into the fixture's list at each call, and the test compares the list.
 */
#include "engine/Engine.h"

#include <gmock/gmock.h>

#include "engine/Completions.h"
#include "engine/Errors.h"
#include "engine/Time.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Tween.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "support/Allocations.h"

using testing::ElementsAre;

namespace {

using Entries = std::vector<std::string>;

class EngineTest : public testing::Test {
 protected:
  EngineTest() { Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true}); }
  // Also runs after a test that has stopped the engine itself, so Stop must bear a second call.
  ~EngineTest() override { Engine::Stop(); }

  // Components hold references to this list. It is destroyed only after the destructor's body has
  // stopped the engine, so OnQuit can still write to it.
  Entries _entries;
};

class Clerk : public Component {
 public:
  explicit Clerk(Entries& entries) : _entries(entries) {}

  void OnStarted() override {
    _entries.push_back("started");
    Start(Wait(_entries));
    Tweens::Run(Object(), 1, [this](float) { _entries.push_back("tween"); });
  }
  void OnEarly() override {
    _entries.push_back("early");
    // exchange answers the old value and leaves true, so only the first call makes a helper. As it
    // appears in mid-frame, the test sees that a new component is started before the fixed step of
    // that same frame.
    if (!std::exchange(_hasHelper, true)) SceneObject::Create("Helper").Add<Helper>(_entries);
  }
  void OnInput() override { _entries.push_back("input"); }
  void OnFixedStep() override { _entries.push_back("fixed step"); }
  void OnFrame() override { _entries.push_back("frame"); }
  void OnLateFrame() override { _entries.push_back("late frame"); }

  void OnPause(bool paused) override { _entries.push_back(paused ? "paused" : "back"); }
  void OnQuit() override { _entries.push_back("quit"); }

 private:
  struct Helper : Component {
    explicit Helper(Entries& list) : entries(list) {}
    void OnStarted() override { entries.push_back("helper started"); }
    void OnFixedStep() override { entries.push_back("helper's step"); }
    Entries& entries;
  };

  // A coroutine keeps a reference parameter as a reference, so the list has to outlive the
  // routine. Its three waits end in three different frames: at the end of the first, in the fixed
  // step of the second, and after OnFrame in the third.
  static Routine Wait(Entries& entries) {
    co_await EndOfFrame();
    entries.push_back("end of frame");
    co_await NextFixedStep();
    entries.push_back("routine's step");
    co_await NextFrame();
    entries.push_back("routine");
  }

  Entries& _entries;
  bool _hasHelper = false;
};

}  // namespace

TEST_F(EngineTest, FrameRunsInItsOrder) {
  Scenes::Register("Office", [&] { SceneObject::Create("Clerk").Add<Clerk>(_entries); });
  Scenes::Load("Office");
  // Posted after the scene was loaded, and yet expected before its components start.
  Completions::Post([&] { _entries.push_back("news"); });
  Engine::RunFrame();
  // exchange also empties the list, so the next frames are compared on their own.
  EXPECT_THAT(std::exchange(_entries, {}),
              ElementsAre("news", "started", "early", "input", "helper started", "fixed step", "helper's step", "frame",
                          "tween", "late frame", "end of frame"));
  // Two frames, since the routine's last wait ends only in the second of them.
  Engine::RunFrame();
  Engine::RunFrame();
  EXPECT_THAT(
      std::exchange(_entries, {}),
      ElementsAre("early", "input", "fixed step", "helper's step", "routine's step", "frame", "tween", "late frame",
                  "early", "input", "fixed step", "helper's step", "frame", "routine", "tween", "late frame"));
  EXPECT_FLOAT_EQ(Time::FrameSeconds(), 1 / 60.0f);
  Input::PauseChanged.Raise(true);
  Engine::Stop();
  EXPECT_THAT(_entries, ElementsAre("paused", "quit"));
}

TEST_F(EngineTest, FrameGoesOnAfterAnException) {
  struct Broken : Component {
    void OnFrame() override { throw Error("Ouch"); }
  };
  SceneObject::Create("Broken").Add<Broken>();
  // The frame must still reach this one although the other throws in the same phase.
  SceneObject::Create("Clerk").Add<Clerk>(_entries);
  Engine::RunFrame();
  EXPECT_THAT(_entries, testing::Contains("frame"));
}

TEST_F(EngineTest, SteadyFrameAllocatesNothing) {
  struct Busy : Component {
    void OnStarted() override {
      Start(Blink(Object()));
      Listen(Beat, [this] { ++beats; });
    }
    void OnEarly() override { Beat.Raise(); }
    // x goes round from 0 to 6, so the object moves in every frame and the position read in
    // OnLateFrame is a new one.
    void OnFrame() override { Object().SetLocalPosition({float(Time::FrameCount() % 7), 0, 0}); }
    void OnLateFrame() override { reach += Object().Position().x; }
    // The handle is tested on each round, so the loop can end once the object is gone.
    static Routine Blink(Handle<SceneObject> object) {
      while (object) {
        co_await NextFrame();
        object->SetLocalScale(Vector3(2));
        co_await Seconds(0.05f);
      }
    }
    Event<> Beat;
    int beats = 0;
    float reach = 0;
  };
  static const ClipSet clips =
      ClipSet::FromText("clip Nod 0.5 loop\n . turn 0: 0 0 0 0.2: 30 0 0 0.5: 0 0 0\n call Nodded at 0.2");
  for (int i = 0; i < 100; ++i) {
    SceneObject& object = SceneObject::Create("Busy");
    object.Add<Busy>();
    object.Add<ClipPlayer>(clips).Play("Nod");
    Tweens::Turn(SceneObject::Create("Needle", &object), FromEuler({0, 90, 0}), 100);
  }
  // 40 frames of 1/60 second are about 0.67 seconds, longer than the routine's wait of 0.05 and
  // the clip of 0.5. What is allocated at the start or on a first round is thus done before the
  // counting begins.
  for (int i = 0; i < 40; ++i) Engine::RunFrame();
  EXPECT_EQ(CountAllocations([] {
              for (int i = 0; i < 40; ++i) Engine::RunFrame();
            }),
            0);
}
