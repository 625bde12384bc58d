// Animation clips: movements of bodies and single objects, written as text files that are read at a glance:
//
//   # How a sheep moves. Seconds, degrees (pitch yaw roll) and blocks, each added to the pose the object has by itself.
//   clip Walk 0.8 loop
//     LeftLeg  turn  0: 30 0 0   0.4: -30 0 0   0.8: 30 0 0
//     Trunk    move  0: 0 0 0    0.2: 0 0.05 0  0.4: 0 0 0
//     call Step at 0.4
//   clip Graze 1.5 layer 1
//     Head     turn  0: 0 0 0    0.4: 50 0 0    1.5: 0 0 0
//     .        size  0: 1 1 1    0.4: 1 1.1 1   1.5: 1 1 1
//
// An object is named as in the scene, below the one that plays the clip; a dot is that one itself. Movement is smooth
// between the keys and rests at its turning points. A clip plays once, or as `loop` or `pingpong` says;
// with `hold` its last pose stays until it is stopped.
//
// What repeats has short forms:
//   use moves                                  # the clips of clips/moves.txt may follow `with`
//   clip Eat 2 with Graze Wag 0.5              # their movements, stretched to this length; Wag half as far
//     Neck  turn  reach 40 0 0 in 0.5          # there in half a second, and back in the last one
//     Ear*  turn  swing 0 0 9 around 0 0 -20 times 2 late 0.25    # a wave: twice, a quarter of a wave behind
// A star is the right one and, mirrored, the left one: EarRight and EarLeft. A later line for the same movement of an
// object takes the place of an earlier one.
//
// For a StateMachine the file goes on with what follows what:
//   start  -> Idle
//   Idle   -> Walk  if Moving        # while the flag is set
//   Walk   -> Idle  unless Moving
//   any    -> Jump  on Jump          # once for each time the trigger is fired
//   Jump   -> Idle                   # when the clip is over
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Maths.h"

struct Clip {
  enum class Mode { Once, Loop, PingPong, Hold };
  enum class Part { Turn, Move, Size };

  struct Key {
    float seconds;
    Vector3 value, slope;
  };
  struct Channel {
    std::string object;
    Part part;
    std::vector<Key> keys;

    Vector3 At(float seconds) const;
  };
  struct Call {
    std::string name;
    float seconds;
  };

  std::string name;
  float seconds = 0;
  Mode mode = Mode::Once;
  int layer = 0;  // higher ones cover lower ones
  std::vector<Channel> channels;
  std::vector<Call> calls;
};

struct ClipRule {
  enum class When { Set, NotSet, Fired, Over };
  std::string from, to;  // names of clips, or "start" and "any"
  When when = When::Over;
  std::string parameter;
};

struct ClipSet {
  std::vector<Clip> clips;
  std::vector<ClipRule> rules;

  // What ships with the game, by a name such as "clips/sheep.txt". Read once and kept as long as the process. Throws
  // IoError when there is none, ArgumentError when a line says nothing sensible.
  static const ClipSet& FromAsset(std::string_view name);
  static ClipSet FromText(std::string_view text);
};
