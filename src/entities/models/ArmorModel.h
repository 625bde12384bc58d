// One piece of armour on a person, see PersonModel. Its boxes are a layer of assets/models/armor.txt.
#pragma once

#include "engine/drawing/Body.h"
#include "world/items/Materials.h"

class ArmorModel : public Body {
 public:
  // It follows the bones of the same names below the person.
  ArmorModel(ArmorType type, SceneObject& person);

  // Chain has no look: an ArgumentOutOfRangeError.
  void SetMaterial(ArmorMaterialType type);
  void SetColor(Color color) { Materials().front()->color = color; }
};
