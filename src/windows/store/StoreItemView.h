// A tile of the store: icon, name and price of an item, and its bonus on a corner.
//
//   Control<StoreItemView> tile = grid.Tile(item.Id).Add<StoreItemView>(item, Theme::WareIcon);
#pragma once

#include "engine/scene/Component.h"
#include "store/items/StoreItem.h"

class StoreItemView : public Component {
 public:
  StoreItemView(const StoreItem& item, float iconSize) : _item(item), _iconSize(iconSize) {}

  const StoreItem& Item() const { return _item; }
  Event<const StoreItem&> Clicked;

  void OnCreated() override;

 private:
  const StoreItem& _item;
  float _iconSize;
};
