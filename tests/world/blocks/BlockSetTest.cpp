/*
 * Goes through the fixed tables of blocks, items, recipes and texts and checks that they agree
 * with one another. Most tests walk all ids of a byte or all entries of a table, so a new block or
 * item is covered as soon as it is registered. The rest pin down single ids: the gaps, the values
 * outside the range and the items that place a block of another id. No world is needed, only the
 * tables.
 */
#include "world/blocks/BlockSet.h"

#include <gtest/gtest.h>

#include <set>

#include "core/text/LanguageWrapper.h"
#include "engine/Errors.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"
#include "world/items/CraftingFactory.h"
#include "world/items/FurnaceFactory.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"
#include "world/items/Potion.h"

using namespace BlockSet;

// The lists are compared in order, so All() has to go up by id and name no block twice.
TEST(BlockSet, KnowsItsIds) {
  std::vector<int> listed, present;
  for (const Block* block : All()) listed.push_back(block->Id());
  for (int id = 0; id < 256; ++id) {
    if (IsPresent(id)) present.push_back(id);
  }
  EXPECT_EQ(listed, present);
  // Find gives a block for 255 and for -1 although neither is present. A result that isn't null
  // therefore doesn't prove that the id is a listed block.
  for (auto [id, isPresent, isFound] : std::vector<std::tuple<int, bool, bool>>{
           {0, false, false}, {1, true, true}, {254, false, false}, {255, false, true}, {-1, false, true}}) {
    EXPECT_EQ(IsPresent(id), isPresent) << id;
    EXPECT_EQ(Find(id) != nullptr, isFound) << id;
  }
  EXPECT_THROW(Find(256), IndexOutOfRangeError);
}

// Hot loops read the traits, everything else the blocks.
TEST(BlockSet, TellsTheSameByIdAndByBlock) {
  for (int id = 0; id < 256; ++id) {
    const Block* block = Find(id);
    const Traits& known = traits[static_cast<size_t>(id)];
    // Stops at the first mismatch, because the lines below rely on both sides agreeing that the
    // block exists. Id 255 is checked as well, since Find knows it.
    ASSERT_EQ(known.registered, block != nullptr) << id;
    if (!block) continue;
    EXPECT_EQ(known.opaque, !block->Transparent()) << id;
    EXPECT_EQ(known.obstacle, block->IsObstacle()) << id;
    EXPECT_EQ(known.randomTicks, block->NeedsRandomTicks()) << id;
    EXPECT_EQ(known.particles, block->NeedGenerateParticles()) << id;
    EXPECT_EQ(known.tileEntity, block->HasTileEntity()) << id;
    // A tile entity is announced in two places and created in a third. All three must change
    // together when a block gains or loses one.
    EXPECT_EQ(known.tileEntity, block->CreateTileEntity() != nullptr) << id;
    EXPECT_EQ(known.luminous, block->Luminous()) << id;
  }
}

TEST(BlockSet, DrawsFacesFromTheAtlas) {
  for (const Block* block : All()) {
    // Metadata a block has no use for must still give a valid part of the atlas.
    for (int metadata = 0; metadata < 256; ++metadata) {
      for (int i = 0; i < 6; ++i) {
        auto face = static_cast<CubeFace>(i);
        for (Rectangle part :
             {block->GetFace(face, CardinalDirections::North, metadata), block->GetPreviewFace(face, metadata)}) {
          // Atlas coordinates run from 0 to 1. The assertion stops at the first bad part, where
          // one block alone could otherwise fail 256 * 6 * 2 = 3072 times.
          bool isInside = part.x >= 0 && part.y >= 0 && part.x + part.width <= 1 && part.y + part.height <= 1;
          ASSERT_TRUE(isInside) << block->Name() << " " << metadata << " " << i;
        }
      }
    }
  }
}

TEST(ItemSet, HasAnItemForEveryBlockOfThePaletteAndFindsItemsByName) {
  for (const Block* block : All()) {
    // A block may lack an item only if it keeps itself out of the palette.
    EXPECT_TRUE(block->DontAddToPalette() || ItemSet::Find(block->Id())) << block->Name();
  }
  // Unlike the lookup of blocks, this one answers null for -1 and 256 too.
  for (int id : {-1, 0, 67, 254, 256}) EXPECT_EQ(ItemSet::Find(id), nullptr) << id;
  EXPECT_EQ(ItemSet::Find("ItemSet_SHEARS")->Id(), SHEARS_ID);
  EXPECT_EQ(ItemSet::Find("No such name"), nullptr);
}

TEST(ItemSet, PlacesTheRightBlocks) {
  // Pairs of an item and the block it places. Items 123, 124 and 125 place 62, 65 and 75, the
  // cells of the doors and the bed, while the last three pairs are blocks that place themselves.
  for (auto [item, block] : std::vector<std::pair<int, int>>{{123, 62},
                                                             {124, 65},
                                                             {125, 75},
                                                             {199, 197},
                                                             {205, 85},
                                                             {225, 216},
                                                             {153, 154},
                                                             {193, 195},
                                                             {194, 196},
                                                             {166, 167},
                                                             {168, 169},
                                                             {1, 1},
                                                             {44, 44},
                                                             {207, 207}})
    EXPECT_EQ(ItemSet::Find(item)->GetBlockId(), block) << item;
}

TEST(Texts, NameEverything) {
  // A set, because blocks and their items can share a name and each text needs only one look.
  std::set<std::string> keys;
  for (const Block* block : All()) keys.insert(block->Name());
  for (const Item* item : ItemSet::All()) {
    keys.insert(item->Name());
    for (const ItemStack& stack : item->GetSubItems()) keys.insert(stack.ItemName());
  }
  for (const Recipe* recipe : CraftingFactory::AllRecipes())
    keys.insert("CraftRecipe_" + std::to_string(recipe->result.id));
  for (int id = 0; id < 256; ++id) {
    ItemStack source(static_cast<uint8_t>(id));
    // The key names what comes out of the furnace, not what goes in.
    if (FurnaceFactory::ItemIsSource(&source))
      keys.insert("FurnaceRecipe_" + std::to_string(FurnaceFactory::GetSmeltedId(&source)));
  }
  for (uint8_t id : {Potion::Hunger, Potion::Poison}) keys.insert(Potion::GetPotion(id)->name);

  std::string text;
  // TryGet has to run first, as it fills the text that is then tested. A key that exists but has
  // an empty text fails as well.
  for (const std::string& key : keys) EXPECT_TRUE(LanguageWrapper::TryGet(text, key) && !text.empty()) << key;
}
