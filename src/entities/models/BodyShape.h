// How a creature is built: bones, and boxes that hang on them, from a text file such as models/sheep.txt. All places
// are measured from between its feet in pixels of its skin, 32 to a block; x is its right, y up, z ahead.
//
//   skins goat brown-goat                     # the recipes of paint/creatures that paint it, one for each skin
//   bone Trunk  0 22 0                        # a joint; the boxes below hang on it
//     box body  16 14 26   0 22 0   round 3   # a name for the painter; width, height and length; its middle
//   bone Neck on Trunk  0 30 14  turn 20 0 0  # turned with all that hangs on it: pitch, yaw and roll
//   bone Head on Neck                         # the same joint
//     box head  10 10 12   0 33 18
//     rods horn  3 3   3 38 16   5 46 10   taper 0.4    # width and length of a box that runs from a point to a point
//   bones Leg on Trunk  5 16 9                # LegRight, and LegLeft with the mirror image of all that follows
//   layer Collar                              # the boxes below can be hidden; `glowing` and `clear` may follow
//   on Neck                                   # more boxes for a bone above
//
// `boxes` and `rods` add the mirror image. A box can `turn` about its middle, be `round` at its edges, and `taper` to a
// share of its width at its top, a rod at its end. Boxes of one name show the same picture. Every body has the bone
// "Figure" between its feet, on which the others hang. Faces that lie in one plane flicker: leave a tenth of a pixel
// between them.
//
// A young one is the adult with changes; it wears the adult's skins and plays its clips unless it names others:
//
//   like goat
//   scale 0.6
//   pace 1.8                                  # its short legs go through the clip "Walk" so much faster
//   resize Head 1.4 1.4 1.4                   # all bones whose names begin so, with what hangs on them
//   without horn
//   clips goatling
//
// The painter reads these files too, so this needs nothing of the running engine.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/Maths.h"

struct BodyShape {
  enum class Look {
    Solid,
    Glowing,  // as bright by night as by day
    Clear,    // seen through; all of it hangs on one bone
  };
  struct Layer {
    std::string name;  // empty for the body itself
    Look look = Look::Solid;
  };
  struct Bone {
    std::string name;
    int parent;  // an earlier bone, or -1
    Vector3 joint;
  };
  struct Part {
    std::string name;
    int bone, layer;
    Vector3 size;
    Matrix4 place{1};  // of its middle; may mirror
    float rounding = 0, topShare = 1, bottomShare = 1;
  };
  // The unfolded sides of a box in a skin: top and bottom in the first row; flank, front and back below. The flank is
  // the right side, with the front at its right edge; the left side shows its mirror image.
  struct Picture {
    Vector3 size;       // of the box, in whole pixels
    Vector2 corner{0};  // from the upper left of the skin

    Vector2 Extent() const { return {size.z + 2 * size.x, size.z + size.y}; }
    Vector2 Top() const { return corner + Vector2(size.z, 0); }
    Vector2 Bottom() const { return corner + Vector2(size.z + size.x, 0); }
    Vector2 Flank() const { return corner + Vector2(0, size.z); }
    Vector2 Front() const { return corner + Vector2(size.z, size.z); }
    Vector2 Back() const { return corner + Vector2(size.z + size.x, size.z); }
  };

  std::vector<Bone> bones;
  std::vector<Layer> layers;
  std::vector<Part> parts;
  float scale = 1, pace = 1;

  std::vector<std::string> skins;
  Vector2 skinSize{0};
  std::map<std::string, Picture> pictures;  // by the names of the boxes
  std::string skinsOf, clipsOf;             // the name of this body, or of the one that it is like

  // `textOf` answers the file of a body by its name. Throws ArgumentError when a line says nothing sensible.
  using TextOf = std::function<std::string(const std::string&)>;
  static BodyShape Read(const std::string& name, const TextOf& textOf);
};
