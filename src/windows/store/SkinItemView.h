// A tile of the list of skins: a live figure, its name, and its price while it is locked. One tile shows one skin after
// another.
//
//   Control<SkinItemView> tile = grid.Tile("000").Add<SkinItemView>();
//   tile->Init(skin, packIndex);
#pragma once

#include "skins/SkinPack.h"
#include "ui/Ui.h"
#include "windows/base/PlayerIcon.h"

class SkinItemView : public Component {
 public:
  void Init(const Skin& skin, int skinPackIndex);  // not selected
  const Skin& GetSkin() const { return *_skin; }
  void UpdatePrice();  // when the skin may have been bought

  bool IsSelected() const { return _tile->IsChosen(); }
  void SetSelected(bool selected) { _tile->SetChosen(selected); }
  Event<SkinItemView&> Clicked;

  void OnCreated() override;

 private:
  const Skin* _skin = nullptr;
  Control<UIButtonAdv> _tile;
  Control<PlayerIcon> _playerIcon;
  Ui _name, _priceField;
};
