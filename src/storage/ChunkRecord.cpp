/*
 * Turns a chunk into the NBT bytes of a record and back. The constructor takes hold of one moment:
 * the chunk remembers its cells until the destructor lets them go, while entity records and tile
 * entities are taken over at once. ToBytes can therefore run later and on another thread. Load
 * reads the cells first, because the heights come from them and each tile entity is made by the
 * block at its place. Both ways share the cell order and the packing of light, so they must change
 * together.
 */
#include "storage/ChunkRecord.h"

#include <algorithm>
#include <array>
#include <memory>
#include <string>
#include <utility>

#include "core/NbtMemory.h"
#include "core/log/SLogger.h"
#include "storage/Tags.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/FurnaceTileEntity.h"
#include "world/blocks/SignTileEntity.h"

namespace {

constexpr size_t kCells = Chunk::BLOCKS_COUNT;
// Of one chunk, far above what play can make: a small file must not unfold into gigabytes.
constexpr size_t kMostEntities = 2048, kMostEntityBytes = 4 << 20;

// Records hold the cells column by column.
constexpr size_t IndexOf(int x, int y, int z) {
  // The y takes the low seven bits and must stay below 128, or it would run into z. The cell (1,
  // 70, 2) lies at 2048 + 256 + 70 = 2374.
  return static_cast<size_t>(x << 11 | z << 7 | y);
}

NbtCompound ToTag(TileEntity& tileEntity, Vector2i chunk) {
  // Tile entities know their place within the chunk, but tags hold the one in the world, which
  // ReadTileEntity turns back.
  const Vector3i position = Chunk::ToWorldPosition(chunk, tileEntity.Local());
  NbtCompound tag;
  tag.Add<std::string>("id", std::string(tileEntity.Id()));
  tag.Add<int32_t>("x", position.x);
  tag.Add<int32_t>("y", position.y);
  tag.Add<int32_t>("z", position.z);
  if (auto* furnace = dynamic_cast<FurnaceTileEntity*>(&tileEntity)) {
    tag.Add<int16_t>("BurnTime", static_cast<int16_t>(furnace->FurnaceBurnTime()));
    tag.Add<int16_t>("CookTime", static_cast<int16_t>(furnace->FurnaceCookTime()));
  }
  if (IInventory* inventory = tileEntity.Inventory()) {
    NbtList items;
    // Counts empty slots as well, since the stored number is what puts a stack back where it was.
    uint8_t slot = 0;
    for (const SharedStack& stack : inventory->Contents()) {
      if (stack) items.Add(CreateItemTag(slot, *stack));
      slot++;
    }
    if (!items.Values().empty()) tag.Add<NbtList>("Items", std::move(items));
  }
  if (auto* sign = dynamic_cast<SignTileEntity*>(&tileEntity)) tag.Add<std::string>("Title", sign->Title());
  return tag;
}

// ---- Reading ----

// What each stored id becomes: none is lost but those of blocks that don't exist.
struct Corrections {
  std::array<BlockData, 256> cells;
  std::array<bool, 256> areChanges{};  // to be stored again

  Corrections() {
    for (int id = 0; id < 256; id++) {
      int corrected = id;
      // The order matters: an opened door is closed first, and then the closed one is checked too,
      // so it turns to air if no such block is present.
      if (id == BlockSet::OPENED_WOOD_DOOR_ID) corrected = BlockSet::CLOSED_WOOD_DOOR_ID;
      if (id == BlockSet::OPENED_IRON_DOOR_ID) corrected = BlockSet::CLOSED_IRON_DOOR_ID;
      if (!BlockSet::IsPresent(corrected)) corrected = BlockSet::AIR_ID;
      cells[static_cast<size_t>(id)] = BlockData(corrected, 0, 0, 0);
      areChanges[static_cast<size_t>(id)] = corrected != id;
    }
  }
};

const Bytes& CellsIn(const NbtCompound& level, const char* name, size_t size) {
  const Bytes& bytes = level.Get<Bytes>(name);
  // Lets ReadCells index the array without further checks. A longer one is accepted, and its end
  // is ignored.
  if (bytes.size() < size) throw IoError(std::string("The record is too short: ") + name);
  return bytes;
}

// Whether anything is to be stored again.
bool ReadCells(const NbtCompound& level, ChunkContent& content) {
  // Built on the first call; when several threads load at once, the language lets one build it
  // while the others wait.
  static const Corrections corrections;
  const Bytes& blocks = CellsIn(level, "Blocks", kCells);
  const Bytes& skyLight = CellsIn(level, "SkyLight", kCells / 2);
  const Bytes& blockLight = CellsIn(level, "BlockLight", kCells / 2);
  const Bytes* data = level.Find<Bytes>("Data");
  bool isChanged = false;
  for (int x = 0; x < 16; x++) {
    for (int z = 0; z < 16; z++) {
      int height = 0;
      for (int y = 0; y < Chunk::SIZE_Y; y++) {
        const size_t index = IndexOf(x, y, z);
        // The lowest layer becomes bedrock whatever the record holds there.
        const auto id = y == 0 ? size_t{BlockSet::BEDROCK_ID} : std::to_integer<size_t>(blocks[index]);
        // Two cells share a byte of light, the even y in its low half. For y = 5 the shift is 1 *
        // 4 = 4, which brings the high half down.
        const int shift = y % 2 * 4;
        BlockData cell = corrections.cells[id];
        isChanged |= corrections.areChanges[id];
        // The tag may be missing or too short; cells beyond its end keep the 0 from the table.
        if (data && index < data->size()) cell.SetData(std::to_integer<int>((*data)[index]));
        cell.SetSkyLight(std::to_integer<int>(skyLight[index / 2]) >> shift);
        cell.SetBlockLight(std::to_integer<int>(blockLight[index / 2]) >> shift);
        content.SetBlock(cell, x, y, z);
        // As y rises, the last hit wins: a column whose highest opaque cell is at 63 gets 64, and
        // one without any keeps 0.
        if (!cell.IsTransparent()) height = y + 1;
      }
      content.SetHeight(x, z, height);
    }
  }
  return isChanged;
}

void ReadBiomes(const NbtCompound& level, ChunkContent& content) {
  const Bytes* biomes = level.Find<Bytes>("Biomes");
  // A missing or short array is not read in part; the biomes then stay as the content was created
  // with them.
  if (!biomes || biomes->size() < content.Biomes.size()) return;
  for (size_t i = 0; i < content.Biomes.size(); i++) content.Biomes[i] = std::to_integer<uint8_t>((*biomes)[i]);
}

Chunk::Records ReadEntities(const NbtCompound& level) {
  Chunk::Records entities;
  size_t room = kMostEntityBytes, lost = 0;
  ForEachTag(level, "Entities", [&](const NbtCompound& entity) {
    const size_t bytes = MemoryOf(entity);
    // An entity that is too big is passed over without ending the search, as a smaller one behind
    // it may still fit. The check also keeps the subtraction below from wrapping around.
    if (entities.size() == kMostEntities || bytes > room) return void(++lost);
    room -= bytes;
    entities.push_back(std::make_shared<const NbtCompound>(entity));
  });
  if (lost > 0) SLogger::LogError("Entities that a chunk has no room for are lost: " + std::to_string(lost));
  return entities;
}

void ReadTileEntity(const NbtCompound& tag, Chunk& chunk) {
  const Vector3i position(tag.Number<int32_t>("x"), tag.Number<int32_t>("y"), tag.Number<int32_t>("z"));
  const BlockData cell = chunk.GetBlock(Chunk::ToLocalPosition(position));
  // The block decides what is made, not the tag: a tag whose id does not match the block now in
  // the cell is dropped. This is why the cells must be in the chunk before.
  const SharedTileEntity tileEntity = cell.HasTileEntity() ? cell.Block()->CreateTileEntity() : nullptr;
  if (!tileEntity || tileEntity->Id() != tag.Get<std::string>("id")) return;

  if (auto* furnace = dynamic_cast<FurnaceTileEntity*>(tileEntity.get())) {
    furnace->Restore(tag.Number<int16_t>("BurnTime", 0), tag.Number<int16_t>("CookTime", 0));
  }
  if (auto* sign = dynamic_cast<SignTileEntity*>(tileEntity.get())) sign->Restore(tag.Get<std::string>("Title"));
  if (IInventory* inventory = tileEntity->Inventory()) {
    ForEachTag(tag, "Items",
               [&](const NbtCompound& item) { inventory->SetItem(item.Number<uint8_t>("Slot"), ReadItemTag(item)); });
  }
  chunk.AddTileEntity(tileEntity, position);
}

}  // namespace

// ---- Writing ----

ChunkRecord::ChunkRecord(ChunkPtr chunk)
    : _chunk(std::move(chunk)),
      _moment(_chunk->Remember()),
      _entities(_chunk->EntityRecords()),
      _hasEntities(!_chunk->Entities()->empty()) {
  // Written to tags at once, since tile entities go on working and the remembered moment gives
  // back only the chunk's content.
  for (const SharedTileEntity& tileEntity : _chunk->TileEntities()) {
    _tileEntities.push_back(ToTag(*tileEntity, _chunk->Position()));
  }
}

Bytes ChunkRecord::ToBytes() const {
  // Read the other way round, a light calculation that ends in between could mark cells as lit
  // that were read before it.
  const bool isLightCalculated = _chunk->LightCalculated;  // before the cells are read
  const ChunkContentPtr content = _chunk->Remembered(_moment);
  Bytes blocks(kCells), data(kCells), skyLight(kCells / 2), blockLight(kCells / 2), biomes(content->Biomes.size());
  for (int x = 0; x < 16; x++) {
    for (int z = 0; z < 16; z++) {
      for (int y = 0; y < Chunk::SIZE_Y; y++) {
        const BlockData cell = content->GetBlock(x, y, z);
        const size_t index = IndexOf(x, y, z);
        const int shift = y % 2 * 4;
        blocks[index] = static_cast<std::byte>(cell.IsEmpty() ? 0 : cell.Id());
        data[index] = static_cast<std::byte>(cell.Data());
        // Joins both halves of a byte, which needs an array that starts with zeros and light of at
        // most four bits: 15 at an odd y adds 15 << 4 = 240.
        skyLight[index / 2] |= static_cast<std::byte>(cell.SkyLight() << shift);
        blockLight[index / 2] |= static_cast<std::byte>(cell.BlockLight() << shift);
      }
    }
  }
  std::transform(content->Biomes.begin(), content->Biomes.end(), biomes.begin(),
                 [](uint8_t biome) { return std::byte{biome}; });

  NbtCompound level;
  level.Add<int32_t>("xPos", _chunk->Position().X);
  level.Add<int32_t>("zPos", _chunk->Position().Z);
  level.Add<Bytes>("Blocks", std::move(blocks));
  level.Add<Bytes>("SkyLight", std::move(skyLight));
  level.Add<Bytes>("BlockLight", std::move(blockLight));
  level.Add<Bytes>("Data", std::move(data));
  level.Add<int8_t>("LightCalculated", isLightCalculated);
  level.Add<Bytes>("Biomes", std::move(biomes));
  // When the chunk has entities but none with a record, the tag is still written, as an empty list
  // whose type is named outright.
  if (_hasEntities || !_entities.empty()) {
    NbtList entities(NbtType::Compound);
    for (const auto& entity : _entities) entities.Add(*entity);
    level.Add<NbtList>("Entities", std::move(entities));
  }
  if (!_tileEntities.empty()) {
    NbtList tileEntities;
    for (const NbtCompound& tileEntity : _tileEntities) tileEntities.Add(tileEntity);
    level.Add<NbtList>("TileEntities", std::move(tileEntities));
  }
  NbtCompound root;
  root.Add<NbtCompound>("Level", std::move(level));
  return WriteNbt(root);
}

// ---- Reading ----

ChunkPtr ChunkRecord::Load(Vector2i position, std::span<const std::byte> record, std::optional<int32_t> seed) {
  const NbtCompound root = ReadNbt(record);
  const auto& level = root.Get<NbtCompound>("Level");
  ChunkContentPtr content = ChunkContent::Create();
  const bool isChanged = ReadCells(level, *content);
  ReadBiomes(level, *content);

  auto chunk = seed ? std::make_shared<Chunk>(position, std::move(content), *seed)
                    : std::make_shared<Chunk>(position, std::move(content));
  // Corrected ids make the chunk count as changed, so that ChunkStore picks it for a save and the
  // record is set right on disk.
  chunk->WasChanged = isChanged;
  chunk->LightCalculated = level.Number<int>("LightCalculated", 0) == 1;
  chunk->KeepEntities(ReadEntities(level));
  // Last, because each tag is checked against the blocks that the chunk already holds.
  ForEachTag(level, "TileEntities", [&](const NbtCompound& tileEntity) { ReadTileEntity(tileEntity, *chunk); });
  return chunk;
}
