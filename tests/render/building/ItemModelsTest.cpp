#include "render/building/ItemModels.h"

#include <gtest/gtest.h>

#include "engine/drawing/Mesh.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

using namespace BlockSet;

namespace {

TEST(ItemModels, AreMadeForEveryItemAndShared) {
  for (const Item* item : ItemSet::All()) {
    std::shared_ptr<const Mesh> tool = ItemModels::GetTool(*item, 0), drop = ItemModels::GetDrop(*item, 0);
    EXPECT_EQ(tool, ItemModels::GetTool(*item, 0)) << item->Name();
    EXPECT_EQ(tool == drop, item->IsBlock()) << item->Name();
    if (!item->IsBlock()) {
      EXPECT_EQ(tool->VertexCount(), 130 * 4) << item->Name() << ": 2 sides of 32 rows and 32 columns, and 2 faces";
    } else {
      EXPECT_GT(tool->VertexCount(), 0) << item->Name();
    }
  }
}

TEST(ItemModels, ShowTheVariantOfABlock) {
  const Item& slab = ItemSet::Get(SLAB_ID);
  EXPECT_NE(ItemModels::GetTool(slab, 0)->Content().uv, ItemModels::GetTool(slab, 4)->Content().uv);
}

TEST(ItemModels, HandsWearTheirSkin) {
  // The front of the arm stands at unit (13, 5) of a skin of 16 x 8 units, four skins in a row.
  // The hand ends above the painted fingers.
  for (auto [skin, unit] : std::vector<std::pair<int, Vector2>>{{0, {13, 5}}, {3, {61, 5}}, {5, {29, 13}}}) {
    Vector2 lowerLeft = ItemModels::MakeHand(skin)->Content().uv[0];
    EXPECT_LT(glm::distance(lowerLeft, Vector2(unit.x / 64, 1 - (unit.y + 2.75f) / 64)), 1e-3f) << skin;
  }
}

}  // namespace
