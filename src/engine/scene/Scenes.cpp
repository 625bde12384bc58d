/*
 * Keeps builder functions by name and a queue of loads, which RunDueLoads carries out later.
 * Asking for a load only checks the name and queues a state, which the returned SceneLoad shares,
 * so that its holder can release the load or see it done.
 */
#include "engine/scene/Scenes.h"

#include <algorithm>
#include <map>

#include "engine/platform/Device.h"
#include "engine/scene/SceneTree.h"

struct SceneLoad::State {
  std::string name;
  bool isInAddition = false, isHeldBack = false, isDone = false;
};

bool SceneLoad::IsDone() const {
  return _state && _state->isDone;
}

void SceneLoad::Release() {
  if (_state) _state->isHeldBack = false;
}

Wait EndOf(SceneLoad load) {
  return Until([load] { return load.IsDone(); });
}

namespace Scenes {
namespace {

struct AllScenes {
  std::map<std::string, std::function<void()>, std::less<>> builders;
  std::vector<std::shared_ptr<SceneLoad::State>> loads;
  std::string activeName;
  Event<> leaving;
};

AllScenes& All() {
  static auto& all = *new AllScenes;
  return all;
}

SceneLoad Ask(std::string_view name, bool isInAddition, bool isHeldBack) {
  if (!All().builders.contains(name)) throw ArgumentError("name", "There is no scene \"" + std::string(name) + "\"");
  auto load = std::make_shared<SceneLoad::State>(SceneLoad::State{std::string(name), isInAddition, isHeldBack});
  All().loads.push_back(load);
  return SceneLoad(load);
}

void Run(SceneLoad::State& load) {
  if (!load.isInAddition) {
    RunGuarded([] { Leaving.Raise(); });
    SceneTree::DestroyScene();
    Device::ReturnFreeMemory();
    // Set before the builder runs, so the builder already sees the new name.
    All().activeName = load.name;
  }
  // The search cannot miss: Ask has checked the name, and builders are replaced but not taken out.
  RunGuarded(All().builders.find(load.name)->second);
  load.isDone = true;
}

}  // namespace

Event<>& Leaving = All().leaving;

void Register(std::string name, std::function<void()> build) {
  All().builders[std::move(name)] = std::move(build);
}

SceneLoad Load(std::string_view name) {
  return Ask(name, false, false);
}
SceneLoad LoadInAddition(std::string_view name) {
  return Ask(name, true, false);
}
SceneLoad LoadHeldBack(std::string_view name) {
  return Ask(name, false, true);
}

const std::string& ActiveName() {
  return All().activeName;
}

const std::vector<SceneObject*>& Roots() {
  return SceneTree::Roots();
}

// Goes through one root's whole tree before the next root, so a deep match under the first root
// wins over a later root of that name.
SceneObject* Find(std::string_view name) {
  for (SceneObject* root : Roots()) {
    if (root->Name() == name) return root;
    if (SceneObject* found = root->FindBelow(name)) return found;
  }
  return nullptr;
}

void RunDueLoads() {
  auto& loads = All().loads;
  // Leaving and the builders may ask for more loads, which then run in this same pass. As that can
  // move the vector, the index and the copied pointer are needed. Loads held back stay queued.
  for (size_t i = 0; i < loads.size(); ++i) {
    const std::shared_ptr<SceneLoad::State> load = loads[i];
    if (!load->isHeldBack) Run(*load);
  }
  std::erase_if(loads, [](const auto& load) { return load->isDone; });
}

}  // namespace Scenes
