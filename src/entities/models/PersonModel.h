// The body of a player as others and windows show it: any skin of any pack, armour, and something in the right hand.
//
//   PersonModel& person = PersonModel::Make(avatar);
//   person.Wear(info.SkinId);
//   person.Clips().CrossFade(PersonModel::Walk);
//
// It stands on its object's origin, looks along z, and is fully lit until it is told otherwise. Its boxes are those of
// assets/paint/skins/frames.txt, and it moves by assets/clips/person.txt.
#pragma once

#include <array>
#include <string_view>

#include "engine/scene/Component.h"
#include "world/items/Materials.h"

class ArmorModel;
class Body;
class ClipPlayer;
class ItemStack;
class MeshRenderer;

class PersonModel : public Component {
 public:
  static constexpr float kHeight = 1.8f;  // blocks
  // Idle and Walk loop and take turns. Dig plays once unless its mode is set, and over them: the legs walk on.
  static constexpr std::string_view Idle = "Idle", Walk = "Walk", Dig = "Dig";

  // On a new child named "Model". It wears the first skin and plays nothing.
  static PersonModel& Make(SceneObject& parent);

  // Any number is some skin, see SkinHelper.
  void Wear(int packedSkin);
  // Of skin and armour, 0 to 15.
  void SetLight(int level);

  ClipPlayer& Clips() const { return *_clips; }
  // What draws the skin: it tells when the person comes into view.
  Body& SkinRenderer() const { return *_body; }

  // ---- Armour: a helmet and a block on the head take each other's place ----
  void WearArmor(ArmorType type, ArmorMaterialType material);
  void WearArmor(const ItemStack& block);
  void RemoveArmor(ArmorType type);

  // None empties the hand.
  void SetItem(const ItemStack* stack);

  void OnCreated() override;

 private:
  // Shows a stack on a bone, or hides what was there.
  void Carry(MeshRenderer*& carried, std::string_view bone, const ItemStack* stack);

  Body* _body = nullptr;  // these are on the same object
  ClipPlayer* _clips = nullptr;
  std::array<ArmorModel*, 4> _armor{};                     // by ArmorType, on children; made when they are first worn
  MeshRenderer *_item = nullptr, *_blockHelmet = nullptr;  // below the bones; likewise
};
