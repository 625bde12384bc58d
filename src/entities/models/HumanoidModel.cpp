/*
 * Passes the names of movements to a StateMachine, which OnCreated makes once the base is set up.
 * Play tries a name as a flag, then as a trigger, then as a clip.
 */
#include "entities/models/HumanoidModel.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateMachine.h"

void HumanoidModel::OnCreated() {
  BodyModel::OnCreated();
  _states = &Object().Add<StateMachine>(Clips());
  PoseWhileInView(_states->Player());
}

float HumanoidModel::Play(std::string_view name, float speed, bool checkExistence) {
  RequireName(name);
  const ClipPlayer& clips = _states->Player();
  _states->SetSpeed(speed);
  if (_states->HasFlag(name)) {
    _states->SetFlag(name, true);
  } else if (_states->HasTrigger(name)) {
    _states->Fire(name);
  } else if (clips.Has(name)) {
    _states->Enter(name);
  } else if (checkExistence) {
    WarnOfMissing(name);
  }
  // A clip of 2 seconds at speed 4 answers 0.5, so speed must not be 0. A flag or trigger without
  // a clip of its own name answers 0.
  return clips.Has(name) ? clips.Length(name) / speed : 0;
}

float HumanoidModel::PlayAll(const ClipNames& names) {
  return names.empty() ? 0 : Play(names[0]);
}

bool HumanoidModel::IsPlaying(std::string_view name) const {
  // A flag counts as playing for as long as it is set, whatever clip runs.
  if (_states->HasFlag(name)) return _states->Flag(name);
  const ClipPlayer& clips = _states->Player();
  return clips.Has(name) && _states->IsIn(name) && clips.NormalizedTime(name) < 1;
}

void HumanoidModel::Stop() {
  _states->ClearFlags();
}
