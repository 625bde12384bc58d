/*
 * Holds the roots, the frame lists and the objects waiting to be freed, and moves components
 * between these lists as they start, pause and end. Refresh compares what a component should do
 * with `_isRunning` and enters it for its start or for the phases it has hooks in. A start puts it
 * into the phase lists, which RunPhase walks. Ending a life only runs the hooks and queues the
 * memory, so pointers stay valid until FreeDestroyed. That call clears raw pointers out of the
 * lists before it deletes, and must not come from inside a phase, whose list it changes.
 */
#include "engine/scene/SceneTree.h"

#include <algorithm>

#include "engine/Time.h"
#include "engine/interface/InterfaceTree.h"

namespace {

// Length of the hook table in RunPhase and number of bits read from `_frameHooks`. FramePhase
// values serve as indexes, so they must stay below it.
constexpr int kPhases = 5;

// The components whose hook one phase calls, in their order. Whoever joins during the phase waits for the next frame;
// whoever leaves is skipped.
class PhaseList {
 public:
  // Leaves `_entries` alone, because ForEach may be walking it. A component switched off and on
  // again may wait here twice; Settle keeps one of them.
  void Add(Component& component, int order, uint64_t number) { _joining.push_back({order, number, &component}); }

  void Remove(int order, uint64_t number) {
    const auto entry = std::lower_bound(_entries.begin(), _entries.end(), Entry{order, number});
    if (entry == _entries.end() || !(*entry == Entry{order, number})) return;  // was about to join: Settle drops it
    // Emptied, not erased: erasing would shift the entries under a running ForEach.
    entry->component = nullptr;
    _hasGaps = true;
  }

  template <typename IsIn>
  void Settle(IsIn isIn) {
    // Gaps go first, so that a component that left and came back does not meet its own old entry
    // in the merge.
    if (_hasGaps) std::erase_if(_entries, [](const Entry& entry) { return !entry.component; });
    _hasGaps = false;
    if (_joining.empty()) return;
    std::erase_if(_joining, [&](const Entry& entry) { return !isIn(*entry.component); });
    std::sort(_joining.begin(), _joining.end());
    _joining.erase(std::unique(_joining.begin(), _joining.end()), _joining.end());
    // Both halves are sorted by now, so a merge is enough: (0,1) (0,4) (5,2) with (0,3) joining
    // gives (0,1) (0,3) (0,4) (5,2).
    const auto middle = _entries.insert(_entries.end(), _joining.begin(), _joining.end());
    std::inplace_merge(_entries.begin(), middle, _entries.end());
    _joining.clear();
  }

  template <typename Call>
  void ForEach(Call call) {
    for (const Entry& entry : _entries) {
      if (entry.component) call(*entry.component);
    }
  }

 private:
  // The component takes no part in comparisons, so an emptied entry keeps its place and the binary
  // search in Remove still works. Within one order, the number decides.
  struct Entry {
    int order = 0;
    uint64_t number = 0;
    Component* component = nullptr;
    bool operator==(const Entry& other) const { return order == other.order && number == other.number; }
    bool operator<(const Entry& other) const {
      return order != other.order ? order < other.order : number < other.number;
    }
  };
  std::vector<Entry> _entries, _joining;
  bool _hasGaps = false;
};

struct DelayedEnd {
  double seconds;
  Handle<SceneObject> object;
};

struct Scene {
  std::vector<SceneObject*> roots;
  PhaseList phases[kPhases];
  std::vector<Component*> newComponents;  // running, but not started yet
  std::vector<DelayedEnd> delayedEnds;
  // Their memory goes at the end of the frame.
  std::vector<SceneObject*> destroyed;
  std::vector<std::unique_ptr<Component>> removed;
};

// Lives as long as the process: static objects may still refer to objects while they go.
Scene& TheScene() {
  static auto& scene = *new Scene;
  return scene;
}

}  // namespace

const std::vector<SceneObject*>& SceneTree::Roots() {
  return TheScene().roots;
}

// The list that the parent's children stand in; null stands for the top level.
std::vector<SceneObject*>& SceneTree::Siblings(SceneObject* parent) {
  return parent ? parent->_children : TheScene().roots;
}

// ---- Components come and go ----

void SceneTree::Refresh(Component& component) {
  // Comes before the early return, so routines stop even for a component that was not running. A
  // component that pauses while its object stays active keeps them.
  if (!component.Object().IsActive()) component.StopRoutines();
  const bool runs = component._isCreated && component.IsActive();
  if (runs == component._isRunning) return;
  // Set before the hook runs, so that a Refresh from inside OnEnabled or OnDisabled compares with
  // the new state.
  component._isRunning = runs;

  Scene& scene = TheScene();
  if (runs && !component._isStarted) scene.newComponents.push_back(&component);
  // Before its start a component is in no phase list; StartNewComponents enters it. Bit n of
  // `_frameHooks` stands for phase n: 0b01001 means OnEarly and OnFrame.
  if (component._isStarted) {
    for (int phase = 0; phase < kPhases; ++phase) {
      if (!(component._frameHooks >> phase & 1)) continue;
      if (runs) {
        scene.phases[phase].Add(component, component._frameOrder, component._number);
      } else {
        scene.phases[phase].Remove(component._frameOrder, component._number);
      }
    }
  }
  RunGuarded([&] { runs ? component.OnEnabled() : component.OnDisabled(); });
}

// Also starts those that a start creates.
void SceneTree::StartNewComponents() {
  Scene& scene = TheScene();
  // By index, since a start may append and so move the vector's storage. Entries that paused again
  // or stand here twice are skipped; a paused one is entered anew by Refresh when it next runs.
  for (size_t i = 0; i < scene.newComponents.size(); ++i) {
    Component& component = *scene.newComponents[i];
    if (!component._isRunning || component._isStarted) continue;
    // Marked and entered before OnStarted, so that a component which switches itself off there is
    // taken out by Refresh as usual.
    component._isStarted = true;
    for (int phase = 0; phase < kPhases; ++phase) {
      if (component._frameHooks >> phase & 1) {
        scene.phases[phase].Add(component, component._frameOrder, component._number);
      }
    }
    RunGuarded([&] { component.OnStarted(); });
  }
  scene.newComponents.clear();
}

void SceneTree::RunPhase(FramePhase phase) {
  // In the order of FramePhase and of the bits in `_frameHooks`; the three must change together.
  static constexpr void (Component::*kHooks[kPhases])() = {
      &Component::OnEarly, &Component::OnInput, &Component::OnFixedStep, &Component::OnFrame, &Component::OnLateFrame};
  const auto hook = kHooks[int(phase)];

  PhaseList& list = TheScene().phases[int(phase)];
  list.Settle([](const Component& component) { return component._isRunning; });
  list.ForEach([hook](Component& component) { RunGuarded([&] { (component.*hook)(); }); });
}

// A list of its own, so TellAll can go on while its calls create or destroy. What is destroyed
// meanwhile stays in memory until FreeDestroyed.
std::vector<Component*> SceneTree::AllComponents() {
  std::vector<SceneObject*> objects;
  for (SceneObject* root : TheScene().roots) root->CollectTree(objects);
  std::vector<Component*> components;
  for (const SceneObject* object : objects) {
    for (const auto& component : object->_components) components.push_back(component.get());
  }
  return components;
}

// ---- The end ----

void SceneTree::EndLives(const std::vector<SceneObject*>& destroyed) {
  // Gathered from all objects first, so that the passes below run over the whole group and not
  // object by object.
  std::vector<Component*> components;
  for (SceneObject* object : destroyed) {
    for (const auto& component : object->_components) components.push_back(component.get());
  }
  Scene& scene = TheScene();
  scene.destroyed.insert(scene.destroyed.end(), destroyed.begin(), destroyed.end());
  EndLives(components);
  for (SceneObject* object : destroyed) object->EndLife();
}

// Separate passes: all subscriptions are cleared before the first hook runs, and each component
// has been through Refresh before the first OnDestroyed.
void SceneTree::EndLives(const std::vector<Component*>& components) {
  for (Component* component : components) component->_subscriptions.clear();
  for (Component* component : components) Refresh(*component);
  for (Component* component : components) {
    // Refresh stops routines only where the object is inactive; a component removed from an active
    // object needs this call.
    component->StopRoutines();
    if (!component->_hasFailed) RunGuarded([&] { component->OnDestroyed(); });
    component->EndLife();
  }
}

void SceneTree::Remove(Component& component) {
  auto& siblings = component.Object()._components;
  const auto own =
      std::find_if(siblings.begin(), siblings.end(), [&](const auto& one) { return one.get() == &component; });
  if (own == siblings.end() || component.Object().IsDestroyed()) return;  // gone already
  // Ownership moves before any hook runs, so the component outlives this call even if it removes
  // itself. A second Remove no longer finds it and returns.
  TheScene().removed.push_back(std::move(*own));
  siblings.erase(own);
  component._isRemoved = true;
  EndLives({&component});
  InterfaceTree::ComponentsChanged();
}

// `seconds` is a point on the clock of Time::Seconds(), not a delay. The handle allows for the
// object to be gone before then.
void SceneTree::DestroyAt(double seconds, SceneObject& object) {
  TheScene().delayedEnds.push_back({seconds, Handle(object)});
}

void SceneTree::DestroyWhatIsDue() {
  std::vector<DelayedEnd>& ends = TheScene().delayedEnds;
  const double now = Time::Seconds();
  // Destroy may lead to another DestroyAt, which can move the vector: hence the index, and the
  // handle copied out and cleared beforehand. Ends added meanwhile are looked at in the same pass.
  for (size_t i = 0; i < ends.size(); ++i) {
    if (ends[i].seconds > now) continue;
    const Handle<SceneObject> object = ends[i].object;
    ends[i].object = nullptr;
    if (object) object->Destroy();
  }
  std::erase_if(ends, [](const DelayedEnd& end) { return !end.object; });
}

void SceneTree::FreeDestroyed() {
  Scene& scene = TheScene();
  while (!scene.destroyed.empty() || !scene.removed.empty()) {  // what goes may destroy more
    const auto isRunning = [](const Component* component) { return component->_isRunning; };
    // The start list and the phase lists hold plain pointers. What no longer runs must leave them
    // before its memory goes.
    std::erase_if(scene.newComponents, [&](const Component* component) { return !isRunning(component); });
    for (PhaseList& phase : scene.phases) phase.Settle([&](const Component& c) { return isRunning(&c); });

    // Both lists are emptied before anything is deleted, so destructors can add to them; the loop
    // then takes another turn.
    std::exchange(scene.removed, {}).clear();
    const std::vector<SceneObject*> going = std::exchange(scene.destroyed, {});
    for (auto object = going.rbegin(); object != going.rend(); ++object) delete *object;
  }
}

void SceneTree::DestroyScene() {
  constexpr int kRounds = 10;  // objects that go may leave others behind
  for (int round = 0; round < kRounds; ++round) {
    // A copy, since destroying changes the roots. Only a root's own mark counts, not those of its
    // children. Memory is freed after the last round, so a pointer in the copy stays valid if
    // another object's end destroys it too.
    std::vector<SceneObject*> leaving = TheScene().roots;
    std::erase_if(leaving, [](const SceneObject* object) { return object->_survives; });
    if (leaving.empty()) break;
    for (SceneObject* object : leaving) object->Destroy();
  }
  FreeDestroyed();
}

void SceneTree::DestroyAll() {
  for (SceneObject* object : TheScene().roots) object->_survives = false;
  DestroyScene();
}
