#include "world/items/Item.h"

#include "core/text/LanguageWrapper.h"
#include "world/Block.h"

Item::Item(const ItemRow& row)
    : _maxStackSize(row.maxStackSize),
      _id(row.id),
      _isInPalette(row.isInPalette),
      _name(row.name),
      _face(TileRectangle(row.icon)) {}

std::string Item::GetDisplayName(const ItemStack&) const {
  return LanguageWrapper::Get(_name);
}

std::vector<ItemStack> Item::GetSubItems() const {
  if (IsBlock()) return BlockSet::Get(GetBlockId()).GetSubBlocks();
  return {ItemStack(_id)};
}

bool Item::IsCube() const {
  return IsBlock() && BlockSet::Get(_id).IsCube();
}

Rectangle Item::GetPreviewFace(CubeFace face) const {
  return IsBlock() ? BlockSet::Get(_id).GetPreviewFace(face, 0) : _face;
}

Vector3 Item::DroppabelItemScale() const {
  return IsBlock() ? BlockSet::Get(_id).DroppabelItemScale() : Vector3(0.5f);
}
