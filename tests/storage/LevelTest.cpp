/*
 * Checks that a world's level survives the way to NBT bytes and back, that missing or impossible
 * tags are replaced or refused, and that an unreadable level file gives way to one beside it. The
 * tests share one sample level; those about tags write it out, drop or replace tags by name and
 * load the result without touching the disk. The file tests work on real files in a temporary
 * folder, where the seed tells which of several files was loaded.
 */
#include "storage/Level.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "core/Deflate.h"
#include "core/maths/Randomizer.h"
#include "engine/Errors.h"
#include "storage/LevelFile.h"
#include "storage/Tags.h"
#include "support/TemporaryFolder.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/BlockSet.h"

namespace {

Level MakeLevel() {
  Level level;
  // Too large for 32 bits, and the seed below is negative, so a lost upper half or a lost sign
  // shows after loading.
  level.time = 5'000'000'000;
  level.seed = -77;
  level.mapType = MapType::Random;
  level.mobType = MobType::Normal;
  level.gameType = GameType::Survival;
  PlayerState& player = level.player;
  player.position = {-10.5f, 70.25f, 3};
  player.rotation = FromEuler({30, 250, 0});
  player.motion = {0.1f, -0.2f, 0.3f};
  player.isGravity = false;
  player.health = 13;
  player.foodLevel = 17;
  player.foodSaturationLevel = 4.5f;
  player.foodExhaustionLevel = 1.25f;
  player.foodTimer = 55;
  player.activeEffects = {{Potion::Poison, 120, 1}, {Potion::Hunger, 30, 0}};
  player.spawnWorldPosition = {100, 65, -100};
  player.spawnBedPosition = {5, 66, 7};
  player.mainInventory[0] = std::make_shared<ItemStack>(BlockSet::DIRT_ID, 64);
  player.mainInventory[1] = std::make_shared<ItemStack>(BlockSet::DIRT_ID, 64);  // the same, but another stack
  // 250 and 200 do not fit a signed byte, so this stack comes back right only if id and size are
  // taken as unsigned, while the durability has to keep its sign.
  player.mainInventory[35] = std::make_shared<ItemStack>(uint8_t{250}, uint8_t{200}, int16_t{-3});
  player.armorInventory[3] = std::make_shared<ItemStack>(BlockSet::PUMPKIN_ID);
  // Shares the pointer instead of holding an equal stack; the loading test checks that this
  // identity is restored.
  player.hotBar[8] = player.mainInventory[1];
  player.currentItem = 8;
  return level;
}

// As it comes back from a file, with one tag of Data or of the player left out or replaced.
struct Change {
  const char* name;
  // Written as {} in the tests, which makes an empty optional and drops the tag.
  std::optional<NbtValue> value;
};
// Keeps the order of the old tags. A change whose name is not among them has no effect, so tags
// cannot be added this way. If two changes bear one name, the first wins.
NbtCompound Changed(const NbtCompound& tag, const std::vector<Change>& changes) {
  NbtCompound changed;
  for (const NbtTag& old : tag.Tags()) {
    const auto change =
        std::find_if(changes.begin(), changes.end(), [&](const Change& other) { return other.name == old.name; });
    if (change == changes.end()) changed.Add(old.name, old.value);
    if (change != changes.end() && change->value) changed.Add(old.name, *change->value);
  }
  return changed;
}
// Takes the sample level through its bytes, so the changes meet the tags that are really written.
// The player is edited first and then goes in as one more change of Data, which is why changes to
// the player have a list of their own.
Level LoadChanged(const std::vector<Change>& data, const std::vector<Change>& player = {}) {
  const NbtCompound root = ReadNbt(MakeLevel().ToBytes());
  const auto& oldData = root.Get<NbtCompound>("Data");
  std::vector<Change> changes = data;
  changes.push_back({"Player", Changed(oldData.Get<NbtCompound>("Player"), player)});
  NbtCompound changed;
  changed.Add<NbtCompound>("Data", Changed(oldData, changes));
  return Level::FromTags(changed);
}

}  // namespace

TEST(Level, BringsBackWhatWasStored) {
  const Level stored = MakeLevel(), level = Level::FromTags(ReadNbt(stored.ToBytes()));
  EXPECT_EQ(level.time, stored.time);
  EXPECT_EQ(level.seed, stored.seed);
  // MakeLevel sets neither the map version nor the build version, so these two are what a newly
  // written level carries.
  EXPECT_EQ(level.mapVersion, 2);
  EXPECT_FLOAT_EQ(level.version.version, 3.87f);
  EXPECT_EQ(level.mapType, stored.mapType);
  EXPECT_EQ(level.mobType, stored.mobType);
  EXPECT_EQ(level.gameType, stored.gameType);

  const PlayerState &was = stored.player, &is = level.player;
  EXPECT_EQ(is.position, was.position);
  // A quaternion and its negative are the same turn, and the dot product of two unit quaternions
  // for one turn is 1 or -1. Hence the absolute value, with some room for rounding on the way
  // through angles.
  EXPECT_NEAR(std::abs(glm::dot(is.rotation, was.rotation)), 1, 1e-5);
  EXPECT_EQ(is.isGravity, was.isGravity);
  EXPECT_EQ(is.health, was.health);
  EXPECT_EQ(is.foodLevel, was.foodLevel);
  EXPECT_EQ(is.foodSaturationLevel, was.foodSaturationLevel);
  EXPECT_EQ(is.foodExhaustionLevel, was.foodExhaustionLevel);
  EXPECT_EQ(is.foodTimer, was.foodTimer);
  EXPECT_EQ(is.spawnWorldPosition, was.spawnWorldPosition);
  EXPECT_EQ(is.spawnBedPosition, was.spawnBedPosition);
  EXPECT_EQ(is.currentItem, 8);
  ASSERT_EQ(is.activeEffects.size(), 2u);
  EXPECT_EQ(is.activeEffects[0].potionId, Potion::Poison);
  EXPECT_EQ(is.activeEffects[0].duration, 120);
  EXPECT_EQ(is.activeEffects[0].amplifier, 1);

  EXPECT_EQ(is.mainInventory[35]->ItemId(), 250);
  EXPECT_EQ(is.mainInventory[35]->StackSize(), 200);
  EXPECT_EQ(is.mainInventory[35]->ItemDurability(), -3);
  EXPECT_EQ(is.mainInventory[2], nullptr);
  EXPECT_EQ(is.armorInventory[3]->ItemId(), BlockSet::PUMPKIN_ID);
  // Has to be checked as well, since two null pointers would pass the comparison that follows.
  EXPECT_NE(is.hotBar[8], nullptr);
  // Compares pointers. Slot 0 holds an equal stack, so finding the hot bar's stack again by its
  // contents could end at the wrong slot.
  EXPECT_EQ(is.hotBar[8], is.mainInventory[1]);
}

TEST(Level, HasTheTagsThatWorldsHaveAlwaysHad) {
  const NbtCompound root = ReadNbt(MakeLevel().ToBytes());
  const auto& data = root.Get<NbtCompound>("Data");
  EXPECT_EQ(data.Get<std::string>("BuildVersion"), "3.8.7_u");
  EXPECT_EQ(data.Get<int64_t>("RandomSeed"), -77);
  const auto& player = data.Get<NbtCompound>("Player");
  EXPECT_EQ(ToVector3(player.Get<NbtList>("Pos")),
            Vector3(10.5f, 70.25f, 3));  // in the map, whose x runs the other way
  const Vector2 angles = ToVector2(player.Get<NbtList>("Rotation"));
  // The turn of 250 degrees is stored first, negated and in radians; the 30 degrees come second
  // with their sign kept.
  EXPECT_NEAR(angles.x, -250 * M_PI / 180, 1e-4);
  EXPECT_NEAR(angles.y, 30 * M_PI / 180, 1e-4);
  // Slot 8 is selected in the sample, so the selection cannot be read straight from this tag.
  EXPECT_EQ(player.Get<int16_t>("CurrentItem"), -1);
  // Three stacks of the main inventory and one of the armor. The hot bar adds none, as its stack
  // is the one in main slot 1.
  EXPECT_EQ(player.Get<NbtList>("Inventory").Values().size(), 4u);
  const auto& armor = *player.Get<NbtList>("Inventory").Values()[3].As<NbtCompound>();
  // Armor slots are stored from 100 on, so index 3 becomes 103, apart from the numbers of the main
  // slots.
  EXPECT_EQ(armor.Get<int8_t>("Slot"), 103);
}

TEST(Level, KeepsNoInventoryOfCreativeGames) {
  Level level = MakeLevel();
  level.gameType = GameType::Creative;
  const PlayerState player = Level::FromTags(ReadNbt(level.ToBytes())).player;
  EXPECT_EQ(player.mainInventory[0], nullptr);
  EXPECT_EQ(player.hotBar[8], nullptr);
  // Armor is kept in creative games too, unlike the main slots and the hot bar.
  EXPECT_NE(player.armorInventory[3], nullptr);
}

TEST(VersionPlatform, IsReadFromTheNameOfABuild) {
  struct Case {
    const char* text;
    float version;
    const char* platform;
    // On platform u the two answers overlap: IsCurrent begins between 1.2 and 1.3, and the old
    // slabs end between 1.69 and 1.7, so 1.3 and 1.6.9 give true for both.
    bool isCurrent, hasOldSlabs;
  };
  // Points after the first are dropped, so "1.6.9_u" is 1.69 and sorts below 1.7. A name without a
  // number gets one that depends on the platform, 2.8 for j and J but 1.2 for u. Without an
  // underscore, or with a number that cannot be read, the result is 1.0 on u. The case of the
  // platform letter counts: "_J" is current and "_j" is not.
  for (auto [text, version, platform, isCurrent, hasOldSlabs] : std::vector<Case>{{"3.8.7_u", 3.87f, "u", true, false},
                                                                                  {"1.0_u", 1.0f, "u", false, true},
                                                                                  {"1.2_u", 1.2f, "u", false, true},
                                                                                  {"1.3_u", 1.3f, "u", true, true},
                                                                                  {"1.7_u", 1.7f, "u", true, false},
                                                                                  {"1.6.9_u", 1.69f, "u", true, true},
                                                                                  {"4_u", 4.0f, "u", true, false},
                                                                                  {"3.8.7_j", 3.87f, "j", false, false},
                                                                                  {"_j", 2.8f, "j", false, false},
                                                                                  {"_J", 2.8f, "J", true, false},
                                                                                  {"_u", 1.2f, "u", false, true},
                                                                                  {"", 1.0f, "u", false, true},
                                                                                  {"3.8.7", 1.0f, "u", false, true},
                                                                                  {"3,8_J", 1.0f, "u", false, true}}) {
    const VersionPlatform parsed = VersionPlatform::Parse(text);
    EXPECT_FLOAT_EQ(parsed.version, version) << text;
    EXPECT_EQ(parsed.platform, platform) << text;
    EXPECT_EQ(parsed.IsCurrent(), isCurrent) << text;
    EXPECT_EQ(parsed.HasOldSlabs(), hasOldSlabs) << text;
  }
}

TEST(Level, FillsInWhatOldWorldsLack) {
  // The sample is a survival game with a turned player, yet without a build version both the game
  // type and the rotation fall back to defaults.
  const Level noVersion = LoadChanged({{"BuildVersion", {}}});
  EXPECT_EQ(noVersion.gameType, GameType::Creative);
  EXPECT_EQ(noVersion.player.rotation, Quaternion(1, 0, 0, 0));

  EXPECT_EQ(LoadChanged({{"MapType", {}}}).mapType, MapType::Saved);
  EXPECT_EQ(LoadChanged({{"MapVersion", {}}}).mapVersion, -1);
  // One missing coordinate discards the whole spawn point. The player's place stands in, as the
  // map has it: (-10.5, 70.25, 3) becomes (10, 70, 3).
  EXPECT_EQ(LoadChanged({{"SpawnY", {}}}).player.spawnWorldPosition, Vector3i(10, 70, 3));

  // Leaving out foodTimer alone resets the other food values too: level 17 and saturation 4.5 both
  // become 20. A bed position of -1 on all axes means that there is none.
  const PlayerState hungry = LoadChanged({}, {{"foodTimer", {}}, {"SpawnX", {}}, {"Inventory", {}}}).player;
  EXPECT_EQ(hungry.foodLevel, 20);
  EXPECT_EQ(hungry.foodSaturationLevel, 20);
  EXPECT_EQ(hungry.spawnBedPosition, Vector3i(-1, -1, -1));
  EXPECT_EQ(hungry.mainInventory[0], nullptr);

  // A missing position is refused and not filled in from the spawn point, so that loading from a
  // file can turn to an older one.
  EXPECT_THROW(LoadChanged({}, {{"Pos", {}}}), IoError);
}

TEST(Level, SetsRightWhatCannotBe) {
  EXPECT_EQ(LoadChanged({{"MapType", NbtValue(int32_t{9})}}).mapType, MapType::Saved);
  constexpr double kNowhere = std::numeric_limits<double>::quiet_NaN();
  // The position is given up as a whole, the usable 5 included. The spawn point (100, 65, -100)
  // replaces it, with x negated on the way from the map.
  const PlayerState lost = LoadChanged({}, {{"Pos", NbtValue(NbtList::Of<double>({kNowhere, 5, 1e30}))},
                                            {"Rotation", NbtValue(NbtList::Of<float>({NAN, 0}))}})
                               .player;
  EXPECT_EQ(lost.position, Vector3(-100, 65, -100));  // where the world began
  EXPECT_EQ(lost.rotation, Quaternion(1, 0, 0, 0));

  NbtList items(NbtType::Compound);
  // 35 is the last main slot and 103 the highest armor slot used here, so 36, 99 and 104 lie just
  // outside the ranges. Such items are dropped without an error, and the good one after them still
  // arrives.
  for (int slot : {36, 99, 104, 255, 35}) {
    NbtCompound item = CreateItemTag(static_cast<uint8_t>(slot), ItemStack(BlockSet::DIRT_ID, 5));
    // 255 turns into -1 here, so a negative hot bar slot is tried as well. None of these numbers
    // may fill a hot bar slot.
    item.Add<int8_t>("HotkeySlot", static_cast<int8_t>(slot));
    items.Add(item);
  }
  const PlayerState player = LoadChanged({}, {{"Inventory", NbtValue(items)}}).player;
  EXPECT_EQ(player.mainInventory[35]->StackSize(), 5);
  EXPECT_TRUE(std::all_of(player.hotBar.begin(), player.hotBar.end(), [](const SharedStack& s) { return !s; }));
}

TEST(Level, HoldsNumbersWhereSumsCannotOverflow) {
  const NbtValue most(INT32_MAX), least(INT32_MIN);
  const Level level =
      LoadChanged({{"Time", NbtValue(INT64_MAX)}, {"SpawnX", most}, {"SpawnY", most}, {"SpawnZ", least}},
                  {{"SpawnX", least},
                   {"foodTimer", most},
                   {"foodExhaustionLevel", NbtValue(float{NAN})},
                   {"foodSaturationLevel", NbtValue(float{INFINITY})}});
  // Leaves room to add up a thousand such times within 64 bits.
  EXPECT_LT(level.time, INT64_MAX / 1000);
  EXPECT_EQ(level.player.spawnWorldPosition, Vector3i(10, 70, 3)) << "where the player is";
  EXPECT_EQ(level.player.spawnBedPosition, Vector3i(-1, -1, -1)) << "none";
  // Below half the maximum, so that two such values can be added without overflow.
  EXPECT_LT(level.player.foodTimer, INT32_MAX / 2);
  EXPECT_EQ(level.player.foodExhaustionLevel, 0);
  EXPECT_TRUE(std::isfinite(level.player.foodSaturationLevel));
  EXPECT_EQ(LoadChanged({{"Time", NbtValue(INT64_MIN)}}).time, 0);
  // A finite height that is far too large is cut to 10000 and the other axes are kept, whereas NaN
  // above cost the whole position.
  EXPECT_EQ(LoadChanged({}, {{"Pos", NbtValue(NbtList::Of<double>({1, 9e8, 2}))}}).player.position,
            Vector3(-1, 10000, 2));
}

// ---- The file ----

struct LevelFileTest : testing::Test {
  // The seed serves as a label: it is what Seed() reads back to tell which file was used.
  static Bytes Content(int seed) {
    Level level = MakeLevel();
    level.seed = seed;
    return level.ToBytes();
  }
  // Writes the bytes as they are, neither packing them nor keeping the file before, unlike
  // LevelFile::Write. Callers pack good content themselves.
  void Put(const char* name, const Bytes& content) const { Folders::ReplaceFile(folder / name, content); }
  // Needs a level to be there: Load gives an empty result when no file is found, and that must not
  // be dereferenced.
  int Seed() const { return Level::Load(path)->seed; }

  // Must stay above path, whose initializer uses it; members are initialized in the order of their
  // declaration.
  TemporaryFolder folder;
  std::filesystem::path path = folder / "world/level.dat";
};

TEST_F(LevelFileTest, KeepsTheOneBefore) {
  EXPECT_FALSE(Level::Load(path));
  LevelFile::Write(path, Content(1));
  LevelFile::Write(path, Content(2));
  EXPECT_EQ(Seed(), 2);
  EXPECT_EQ(Level::Load(folder / "world/level.dat_old")->seed, 1);
  EXPECT_EQ(Folders::ReadFile(path)[0], std::byte{0x1F});  // gzip
}

TEST_F(LevelFileTest, IsWrittenThoughTheOneBeforeCannotBeRead) {
  std::filesystem::create_directories(path.parent_path());
  // The link names itself, so the entry exists but following it ends in an error. This holds for
  // any user, while a file without read permission could still be read by root.
  std::filesystem::create_symlink(path.filename(), path);
  LevelFile::Write(path, Content(1));
  EXPECT_EQ(Seed(), 1);
}

TEST_F(LevelFileTest, IsBroughtBackFromBeside) {
  const Bytes good1 = Deflate::ToGzip(Content(1)), good2 = Deflate::ToGzip(Content(2)), bad(100, std::byte{7});
  std::filesystem::create_directories(folder / "world");
  struct Case {
    Bytes level, newOne, oldOne;  // empty for none
    int seed;
  };
  // The order of trust is level.dat, then level.dat_new, then level.dat_old; the first that can be
  // read wins. In the fourth case level.dat is good, so seed 1 comes back although level.dat_new
  // holds 2.
  for (const auto& [level, newOne, oldOne, seed] : std::vector<Case>{{{}, good1, good2, 1},
                                                                     {{}, {}, good2, 2},
                                                                     {bad, bad, good2, 2},
                                                                     {good1, good2, bad, 1},
                                                                     {bad, good1, {}, 1}}) {
    // Loading brings back level.dat itself, so without this the first case would leave a good file
    // for the second.
    for (const char* name : {"world/level.dat", "world/level.dat_new", "world/level.dat_old"}) {
      std::filesystem::remove(folder / name);
    }
    if (!level.empty()) Put("world/level.dat", level);
    if (!newOne.empty()) Put("world/level.dat_new", newOne);
    if (!oldOne.empty()) Put("world/level.dat_old", oldOne);
    EXPECT_EQ(Seed(), seed);
    // The first two cases put no level.dat there, so loading must have restored it.
    EXPECT_TRUE(std::filesystem::exists(path));
  }
  // The last case wrote no level.dat_old, so now no readable file remains. That is an error,
  // unlike having no file at all, which gives an empty result.
  std::filesystem::remove(folder / "world/level.dat_new");
  Put("world/level.dat", bad);
  EXPECT_THROW(Level::Load(path), IoError);
}

TEST_F(LevelFileTest, ThatDoesNotSayWhereThePlayerIsGivesWayToTheOneBefore) {
  NbtCompound data, root;
  // A player without Pos: the file unpacks and parses well, and is refused only when the level is
  // built from its tags. The fallback has to cover that stage too.
  data.Add<NbtCompound>("Player", {});
  root.Add<NbtCompound>("Data", data);
  LevelFile::Write(path, WriteNbt(root));
  EXPECT_THROW(Level::Load(path), IoError);
  Put("world/level.dat_old", Deflate::ToGzip(Content(2)));
  EXPECT_EQ(Seed(), 2);
}

TEST_F(LevelFileTest, SurvivesDamageOfAnyKind) {
  const Bytes good = Content(1);
  // A fixed seed makes each run damage the same bytes, so a failure can be repeated.
  Randomizer random(5);
  int loaded = 0;
  for (int i = 0; i < 5000; i++) {
    // The damage is done to unpacked bytes, because the checksum of a gzip file would stop nearly
    // all of it before a tag was read.
    Bytes damaged = good;
    for (int changes = random.Next(1, 8); changes > 0; changes--) {
      damaged[static_cast<size_t>(random.Next(static_cast<int>(good.size())))] =
          static_cast<std::byte>(random.Next(256));
    }
    if (i % 10 == 0) damaged.resize(static_cast<size_t>(random.Next(static_cast<int>(good.size()))));
    try {
      // Writing the level again shows that whatever was accepted can also be stored. IoError is
      // the one exception allowed; another type would escape the loop and fail the test.
      Level::FromTags(ReadNbt(damaged)).ToBytes();
      loaded++;
    } catch (const IoError&) {
    }
  }
  // Guards against a reader that refuses nearly everything, with which the loop would pass without
  // testing much.
  EXPECT_GT(loaded, 500);
}
