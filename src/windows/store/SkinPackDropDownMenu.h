// The button that shows a pack of skins and opens the list of all: those that are sold, and those that the player has.
//
//   _packs = row.Popup("Packs").Add<SkinPackDropDownMenu>(store);
//   _packs->Fill();
//   _packs->SetSelectedItem("medieval");      // ItemSelected follows, as after a touch
#pragma once

#include <string_view>
#include <vector>

#include "skins/SkinPack.h"
#include "ui/Ui.h"

class StoreService;

// Makes a row of the list show a pack: its icon, and a count such as "3/24" or a tick for what the player has of it.
class SkinPackItemView : public Component {
 public:
  SkinPackItemView(const SkinPack& skinPack, int index) : _skinPack(skinPack), _index(index) {}
  void OnCreated() override;

 private:
  const SkinPack& _skinPack;
  int _index;
};

class SkinPackDropDownMenu : public Component {
 public:
  explicit SkinPackDropDownMenu(const StoreService& store) : _store(store) {}

  // With the packs as they are now; none is selected.
  void Fill();

  // A pack without a row selects the first, which is the default pack.
  void SetSelectedItem(std::string_view id);
  void SetSelectedItemIndex(int indx);  // among the offered packs
  Event<const SkinPack&> ItemSelected;
  const SkinPack* SelectedItem() const { return _selected; }
  int SelectedIndex() const;  // among the offered packs

  bool IsShown() const { return _list->IsOpen(); }
  void HideDropDown() { _list->Close(); }

  void OnCreated() override;

 private:
  void OnItemSelected(int row);

  const StoreService& _store;
  Control<PopupList> _list;
  Ui _icon;
  std::vector<const SkinPack*> _rows;
  const SkinPack* _selected = nullptr;
};
