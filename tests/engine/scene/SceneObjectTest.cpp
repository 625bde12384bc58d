/*
 * Checks the life of scene objects and their components, their places, searches and the change of
 * scenes. Components called diaries write each callback into a list of the fixture, and the tests
 * compare that list after each step. RunFrame stands in for the engine's loop: new components
 * start first, then the phases run, and at the end what is due is destroyed and its memory freed.
 * Until that last step a destroyed object may still be read through a plain reference, while
 * handles to it are already empty.
 */
#include "engine/scene/SceneObject.h"

#include <gmock/gmock.h>

#include <glm/gtc/epsilon.hpp>

#include "engine/Errors.h"
#include "engine/Time.h"
#include "engine/scene/SceneTree.h"
#include "engine/scene/Scenes.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Writes down what it is told.
class Diary : public Component {
 public:
  // Keeps only a pointer to the list, which must therefore outlive the component. The name is put
  // before each entry, to tell several diaries apart.
  explicit Diary(std::vector<std::string>& entries, std::string name = "") : _entries(&entries), _name(name) {}

  void OnCreated() override { Write("created"); }
  void OnEnabled() override { Write("enabled"); }
  void OnStarted() override { Write("started"); }
  void OnFrame() override { Write("frame"); }
  void OnDisabled() override { Write("disabled"); }
  void OnDestroyed() override { Write("destroyed"); }

 protected:
  void Write(const std::string& entry) { _entries->push_back(_name + entry); }

 private:
  std::vector<std::string>* _entries;
  std::string _name;
};

class EarlyDiary : public Diary {
 public:
  using Diary::Diary;
  // Diary itself declares no number. This one goes before it, however late it is added.
  static constexpr int kFrameOrder = -1;
};

class SceneObjectTest : public testing::Test {
 protected:
  // Destroys everything while _entries still exists, since the diaries write into it as they go.
  ~SceneObjectTest() override { SceneTree::DestroyAll(); }

  void RunFrame() {
    Time::BeginFrame(1 / 60.0);
    // Comes before the phases, so a new component hears "started" and its first "frame" within the
    // same call.
    SceneTree::StartNewComponents();
    SceneTree::RunPhase(FramePhase::Early);
    SceneTree::RunPhase(FramePhase::Frame);
    SceneTree::DestroyWhatIsDue();
    SceneTree::FreeDestroyed();
  }

  // Empties the list as it hands it over. Called without using the result, it throws away what
  // does not matter to the test.
  std::vector<std::string> Entries() { return std::exchange(_entries, {}); }

  std::vector<std::string> _entries;
};

void ExpectNear(Vector3 actual, Vector3 expected) {
  EXPECT_TRUE(glm::all(glm::epsilonEqual(actual, expected, 1e-4f)))
      << actual.x << ' ' << actual.y << ' ' << actual.z << " is not " << expected.x << ' ' << expected.y << ' '
      << expected.z;
}

}  // namespace

TEST_F(SceneObjectTest, ComponentHearsOfItsLifeInOrder) {
  SceneObject& object = SceneObject::Create("Lamp");
  object.Add<Diary>(_entries);
  EXPECT_THAT(Entries(), ElementsAre("created", "enabled"));
  RunFrame();
  RunFrame();
  EXPECT_THAT(Entries(), ElementsAre("started", "frame", "frame"));
  object.SetActive(false);
  RunFrame();
  object.SetActive(true);
  RunFrame();
  // The frame while switched off leaves no entry, and there is no second "started": that comes
  // once in a component's life.
  EXPECT_THAT(Entries(), ElementsAre("disabled", "enabled", "frame"));
  object.Destroy();
  // The second call must do nothing, so "destroyed" is written only once.
  object.Destroy();
  RunFrame();
  EXPECT_THAT(Entries(), ElementsAre("disabled", "destroyed"));
}

TEST_F(SceneObjectTest, SwitchedOffBeforeItsStartItStartsWhenSwitchedOn) {
  SceneObject& parent = SceneObject::Create("Sky");
  SceneObject::Create("Sun", &parent).Add<Diary>(_entries);
  // Switching off the parent reaches the child's component too. Its start is put off, not lost,
  // and comes after the second "enabled".
  parent.SetActive(false);
  RunFrame();
  EXPECT_THAT(Entries(), ElementsAre("created", "enabled", "disabled"));
  parent.SetActive(true);
  RunFrame();
  EXPECT_THAT(Entries(), ElementsAre("enabled", "started", "frame"));
}

TEST_F(SceneObjectTest, FrameCallsFollowOrderNumbersThenCreation) {
  SceneObject& object = SceneObject::Create("All");
  object.Add<Diary>(_entries, "a ");
  Diary& b = object.Add<Diary>(_entries, "b ");
  object.Add<EarlyDiary>(_entries, "c ");
  RunFrame();
  b.SetEnabled(false);
  RunFrame();
  Entries();
  b.SetEnabled(true);  // back in its old place
  Entries();
  RunFrame();
  // The one added last goes first because of its order number of -1. The other two share a number
  // and go by creation, although b was switched on again later.
  EXPECT_THAT(Entries(), ElementsAre("c frame", "a frame", "b frame"));
}

TEST_F(SceneObjectTest, WhatFailsWhenCreatedNeverStarts) {
  struct Broken : Diary {
    using Diary::Diary;
    void OnCreated() override { throw InvalidOperationError("Duplicate Player"); }
  };
  SceneObject& object = SceneObject::Create("Player");
  // The exception does not leave Add, which still returns the component, only inactive. Enabling
  // it later does not revive it, and as its creation failed it does not hear of its end either.
  Broken& broken = object.Add<Broken>(_entries);
  EXPECT_FALSE(broken.IsActive());
  broken.SetEnabled(true);
  RunFrame();
  object.Destroy();
  EXPECT_THAT(Entries(), IsEmpty());
}

TEST_F(SceneObjectTest, DestroyedIsGoneAtOnceButItsCallerRunsOn) {
  SceneObject& parent = SceneObject::Create("Herd");
  SceneObject& sheep = SceneObject::Create("Sheep", &parent);
  Handle<Diary> diary = sheep.Add<Diary>(_entries);
  Handle<SceneObject> handle = sheep;
  // From here the handles and the parent's searches no longer find it. The reference stays usable
  // because only FreeDestroyed gives back the memory, and no frame runs in this test.
  sheep.Destroy();
  EXPECT_FALSE(diary);
  EXPECT_FALSE(handle);
  EXPECT_EQ(parent.FindBelow("Sheep"), nullptr);
  EXPECT_THAT(parent.Children(), IsEmpty());
  EXPECT_EQ(sheep.Name(), "Sheep");  // the memory stays until the frame ends
  // A destroyed object can still be read but takes on neither components nor children.
  EXPECT_THROW(sheep.Add<Diary>(_entries), InvalidOperationError);
  EXPECT_THROW(SceneObject::Create("Lamb", &sheep), InvalidOperationError);
}

TEST_F(SceneObjectTest, ComponentCanGoAlone) {
  SceneObject& object = SceneObject::Create("Button");
  Handle<Diary> diary = object.Add<Diary>(_entries);
  RunFrame();
  Entries();
  // A plain reference, taken while the handle is still good, since the handle is empty after the
  // first Remove.
  Diary& removed = *diary;
  removed.Remove();
  removed.Remove();
  EXPECT_FALSE(diary);
  EXPECT_EQ(object.Find<Diary>(), nullptr);
  EXPECT_THAT(Entries(), ElementsAre("disabled", "destroyed"));
  RunFrame();
  // The object's own end must not tell the removed component a second time.
  object.Destroy();
  EXPECT_THAT(Entries(), IsEmpty());
}

TEST_F(SceneObjectTest, DestroyAfterCountsFrameTimeAlsoWhenInactive) {
  Handle<SceneObject> object = SceneObject::Create("Puff");
  object->SetActive(false);
  // At 1/60 s a frame, two frames make 0.033 s and three make 0.05 s, so the third is the one that
  // destroys it.
  object->DestroyAfter(0.04f);
  RunFrame();
  RunFrame();
  EXPECT_TRUE(object);
  RunFrame();
  EXPECT_FALSE(object);
}

TEST_F(SceneObjectTest, KeepsItsPlaceWhenItMovesToAnotherParent) {
  SceneObject& horse = SceneObject::Create("Horse");
  horse.SetLocalPosition({10, 0, 5});
  horse.SetLocalRotation(FromEuler({0, 90, 0}));
  horse.SetLocalScale({2, 2, 2});
  SceneObject& rider = SceneObject::Create("Rider");
  rider.SetLocalPosition({1, 2, 3});

  rider.AttachInPlace(&horse);
  ExpectNear(rider.Position(), {1, 2, 3});
  // The rider is (-9, 2, -2) away from the horse. Turned back by 90 degrees that is (2, 2, -9),
  // and halved for the horse's scale it is (1, 1, -4.5).
  ExpectNear(rider.LocalPosition(), {1, 1, -4.5f});
  ExpectNear(rider.LocalScale(), {0.5f, 0.5f, 0.5f});
  horse.SetLocalPosition({0, 0, 0});
  // With the horse at the origin, only the offset in the world remains.
  ExpectNear(rider.Position(), {-9, 2, -2});

  // Unlike AttachInPlace, this keeps the local values, so the former local position becomes the
  // place in the world.
  rider.Attach(nullptr);
  ExpectNear(rider.Position(), {1, 1, -4.5f});
  // A parent cannot hang below its own child, as the tree would become a ring.
  EXPECT_THROW(horse.Attach(&SceneObject::Create("Foal", &horse)), ArgumentError);
}

TEST_F(SceneObjectTest, FindsByNamePathAndKind) {
  SceneObject& body = SceneObject::Create("Body");
  SceneObject& head = SceneObject::Create("Head", &body);
  SceneObject& eye = SceneObject::Create("Eye", &head);
  // The searches from an object also find what is switched off. FindOnly does not count it until
  // the body is active again.
  body.SetActive(false);
  Diary& diary = eye.Add<Diary>(_entries);
  EXPECT_EQ(body.FindBelow("Eye"), &eye);
  // FindBelow leaves out the object it starts from, while FindInParents further down begins with
  // it.
  EXPECT_EQ(eye.FindBelow("Eye"), nullptr);
  EXPECT_EQ(body.FindPath("Head/Eye"), &eye);
  // A path begins with a direct child, and the eye is one level deeper.
  EXPECT_EQ(body.FindPath("Eye"), nullptr);
  EXPECT_EQ(body.FindInChildren<Diary>(), &diary);
  EXPECT_EQ(body.Find<Diary>(), nullptr);
  EXPECT_EQ(eye.FindInParents<Diary>(), &diary);
  EXPECT_EQ(Scenes::FindOnly<Diary>(), nullptr);
  body.SetActive(true);
  EXPECT_EQ(Scenes::FindOnly<Diary>(), &diary);
  head.Add<Diary>(_entries);
  // With two of a kind there is no only one, and it throws instead of choosing.
  EXPECT_THROW(Scenes::FindOnly<Diary>(), InvalidOperationError);
}

TEST_F(SceneObjectTest, NewSceneBeginsWhenTheOldOneIsGone) {
  Scenes::Register("Menu", [this] { SceneObject::Create("Menu").Add<Diary>(_entries, "menu "); });
  Scenes::Register("Game", [this] { SceneObject::Create("Game").Add<Diary>(_entries, "game "); });
  Subscription leaving = Scenes::Leaving.Subscribe([this] { _entries.push_back("leaving"); });
  SceneObject& keeper = SceneObject::Create("Keeper");
  keeper.Add<Diary>(_entries, "keeper ");
  // Had the keeper gone with a scene, its "disabled" and "destroyed" would stand in the lists
  // below.
  keeper.SurviveSceneChanges();

  Scenes::Load("Menu");
  // Load only notes the wish. The change happens here, at a moment when no component is in the
  // midst of a call.
  Scenes::RunDueLoads();
  Entries();
  SceneLoad load = Scenes::LoadHeldBack("Game");
  // The load is held back, so this passes over it and the old scene goes on untouched until
  // Release.
  Scenes::RunDueLoads();
  EXPECT_THAT(Entries(), IsEmpty());
  EXPECT_EQ(Scenes::ActiveName(), "Menu");
  load.Release();
  Scenes::RunDueLoads();
  EXPECT_TRUE(load.IsDone());
  // Leaving is raised while the old scene still stands, and that scene is destroyed completely
  // before the new one is built. Nothing has "started", as no frame has run.
  EXPECT_THAT(Entries(), ElementsAre("leaving", "menu disabled", "menu destroyed", "game created", "game enabled"));
  EXPECT_EQ(Scenes::ActiveName(), "Game");
  EXPECT_THROW(Scenes::Load("Nowhere"), ArgumentError);
}
