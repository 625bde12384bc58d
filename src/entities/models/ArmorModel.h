// One piece of armour on a person, see PersonModel. Its boxes are a layer of assets/models/armor.txt.
#pragma once

#include <vector>

#include "engine/drawing/Body.h"
#include "world/items/Materials.h"

class ArmorModel : public Body {
 public:
  ArmorModel(ArmorType type, std::vector<Handle<SceneObject>> bones);

  // Chain has no look: an ArgumentOutOfRangeError.
  void SetMaterial(ArmorMaterialType type);
  void SetColor(Color color) { Materials().front()->color = color; }
};
