// The picture of an item in the interface: a little cube of three shaded faces, lower for low blocks, or a flat icon.
// It fills its widget, and always shows the texture pack that is chosen.
//
//   ui.Child<ItemIcon>("Icon", ItemSet::Find(BlockSet::STONE_ID)).Size({48, 48});
#pragma once

#include <memory>

#include "core/maths/Directions.h"
#include "engine/drawing/Texture.h"
#include "engine/interface/Sprite.h"

class Item;

class ItemIcon : public Widget {
 public:
  explicit ItemIcon(const Item* item = nullptr) : Widget(Vector2(0)), _item(item) {}

  const Item* GetItem() const { return _item; }
  // None draws nothing. The subtype tells slabs apart.
  void SetItem(const Item* item, int subtype = 0) { _item = item, _subtype = subtype; }
  Rectangle Face(CubeFace face) const;  // in its atlas

  // A rectangle of the blocks' atlas, as blocks name their faces, in the pack that is chosen now.
  static SpritePicture BlockPicture(const Rectangle& face);

 protected:
  void Draw(WidgetPainter& painter) override;

 private:
  void DrawCube(WidgetPainter& painter, Vector2 middle, float size) const;

  const Item* _item;
  int _subtype = 0;
};
