/*
 * Checks how worlds in the old region format are read: path queries over tags, the exact bytes of
 * a record, and the turning of records into chunks. The chunk tests write records to region files
 * in a temporary folder and load them through ChunkProcessorOld, whose version can change what a
 * block id means. Some missing tags are filled in and bad entities are left out singly, while
 * damage to the record itself raises IoError.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "storage/DiskFile.h"
#include "storage/old/ChunkProcessorOld.h"
#include "storage/old/NbtFile.h"
#include "storage/old/TagQuery.h"
#include "support/OldWorld.h"
#include "support/TemporaryFolder.h"
#include "world/blocks/ChestTileEntity.h"
#include "world/blocks/FurnaceTileEntity.h"
#include "world/blocks/SignTileEntity.h"

using namespace OldFormat;
using namespace OldWorld;
using namespace std::string_literals;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// Takes a std::string so that zero bytes count. Text containing them needs the s suffix, as a
// plain literal would end at the first zero.
Bytes BytesOf(const std::string& text) {
  const auto bytes = std::as_bytes(std::span(text));
  return {bytes.begin(), bytes.end()};
}

// Works on its own copy, so the argument stays as it was and calls can be nested. The tag is
// replaced if the name exists and added if not.
NbtCompound With(NbtCompound compound, const std::string& name, NbtValue value) {
  compound.Set(name, std::move(value));
  return compound;
}

struct OldChunkTest : testing::Test {
  std::vector<ChunkPtr> Load(const std::vector<Vector2i>& positions, float version = 3.4f) const {
    return ChunkProcessorOld(folder.Path(), VersionPlatform{version}).LoadChunks(positions);
  }
  // Stores the level at place (0, 0) whatever its xPos and zPos say, so a test can load one
  // variant after another. If no chunk comes back, at() throws.
  ChunkPtr Load(const NbtCompound& level, float version = 3.4f) const {
    WriteRecord(folder.Path(), {0, 0}, level);
    return Load(std::vector{Vector2i(0, 0)}, version).at(0);
  }
  // Returns the positions the chunks themselves report, in the order they were loaded, not those
  // asked for.
  std::vector<Vector2i> PositionsLoaded(const std::vector<Vector2i>& positions) const {
    std::vector<Vector2i> loaded;
    for (const ChunkPtr& chunk : Load(positions)) loaded.push_back(chunk->Position());
    return loaded;
  }
  // Needs a record written before, since it changes bytes within the region file of chunks 0 to
  // 31.
  void Overwrite(uint64_t place, const std::string& bytes) const {
    DiskFile::Open(folder / "r.0.0.mcr").WriteAt(place, BytesOf(bytes));
  }
  TemporaryFolder folder;
};

}  // namespace

TEST(TagQuery, WalksTheNamesOfAPath) {
  // The path reads //a\/b/c and has three names: the empty one of the root, then "a/b", whose
  // slash is escaped, then "c".
  TagQuery query("//a\\/b/c");
  EXPECT_EQ(query.Count(), 3);
  EXPECT_EQ(query.Previous(), nullptr);
  EXPECT_EQ(*query.Next(), "");
  EXPECT_EQ(*query.Peek(), "a/b");
  // Peek did not move on, so "a/b" still counts as left.
  EXPECT_EQ(query.TokensLeft(), 2);
  query.Next();
  EXPECT_EQ(*query.Next(), "c");
  EXPECT_EQ(query.Next(), nullptr);
  // The Next that found nothing left the place at "c", so the name before it is "a/b".
  EXPECT_EQ(*query.Previous(), "a/b");
  EXPECT_THROW(query.SetQuery(""), ArgumentError);
  EXPECT_THROW(query.SetQuery("a/b"), ArgumentError);
}

TEST(TagQuery, FindsTagsInCompoundsAndLists) {
  const NbtCompound root = Holding("Level", Home());
  EXPECT_EQ(Query<NbtCompound>(root, "/"), &root);
  EXPECT_EQ(Require<Bytes>(root, "//Level/Blocks").size(), 32768u);
  // A number in a path picks an element of a list, counted from 0.
  EXPECT_EQ(Require<std::string>(root, "//Level/Entities/1/id"), "Item");
  EXPECT_EQ(Require<float>(root, "//Level/Entities/0/Rotation/0"), 90);
  // Names that do not exist and indexes outside a list, negative ones too, give null. "/Level" is
  // among them because the root's own name is empty.
  for (const char* missing : {"/Level", "//Level/Biomes", "//Level/Entities/2/id", "//Level/Entities/-1"}) {
    EXPECT_EQ(Query<NbtCompound>(root, missing), nullptr) << missing;
  }
  // A path that does not fit the tags is an error, not a miss: here a name is used on a list,
  // below a path goes on past a number. The message ends with the tag where it failed.
  EXPECT_THAT([&] { Query<std::string>(root, "//Level/Entities/id"); },
              ThrowsMessage<NbtQueryException>(EndsWith("(Entities)")));
  EXPECT_THAT([&] { Query<int32_t>(root, "//Level/xPos/more"); }, ThrowsMessage<NbtQueryException>(EndsWith("xPos")));
  EXPECT_THROW(Query<int16_t>(root, "//Level/xPos"), WrongTypeError);
  EXPECT_TRUE(Contains<int32_t>(root, "//Level/xPos"));
  // Contains answers false even where Query throws, and for paths that are malformed.
  for (const char* path : {"//Level/Blocks", "//Level/xPos/more", "Level", ""}) {
    EXPECT_FALSE(Contains<int32_t>(root, path)) << path;
  }
}

// Each named tag is a type byte, a name length of two bytes with the high one first, the name and
// the value; FF FF FF FE is -2 and 21 is 33. Items is a compound, not a list, and holds two
// compounds that both have an empty name.
TEST_F(OldChunkTest, RecordsAreTheseBytes) {
  // clang-format off
  const Bytes byHand = BytesOf(
      "\x0A\0\0" "\x0A\0\5Level"
        "\3\0\4xPos\xFF\xFF\xFF\xFE" "\3\0\4zPos\0\0\0\x21"
        "\x09\0\x0CTileEntities\x0A\0\0\0\1"
          "\x08\0\2id\0\5Chest" "\3\0\1x\0\0\0\1" "\3\0\1y\0\0\0\2" "\3\0\1z\0\0\0\3"
          "\x0A\0\5Items"
            "\x0A\0\0" "\1\0\4Slot\0" "\2\0\2id\0\4" "\2\0\6Damage\0\0" "\1\0\5Count\x09" "\0"
            "\x0A\0\0" "\1\0\4Slot\5" "\2\0\2id\0\3" "\2\0\6Damage\0\0" "\1\0\5Count\1" "\0"
          "\0"
        "\0"
      "\0\0"s);
  // clang-format on
  NbtCompound level;
  level.Add<int32_t>("xPos", -2);
  level.Add<int32_t>("zPos", 33);
  level.Add<NbtList>("TileEntities",
                     ListOf({With(TileEntityOf("Chest", {1, 2, 3}), "Items", ItemsOf({{0, 4, 9}, {5, 3, 1}}))}));
  WriteRecord(folder.Path(), {-2, 33}, level);

  const Bytes file = Folders::ReadFile(folder / "r.-1.1.mcr");
  // The table has four bytes for each of 32 by 32 chunks, x running fastest. Chunk (-2, 33) lies
  // in region (-1, 1) at column 30 and row 1, since -2 + 32 = 30 and 33 - 32 = 1.
  const auto entry = file.begin() + 4 * (30 + 32 * 1);
  // Three bytes for the first sector and one for the number of sectors: the record starts at
  // sector 2, which is byte 2 * 4096 = 8192, and takes one sector.
  EXPECT_EQ(Bytes(entry, entry + 4), BytesOf("\0\0\2\1"s));
  // The lowest of four length bytes, enough for a record under 256 bytes. The length includes the
  // compression byte, hence length - 1 bytes of data from offset 5.
  const size_t length = std::to_integer<size_t>(file[8192 + 3]);
  EXPECT_EQ(file[8192 + 4], std::byte{2});
  EXPECT_EQ(Deflate::Unpack(std::span(file).subspan(8192 + 5, length - 1), 1000), byHand);

  const NbtFile read(byHand);
  EXPECT_EQ(read.Coords, Vector2i(-2, 33));
  EXPECT_EQ(Require<NbtCompound>(read.RootTag, "//Level/TileEntities/0/Items").Tags().size(), 2u);
  EXPECT_THROW(ReadNbt(byHand), IoError) << "records of today must not repeat a name";
}

TEST_F(OldChunkTest, KeepsCellsLightAndWhatBlocksHold) {
  NbtCompound furnace = With(TileEntityOf("Furnace", kFurnace), "Items", ItemsOf({{1, BlockSet::Coal, 2}}));
  furnace = With(With(furnace, "BurnTime", int16_t{300}), "CookTime", int16_t{20});
  NbtList tileEntities = Home().Get<NbtList>("TileEntities");
  tileEntities.Add(furnace);
  tileEntities.Add(With(TileEntityOf("Chest", {1, 100, 1}), "Items", ItemsOf({{0, 1, 1}})));  // in the air
  // An unknown id at the chest's own place, which must not push out the chest.
  tileEntities.Add(TileEntityOf("Piano", kChest));
  const ChunkPtr chunk = Load(With(Home(), "TileEntities", tileEntities));

  EXPECT_EQ(chunk->GetBlock(3, 0, 3).Id(), BlockSet::BEDROCK_ID);
  EXPECT_EQ(chunk->GetBlock(kChest).Data(), 2);
  EXPECT_EQ(chunk->GetBlock(kTorch + Vector3i::Up).BlockLight(), BlockSet::traits[BlockSet::TORCH_ID].luminous - 1);
  EXPECT_EQ(chunk->GetBlock(3, kFloor, 3).SkyLight(), 15);
  EXPECT_EQ(chunk->GetBlock(3, kFloor - 1, 3).SkyLight(), 0);
  // Chest, furnace and sign are left. The chest in the air has no block to belong to and the piano
  // is unknown, so both are dropped without an error.
  EXPECT_EQ(chunk->TileEntities()->size(), 3u);
  const auto chest = chunk->GetChunkBlockTileEntity<ChestTileEntity>(kChest);
  for (int slot = 0; slot < 27; slot++) EXPECT_EQ(chest->GetItem(slot) != nullptr, slot == 0 || slot == 5) << slot;
  EXPECT_EQ(chest->GetItem(5)->StackSize(), 3);
  const auto lit = chunk->GetChunkBlockTileEntity<FurnaceTileEntity>(kFurnace);
  EXPECT_EQ(lit->FurnaceBurnTime(), 300);
  EXPECT_EQ(lit->FurnaceCookTime(), 20);
  EXPECT_EQ(lit->GetItem(1)->ItemId(), BlockSet::Coal);
  EXPECT_EQ(chunk->GetChunkBlockTileEntity<SignTileEntity>(kSign)->Title(), "Old home");
}

TEST_F(OldChunkTest, FillsInWhatOldRecordsLack) {
  const NbtCompound meadow = MeadowAt({0, 0});
  // A record without LightCalculated counts as lit; an explicit 0 is needed to say otherwise.
  EXPECT_TRUE(Load(meadow)->LightCalculated);
  EXPECT_FALSE(Load(With(meadow, "LightCalculated", int8_t{0}))->LightCalculated);
  EXPECT_EQ(Load(meadow)->Biome(15, 15), 1);
  EXPECT_EQ(Load(With(meadow, "Biomes", Bytes(256, std::byte{4})))->Biome(15, 15), 4);
  const NbtCompound slabs = With(meadow, "Blocks", Bytes(32768, std::byte{BlockSet::SLAB_ID}));
  EXPECT_EQ(Load(slabs)->GetBlock(1, 1, 1).Id(), BlockSet::SLAB_ID);
  // In version 1.6 the slab id still stood for the double slab, so the version given to the
  // processor changes the block.
  EXPECT_EQ(Load(slabs, 1.6f)->GetBlock(1, 1, 1).Id(), BlockSet::DOUBLE_SLAB_ID);
}

TEST_F(OldChunkTest, CarriesEntitiesOverAndLosesOnlyBadOnes) {
  const NbtCompound horse = With(EntityOf("Horse", {1, 70, 2}, 90, 10), "Saddled", int8_t{1});
  NbtCompound twice = horse;
  // Append adds a second tag of the same name, where Set would replace the first.
  twice.Append("Saddled", int8_t{0});
  // Four of the six are left out: those without Pos, id or Rotation, and the one with a repeated
  // name. The plain horse and the one with Motion remain, in that order.
  const NbtList entities = ListOf({Without(horse, "Pos"), horse, Without(horse, "id"), Without(horse, "Rotation"),
                                   twice, With(horse, "Motion", NbtList::Of({1.f, 2.f, 3.f}))});
  const Chunk::Records records = Load(With(MeadowAt({0, 0}), "Entities", entities))->EntityRecords();
  ASSERT_EQ(records.size(), 2u);
  // On the way x is negated and y lowered by a half. The two angles change places, and a missing
  // Motion becomes zero.
  EXPECT_EQ(ToVector3(records[0]->Get<NbtList>("Pos")), Vector3(-1, 69.5f, 2));
  EXPECT_EQ(ToVector2(records[0]->Get<NbtList>("Rotation")), Vector2(10, 90));
  EXPECT_EQ(ToVector3(records[0]->Get<NbtList>("Motion")), Vector3(0));
  EXPECT_EQ(records[0]->Get<int8_t>("Saddled"), 1);
  EXPECT_EQ(ToVector3(records[1]->Get<NbtList>("Motion")), Vector3(1, 2, 3));
}

TEST_F(OldChunkTest, GivesChunksRegionByRegionWhereTheirRecordsSay) {
  for (Vector2i position : {Vector2i(1, 1), Vector2i(2, 2), Vector2i(-1, 0)}) {
    WriteRecord(folder.Path(), position, MeadowAt(position));
  }
  // Stored at place (3, 3) but saying it is (1, 1), so two records now claim one position.
  WriteRecord(folder.Path(), {3, 3}, With(MeadowAt({1, 1}), "LightCalculated", int8_t{0}));
  // Regions come in the order they are first asked for, so (1, 1) moves up beside (2, 2), ahead of
  // (-1, 0). A chunk without a record, (9, 9), is passed over.
  EXPECT_THAT(PositionsLoaded({{2, 2}, {-1, 0}, {9, 9}, {1, 1}}),
              ElementsAre(Vector2i(2, 2), Vector2i(1, 1), Vector2i(-1, 0)));
  // Chunk 40 lies in region 1, which has no file; that is an error, unlike a missing record in an
  // existing file.
  EXPECT_THROW(PositionsLoaded({{40, 0}}), InvalidOperationError);
  EXPECT_THROW(PositionsLoaded({}), ArgumentError);

  RegionFile region(folder / "r.0.0.mcr", RegionFile::ReadOnly());
  // An empty list asks for all records here, while LoadChunks refuses one.
  const std::vector<NbtFile> all = LoadFiles(region, {});
  ASSERT_EQ(all.size(), 2u);
  EXPECT_TRUE(Contains<int8_t>(all[0].RootTag, "//Level/LightCalculated")) << "the last of two for one place";
}

TEST_F(OldChunkTest, RefusesDamagedRecords) {
  const NbtCompound home = Home();
  for (const char* name : {"xPos", "zPos", "Blocks", "SkyLight", "BlockLight"}) {
    EXPECT_THROW(Load(Without(home, name)), IoError) << name;
  }
  // Biomes may be missing, but if present it needs the right size like the others.
  for (const char* name : {"Blocks", "SkyLight", "Biomes"})
    EXPECT_THROW(Load(With(home, name, Bytes(9))), IoError) << name;
  EXPECT_THROW(Load(With(home, "xPos", int32_t{INT32_MIN})), IoError);
  // Without BurnTime and CookTime, which the furnace loaded further up has. The whole chunk is
  // refused, where a bad entity would just be left out.
  const NbtCompound coldFurnace = With(TileEntityOf("Furnace", kFurnace), "Items", ItemsOf({}));
  EXPECT_THROW(Load(With(home, "TileEntities", ListOf({coldFurnace}))), IoError);
  EXPECT_THAT([] { NbtFile file(BytesOf("\3")); }, ThrowsMessage<IoError>(HasSubstr("TAG_Compound")));
}

TEST_F(OldChunkTest, IgnoresTheCompressionByteButNotTheLength) {
  WriteRecord(folder.Path(), {0, 0}, MeadowAt({0, 0}));
  // The byte after the four of the length names the compression. The data is unpacked as before
  // whatever it says.
  Overwrite(8192 + 4, "\x63");
  EXPECT_EQ(PositionsLoaded({{0, 0}}).size(), 1u);
  // In turn a huge length, -1 if taken as signed, 8192, zero, and 16, which cuts the packed data
  // short.
  for (const std::string& length :
       {"\x7F\xFF\xFF\xFF"s, "\xFF\xFF\xFF\xFF"s, "\0\0\x20\0"s, "\0\0\0\0"s, "\0\0\0\x10"s}) {
    Overwrite(8192, length);
    EXPECT_THROW(PositionsLoaded({{0, 0}}), IoError);
  }
}
