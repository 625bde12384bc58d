/*
 * Chooses clips by the rules of a set and lets a ClipPlayer on the same object play them. Flags
 * and triggers only record what is wanted; OnLateFrame tests the rules against each layer's state
 * and calls Enter for the first that holds. It runs before the player, so a clip chosen here
 * already advances in the same frame. The ClipSet is held by reference and must outlive this
 * component.
 */
#include "engine/animation/StateMachine.h"

#include <algorithm>

#include "engine/Errors.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/scene/SceneObject.h"

void StateMachine::OnCreated() {
  _player = &Object().Add<ClipPlayer>(_clips);
  for (const Clip& clip : _clips.clips) {
    const auto isSame = [&](const Layer& layer) { return layer.number == clip.layer; };
    if (std::none_of(_layers.begin(), _layers.end(), isSame)) _layers.push_back({clip.layer});
  }
  for (const ClipRule& rule : _clips.rules) {
    const bool isTrigger = rule.when == ClipRule::When::Fired;
    // One entry for each name and kind, so a flag and a trigger of the same name are separate. The
    // list grows only here, so pointers from Find stay valid.
    if (!rule.parameter.empty() && !Find(rule.parameter, isTrigger)) _parameters.push_back({rule.parameter, isTrigger});
  }
}

void StateMachine::OnStarted() {
  for (const ClipRule& rule : _clips.rules) {
    // Start rules are entered without looking at a condition. If two lead to the same layer, the
    // later one wins.
    if (rule.from == "start") Enter(rule.to);
  }
}

// ---- Flags and triggers ----

StateMachine::Parameter* StateMachine::Find(std::string_view name, bool isTrigger) const {
  for (Parameter& parameter : _parameters) {
    if (parameter.name == name && parameter.isTrigger == isTrigger) return &parameter;
  }
  return nullptr;
}

StateMachine::Parameter& StateMachine::Get(std::string_view name, bool isTrigger) const {
  Parameter* parameter = Find(name, isTrigger);
  if (!parameter) throw ArgumentError("name", "No rule asks for \"" + std::string(name) + "\"");
  return *parameter;
}

bool StateMachine::HasFlag(std::string_view name) const {
  return Find(name, false);
}
bool StateMachine::HasTrigger(std::string_view name) const {
  return Find(name, true);
}
bool StateMachine::Flag(std::string_view name) const {
  return Get(name, false).isSet;
}
void StateMachine::SetFlag(std::string_view name, bool isSet) {
  Get(name, false).isSet = isSet;
}
void StateMachine::Fire(std::string_view name) {
  Get(name, true).isSet = true;
}

void StateMachine::ClearFlags() {
  // Triggers stay set; only flags are cleared.
  for (Parameter& parameter : _parameters) parameter.isSet = parameter.isSet && parameter.isTrigger;
}

// ---- States ----

const Clip& StateMachine::ClipNamed(std::string_view name) const {
  for (const Clip& clip : _clips.clips) {
    if (clip.name == name) return clip;
  }
  throw ArgumentError("name", "There is no clip \"" + std::string(name) + "\"");
}

void StateMachine::Enter(std::string_view name) {
  // Throws for an unknown name before any state has changed.
  const Clip& clip = ClipNamed(name);
  for (Layer& layer : _layers) {
    if (layer.number == clip.layer) layer.state = &clip;
  }
  // CrossFade leaves a playing clip alone, so the rewind is what makes it begin anew.
  _player->Rewind(name);
  _player->CrossFade(name);
}

std::string_view StateMachine::State(int number) const {
  for (const Layer& layer : _layers) {
    if (layer.number == number && layer.state) return layer.state->name;
  }
  return "";
}

bool StateMachine::IsIn(std::string_view clip) const {
  // An unknown clip name throws here instead of giving false.
  return State(ClipNamed(clip).layer) == clip;
}

void StateMachine::SetSpeed(float speed) {
  for (const Clip& clip : _clips.clips) _player->SetSpeed(clip.name, speed);
}

// ---- In each frame ----

void StateMachine::OnLateFrame() {
  for (Layer& layer : _layers) {
    for (const ClipRule& rule : _clips.rules) {
      // Rules are tried in the order of the file, and a layer changes at most once a frame.
      if (!Holds(rule, layer)) continue;
      Enter(rule.to);
      break;
    }
    // Must follow the rules, because one that waits for the end of a clip still needs to know
    // which clip it was.
    if (layer.state && !_player->IsPlaying(layer.state->name)) layer.state = nullptr;
  }
  // Triggers are dropped after all layers had their turn, so one can change several layers. Flags
  // stay.
  for (Parameter& parameter : _parameters) parameter.isSet = parameter.isSet && !parameter.isTrigger;
}

bool StateMachine::Holds(const ClipRule& rule, const Layer& layer) const {
  const bool isSame = layer.state && layer.state->name == rule.to;
  // A rule belongs to the layer of the clip it leads to, and its left side is compared with the
  // state of that layer.
  if (ClipNamed(rule.to).layer != layer.number) return false;
  if (rule.from != "any" && (!layer.state || layer.state->name != rule.from)) return false;
  switch (rule.when) {
    case ClipRule::When::Set:
      // Without the test for the same clip, "any -> Walk if Moving" would restart Walk in every
      // frame.
      return !isSame && Flag(rule.parameter);
    case ClipRule::When::NotSet:
      return !isSame && !Flag(rule.parameter);
    case ClipRule::When::Fired:
      // Here the same clip may begin again, so firing Jump during Jump restarts it.
      return Get(rule.parameter, true).isSet;
    case ClipRule::When::Over:
      // A clip that loops or holds counts as playing until it is stopped, so this waits for that.
      return layer.state && !_player->IsPlaying(layer.state->name);
  }
  return false;
}
