// An old record is rewritten as one of today, tag by tag, and then loaded like any other.

#include "storage/old/ChunkProcessorOld.h"

#include <algorithm>
#include <string>
#include <unordered_map>
#include <utility>

#include "core/log/SLogger.h"
#include "storage/ChunkRecord.h"
#include "storage/Tags.h"
#include "storage/old/NbtFile.h"
#include "storage/old/TagQuery.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/BlockSet.h"

using OldFormat::Query;
using OldFormat::Require;

namespace {

constexpr size_t kColumns = 256;
constexpr int32_t kNoSeed = 0;               // these chunks are never played
constexpr int32_t kFarthestChunk = 1 << 26;  // beyond, its blocks have no coordinates

NbtCompound RenewEntity(const NbtCompound& old) {
  Require<std::string>(old, "//id");
  ToVector3(Require<NbtList>(old, "//Pos"));
  const Vector2 turn = ToVector2(Require<NbtList>(old, "//Rotation"));
  NbtCompound entity = ReadNbt(WriteNbt(old));  // refuses names that come twice, which would cost the whole chunk
  entity.Set("Rotation", NbtList::Of({turn.y, turn.x}));
  if (!entity.Find<NbtList>("Motion")) entity.Set("Motion", NbtList::Of({0.f, 0.f, 0.f}));
  return entity;
}

NbtList RenewItems(const NbtValue& old) {
  if (const auto* list = old.As<NbtList>()) return *list;
  const auto* compound = old.As<NbtCompound>();
  if (!compound) throw WrongTypeError("The tag has another type: //Items");
  NbtList items;
  for (const NbtTag& item : compound->Tags()) items.Add(item.value);
  return items;
}

// None for a tile entity without items or title.
std::optional<NbtCompound> RenewTileEntity(const NbtCompound& old) {
  const auto& id = Require<std::string>(old, "//id");
  for (const char* axis : {"//x", "//y", "//z"}) Require<int32_t>(old, axis);
  if (id == "Sign") return Query<std::string>(old, "//Title") ? std::optional(old) : std::nullopt;

  const NbtValue* items = old.FindValue("Items");
  if (!items || (id != "Chest" && id != "Furnace")) return std::nullopt;
  if (id == "Furnace") {
    for (const char* time : {"//BurnTime", "//CookTime"}) Require<int16_t>(old, time);
  }
  NbtCompound tileEntity = old;
  tileEntity.Set("Items", RenewItems(*items));
  return tileEntity;
}

NbtList RenewEntities(const NbtCompound& oldLevel) {
  NbtList entities(NbtType::Compound);
  ForEachTag(oldLevel, "Entities", [&](const NbtCompound& old) { entities.Add(RenewEntity(old)); });
  return entities;
}

NbtList RenewTileEntities(const NbtCompound& oldLevel) {
  NbtList tileEntities(NbtType::Compound);
  const auto* list = Query<NbtList>(oldLevel, "//TileEntities");
  if (!list) return tileEntities;
  for (const NbtValue& value : list->Values()) {
    const auto* old = value.As<NbtCompound>();
    if (!old) throw WrongTypeError("The tag has another type: //TileEntities");
    if (std::optional<NbtCompound> tileEntity = RenewTileEntity(*old)) tileEntities.Add(std::move(*tileEntity));
  }
  return tileEntities;
}

ChunkPtr CreateChunk(const OldFormat::NbtFile& file, const VersionPlatform& version) {
  for (int32_t coordinate : {file.Coords.X, file.Coords.Z}) {
    if (coordinate < -kFarthestChunk || coordinate > kFarthestChunk) throw IoError("The record lies beyond all land");
  }
  const auto& old = Require<NbtCompound>(file.RootTag, "//Level");
  Bytes blocks = Require<Bytes>(old, "//Blocks");
  if (version.HasOldSlabs()) {
    std::ranges::replace(blocks, std::byte{BlockSet::SLAB_ID}, std::byte{BlockSet::DOUBLE_SLAB_ID});
  }

  NbtCompound level;
  level.Add<Bytes>("Blocks", std::move(blocks));
  level.Add<Bytes>("SkyLight", Require<Bytes>(old, "//SkyLight"));
  level.Add<Bytes>("BlockLight", Require<Bytes>(old, "//BlockLight"));
  if (const auto* data = old.Find<Bytes>("Data")) level.Add<Bytes>("Data", *data);
  if (const auto* biomes = old.Find<Bytes>("Biomes")) {
    if (biomes->size() < kColumns) throw IoError("The record is too short: Biomes");
    level.Add<Bytes>("Biomes", *biomes);
  }
  level.Add<int8_t>("LightCalculated", old.Number<int8_t>("LightCalculated", 1));
  level.Add<NbtList>("Entities", RenewEntities(old));
  level.Add<NbtList>("TileEntities", RenewTileEntities(old));
  NbtCompound root;
  root.Add<NbtCompound>("Level", std::move(level));
  return ChunkRecord::Load(file.Coords, WriteNbt(root), kNoSeed);
}

}  // namespace

ChunkProcessorOld::ChunkProcessorOld(std::filesystem::path regionFolder, VersionPlatform version)
    : _regionFolder(std::move(regionFolder)), _version(std::move(version)) {}

std::vector<ChunkPtr> ChunkProcessorOld::LoadChunks(std::span<const Vector2i> coords) {
  SLogger::Log(LogComponents::IO, "ChunkProcessor - LoadChunks - enter");
  if (coords.empty()) throw ArgumentError("coords", "Must give coords");
  std::vector<ChunkPtr> chunks;
  for (const std::vector<Vector2i>& positions : GroupCoordsByRegion(coords)) {
    RegionFile& region = LoadFile(RegionFile::GetFileCoords(positions.front()));
    for (const OldFormat::NbtFile& file : OldFormat::LoadFiles(region, positions)) {
      chunks.push_back(CreateChunk(file, _version));
    }
  }
  return chunks;
}

ChunkPtr ChunkProcessorOld::Read(std::span<const std::byte> record, const VersionPlatform& version) {
  return CreateChunk(OldFormat::NbtFile(record), version);
}

std::vector<std::vector<Vector2i>> ChunkProcessorOld::GroupCoordsByRegion(std::span<const Vector2i> coords) {
  std::vector<std::vector<Vector2i>> groups;
  std::unordered_map<Vector2i, size_t> groupOfRegion;
  for (Vector2i position : coords) {
    const size_t group = groupOfRegion.try_emplace(RegionFile::GetFileCoords(position), groups.size()).first->second;
    if (group == groups.size()) groups.emplace_back();
    groups[group].push_back(position);
  }
  return groups;
}

RegionFile& ChunkProcessorOld::LoadFile(Vector2i region) {
  if (_file && _region == region) return *_file;
  const std::filesystem::path path = _regionFolder / RegionFile::GetFileName(region);
  if (!Folders::Exists(path)) throw InvalidOperationError("There is no region file " + path.string());
  _region = region;
  return _file.emplace(path, RegionFile::ReadOnly());
}
