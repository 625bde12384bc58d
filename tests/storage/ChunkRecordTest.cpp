#include "storage/ChunkRecord.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/maths/Randomizer.h"
#include "engine/Errors.h"
#include "storage/Tags.h"
#include "support/OldWorld.h"
#include "world/Block.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/ChestTileEntity.h"
#include "world/blocks/FurnaceTileEntity.h"
#include "world/blocks/SignTileEntity.h"

using OldWorld::TileEntityOf;

namespace {

constexpr Vector2i kPosition(-1, 2);

struct ChunkRecordTest : testing::Test {
  // Cells of every kind, a furnace, a chest and a sign, and two entities.
  ChunkPtr MakeChunk() const {
    ChunkContentPtr content = ChunkContent::Create();
    Randomizer random(7);
    for (int i = 0; i < Chunk::BLOCKS_COUNT; i += 3) {
      const Block* block = BlockSet::All()[static_cast<size_t>(random.Next(100))];
      content->SetBlock(BlockData(block->Id(), random.Next(256), random.Next(16), random.Next(16)), i);
    }
    for (int column = 0; column < 256; column++) {
      content->SetBlock(BlockData(BlockSet::BEDROCK_ID, 0, 0, 0), column / 16, 0, column % 16);
      content->SetBiome(column / 16, column % 16, static_cast<uint8_t>(random.Next(5)));
    }
    content->SetBlock(BlockData(BlockSet::FURNACE_ID, 2, 0, 0), 3, 70, 5);
    content->SetBlock(BlockData(BlockSet::CHEST_ID, 3, 0, 0), 4, 70, 5);
    content->SetBlock(BlockData(BlockSet::StandingSignId, 9, 0, 0), 5, 70, 5);
    auto chunk = std::make_shared<Chunk>(kPosition, std::move(content));
    chunk->LightCalculated = true;

    auto furnace = std::make_shared<FurnaceTileEntity>();
    furnace->Restore(300, 20);
    furnace->SetItem(FurnaceTileEntity::Fuel, std::make_shared<ItemStack>(BlockSet::WOOD_ID, 3));
    auto chest = std::make_shared<ChestTileEntity>();
    chest->SetItem(26, std::make_shared<ItemStack>(BlockSet::IRON_PICK_ID, 1, -5));
    chest->SetItem(1, std::make_shared<ItemStack>(uint8_t{250}, uint8_t{200}));
    auto sign = std::make_shared<SignTileEntity>();
    sign->SetTitle("Zuhause ✿");
    chunk->AddTileEntity(furnace, {-13, 70, 37});
    chunk->AddTileEntity(chest, {-12, 70, 37});
    chunk->AddTileEntity(sign, {-11, 70, 37});

    NbtCompound pig, sheep;
    pig.Add<std::string>("id", "Pig");
    sheep.Add<std::string>("id", "Sheep");
    chunk->KeepEntities({std::make_shared<NbtCompound>(pig), std::make_shared<NbtCompound>(sheep)});
    return chunk;
  }

  // The least that a record holds.
  static NbtCompound TagsOf(Bytes blocks) {
    NbtCompound level;
    level.Add<Bytes>("Blocks", std::move(blocks));
    level.Add<Bytes>("SkyLight", Bytes(16384, std::byte{0xF4}));
    level.Add<Bytes>("BlockLight", Bytes(16384));
    return level;
  }
  static ChunkPtr Load(const NbtCompound& level) {
    return ChunkRecord::Load(kPosition, WriteNbt(OldWorld::Holding("Level", level)));
  }

  Map map;
};

std::string Describe(const SharedStack& stack) {
  if (!stack) return "-";
  return std::to_string(stack->ItemId()) + "x" + std::to_string(stack->StackSize()) + "/" +
         std::to_string(stack->ItemDurability());
}

}  // namespace

TEST_F(ChunkRecordTest, BringsBackWhatWasStored) {
  const ChunkPtr stored = MakeChunk();
  const ChunkPtr chunk = ChunkRecord::Load(kPosition, ChunkRecord(stored).ToBytes());
  int different = 0;
  for (int i = 0; i < Chunk::BLOCKS_COUNT; i++) {
    BlockData was = stored->Content()->GetBlock(i), is = chunk->Content()->GetBlock(i);
    const bool isOpenDoor = was.Id() == BlockSet::OPENED_WOOD_DOOR_ID || was.Id() == BlockSet::OPENED_IRON_DOOR_ID;
    different += was != is && !isOpenDoor;
  }
  EXPECT_EQ(different, 0);
  EXPECT_EQ(chunk->Content()->Biomes, stored->Content()->Biomes);
  EXPECT_TRUE(chunk->LightCalculated);

  ASSERT_EQ(chunk->TileEntities()->size(), 3u);
  auto furnace = chunk->GetChunkBlockTileEntity<FurnaceTileEntity>({-13, 70, 37});
  EXPECT_EQ(furnace->FurnaceBurnTime(), 300);
  EXPECT_EQ(furnace->CurrentItemBurnTime(), 300);
  EXPECT_EQ(furnace->FurnaceCookTime(), 20);
  EXPECT_EQ(Describe(furnace->GetItem(FurnaceTileEntity::Fuel)), "17x3/0");
  EXPECT_EQ(Describe(furnace->GetItem(FurnaceTileEntity::Result)), "-");
  auto chest = chunk->GetChunkBlockTileEntity<ChestTileEntity>({-12, 70, 37});
  EXPECT_EQ(Describe(chest->GetItem(26)), "37x1/-5");
  EXPECT_EQ(Describe(chest->GetItem(1)), "250x200/0");
  EXPECT_EQ(chunk->GetChunkBlockTileEntity<SignTileEntity>({-11, 70, 37})->Title(), "Zuhause ✿");

  ASSERT_EQ(chunk->EntityRecords().size(), 2u);
  EXPECT_EQ(chunk->EntityRecords()[1]->Get<std::string>("id"), "Sheep");
}

TEST_F(ChunkRecordTest, HasTheTagsThatWorldsHaveAlwaysHad) {
  const ChunkPtr chunk = MakeChunk();
  const NbtCompound root = ReadNbt(ChunkRecord(chunk).ToBytes());
  const auto& level = root.Get<NbtCompound>("Level");
  std::vector<std::string> names;
  for (const NbtTag& tag : level.Tags()) names.push_back(tag.name);
  EXPECT_THAT(names, testing::ElementsAre("xPos", "zPos", "Blocks", "SkyLight", "BlockLight", "Data", "LightCalculated",
                                          "Biomes", "Entities", "TileEntities"));
  EXPECT_EQ(level.Get<int32_t>("xPos"), -1);
  EXPECT_EQ(level.Get<int32_t>("zPos"), 2);
  for (auto [name, size] : {std::pair("Blocks", 32768), {"SkyLight", 16384}, {"BlockLight", 16384}, {"Data", 32768}}) {
    EXPECT_EQ(level.Get<Bytes>(name).size(), static_cast<size_t>(size)) << name;
  }
  const BlockData cell = chunk->GetBlock(9, 41, 6);  // at an odd height, so its light lies in the high half
  const size_t index = 9 * 2048 + 6 * 128 + 41;
  EXPECT_EQ(std::to_integer<int>(level.Get<Bytes>("Blocks")[index]), cell.Id());
  EXPECT_EQ(std::to_integer<int>(level.Get<Bytes>("Data")[index]), cell.Data());
  EXPECT_EQ(std::to_integer<int>(level.Get<Bytes>("SkyLight")[index / 2] >> 4), cell.SkyLight());

  const auto* furnace = level.Get<NbtList>("TileEntities").Values()[0].As<NbtCompound>();
  EXPECT_EQ(furnace->Get<int32_t>("x"), -13);
  EXPECT_EQ(furnace->Get<int32_t>("y"), 70);
  EXPECT_EQ(furnace->Get<int32_t>("z"), 37);
  EXPECT_EQ(furnace->Get<int16_t>("BurnTime"), 300);
  EXPECT_EQ(furnace->Get<NbtList>("Items").Values()[0].As<NbtCompound>()->Get<int16_t>("id"), BlockSet::WOOD_ID);
}

TEST_F(ChunkRecordTest, KeepsTheMomentAtWhichItWasMade) {
  const ChunkPtr chunk = MakeChunk();
  const Bytes before = ChunkRecord(chunk).ToBytes();
  const ChunkRecord record(chunk);
  for (int y = 1; y < 100; y++) chunk->SetBlock(BlockData(BlockSet::SPONGE_ID, 0, 0, 0), 1, y, 1);
  chunk->SetBlock(BlockData(BlockSet::GLASS_ID, 0, 0, 0), 1, 50, 1);
  EXPECT_EQ(record.ToBytes(), before);
  EXPECT_NE(ChunkRecord(chunk).ToBytes(), before);

  // Made anew before the first was needed: only the newest counts.
  const ChunkRecord old(chunk), newest(chunk);
  const Bytes now = old.ToBytes();
  chunk->SetBlock(BlockData(BlockSet::SPONGE_ID, 0, 0, 0), 1, 50, 1);
  EXPECT_EQ(newest.ToBytes(), now);
}

TEST_F(ChunkRecordTest, SetsRightWhatCannotBe) {
  struct Case {
    int stored, y, loaded, isChanged;
  };
  for (auto [stored, y, loaded, isChanged] : std::vector<Case>{
           {BlockSet::STONE_ID, 5, BlockSet::STONE_ID, false},
           {BlockSet::AIR_ID, 0, BlockSet::BEDROCK_ID, false},
           {BlockSet::OPENED_WOOD_DOOR_ID, 5, BlockSet::CLOSED_WOOD_DOOR_ID, true},
           {BlockSet::OPENED_IRON_DOOR_ID, 5, BlockSet::CLOSED_IRON_DOOR_ID, true},
           {BlockSet::SLAB_ID, 5, BlockSet::SLAB_ID, false},
           {6, 5, BlockSet::AIR_ID, true},  // no block has this id
           {BlockSet::StubBlockId, 5, BlockSet::AIR_ID, true},
       }) {
    Bytes blocks(32768);
    blocks[static_cast<size_t>(2 * 2048 + 3 * 128 + y)] = static_cast<std::byte>(stored);
    const ChunkPtr chunk = Load(TagsOf(blocks));
    EXPECT_EQ(chunk->GetBlock(2, y, 3).Id(), loaded) << stored;
    EXPECT_EQ(chunk->GetBlock(2, y, 3).SkyLight(), y % 2 ? 15 : 4) << stored;
    EXPECT_EQ(chunk->Height(2, 3), chunk->GetBlock(2, y, 3).IsTransparent() ? 1 : y + 1) << stored;
    EXPECT_EQ(chunk->WasChanged, isChanged) << stored;
    EXPECT_FALSE(chunk->LightCalculated) << stored;
  }
}

TEST_F(ChunkRecordTest, LosesNoMoreThanTheBadEntry) {
  NbtCompound withoutId, withoutPosition, chest = TileEntityOf("Chest", {-16, 10, 32});
  withoutId.Add<int8_t>("Slot", 4);
  withoutPosition.Add<std::string>("id", "Chest");
  NbtList items, tileEntities;
  for (const NbtCompound& item : {withoutId, CreateItemTag(200, ItemStack(3)), CreateItemTag(5, ItemStack(3, 9))}) {
    items.Add(item);
  }
  chest.Add<NbtList>("Items", std::move(items));
  for (const NbtCompound& tag : {withoutPosition, TileEntityOf("Sign", {-16, 10, 32}), TileEntityOf("Chest", {7, 7, 7}),
                                 TileEntityOf("Chest", {7, -900, 7}), chest}) {
    tileEntities.Add(tag);
  }

  Bytes blocks(32768);
  blocks[10] = std::byte{BlockSet::CHEST_ID};
  NbtCompound level = TagsOf(blocks);
  level.Add<NbtList>("TileEntities", std::move(tileEntities));
  const ChunkPtr chunk = Load(level);
  ASSERT_EQ(chunk->TileEntities()->size(), 1u);
  auto found = chunk->GetChunkBlockTileEntity<ChestTileEntity>({-16, 10, 32});
  EXPECT_EQ(Describe(found->GetItem(5)), "3x9/0");
  EXPECT_EQ(Describe(found->GetItem(4)), "-");
}

TEST_F(ChunkRecordTest, HasRoomForOnlySoManyEntities) {
  struct Case {
    size_t count, bytes, kept;
  };
  for (auto [count, bytes, kept] : {Case{1000, 10, 1000}, {50'000, 10, 2048}, {1, 5'000'000, 0}, {10, 1'000'000, 4}}) {
    NbtCompound entity, level = TagsOf(Bytes(32768));
    entity.Add<Bytes>("Load", Bytes(bytes));
    NbtList entities;
    for (size_t i = 0; i < count; i++) entities.Add(entity);
    level.Add<NbtList>("Entities", std::move(entities));
    EXPECT_EQ(Load(level)->EntityRecords().size(), kept) << count << " of " << bytes;
  }
}

TEST_F(ChunkRecordTest, CutsTheTextOfASignBetweenTwoCharacters) {
  const auto flowers = [](int count) {
    std::string text;
    while (count-- > 0) text += "✿";
    return text;
  };
  NbtCompound sign = TileEntityOf("Sign", {0, 10, 0});
  sign.Add<std::string>("Title", flowers(20'000));
  Bytes blocks(32768);
  blocks[10] = std::byte{BlockSet::StandingSignId};
  NbtCompound level = TagsOf(blocks);
  level.Add<NbtList>("TileEntities", NbtList::Of<NbtCompound>({sign}));
  EXPECT_TRUE(Load(level)->GetChunkBlockTileEntity<SignTileEntity>({-16, 10, 32})->Title() == flowers(170));
}

TEST_F(ChunkRecordTest, IsDamagedWithoutItsCells) {
  EXPECT_THROW(Load(NbtCompound()), IoError);
  EXPECT_THROW(Load(TagsOf(Bytes(32767))), IoError);
  EXPECT_THROW(ChunkRecord::Load(kPosition, Bytes()), IoError);
}

// Wherever a record is damaged, it gives a chunk or an IoError, and nothing else.
TEST_F(ChunkRecordTest, SurvivesDamageOfAnyKind) {
  const Bytes good = ChunkRecord(MakeChunk()).ToBytes();
  const size_t tags = good.size() - 700;  // most of what has a structure lies at the ends
  Randomizer random(3);
  int loaded = 0;
  for (int i = 0; i < 3000; i++) {
    Bytes damaged = good;
    for (int changes = random.Next(1, 6); changes > 0; changes--) {
      const size_t place =
          i % 8 == 0 ? static_cast<size_t>(random.Next(60)) : tags + static_cast<size_t>(random.Next(700));
      damaged[place] = static_cast<std::byte>(random.Next(256));
    }
    if (i % 10 == 0) damaged.resize(static_cast<size_t>(random.Next(static_cast<int>(good.size()))));
    try {
      const ChunkPtr chunk = ChunkRecord::Load(kPosition, damaged);
      ChunkRecord(chunk).ToBytes();
      loaded++;
    } catch (const IoError&) {
    }
  }
  EXPECT_GT(loaded, 300);
}
