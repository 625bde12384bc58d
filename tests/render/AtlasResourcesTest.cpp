/*
 * Checks that choosing another texture pack changes the pictures behind the block and item
 * materials already handed out, and tells subscribers once.
 */
#include "render/AtlasResources.h"

#include <gtest/gtest.h>

#include "core/settings/OptionsStorage.h"
#include "engine/drawing/Texture.h"

namespace {

void Choose(int pack) {
  OptionsStorage::TexturePack.Hold(pack);
  OptionsStorage::TexturePackChanged.Raise();
}

TEST(AtlasResources, ShowAnotherPackInTheSameMaterials) {
  AtlasResources::Materials blocks = AtlasResources::GetBlockMaterials(), items = AtlasResources::GetItemMaterials();
  Choose(0);
  // Copies, to be compared after the materials have changed what they show.
  std::vector<Color> classicBlocks = blocks[0]->texture->Pixels(), classicItems = items[0]->texture->Pixels();

  int told = 0;
  Subscription hears = AtlasResources::UpdateAtlas.Subscribe([&] { ++told; });
  Choose(2);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(AtlasResources::GetBlockMaterials(), blocks);
  for (const auto& material : blocks) EXPECT_EQ(material->texture, blocks[0]->texture);
  EXPECT_NE(blocks[0]->texture->Pixels(), classicBlocks);
  EXPECT_NE(items[0]->texture->Pixels(), classicItems);

  // A number without a pack falls back to the pictures of pack 0.
  Choose(7);
  EXPECT_EQ(blocks[0]->texture->Pixels(), classicBlocks) << "a pack that does not exist";
}

}  // namespace
