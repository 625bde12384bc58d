#include "storage/WorldStorage.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <map>

#include "core/maths/Randomizer.h"
#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Errors.h"
#include "storage/ChunkRecord.h"
#include "storage/LevelFile.h"
#include "storage/RegionFileCache.h"
#include "support/FaultyDisk.h"
#include "support/OldWorld.h"
#include "support/TemporaryFolder.h"
#include "terrain/MapGenerator.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/ChestTileEntity.h"

namespace {

using FaultyDisk::Fault;

constexpr Vector3i kPlace{5, 100, 5};
constexpr Bounds2i kBounds({0, 0}, {1, 1});

// A flat world of 2 x 2 chunks, open like in the game.
struct OpenWorld {
  explicit OpenWorld(const std::string& name) : storage(SavedGame(Constants::SavePathMap(name), name)) {
    if (storage.StoredLevel()) Globals::MapType = storage.StoredLevel()->mapType;
    map.Init(kBounds, Bounds2i::Infinite, 7);
    const bool isCreative = !Globals::IsSurvival();
    chunks = &storage.Open(map, std::make_unique<MapGenerator>(MapGenerator::GeneratorType::Flat, 7, isCreative));
    Load();
  }
  void Load() {
    std::vector<Vector2i> positions;
    kBounds.GetVectorsIntoList(positions);
    for (ChunkPtr& chunk : chunks->GetChunks(positions)) map.SetChunk(std::move(chunk));
    map.Update();
  }

  // A number that each chunk and the player keep.
  void Write(int number) {
    for (const ChunkPtr& chunk : map.Chunks()) {
      chunk->SetBlock(BlockData(BlockSet::SPONGE_ID, number, 0, 0), kPlace);
    }
    player.health = number;
  }
  int NumberOf(const ChunkPtr& chunk) const { return chunk->GetBlock(kPlace).Data(); }

  Map map;
  WorldStorage storage;
  ChunkProvider* chunks;
  PlayerState player;
};

struct WorldStorageTest : testing::Test {
  WorldStorageTest() { Begin(GameType::Survival); }
  ~WorldStorageTest() override {
    FaultyDisk::Expect(0, Fault::None);
    Begin(GameType::Survival);
  }
  static void Begin(GameType type) {
    Globals::GameType = type;
    Globals::MapType = MapType::Flat;
  }
  TemporaryFolder folder;
};

}  // namespace

TEST_F(WorldStorageTest, OpensAWorldAsItWasLeft) {
  {
    OpenWorld world("New");
    EXPECT_FALSE(world.storage.StoredLevel());
    world.Write(3);
    world.storage.SaveToLeave(world.player, 99).get();
  }
  OpenWorld world("New");
  ASSERT_TRUE(world.storage.StoredLevel());
  EXPECT_EQ(world.storage.StoredLevel()->player.health, 3);
  EXPECT_EQ(world.storage.StoredLevel()->time, 99);
  EXPECT_EQ(world.storage.StoredLevel()->seed, 7);
  EXPECT_EQ(world.storage.StoredLevel()->mapType, MapType::Flat);
  for (const ChunkPtr& chunk : world.map.Chunks()) EXPECT_EQ(world.NumberOf(chunk), 3);
}

TEST_F(WorldStorageTest, ANewWorldKeepsItsSeedThoughNoSaveEverEnded) {
  for (int health : {3, 4}) {
    OpenWorld world("New");
    world.player.health = health;
    world.storage.BeginPlay(world.player, 0);
  }
  const OpenWorld world("New");
  ASSERT_TRUE(world.storage.StoredLevel());
  EXPECT_EQ(world.storage.StoredLevel()->seed, 7);
  EXPECT_EQ(world.storage.StoredLevel()->player.health, 3) << "an old world waits for its next save";
}

// New creative worlds are generated only once: then they are what they were.
TEST_F(WorldStorageTest, LeavesACreativeWorldWhole) {
  Begin(GameType::Creative);
  {
    OpenWorld world("New");
    world.storage.Save(world.player, 0).get();
  }
  EXPECT_EQ(SavedGame(Constants::SavePathMap("New"), "").MapVersion(), 2);
  {
    OpenWorld world("New");
    EXPECT_EQ(world.storage.StoredLevel()->mapType, MapType::Flat);
    for (const ChunkPtr& chunk : world.map.Chunks()) chunk->WasChanged = false;
    std::ofstream(world.storage.Game().SavedChunks()) << "of an old build";
    world.storage.SaveToLeave(world.player, 0).get();
    EXPECT_FALSE(std::filesystem::exists(world.storage.Game().SavedChunks()));
  }
  const WorldStorage storage(SavedGame(Constants::SavePathMap("New"), "New"));
  EXPECT_EQ(storage.StoredLevel()->mapType, MapType::Saved);
  EXPECT_EQ(storage.GetMapSize(), Vector2i(1, 1));
}

TEST_F(WorldStorageTest, CanBeLeftOnceTheDiskHasRoom) {
  OpenWorld world("New");
  world.Write(1);
  FaultyDisk::Expect(4, Fault::Full);
  EXPECT_THROW(world.storage.SaveToLeave(world.player, 1).get(), DiskFullError);
  EXPECT_FALSE(std::filesystem::exists(world.storage.Game().LevelFile()));  // it would tell of land that is not there
  FaultyDisk::Expect(0, Fault::None);
  world.storage.SaveToLeave(world.player, 1).get();
  EXPECT_TRUE(std::filesystem::exists(world.storage.Game().LevelFile()));
}

TEST_F(WorldStorageTest, KeepsTheWorldOfARoom) {
  Begin(GameType::Creative);
  std::filesystem::create_directories(Constants::SavePathMap("Home") / "region");
  OpenWorld world("../../Downloaded/5");
  world.Write(1);
  world.storage.Save(world.player, 0).get();
  world.storage.MoveTo(SavedGame(Constants::SavePathMap("Home"), "Home"));
  world.Write(2);
  world.storage.SaveToLeave(world.player, 0).get();
  EXPECT_FALSE(std::filesystem::exists(folder / "Downloaded/5"));
  const auto level = Level::Load(Constants::SavePathMap("Home") / "level.dat");
  ASSERT_TRUE(level);
  EXPECT_EQ(level->player.health, 2);
  EXPECT_TRUE(RegionFileCache().Read(Constants::SavePathMap("Home") / "region", {1, 1}));
}

TEST_F(WorldStorageTest, DoesNotOpenADamagedWorld) {
  const SavedGame game(Constants::SavePathMap("New"), "New");
  std::filesystem::create_directories(game.Path());
  std::ofstream(game.LevelFile()) << "This is no level";
  EXPECT_THROW(WorldStorage{game}, IoError);
}

// Else it would open as an empty sky, which leaving saves.
TEST_F(WorldStorageTest, AFiniteWorldWithoutLandIsDamagedAndStaysAsItIs) {
  Begin(GameType::Creative);
  {
    OpenWorld world("New");
    world.storage.SaveToLeave(world.player, 0).get();
  }
  const std::filesystem::path region = Constants::SavePathMap("New") / "region/r.0.0.mcr";
  const Bytes whole = Folders::ReadFile(region);
  Randomizer random(1);
  Bytes noise(20'000);
  for (std::byte& byte : noise) byte = static_cast<std::byte>(random.Next(256));
  for (const Bytes& content : {Bytes(), Bytes(8192), Bytes(whole.begin(), whole.begin() + 8200), noise}) {
    Folders::ReplaceFile(region, content);
    EXPECT_THROW(WorldStorage(SavedGame(Constants::SavePathMap("New"), "New")).GetMapSize(), IoError);
    EXPECT_EQ(Folders::ReadFile(region), content);
  }
  std::filesystem::remove_all(region.parent_path());
  EXPECT_THROW(WorldStorage(SavedGame(Constants::SavePathMap("New"), "New")).GetMapSize(), IoError);
  EXPECT_FALSE(std::filesystem::exists(region.parent_path()));
}

// Of a stranger's world, a thousand records may each unpack to 16 MB and be damaged only then.
TEST_F(WorldStorageTest, LooksForLandOnlyBehindSoMuchDamage) {
  const SavedGame game(Constants::SavePathMap("New"), "New");
  const auto hasLandBehind = [&](int records, size_t bytes) {
    Bytes damaged = RegionFile::Pack(Bytes(bytes));
    damaged.back() ^= std::byte{1};
    Folders::DeleteTree(game.Path());
    RegionFileCache files;
    for (int i = 0; i < records; i++) files.WritePacked(game.RegionDirectory(), {i / 32, i % 32}, damaged);
    files.Write(game.RegionDirectory(), {31, 31}, Bytes(100));
    files.Clear();
    try {
      return WorldStorage(game).GetMapSize() == Vector2i(31, 31);
    } catch (const IoError&) {
      return false;
    }
  };
  EXPECT_TRUE(hasLandBehind(1023, 100'000)) << "all of a plain world but one chunk";
  EXPECT_FALSE(hasLandBehind(9, 16 << 20));
}

TEST_F(WorldStorageTest, AWorldThatWasDeletedMeanwhileIsNotSaved) {
  for (const char* gone : {"", "region"}) {
    OpenWorld world("New");
    world.Write(1);
    world.storage.BeginPlay(world.player, 0);
    world.storage.Save(world.player, 0).get();
    std::filesystem::remove_all(Constants::SavePathMap("New") / gone);
    world.Write(2);
    for (int attempt = 0; attempt < 2; attempt++) {
      EXPECT_THROW(world.storage.SaveToLeave(world.player, 0).get(), IoError) << gone;
    }
  }
}

TEST_F(WorldStorageTest, AWorldThatHasOnlyItsOlderLevelFileCanBeSaved) {
  const std::filesystem::path levelFile = Constants::SavePathMap("New") / "level.dat";
  {
    OpenWorld world("New");
    world.storage.Save(world.player, 0).get();
  }
  std::filesystem::rename(levelFile, levelFile.string() + "_old");
  FaultyDisk::Expect(1, Fault::Full);
  OpenWorld world("New");
  ASSERT_TRUE(world.storage.StoredLevel());
  EXPECT_THROW(world.storage.BeginPlay(world.player, 0), DiskFullError);
  FaultyDisk::Expect(0, Fault::None);
  for (int number : {2, 3}) {
    world.Write(number);
    world.storage.Save(world.player, 0).get();
    EXPECT_EQ(Level::Load(levelFile)->player.health, number);
  }

  std::filesystem::remove_all(levelFile.parent_path());
  EXPECT_THROW(world.storage.Save(world.player, 0).get(), IoError) << "now somebody has deleted it";
}

// Until version 1.7 the id of half slabs meant double ones.
TEST_F(WorldStorageTest, KeepsTheSlabsOfOldWorldsApartFromNewOnes) {
  const BlockData half(BlockSet::SLAB_ID, 2, 0, 0), twice(BlockSet::DOUBLE_SLAB_ID, 2, 0, 0);
  const std::filesystem::path levelFile = Constants::SavePathMap("Old") / "level.dat";
  {
    OpenWorld world("Old");
    for (const ChunkPtr& chunk : world.map.Chunks()) chunk->SetBlock(half, kPlace);
    world.player.health = 3;
    world.storage.SaveToLeave(world.player, 0).get();
  }
  const NbtCompound now = *LevelFile::Read(levelFile);
  NbtCompound root, data;
  for (const NbtTag& tag : now.Get<NbtCompound>("Data").Tags())
    data.Add(tag.name, tag.name == "BuildVersion" ? NbtValue(std::string("1.6_u")) : tag.value);
  root.Add<NbtCompound>("Data", std::move(data));
  LevelFile::Write(levelFile, WriteNbt(root));

  for (int change = 1; change < 10; ++change) {
    FaultyDisk::Expect(change, Fault::Full);
    EXPECT_THROW(OpenWorld("Old"), IoError) << change;
    FaultyDisk::Expect(0, Fault::None);
  }
  const std::filesystem::path old = levelFile.parent_path(), copy = folder / "copy";
  Folders::CopyTree(old, copy);
  for (int look = 1, isBlind = true; isBlind; ++look) {
    FaultyDisk::Expect(look, Fault::Blind);
    try {
      const WorldStorage storage(SavedGame(old, "Old"));
    } catch (const IoError&) {
    }
    isBlind = FaultyDisk::WasBlind();
    FaultyDisk::Expect(0, Fault::None);
    {
      const OpenWorld world("Old");
      for (const ChunkPtr& chunk : world.map.Chunks()) EXPECT_EQ(chunk->GetBlock(kPlace), twice) << look;
    }
    Folders::DeleteTree(old);
    Folders::CopyTree(copy, old);
  }
  for (bool isNew : {true, false}) {
    OpenWorld world("Old");
    EXPECT_EQ(world.storage.StoredLevel()->player.health, 3);
    for (const ChunkPtr& chunk : world.map.Chunks()) {
      EXPECT_EQ(chunk->GetBlock(kPlace), twice);
      const Vector3i above = kPlace + Vector3i::Up;
      if (isNew) chunk->SetBlock(half, above);
      EXPECT_EQ(chunk->GetBlock(above), half);
    }
    world.storage.SaveToLeave(world.player = world.storage.StoredLevel()->player, 0).get();
  }
}

// Creative worlds of old builds are not converted before they are played.
TEST_F(WorldStorageTest, RenewsTheLandOfAnOldCreativeWorldOnce) {
  Begin(GameType::Creative);
  const SavedGame game = OldWorld::Make(Constants::SavePathMap("Old"));
  ASSERT_FALSE(game.NeedsConverting());
  for (int opened = 0; opened < 2; ++opened) {
    const WorldStorage storage(game);
    RegionFileCache files;
    for (Vector2i position : OldWorld::PositionsOf(9)) {
      const ChunkPtr chunk = ChunkRecord::Load(position, files.Read(game.RegionDirectory(), position).value(), 0);
      const bool isHome = position == Vector2i(0, 0);
      EXPECT_EQ(chunk->EntityRecords().size(), isHome ? 2u : 0u);
      EXPECT_EQ(chunk->TileEntities()->size(), isHome ? 3u : 0u);
      if (!isHome) continue;
      const auto items = chunk->GetChunkBlockTileEntity(OldWorld::kChest)->Inventory()->Contents();
      EXPECT_EQ(items[0]->StackSize(), 12);
      EXPECT_EQ(items[5]->StackSize(), 3);
      const Vector2 turn = ToVector2(chunk->EntityRecords()[0]->Get<NbtList>("Rotation"));
      EXPECT_EQ(turn, Vector2(0, 90)) << "as today's builds store it, and not turned back again";
    }
    EXPECT_EQ(SavedGame(game.Path(), "").MapVersion(), SavedGame::CurrentMapVersion);
  }
}

// ---- A disk that cannot tell ----

namespace {

// Worlds in every state in which a listing moves or deletes something.
void MakeWorlds() {
  const auto make = [](const std::filesystem::path& folder, int number) {
    OpenWorld world(std::filesystem::relative(folder, Constants::SavePathMap("")));
    world.Write(number);
    world.storage.Save(world.player, 0).get();
  };
  const std::filesystem::path data = Folders::Persistent();
  make(data / "Saved/Survival/Home", 1);
  make(data / "Saved/Survival/Home", 2);  // beside the one before
  make(data / "Saved/Survival/Tower", 3);
  make(data / "Saved/Creative/Bridge", 4);
  make(data / "Saved/Mill", 5);  // of a build that knew no game types
  make(data / "Replaced/Survival/Castle", 6);
}

std::map<std::string, int> ListWorlds() {
  std::map<std::string, int> worlds;
  for (const SavedGame& game : GetSavedGames()) {
    OpenWorld world(std::filesystem::relative(game.Path(), Constants::SavePathMap("")));
    int& number = worlds[game.GameName()] = world.storage.StoredLevel()->player.health;
    for (const ChunkPtr& chunk : world.map.Chunks()) {
      if (world.NumberOf(chunk) != number) number = -1;
    }
  }
  return worlds;
}

}  // namespace

TEST_F(WorldStorageTest, ALookAtTheDiskThatFailsChangesNothing) {
  std::map<std::string, int> expected{{"Home", 2}, {"Tower", 3}, {"Bridge", 4}, {"Mill", 5}, {"Castle", 6}};
  const std::filesystem::path copy = folder / "copy";
  MakeWorlds();
  for (const char* part : {"Saved", "Replaced"}) Folders::CopyTree(folder / part, copy / part);
  bool isBlind = true;
  for (int look = 1; isBlind; ++look) {
    for (const char* part : {"Saved", "Replaced"}) {
      Folders::DeleteTree(folder / part);
      Folders::CopyTree(copy / part, folder / part);
    }
    OptionsStorage::CreativeGamesMoved.Set(false);
    FaultyDisk::Expect(look, Fault::Blind);
    bool isSaved = false;
    try {
      GetSavedGames();
      OpenWorld world("Home");
      world.Load();
      world.Write(7);
      world.storage.SaveToLeave(world.player, 0).get();
      isSaved = true;
    } catch (const IoError&) {
    }
    isBlind = FaultyDisk::WasBlind();
    FaultyDisk::Expect(0, Fault::None);

    std::map<std::string, int> worlds = ListWorlds();
    if (worlds["Home"] == 7) worlds["Home"] = 2;
    EXPECT_EQ(worlds, expected) << "after look " << look << (isSaved ? ", saved" : "");
  }
}

// ---- Killed at any moment ----

// Plays in a process of its own, which dies at a change of the disk or after some time. Tells how many saves had ended.
class Play {
 public:
  Play(int lastChange, int microseconds) {
    int progress[2];
    EXPECT_EQ(pipe(progress), 0);
    const pid_t child = fork();
    if (child == 0) {
      FaultyDisk::Expect(lastChange, Fault::Death);
      Run(progress[1]);
      _exit(0);
    }
    close(progress[1]);
    if (microseconds > 0) {
      usleep(static_cast<useconds_t>(microseconds));
      kill(child, SIGKILL);
    }
    for (char byte; read(progress[0], &byte, 1) == 1;) saves++;
    close(progress[0]);
    isDone = FaultyDisk::HasSurvived(child);
  }

  static constexpr int kSaves = 3;
  int saves = 0;
  bool isDone = false;

 private:
  // Saves now and then, walks away and back, and leaves.
  static void Run(int progress) {
    OpenWorld world("Home");
    const int before = world.storage.StoredLevel() ? world.storage.StoredLevel()->player.health : 0;
    for (int save = 1; save <= kSaves; save++) {
      world.Write(before + save);
      if (save % 2 == 0) {
        world.map.Resize(Bounds2i({1, 0}, {2, 1}));
        world.map.Update();
        world.map.Resize(kBounds);
        world.Load();
      }
      auto saved = save == kSaves ? world.storage.SaveToLeave(world.player, 0) : world.storage.Save(world.player, 0);
      saved.get();
      if (write(progress, "", 1) != 1) _exit(1);
    }
  }
};

struct KilledWorldTest : WorldStorageTest {
  KilledWorldTest() {
    {
      OpenWorld neighbour("Other");
      neighbour.Write(1);
      neighbour.storage.SaveToLeave(neighbour.player, 0).get();
    }
    _other = ContentOf("Other");
  }
#ifdef __SANITIZE_THREAD__
  void SetUp() override {
    GTEST_SKIP() << "The thread sanitizer ends a forked process that starts a thread";
  }
#endif

  // Player and land are those of one save: the last that ended, or one that came after it.
  void Check(int before, const Play& play, const std::string& when) const {
    OpenWorld world("Home");
    const int level = world.storage.StoredLevel() ? world.storage.StoredLevel()->player.health : 0;
    EXPECT_GE(level, before + play.saves) << when;
    EXPECT_LE(level, before + play.saves + 1) << when;
    for (const ChunkPtr& chunk : world.map.Chunks()) EXPECT_EQ(world.NumberOf(chunk), level) << when;
    EXPECT_TRUE(ContentOf("Other") == _other) << when;
  }
  static int LastNumber() {
    const auto level = Level::Load(Constants::SavePathMap("Home") / "level.dat");
    return level ? level->player.health : 0;
  }

 private:
  static std::map<std::string, Bytes> ContentOf(const std::string& world) {
    std::map<std::string, Bytes> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Constants::SavePathMap(world))) {
      if (entry.is_regular_file()) files[entry.path()] = Folders::ReadFile(entry.path());
    }
    return files;
  }

  std::map<std::string, Bytes> _other;
};

TEST_F(KilledWorldTest, OpensAgainWhateverChangeWasTheLast) {
  bool isDone = false;
  for (int change = 1; !isDone; change++) {
    std::filesystem::remove_all(Constants::SavePathMap("Home"));
    const Play play(change, 0);
    Check(0, play, "at change " + std::to_string(change));
    isDone = play.isDone;
  }
}

// The same world again and again, so that damage would add up.
TEST_F(KilledWorldTest, OpensAgainWheneverItDied) {
  Randomizer random(9);
  for (int run = 0; run < 40; run++) {
    if (LastNumber() > 200) std::filesystem::remove_all(Constants::SavePathMap("Home"));
    const int before = LastNumber();
    Check(before, Play(0, random.Next(1, 40'000)), "in run " + std::to_string(run));
  }
}
