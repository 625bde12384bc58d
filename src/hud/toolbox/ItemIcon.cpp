#include "hud/toolbox/ItemIcon.h"

#include <algorithm>
#include <cmath>

#include "engine/interface/WidgetPainter.h"
#include "render/AtlasResources.h"
#include "world/Block.h"
#include "world/items/Item.h"

namespace {

constexpr Color kTopShade, kLeftShade{199, 199, 199}, kRightShade{161, 161, 161};

const std::shared_ptr<Texture>& AtlasOf(bool isBlock) {
  return (isBlock ? AtlasResources::GetBlockMaterials() : AtlasResources::GetItemMaterials()).front()->texture;
}

Rectangle InTexels(const Rectangle& face, const Texture& atlas) {
  const float width = float(atlas.Width()), height = float(atlas.Height());
  return {std::trunc(face.x * width), std::trunc(face.y * height), std::trunc(face.width * width),
          std::trunc(face.height * height)};
}

}  // namespace

SpritePicture ItemIcon::BlockPicture(const Rectangle& face) {
  return {.texture = AtlasOf(true), .part = InTexels(face, *AtlasOf(true))};
}

Rectangle ItemIcon::Face(CubeFace face) const {
  return _item->IsBlock() ? BlockSet::Get(_item->Id()).GetPreviewFace(face, _subtype) : _item->GetFace();
}

void ItemIcon::Draw(WidgetPainter& painter) {
  if (!_item) return;
  const Rectangle area = Area();
  const float size = std::min(area.width, area.height);
  const Vector2 middle(area.x + area.width / 2, area.y + area.height / 2);
  if (_item->IsCube()) return DrawCube(painter, middle, size);

  const Texture& atlas = *AtlasOf(_item->IsBlock());
  painter.AddPicture(&atlas, {middle.x - size / 2, middle.y - size / 2, size, size},
                     InTexels(Face(CubeFace::Front), atlas));
}

// Seen from above, with one upright edge in front. A low block stands where a whole one does.
void ItemIcon::DrawCube(WidgetPainter& painter, Vector2 middle, float size) const {
  const Vector2 toLeft = Vector2(-0.45f, 0.225f) * size, toRight = Vector2(0.45f, 0.225f) * size;
  const Vector2 up(0, 0.55f * size * BlockSet::Get(_item->Id()).IconLocalYScale());
  const Vector2 foot = middle - Vector2(0, size / 2);
  const Texture& atlas = *AtlasOf(true);
  const auto part = [&](CubeFace face) { return InTexels(Face(face), atlas); };
  painter.AddSlantedPicture(&atlas, foot + toLeft, -toLeft, up, part(CubeFace::Front), kLeftShade);
  painter.AddSlantedPicture(&atlas, foot, toRight, up, part(CubeFace::Left), kRightShade);
  painter.AddSlantedPicture(&atlas, foot + up + toLeft, -toLeft, toRight, part(CubeFace::Top), kTopShade);
}
