// What worlds keep in tags: chunks, their entities, the level file, and all that of old builds. An input is the
// unpacked tags.

#include <cmath>
#include <limits>

#include "fuzz/Land.h"
#include "fuzz/Target.h"
#include "storage/ChunkRecord.h"
#include "storage/WorldStorage.h"
#include "storage/old/ChunkProcessorOld.h"
#include "storage/old/WorldConverter.h"
#include "support/OldWorld.h"
#include "support/TemporaryFolder.h"
#include "world/items/ItemSet.h"

using OldWorld::Holding;
using OldWorld::ListOf;

namespace {

// ---- Changing one tag ----

template <typename T>
T OddNumber(T old, Chance& chance) {
  using Limits = std::numeric_limits<T>;
  // For whole numbers quiet_NaN() and infinity() give 0, so one table serves all types, and an
  // integer gets 0 from it three times in seven.
  const T odd[] = {0, 1, -1, Limits::max(), Limits::lowest(), Limits::quiet_NaN(), Limits::infinity()};
  switch (Pick(chance, 4)) {
    case 0:
      return odd[Pick(chance, std::size(odd))];
    case 1:
      return T(int(Pick(chance, 300)) - 44);
    case 2:
      // A power of two of either sign, or one less: exponent 31 gives 2147483648 or 2147483647.
      // The double may lie outside T, where a plain cast would be undefined.
      return NumberIn<T>(std::ldexp(Pick(chance, 2) ? 1.0 : -1.0, int(Pick(chance, 64))) - double(Pick(chance, 2)));
    default:
      const Bytes bytes = MutateBytes(std::as_bytes(std::span(&old, 1)));
      std::copy_n(bytes.begin(), std::min(bytes.size(), sizeof old), reinterpret_cast<std::byte*>(&old));
      return old;
  }
}

NbtValue Mutated(const NbtValue& value, Chance& chance);

// The number of values in the tree, itself included: a compound with one list of three numbers
// counts 1 + (1 + 3) = 5. A string or an array of bytes is 1, however long.
size_t CountOf(const NbtValue& value) {
  size_t count = 1;
  if (const auto* list = value.As<NbtList>()) {
    for (const NbtValue& one : list->Values()) count += CountOf(one);
  } else if (const auto* compound = value.As<NbtCompound>()) {
    for (const NbtTag& tag : compound->Tags()) count += CountOf(tag.value);
  }
  return count;
}

// Drops or repeats one of them or, more often, goes into it. Each counts as all that it holds, or the deep values
// would hardly ever change.
template <typename Element>
std::vector<Element> MutatedOneOf(std::vector<Element> all, Chance& chance, auto valueOf) {
  // Without weights the distribution yields 0, and begin() + 0 would here be end(), which must not
  // be read or erased.
  if (all.empty()) return all;
  std::vector<size_t> counts;
  for (Element& element : all) counts.push_back(CountOf(valueOf(element)));
  // Counts are the weights: an element that holds nine values is chosen nine times as often as a
  // single number.
  const auto one = all.begin() + std::discrete_distribution<int>(counts.begin(), counts.end())(chance);
  // One time in 40 the element goes, one time it is doubled, else it is changed within. The ways
  // exclude each other, so `one` is not used once erase or push_back has made it invalid.
  const size_t way = Pick(chance, 40);
  if (way == 0) all.erase(one);
  if (way == 1) all.push_back(Element(*one));
  if (way > 1) valueOf(*one) = Mutated(valueOf(*one), chance);
  return all;
}

// The bigger the value, the more seldom a number takes its place: a leaf one time in 8, a tree of
// 100 values one time in 800. The number may be of another type, so readers meet tags of the wrong
// type too. Otherwise the type stays.
NbtValue Mutated(const NbtValue& value, Chance& chance) {
  if (Pick(chance, 8 * CountOf(value)) == 0) {
    const NbtValue others[] = {OddNumber<int32_t>(0, chance), OddNumber<int64_t>(0, chance), OddNumber(0.0, chance)};
    return others[Pick(chance, std::size(others))];
  }
  const auto mutate = [&]<typename T>(const T& old) -> NbtValue {
    if constexpr (std::is_arithmetic_v<T>) {
      return OddNumber(old, chance);
    } else if constexpr (std::is_same_v<T, Bytes>) {
      return MutateBytes(old);
    } else if constexpr (std::is_same_v<T, std::string>) {
      // A changed byte would hardly turn one id into another that exists, so half the time a known
      // id is swapped for one from the list. Other strings get their bytes changed.
      const auto kinds = EntityList::AllEntities();
      if (EntityList::Find(old) && Pick(chance, 2)) return std::string(kinds[Pick(chance, kinds.size())].id);
      return std::string(AsText(MutateBytes(AsBytes(old))));
    } else if constexpr (std::is_same_v<T, NbtList>) {
      NbtList list;
      // The lambda has to return a reference: MutatedOneOf assigns through it into its own copy of
      // the values, and `old` stays as it was.
      for (auto& one : MutatedOneOf(old.Values(), chance, [](NbtValue& it) -> NbtValue& { return it; })) list.Add(one);
      return list;
    } else {
      NbtCompound tags;
      for (auto& tag : MutatedOneOf(old.Tags(), chance, [](NbtTag& it) -> NbtValue& { return it.value; }))
        tags.Append(tag.name, tag.value);
      return tags;
    }
  };
  return std::visit(mutate, static_cast<const NbtValue::variant&>(value));
}

// Several at once, since inputs take long.
Bytes MutateTags(std::span<const std::byte> input, Chance& chance) {
  NbtValue root = ReadOldNbt(input);
  for (size_t left = 1 + Pick(chance, 4); left > 0; left--) root = Mutated(root, chance);
  // The root itself may have become a number. Empty bytes make LLVMFuzzerCustomMutator change the
  // input as plain bytes, as it also does when ReadOldNbt throws an Error above.
  return root.As<NbtCompound>() ? WriteNbt(*root.As<NbtCompound>()) : Bytes();
}

// None when it fails as it may.
template <typename Read>
auto Unless(Read read) -> std::optional<decltype(read())> {
  // IoError is the one refusal accepted here. Anything else goes on out of the run and counts as a
  // finding.
  try {
    return read();
  } catch (const IoError&) {
    return std::nullopt;
  }
}

// ---- Entities ----

NbtCompound RecordOf(const EntityList::Kind& kind) {
  const Vector3 place = Land::kMiddle + Vector3(1, 0, 1);
  const Entity* entity = kind.id == "Item" ? Entity::Drop(ItemStack(BlockSet::Coal, 3), place, false)
                                           : &EntityList::Instance()->Instantiate(kind.id, place);
  const auto record = entity->Record();
  return record ? *record : OldWorld::EntityOf(std::string(kind.id), {9, 64, 9});  // a file may name any kind
}

std::vector<Bytes> Entities() {
  Land land;
  std::vector<Bytes> seeds;
  for (const EntityList::Kind& kind : EntityList::AllEntities()) {
    NbtCompound record = RecordOf(kind);
    record.Set("Motion", NbtList::Of({0.f, 0.1f, 0.f}));
    seeds.push_back(WriteNbt(record));
  }
  return seeds;
}

// What lives there is stored, and comes back.
void RequireEntitiesComeBack(Land& land) {
  const ChunkPtr chunk = land.map().GetChunk({0, 0});
  // There is no Require: a record that we have just made must pass through bytes and be restored
  // without an exception. The restored entities join the originals in the same chunk.
  for (const auto& record : chunk->EntityRecords()) Entity::Restore(ReadNbt(WriteNbt(*record)), *chunk);
}

// Two of them, so that they meet; the player strikes one.
void LetEntityLive(std::span<const std::byte> input) {
  const std::optional<NbtCompound> record = Unless([&] { return ReadNbt(input); });
  if (!record) return;
  // Two writings are compared, not a writing and the input, which may hold the same tags in other
  // bytes. Comparing bytes also lets a NaN match itself, as comparing numbers would not.
  Require(WriteNbt(ReadNbt(WriteNbt(*record))) == WriteNbt(*record), "Tags are read as they were written");

  Land land;
  Handle<SceneEntity> entity;
  // Restoring may refuse a record with any Error, but what is thrown once the entities live is a
  // finding. `entity` is left at the second of the two.
  try {
    for (int i = 0; i < 2; i++) entity = &SceneEntity::Of(*Entity::Restore(*record, *land.map().GetChunk({0, 0})));
  } catch (const Error&) {
    return;
  }
  land.Tick(6);
  if (entity && entity->Enabled()) land.player.AttackTarget(*entity);
  land.Tick(6);
  RequireEntitiesComeBack(land);
}

const Target kEntity({"entity", Entities, LetEntityLive, MutateTags, 1024});

// ---- Chunks. Short arrays of cells stand for whole ones: they tell of the layer on the ground, and those above ----

NbtCompound WithWholeArrays(NbtCompound level) {
  // Longer arrays count as whole and stay as they are; so do missing and empty ones, for the
  // loader to deal with.
  constexpr size_t kLongestShort = 1024;
  for (const std::string name : {"Blocks", "Data", "SkyLight", "BlockLight"}) {
    const Bytes* part = level.Find<Bytes>(name);
    if (!part || part->empty() || part->size() > kLongestShort) continue;
    // Two cells of light share a byte, while Data has a byte for each cell here, as Blocks has.
    const size_t cellsInByte = name.ends_with("Light") ? 2 : 1;
    Bytes whole(Chunk::BLOCKS_COUNT / cellsInByte);
    for (size_t column = 0; name == "Blocks" && column < 256; column++) whole[column << 7 | 63] = std::byte{1};
    // The short array fills 64 columns at height 64, then the same columns at 65 and so on; 1024
    // bytes reach height 79. Byte 70 goes to column 6 at height 65: cell 6 * 128 + 65 = 833, which
    // is in byte 416 of a light array.
    for (size_t i = 0; i < part->size(); i++) whole[(i % 64 << 7 | (64 + i / 64)) / cellsInByte] = (*part)[i];
    // `part` points into `level`, so the array is replaced after the last read through it.
    level.Set(name, std::move(whole));
  }
  return level;
}

NbtCompound WithWholeLevel(NbtCompound root) {
  if (const auto* level = root.Find<NbtCompound>("Level")) root.Set("Level", WithWholeArrays(*level));
  return root;
}

// `items` is what chest and furnace hold.
NbtCompound SmallChunk(const NbtValue& items) {
  using namespace BlockSet;
  Bytes blocks;
  // WithWholeArrays puts byte n of this list at x 0, height 64, z n. So the order must match the
  // places of the tile entities below: chest 0, furnace 1, sign 2. PlayInChunk goes through z 0 to
  // 7 and so reaches all six.
  for (int id :
       std::initializer_list<int>{CHEST_ID, FURNACE_ID, StandingSignId, TORCH_ID, OPENED_WOOD_DOOR_ID, SLAB_ID})
    blocks.push_back(std::byte(id));
  NbtCompound chest = OldWorld::TileEntityOf("Chest", {0, 64, 0}), sign = OldWorld::TileEntityOf("Sign", {0, 64, 2});
  NbtCompound furnace = OldWorld::TileEntityOf("Furnace", {0, 64, 1});
  chest.Add("Items", items);
  furnace.Add("Items", items);
  furnace.Add<int16_t>("BurnTime", 1);
  furnace.Add<int16_t>("CookTime", 198);
  sign.Add<std::string>("Title", "Home,\nsweet [ff0000]home");

  NbtCompound level;
  level.Add<int32_t>("xPos", 0);
  level.Add<int32_t>("zPos", 0);
  // Comes before Blocks, since after the move there `blocks` has no size to rely on.
  level.Add<Bytes>("Data", Bytes(blocks.size(), std::byte{2}));
  level.Add<Bytes>("Blocks", std::move(blocks));
  level.Add<Bytes>("SkyLight", Bytes(4, std::byte{0xff}));
  level.Add<Bytes>("BlockLight", Bytes(4, std::byte{0x21}));
  level.Add<Bytes>("Biomes", Bytes(256, std::byte{1}));
  level.Add<int8_t>("LightCalculated", 1);
  level.Add<NbtList>("TileEntities", ListOf({chest, furnace, sign}));
  // Nothing names it again, but RecordOf makes live entities, which need a land.
  const Land land;
  level.Add<NbtList>("Entities", ListOf({RecordOf(*EntityList::Find("Sheep")), RecordOf(*EntityList::Find("Item"))}));
  return Holding("Level", std::move(level));
}

const std::vector<OldWorld::Stack> kStacks{{0, BlockSet::IRON_ORE_ID, 4}, {1, BlockSet::Coal, 2}};

std::vector<Bytes> Chunks() {
  NbtList items;
  for (auto stack : kStacks) items.Add(CreateItemTag(stack.slot, ItemStack(stack.id, stack.count)));
  return {WriteNbt(SmallChunk(items))};
}

// It comes into the window, is lit, shown and played in, and the player breaks what keeps items.
void PlayInChunk(std::span<const std::byte> input) {
  constexpr int32_t kSeed = 1;
  // Reading, filling up and loading may each refuse the input. Past this point an exception is a
  // finding.
  const auto loaded = Unless([&] {
    return ChunkRecord::Load({0, 0}, WriteNbt(WithWholeLevel(ReadNbt(input))), kSeed);
  });
  if (!loaded) return;
  const ChunkPtr chunk = *loaded;

  Land land;
  // The meadow has a chunk of its own at (0, 0), which must go before the loaded one can have that
  // place.
  land.map().Clear();
  land.map().Update();
  Require(land.map().SetChunk(chunk), "The chunk has its place");
  if (!chunk->LightCalculated) LightComputer::ComputeLightForChunk({0, 0}, Chunklet::DirtyStatus::LightDirty);
  for (int y = 0; y < Map::MaxChunkletY; y++) chunk->GetChunklet(y).Enable();
  land.Tick(3);
  chunk->UpdateTick();
  chunk->GenerateParticles({2, 64, 2});
  land.BuildMeshes();

  const Bytes stored = ChunkRecord(chunk).ToBytes();
  // Loaded outside Unless, since what we have stored ourselves must be readable. The numbers are
  // compared after the ticks, for both sides alike.
  const ChunkPtr again = ChunkRecord::Load({0, 0}, stored, kSeed);
  Require(again->TileEntities()->size() == chunk->TileEntities()->size(), "Tile entities are stored, and come back");

  for (int z = 0; z < 8; z++) {
    const Vector3i place(0, 64, z);
    const Block* block = land.map().GetBlock(place);
    if (!block) continue;
    block->HarvestBlock(land.map(), place);
    block->BreakBlock(land.map(), place);
    land.map().NotifyBlockChange(place);
  }
  land.Tick();
  RequireEntitiesComeBack(land);
}

const Target kChunk({"chunk", Chunks, PlayInChunk, MutateTags});

// ---- Old worlds: the root is both the record of chunk (0, 0) and the list of chunks ----

std::vector<Bytes> OldChunks() {
  const TemporaryFolder folder;
  // The list of chunks is first written as a file, then its Data is put beside Level in one root,
  // so that a single input can be split into both files by ConvertOldWorld.
  OldWorld::WriteSavedChunks(folder / "list", {{0, 0}});
  NbtCompound root = SmallChunk(OldWorld::ItemsOf(kStacks));
  root.Add("Data", ReadNbt(Deflate::Unpack(Folders::ReadFile(folder / "list"), 1000)).Get<NbtCompound>("Data"));
  return {WriteNbt(root)};
}

std::map<std::filesystem::path, Bytes> FilesIn(const std::filesystem::path& folder) {
  std::map<std::filesystem::path, Bytes> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) files[entry] = Folders::ReadFile(entry);
  }
  return files;
}

void ConvertOldWorld(std::span<const std::byte> input) {
  const std::optional<NbtCompound> root = Unless([&] { return WithWholeLevel(ReadOldNbt(input)); });
  if (!root) return;
  const TemporaryFolder folder;
  SavedGame game(folder / "Saved/Survival/Old", "Old");
  OldWorld::WriteLevel(game.LevelFile());
  PutFile(game.SavedChunks(), Deflate::ToGzip(WriteNbt(OldWorld::Without(*root, "Level")), 0));
  RegionFileCache().WritePacked(game.RegionDirectory(), {0, 0}, Deflate::ToZlib(WriteNbt(*root), 1));
  const auto before = FilesIn(folder.Path());

  if (ConvertWorld(game.Path(), [](int) {}) != ConvertMapState::Ok) {
    return Require(FilesIn(folder.Path()) == before, "After a failure the old world is as it was");
  }
  game.Init();
  Require(!game.NeedsConverting(), "A converted world is new");
  // The conversion may leave the chunk out, but a record that it has written must load, hence no
  // Unless.
  const std::optional<Bytes> record = RegionFile(game.RegionDirectory() / "r.0.0.mcr").Read({0, 0});
  if (record) ChunkRecord::Load({0, 0}, *record, 0);
}

const Target kOldWorld({"old-world", OldChunks, ConvertOldWorld, MutateTags});

// ---- Old creative worlds: the root is the record of chunk (0, 0) and the level file, and has the region's table ----

std::vector<Bytes> OldCreativeWorlds() {
  const TemporaryFolder folder;
  OldWorld::WriteLevel(folder / "level.dat");
  NbtCompound data = LevelFile::Read(folder / "level.dat")->Get<NbtCompound>("Data");
  std::vector<Bytes> seeds;
  // `data` is captured by reference, so each seed has the changes made so far: the first is the
  // level as WriteLevel makes it, the second a saved creative one, the third has the current
  // MapVersion too, and items as CreateItemTag writes them.
  const auto add = [&](const NbtValue& items) {
    NbtCompound root = SmallChunk(items);
    root.Add<NbtCompound>("Data", data);
    root.Add<Bytes>("Table", {std::byte{0}, std::byte{0}, std::byte{2}, std::byte{1}});
    seeds.push_back(WriteNbt(root));
  };
  add(OldWorld::ItemsOf(kStacks));
  data.Set("MapType", int32_t(MapType::Saved));
  data.Set("GameType", int32_t(GameType::Creative));
  add(OldWorld::ItemsOf(kStacks));
  data.Set("MapVersion", SavedGame::CurrentMapVersion);
  data.Set("BuildVersion", std::string("1.6_u"));
  NbtList items;
  for (auto stack : kStacks) items.Add(CreateItemTag(stack.slot, ItemStack(stack.id, stack.count)));
  add(items);
  return seeds;
}

// Chunk (1, 0) is a meadow. The world opens with all land that an old build could read, or stays as it is.
void OpenOldCreativeWorld(std::span<const std::byte> input) {
  const std::optional<NbtCompound> root = Unless([&] { return WithWholeLevel(ReadOldNbt(input)); });
  if (!root) return;
  const TemporaryFolder folder;
  const SavedGame game(folder / "Saved/Creative/Old", "Old");
  PutFile(game.LevelFile(), WriteNbt(OldWorld::Without(*root, "Level")));
  static const Bytes meadow = Deflate::ToZlib(WriteNbt(OldWorld::Holding("Level", OldWorld::MeadowAt({1, 0}))), 1);
  const std::filesystem::path region = game.RegionDirectory() / "r.0.0.mcr";
  RegionFileCache files;
  files.WritePacked(game.RegionDirectory(), {0, 0}, Deflate::ToZlib(WriteNbt(*root), 1));
  files.WritePacked(game.RegionDirectory(), {1, 0}, meadow);
  // The cache must let go of the region file before the table is written straight into it.
  files.Clear();
  if (const auto* table = root->Find<Bytes>("Table"))
    DiskFile::Open(region).WriteAt(0, std::span(*table).first(std::min<size_t>(table->size(), 8192)));

  // (0, 0) comes from the input and (1, 0) is the meadow. Nothing is written for (2, 0), but the
  // input's table may point to something for it.
  constexpr std::array<Vector2i, 3> kPlaces{{{0, 0}, {1, 0}, {2, 0}}};
  std::set<int> readable;
  for (Vector2i place : kPlaces) {
    // The old reader is asked before the world is opened, and the file is read-only, so that
    // asking changes nothing. The places differ in X alone, so X will do as the key.
    const std::optional<Bytes> record = RegionFile(region, RegionFile::ReadOnly()).Read(place);
    try {
      if (record && ChunkProcessorOld::Read(*record, {})) readable.insert(place.X);
    } catch (const Error&) {
    }
  }
  const auto before = FilesIn(folder.Path());
  bool wasOld = false;
  try {
    // The storage lives for this one statement, so it is closed before the files are compared.
    wasOld = WorldStorage(game).StoredLevel()->mapVersion < SavedGame::CurrentMapVersion;
  } catch (const IoError&) {
    return Require(FilesIn(folder.Path()) == before, "An old world that does not open stays as it was");
  }
  const auto after = FilesIn(folder.Path());
  WorldStorage again(game);
  Require(FilesIn(folder.Path()) == after, "Land is renewed once");
  for (Vector2i place : kPlaces) {
    // The promise holds for chunks that the old reader could read, in a world that was old. For
    // these value() throws if the record has gone, and Load if it is bad; either is a finding.
    if (!wasOld || !readable.contains(place.X)) continue;
    ChunkRecord::Load(place, RegionFile(region).Read(place).value(), 0);
  }
}

const Target kOldLand({"old-land", OldCreativeWorlds, OpenOldCreativeWorld, MutateTags});

// ---- Level files ----

std::vector<Bytes> Levels() {
  Level level{.time = 1000, .seed = 7, .mapType = MapType::Random, .gameType = GameType::Survival};
  PlayerState& player = level.player;
  player = {.position = Land::kMiddle, .health = 15, .activeEffects = {{17, 600, 0}}, .spawnWorldPosition = {8, 64, 8}};
  // Both slots share one stack object, and so do the two on the next line.
  player.mainInventory[0] = player.hotBar[0] = std::make_shared<ItemStack>(ItemSet::Get(BlockSet::WOOD_PICK_ID));
  player.mainInventory[9] = player.armorInventory[1] = std::make_shared<ItemStack>(BlockSet::COBBLE_ID, 7);
  player.currentItem = 0;
  const Bytes survival = level.ToBytes();
  level.gameType = GameType::Creative;
  return {survival, Deflate::ToGzip(survival), level.ToBytes()};
}

// The menu lists it; the player walks, uses what is in the hand, is hurt and saved.
void PlayLevel(std::span<const std::byte> input) {
  const TemporaryFolder folder;
  PutFile(folder / "World/level.dat", input);
  const SavedGame game(folder / "World", "World");
  // The file has just been written. Should Load still find none, value() throws what Unless does
  // not catch, and that is a finding.
  std::optional<Level> level = Unless([&] { return Level::Load(game.LevelFile()).value(); });
  if (!level) return;

  Land land(level->player, level->gameType);
  // Land has set its clock to 1000; the level's own time, whatever it is, replaces that.
  land.clock.Init(level->time);
  Player& player = land.player;
  player.SetStrafingAndForward(1, 0);
  land.Tick(3);
  if (const SharedStack held = player.Inventory().CurrentItem()) {
    held->DisplayItemName();
    held->OnBlockDestroyed(BlockSet::STONE_ID);
  }
  player.DamageEntity(3, nullptr);
  land.Tick(3);
  land.Put({3, 64, 3}, BlockSet::TORCH_ID, 5);
  land.map().GetChunk(Chunk::ToChunkPosition(player.Position3i()))->GenerateParticles(player.Position3i());
  player.GetRespawnPosition();
  player.GetPlayerDirection();

  level->player = player.State();
  const Level again = Level::FromTags(ReadNbt(level->ToBytes()));
  Require(again.seed == level->seed && again.time == level->time && again.gameType == level->gameType,
          "A level is read as it was written");
  // Inventories are compared in survival alone. A slot must be empty on both sides or hold equal
  // items on both.
  for (size_t slot = 0; level->gameType == GameType::Survival && slot < again.player.mainInventory.size(); slot++) {
    const SharedStack stack = again.player.mainInventory[slot], held = level->player.mainInventory[slot];
    Require(held ? stack && stack->IsItemEqual(*held) : !stack, "The inventory is read as it was written");
  }
}

const Target kLevel({"level", Levels, PlayLevel, MutateTags, 2048});

}  // namespace
