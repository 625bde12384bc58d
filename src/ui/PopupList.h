// A button that shows one of several choices, and opens the list of them over its window: below itself, or above when
// there is more room. A touch outside the list and the back key only close it.
//
//   _maps->SetItems({Term("Map_Random"), Term("Map_Flat")});
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "ui/Caption.h"

class PopupList : public Component {
 public:
  const std::vector<Caption>& Items() const { return _items; }
  void SetItems(std::vector<Caption> items, int chosen = 0);  // raises nothing

  int Chosen() const { return _chosen; }  // -1 while there are no items
  void Choose(int index);
  Event<int> Changed;  // by anybody
  Event<int> Picked;   // by the player

  bool IsOpen() const { return bool(_list); }
  void Open();
  void Close();
  static bool CloseTheOpenOne();  // false when there is none
  Event<bool> Toggled;            // whether it is open now
  // While it opens, for each row and its index: a listener may add an icon or a value.
  Event<SceneObject&, int> RowMade;

  void OnCreated() override;
  void OnDisabled() override { Close(); }

 private:
  void Pick(int index);
  void ShowChosen();

  std::vector<Caption> _items;
  int _chosen = -1;
  Handle<SceneObject> _list;
};
