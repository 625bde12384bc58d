// Everything that the scene offers, done from inside everything that the scene calls, in any order. The sanitizers
// watch over the memory, the test over the life of each component.

#include <gtest/gtest.h>

#include <vector>

#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTree.h"

namespace {

class Imp;

// What the mischief picks from at random. The slots begin empty and are overwritten again and
// again, so an empty handle, or one whose object is gone, is an ordinary find.
struct Playground {
  std::vector<Handle<Imp>> imps;
  std::vector<RoutineHandle> routines;
  std::vector<Subscription> subscriptions;
  std::vector<Tween> tweens;
  Event<int> rumour;
  int depth = 0;
  int created = 0, destroyed = 0;

  // Gives a reference, so that a caller can also replace what is in the slot. The list must not be
  // empty, as there would be no index to choose.
  template <typename T>
  T& Any(std::vector<T>& list) {
    return list[size_t(Random::Int(0, int(list.size())))];
  }
  void DoMischief();
};

// Global, because imps, their routines and the locals of those routines all reach for it. It has
// to be valid as long as any of them can still speak.
Playground* ground = nullptr;

class Imp : public Component {
 public:
  // Memory may go only after OnDestroyed has run to its end.
  ~Imp() override { EXPECT_TRUE(_isDestroyed); }

  void OnCreated() override {
    ++ground->created;
    Listen(ground->rumour, [this](int) { Act(); });
    Act();
  }
  void OnEnabled() override {
    EXPECT_FALSE(_isOn);
    // Each flag is set before Act, since the mischief may switch this very object off again, and
    // the nested OnDisabled expects to find it on.
    _isOn = true;
    Act();
  }
  void OnStarted() override {
    EXPECT_TRUE(_isOn && !_isStarted);
    _isStarted = true;
    Act();
  }
  void OnEarly() override { ActInFrame(); }
  void OnFrame() override { ActInFrame(); }
  void OnLateFrame() override { ActInFrame(); }
  void OnDisabled() override {
    EXPECT_TRUE(_isOn);
    _isOn = false;
    Act();
  }
  void OnDestroyed() override {
    EXPECT_FALSE(_isOn);
    Act();
    // Set only after Act, which itself expects an imp that is not destroyed. From here on a call
    // that leads to Act, such as a rumour, fails the test.
    _isDestroyed = true;
    ++ground->destroyed;
  }

  // Locals with a tongue: they speak when the routine is cut off.
  struct Gossip {
    ~Gossip() { ground->DoMischief(); }
  };
  // Takes a handle because the imp may be gone after any wait or mischief, so it is asked anew
  // before each use.
  static Routine Wander(Handle<Imp> imp) {
    const Gossip gossip;
    for (int i = 0; i < 5; ++i) {
      ground->DoMischief();
      switch (Random::Int(0, 5)) {
        case 0:
          co_await EndOfFrame();
          break;
        case 1:
          co_await Seconds(0.03f);
          break;
        case 2:
          co_await NextFixedStep();
          break;
        case 3:
          // The inner routine gets no imp and so cannot start a third. When it draws this case it
          // goes straight into its next round without waiting.
          if (imp && imp->Object().IsActive()) co_await EndOf(imp->Start(Wander(nullptr)));
          break;
        default:
          co_await NextFrame();
      }
    }
  }

 private:
  void Act() {
    EXPECT_FALSE(_isDestroyed);
    ground->DoMischief();
  }
  void ActInFrame() {
    EXPECT_TRUE(_isOn && _isStarted);
    // Acts only now and then, as every running imp comes here three times a frame.
    if (Random::Int(0, 8) == 0) Act();
  }

  bool _isOn = false, _isStarted = false, _isDestroyed = false;
};

void Playground::DoMischief() {
  // Mischief calls back into mischief. Five levels may be nested, and the sixth call returns at
  // once.
  if (depth > 4) return;
  ++depth;
  const Handle<Imp> imp = Any(imps), otherImp = Any(imps);
  SceneObject* object = imp ? &imp->Object() : nullptr;
  SceneObject* other = otherImp ? &otherImp->Object() : nullptr;
  // A destroyed object takes no new children, so the new one becomes a root instead.
  if (other && other->IsDestroyed()) other = nullptr;
  switch (Random::Int(0, 15)) {
    case 0:
    case 1:
      // Creating an imp leads to more mischief, which may create others, so the number of the
      // living is held down here.
      if (created - destroyed < 60) Any(imps) = SceneObject::Create("Imp", other).Add<Imp>();
      break;
    case 2:
      if (object) object->Destroy();
      break;
    case 3:
      if (object) object->DestroyAfter(0.02f);
      break;
    case 4:
    case 5:
      if (object) object->SetActive(!object->IsSwitchedOn());
      break;
    case 6:
      if (imp) imp->SetEnabled(Random::Sign() > 0);
      break;
    case 7:
      if (object && object->IsActive()) Any(routines) = imp->Start(Imp::Wander(imp));
      break;
    case 8:
      Any(routines).Stop();
      break;
    case 9:
      Any(subscriptions) = rumour.Subscribe([this](int) { DoMischief(); });
      break;
    case 10:
      Any(subscriptions).End();
      break;
    case 11:
      // A rumour makes every listener do mischief in turn. Only the two outermost levels may raise
      // one, or the calls would multiply beyond measure.
      if (depth < 3) rumour.Raise(1);
      break;
    case 12:
      if (object) Any(tweens) = Tweens::Run(*object, 0.1f, [this](float) { DoMischief(); });
      Any(tweens).Stop();
      break;
    case 14:
      if (imp) imp->Remove();
      break;
    case 13:
      for (SceneObject* above = other; above; above = above->Parent()) {
        // Looks through the other object and all above it for the one to be moved. The early
        // return must count depth down as well: a few missed ones would reach the limit and end
        // all mischief without a sign.
        if (above == object) return (void)--depth;  // not below itself
      }
      if (object) object->AttachInPlace(other);
      break;
  }
  --depth;
}

}  // namespace

TEST(Scene, SurvivesAnythingDoneFromInsideAnything) {
  Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
  for (uint64_t seed = 1; seed <= 40; ++seed) {
    // The seed settles the course of events, so a failure can be repeated from the number printed
    // with it.
    SCOPED_TRACE(seed);
    Random::SetSeed(seed);
    Playground playground;
    ground = &playground;
    playground.imps.resize(30);
    playground.routines.resize(30);
    playground.subscriptions.resize(15);
    playground.tweens.resize(15);
    for (int frame = 0; frame < 100; ++frame) {
      for (int i = 0; i < 4; ++i) playground.DoMischief();
      Engine::RunFrame();
    }
    // Above the limit, so DoMischief returns at once and the callbacks of the final destruction
    // create nothing new. Otherwise the two counts below could differ.
    playground.depth = 100;  // enough
    SceneTree::DestroyAll();
    EXPECT_GT(playground.created, 100);
    EXPECT_EQ(playground.created, playground.destroyed);
    // Cleared only after DestroyAll, whose callbacks and cut off routines still use it.
    ground = nullptr;
  }
  Engine::Stop();
}
