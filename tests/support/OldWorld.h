// Writes worlds as old builds did, for tests and journeys. The game itself only reads them.
//
//   OldWorld::Make(Constants::SavePathMap("Old"));
//
// It is a flat survival world. tests/journeys/README.md tells what stands where in it.
#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "core/Deflate.h"
#include "core/Nbt.h"
#include "storage/Level.h"
#include "storage/LevelFile.h"
#include "storage/RegionFileCache.h"
#include "storage/SavedGame.h"
#include "storage/Tags.h"
#include "terrain/TerrainMethods.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/BlockSet.h"

namespace OldWorld {

// ---- Records ----

struct Stack {
  // Each is a single byte, so an id above 255 cannot be given.
  uint8_t slot, id, count;
};

// A compound whose children all have the empty name.
inline NbtCompound ItemsOf(const std::vector<Stack>& stacks) {
  NbtCompound items;
  for (const Stack& stack : stacks) items.Append("", CreateItemTag(stack.slot, ItemStack(stack.id, stack.count)));
  return items;
}

inline NbtCompound TileEntityOf(const std::string& id, Vector3i block) {
  NbtCompound tag;
  tag.Add<std::string>("id", id);
  tag.Add<int32_t>("x", block.x);
  tag.Add<int32_t>("y", block.y);
  tag.Add<int32_t>("z", block.z);
  return tag;
}

// It stands on the floor of that cell of the map.
inline NbtCompound EntityOf(const std::string& id, Vector3i block, float yaw = 0, float pitch = 0) {
  NbtCompound tag;
  tag.Add<std::string>("id", id);
  // The scene's x runs against the map's, and a cell's floor lies half a block below its middle:
  // block {4, 64, 12} gives -4, 63.5, 12. The factors of 1.0 also make doubles of the ints, which
  // a braced list would not convert by itself.
  tag.Add<NbtList>("Pos", NbtList::Of<double>({-1.0 * block.x, block.y - 0.5, 1.0 * block.z}));
  tag.Add<NbtList>("Rotation", NbtList::Of({yaw, pitch}));
  return tag;
}

inline NbtList ListOf(const std::vector<NbtCompound>& tags) {
  // The type is given at the start, so that a list without tags still says what it would hold.
  NbtList list(NbtType::Compound);
  for (const NbtCompound& tag : tags) list.Add(tag);
  return list;
}

inline NbtCompound Holding(const std::string& name, NbtCompound content) {
  NbtCompound root;
  root.Add<NbtCompound>(name, std::move(content));
  return root;
}

// Looks at the top level only and keeps the order of the rest. A name that is not there gives an
// equal copy.
inline NbtCompound Without(const NbtCompound& compound, std::string_view name) {
  NbtCompound rest;
  for (const NbtTag& tag : compound.Tags()) {
    if (tag.name != name) rest.Append(tag.name, tag.value);
  }
  return rest;
}

// `level` is what the record's root holds as Level.
inline void WriteRecord(const std::filesystem::path& regionFolder, Vector2i position, const NbtCompound& level) {
  // Takes the record unpacked, whereas Make packs its records itself and calls WritePacked. The
  // cache is a temporary and ends with this statement.
  RegionFileCache().Write(regionFolder, position, WriteNbt(Holding("Level", level)));
}

inline void WriteSavedChunks(const std::filesystem::path& file, const std::vector<Vector2i>& positions) {
  NbtList coords(NbtType::List);
  // Each chunk is a list of its own, X before Z, inside the list Coords.
  for (Vector2i position : positions) coords.Add(NbtList::Of({position.X, position.Z}));
  NbtCompound data;
  data.Add<NbtList>("Coords", std::move(coords));
  Folders::ReplaceFile(file, Deflate::ToGzip(WriteNbt(Holding("Data", std::move(data)))));
}

// ---- The land ----

constexpr int kFloor = FlatTerrainGenerator::GroundHeight + 1;
// All lie in the first layer above the ground and have x and z within 0 to 15. So they are cells
// of chunk (0, 0), and serve both as places in the world and as local cells for IndexOf.
constexpr Vector3i kPlayer{8, kFloor, 4}, kChest{6, kFloor, 8}, kFurnace{8, kFloor, 8}, kSign{10, kFloor, 8},
    kTorch{12, kFloor, 8}, kSheep{4, kFloor, 12}, kDroppedItem{12, kFloor, 13};

// Cells run up along y first, then z, then x: {1, 3, 2} is 2048 + 256 + 3 = 2307. The parts share
// no bits only while x and z are below 16 and y is below 128.
constexpr size_t IndexOf(Vector3i local) {
  return static_cast<size_t>(local.x << 11 | local.z << 7 | local.y);
}

// The least that a record holds: a meadow under the open sky, with a block of gold in its first corner.
inline NbtCompound MeadowAt(Vector2i position) {
  // Built once and then copied for each chunk. The position must therefore go into the copy below,
  // not in here.
  static const NbtCompound meadow = [] {
    Bytes blocks(32768), skyLight(16384);
    for (size_t i = 0; i < blocks.size(); i++) {
      const int y = i % 128;
      // Cells from kFloor upwards keep their 0, which is air.
      if (y < kFloor) blocks[i] = std::byte(y == kFloor - 1 ? BlockSet::DIRT_WITH_GRASS_ID : BlockSet::DIRT_ID);
      // Two cells share a byte of light, the even y in the low half and the odd y in the high
      // half. Under the open sky y = 100 adds 0x0F and y = 101 adds 0xF0 to the same byte.
      if (y >= kFloor) skyLight[i / 2] |= std::byte(15 << y % 2 * 4);
    }
    blocks[IndexOf({0, kFloor - 1, 0})] = std::byte{BlockSet::GOLD_BLOCK_ID};
    NbtCompound level;
    level.Add<Bytes>("Blocks", std::move(blocks));
    level.Add<Bytes>("SkyLight", std::move(skyLight));
    level.Add<Bytes>("BlockLight", Bytes(16384));
    return level;
  }();
  NbtCompound level = meadow;
  level.Add<int32_t>("xPos", position.X);
  level.Add<int32_t>("zPos", position.Z);
  return level;
}

// What the torch sheds on its own chunk.
inline Bytes TorchLight() {
  Bytes light(16384);
  for (int i = 0; i < 32768; i++) {
    // Undoes IndexOf: 2307 gives x 1, y 3 and z 2 again.
    const Vector3i cell(i >> 11, i & 127, i >> 7 & 15), way = cell - kTorch;
    // The light loses one level for each step along an axis: two cells aside and one up, it is 3
    // below the torch's own. The height needs no std::abs, since cells below the torch are left
    // out in the next line.
    const int level = BlockSet::traits[BlockSet::TORCH_ID].luminous - std::abs(way.x) - way.y - std::abs(way.z);
    if (cell.y >= kFloor && level > 0) light[static_cast<size_t>(i / 2)] |= std::byte(level << i % 2 * 4);
  }
  return light;
}

// Chunk (0, 0).
inline NbtCompound Home() {
  NbtCompound level = MeadowAt({0, 0});
  // The blocks are taken out, changed and set back below. Data has a whole byte for each cell, so
  // its index is not halved as that of the light is.
  Bytes blocks = level.Get<Bytes>("Blocks"), data(32768);
  blocks[IndexOf(kChest)] = std::byte{BlockSet::CHEST_ID};
  blocks[IndexOf(kFurnace)] = std::byte{BlockSet::FURNACE_ID};
  blocks[IndexOf(kSign)] = std::byte{BlockSet::StandingSignId};
  blocks[IndexOf(kTorch)] = std::byte{BlockSet::TORCH_ID};
  data[IndexOf(kChest)] = data[IndexOf(kFurnace)] = std::byte{2};
  data[IndexOf(kTorch)] = std::byte{5};  // upright
  level.Set("Blocks", std::move(blocks));
  level.Set("Data", std::move(data));
  level.Set("BlockLight", TorchLight());

  // Each takes its coordinates from the same constant as its block above. Move both by changing
  // the constant.
  NbtCompound chest = TileEntityOf("Chest", kChest), furnace = TileEntityOf("Furnace", kFurnace);
  NbtCompound sign = TileEntityOf("Sign", kSign);
  chest.Add<NbtCompound>("Items", ItemsOf({{0, BlockSet::Coal, 12}, {5, BlockSet::WOOD_ID, 3}}));
  furnace.Add<int16_t>("BurnTime", 0);
  furnace.Add<int16_t>("CookTime", 0);
  furnace.Add<NbtCompound>("Items", ItemsOf({{0, BlockSet::IRON_ORE_ID, 4}}));
  sign.Add<std::string>("Title", "Old home");
  level.Add<NbtList>("TileEntities", ListOf({chest, furnace, sign}));

  NbtCompound sheep = EntityOf("Sheep", kSheep, 90, 0), item = EntityOf("Item", kDroppedItem);
  sheep.Add<int16_t>("Health", 5);
  item.Add<int16_t>("ItemId", BlockSet::STICK_ID);
  item.Add<int8_t>("Count", 2);
  item.Add<int16_t>("Damage", 0);
  item.Add<int64_t>("CreateTime", 1000);
  level.Add<NbtList>("Entities", ListOf({sheep, item}));
  return level;
}

// ---- The whole ----

inline void WriteLevel(const std::filesystem::path& file) {
  Level level;
  level.time = 1000;
  level.seed = 7;
  level.mapType = MapType::Flat;
  level.mobType = MobType::Peaceful;
  level.gameType = GameType::Survival;
  // The player's position is one of the scene, but the spawn point is a cell of the map.
  level.player.position = Vector3i::Map2ScenePosition(kPlayer);
  level.player.spawnWorldPosition = kPlayer;
  level.player.health = 15;
  level.player.foodLevel = 14;
  level.player.mainInventory[0] = std::make_shared<ItemStack>(BlockSet::COBBLE_ID, 7);
  // Level writes all the tags, and reading its bytes back gives a compound in which the two
  // versions can be replaced by old ones.
  NbtCompound data = ReadNbt(level.ToBytes()).Get<NbtCompound>("Data");
  data.Set("MapVersion", int32_t{1});
  data.Set("BuildVersion", std::string("3.4_u"));
  LevelFile::Write(file, WriteNbt(Holding("Data", std::move(data))));
}

// So many chunks, in a square that begins at (-1, -1), column by column; at least 4.
inline std::vector<Vector2i> PositionsOf(int chunks) {
  // For 9 the side is 3: i = 0 gives (-1, -1), i = 4 gives (0, 0) and i = 8 gives (1, 1). With 3
  // chunks the side is 2 and the list ends at (0, -1), so Home would be missing.
  const int side = static_cast<int>(std::ceil(std::sqrt(chunks)));
  std::vector<Vector2i> positions;
  for (int i = 0; i < chunks; i++) positions.emplace_back(i / side - 1, i % side - 1);
  return positions;
}

// Everything is on disk before Init runs. The list of saved chunks and the region files come from
// the same positions, so that they agree.
inline SavedGame Make(const std::filesystem::path& folder, int chunks = 9) {
  SavedGame game(folder, folder.filename());
  WriteLevel(game.LevelFile());
  const std::vector<Vector2i> positions = PositionsOf(chunks);
  WriteSavedChunks(game.SavedChunks(), positions);
  RegionFileCache files;
  for (Vector2i position : positions) {
    const NbtCompound level = position == Vector2i(0, 0) ? Home() : MeadowAt(position);
    files.WritePacked(game.RegionDirectory(), position, Deflate::ToZlib(WriteNbt(Holding("Level", level)), 1));
  }
  game.Init();
  return game;
}

// Its last chunk loses its blocks, so that a conversion fails near its end.
inline void Damage(const SavedGame& game, int chunks = 9) {
  // Needs the number that Make was given, or it strikes another chunk. With 9 it is (1, 1); with 4
  // it is (0, 0), and Home is replaced by a bare meadow.
  const Vector2i last = PositionsOf(chunks).back();
  WriteRecord(game.RegionDirectory(), last, Without(MeadowAt(last), "Blocks"));
}

}  // namespace OldWorld
