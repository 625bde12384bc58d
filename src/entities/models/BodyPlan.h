// How a creature is built: bones, and boxes that hang on them, from a text file such as models/sheep.txt. All sizes
// count in pixels of its skin, 32 to a block; x is its right, y up, z ahead.
//
//   skins 192 96 white brown                  # one picture: so large for each skin, side by side; painted by the
//                                             # recipes of these names in paint/creatures/sheep
//   bone Trunk           0 22 0               # a joint, measured from between the feet
//   bone Head on Trunk   0 10 18              # ... or from another joint
//   box  face Head       16 16 14   0 2 7   at 0 0
//   layer Fleece                              # the boxes below can be hidden
//   box  wool Trunk      24 20 36   0 0 0   at 0 30
//
// A box has a name for its painter, a bone, its width, height and length, its middle as seen from the joint, and the
// place of its unfolded sides in the skin: top and bottom in the first row; right, front, left and back below.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Maths.h"

class Mesh;
class Texture;

struct BodyPlan {
  struct Bone {
    std::string name;
    int parent;  // an earlier bone, or -1
    Vector3 place;
  };
  struct Layer {
    std::string name;  // empty for the body itself
    std::shared_ptr<const Mesh> mesh;
  };

  std::vector<Bone> bones;
  std::vector<Layer> layers;
  int skinCount = 1;
  std::shared_ptr<Texture> texture;  // all skins, from left to right

  // By its name, such as "sheep". Read once and kept as long as the process. Throws IoError when there is none,
  // ArgumentError when a line says nothing sensible.
  static const BodyPlan& Get(std::string_view name);
  static BodyPlan FromText(std::string_view text);  // without the texture
};
