// A live figure of a player inside a window: it walks on the spot, sways from side to side, and can be turned by
// dragging. It is as high as its widget, and takes no touches, so a tile around it stays a button.
//
//   Control<PlayerIcon> figure = tile.Child<PlayerIcon>("Figure", Vector2{110, 160});
//   figure->Init(skin.Index, packIndex, true);
#pragma once

#include "engine/interface/Widget.h"
#include "world/items/Materials.h"

class ItemStack;
class PersonModel;

class PlayerIcon : public Widget {
 public:
  using Widget::Widget;

  // The player's own skin, or any other. `playAnimation` is the swaying; it walks in any case.
  void Init(bool playAnimation);
  void Init(int skinIndx, int skinPackIndx, bool playAnimation);
  // While it is on, the first finger turns the figure wherever it drags.
  void RotationByMouse(bool state) { _isTurnedByDrag = state; }

  void WearArmor(ArmorType type, ArmorMaterialType material);
  void WearArmor(const ItemStack& itemStack);  // a block on the head
  void RemoveArmor(ArmorType type);
  // What it holds. None and the bow leave the hand empty.
  void SetItemGO(const ItemStack* item);

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  void Fit();
  void FollowFinger();
  void ShowTurn();

  SceneObject* _stage = nullptr;   // a child; one block in it is many units
  PersonModel* _person = nullptr;  // on the stage
  bool _isSwaying = true, _isTurnedByDrag = false;
  float _swaySeconds = 0, _draggedDegrees = 0;  // since it was shown
};
