// A tile of the store: icon, name and price of an item, and its bonus on a corner.
//
//   Control<StoreItemView> tile = grid.Tile(item.Id).Add<StoreItemView>(item);
#pragma once

#include "engine/scene/Component.h"
#include "store/items/StoreItem.h"

class StoreItemView : public Component {
 public:
  explicit StoreItemView(const StoreItem& item) : _item(item) {}

  const StoreItem& Item() const { return _item; }
  Event<const StoreItem&> Clicked;

  void OnCreated() override;

 private:
  const StoreItem& _item;
};
