// The shape of a creature (see BodyShape.h), made ready to be drawn: what all bodies of one kind share.
//
//   const BodyPlan& plan = BodyPlan::Get("lamb");
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Maths.h"
#include "entities/models/BodyShape.h"

class Mesh;
class Texture;

struct BodyPlan {
  struct Bone {
    std::string name;
    int parent;     // an earlier bone, or -1
    Vector3 place;  // from its parent, in blocks
  };
  struct Layer {
    std::string name;  // empty for the body itself
    BodyShape::Look look;
    std::shared_ptr<const Mesh> mesh;
    int onlyBone;  // of a clear one, whose vertices call it bone 0; otherwise -1
  };

  std::vector<Bone> bones;
  std::vector<Layer> layers;
  float scale = 1;  // of the bones, and so of what the clips do to them
  float pace = 1;   // of its walk
  int skinCount = 1;
  std::shared_ptr<Texture> texture;  // all skins, from left to right
  std::string clipsFile;

  // By its name, such as "sheep". Read once and kept as long as the process. Throws IoError when there is none,
  // ArgumentError when a line says nothing sensible.
  static const BodyPlan& Get(std::string_view name);
  static BodyPlan FromShape(const BodyShape& shape);  // without the texture
};
