// Nothing in the game uses this yet.
// A creature whose clips follow the rules of its clip file: its logic sets flags and fires triggers by name.
#pragma once

#include "entities/models/BodyModel.h"

class StateMachine;

class HumanoidModel : public BodyModel {
 public:
  using BodyModel::BodyModel;

  // Sets the flag or fires the trigger of that name; without one the clip begins at once.
  float Play(std::string_view name, float speed = 1, bool checkExistence = true) override;
  float PlayAll(const ClipNames& names) override;  // the first only
  bool IsPlaying(std::string_view name) const override;
  void Stop() override;  // clears the flags
  void OnCreated() override;

 private:
  StateMachine* _states = nullptr;  // on the same object
};
