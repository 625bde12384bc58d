// Only HumanoidModel uses this, and nothing uses that yet.
// Lets flags and triggers choose the clips, by the rules of a clip file: on each layer one clip is the state.
//
//   StateMachine& states = zombie.Add<StateMachine>(ClipSet::FromAsset("clips/zombie.txt"));
//   states.SetFlag("Moving", true);
//   states.Fire("Attack");
//
// It makes a ClipPlayer on its object and steers it; rules are looked at once a frame, the first that holds on each
// layer counts. A layer whose clip is over, without a rule for that, has no state.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/scene/Component.h"

class ClipPlayer;

class StateMachine : public Component {
 public:
  explicit StateMachine(const ClipSet& clips) : _clips(clips) {}

  // The names that rules ask for. Any other is an ArgumentError below.
  bool HasFlag(std::string_view name) const;
  bool HasTrigger(std::string_view name) const;

  void SetFlag(std::string_view name, bool isSet);
  bool Flag(std::string_view name) const;
  void ClearFlags();
  // Forgotten when no rule uses it in this frame.
  void Fire(std::string_view name);

  // Makes a clip the state of its layer, from its beginning, whatever the rules say.
  void Enter(std::string_view clip);
  bool IsIn(std::string_view clip) const;
  // The name of the layer's clip, empty without a state.
  std::string_view State(int layer) const;

  ClipPlayer& Player() const { return *_player; }
  void SetSpeed(float speed);  // of all clips

  static constexpr int kFrameOrder = -1001;  // before the player
  void OnCreated() override;
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  struct Parameter {
    std::string name;
    bool isTrigger, isSet = false;
  };
  struct Layer {
    int number;
    const Clip* state = nullptr;
  };

  Parameter* Find(std::string_view name, bool isTrigger) const;
  Parameter& Get(std::string_view name, bool isTrigger) const;
  const Clip& ClipNamed(std::string_view name) const;
  bool Holds(const ClipRule& rule, const Layer& layer) const;

  const ClipSet& _clips;
  ClipPlayer* _player = nullptr;  // on the same object, and as long
  mutable std::vector<Parameter> _parameters;
  std::vector<Layer> _layers;
};
