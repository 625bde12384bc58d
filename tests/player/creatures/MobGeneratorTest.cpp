#include "entities/mobs/MobGenerator.h"

#include <set>
#include <thread>

#include "core/settings/OptionsStorage.h"
#include "support/Pasture.h"
#include "terrain/BiomeGenBase.h"

using namespace BlockSet;
using testing::IsEmpty;

namespace {

struct Spawning : testing::Test, Pasture {
  ~Spawning() override { Globals::MobType = MobType::Normal; }
  MobGenerator& Generator() { return SceneObject::Create("Mobs").Add<MobGenerator>(map(), clock); }

  // The ids of all that many tries in a chunk bring. Each goes at once, so that the cap is never reached.
  std::set<std::string> WhoComes(Vector2i place, CreatureType type, const std::function<void(Mob&)>& check = {}) {
    MobGenerator& generator = Generator();
    const ChunkPtr chunk = map().GetChunk(place);
    std::set<std::string> ids;
    for (int i = 0; i < 6000; ++i) {
      generator.Decorate(*chunk, chunk->Randomizer(), type);
      for (Entity* entity : chunk->Entities()) {
        auto* mob = dynamic_cast<Mob*>(entity);
        if (!mob) continue;
        ids.emplace(mob->Id());
        if (check) check(*mob);
        mob->Dispose();
      }
    }
    return ids;
  }
  void SetBiome(Vector2i place, int id) { map().GetChunk(place)->Content()->SetBiome(0, 0, static_cast<uint8_t>(id)); }
};

TEST_F(Spawning, CapsFollowTheRadius) {
  const int usual = OptionsStorage::ChunkletLookRadius();
  const std::vector<std::tuple<int, int, int>> cases{{1, 4, 14}, {2, 6, 20}, {3, 8, 28}, {4, 9, 33}, {6, 18, 62}};
  for (const auto& [radius, creatures, monsters] : cases) {
    OptionsStorage::ChunkletLookRadius.Hold(radius);
    EXPECT_EQ(Generator().GetMaxMobCountOnMap(CreatureType::Creature), creatures);
    EXPECT_EQ(Generator().GetMaxMobCountOnMap(CreatureType::Monster), monsters);
  }
  OptionsStorage::ChunkletLookRadius.Hold(usual);
  Globals::MobType = MobType::Peaceful;
  EXPECT_FALSE(Generator().CanInstantiateMob("Zombie"));
  EXPECT_TRUE(Generator().CanInstantiateMob("Wolf") && Generator().CanInstantiateMob("Item"));
}

TEST_F(Spawning, TheBiomeAndTheLightTellWhoComes) {
  using Ids = std::set<std::string>;
  const Vector2i far{1, 1};
  SetBiome(far, BiomeGenBase::Desert.biomeId);
  EXPECT_EQ(WhoComes(far, CreatureType::Creature), (Ids{"Goat", "Camel", "Ostrich"}));
  EXPECT_EQ(WhoComes(far, CreatureType::Monster), Ids{"Scorpion"});
  LetNightFall();
  EXPECT_THAT(WhoComes(far, CreatureType::Creature), IsEmpty());
  EXPECT_EQ(WhoComes(far, CreatureType::Monster), (Ids{"Scorpion", "Zombie", "Skeleton", "Witch", "Creeper"}));
  SetBiome(far, BiomeGenBase::Plains.biomeId);
  LightComputer::SetSkyLightOffset(-4);
  EXPECT_THAT(WhoComes(far, CreatureType::Monster),
              testing::AllOf(testing::Contains("Blaze"), testing::IsSubsetOf({"Blaze", "Wolf", "Spider"})));
  for (int id : {0, 77}) {
    SetBiome(far, id);
    EXPECT_THAT(WhoComes(far, CreatureType::Creature), IsEmpty());
  }
}

TEST_F(Spawning, NobodyComesNearThePlayerOrIntoABlock) {
  Fill({12, 65, 0}, {13, 65, 15}, GLASS_ID);  // at head height, and lets the light through
  for (int x = 0; x < 11; ++x) {
    for (int z = 0; z < 16; ++z) {
      if ((x + z) % 4 < 2) Put({x, 64, z}, FenceId);  // each is a corner
    }
  }
  const auto check = [&](Mob& mob) {
    std::vector<AABB> posts;
    const Vector3 feet = mob.BoundingBox.Feet();
    map().GetCollidingBoundingBoxes(AABB(feet.x, feet.y, feet.z, feet.x, feet.y + mob.Height(), feet.z), posts);
    EXPECT_THAT(posts, IsEmpty()) << mob.Id();
    EXPECT_GT(mob.Position3i().DistanceSquared(player.Position3i()), 256);
    const bool isUnderGlass = mob.Position3i().y == 64 && map().GetBlockData(mob.Position3i() + Vector3i::Up).Id();
    EXPECT_FALSE(isUnderGlass && mob.Height() > 0.5f);
  };
  EXPECT_THAT(WhoComes({0, 0}, CreatureType::Creature, check), testing::Not(IsEmpty()));
}

TEST_F(Spawning, WhoIsWiderThanItsCellMovesOffTheWalls) {
  player.SetPosition(Vector3i(-15, 64, -15));
  for (int x = 0; x < 16; x += 3) Fill({x, 64, 0}, {x, 68, 15}, GLASS_ID);
  int wide = 0;
  const auto check = [&](Mob& mob) {
    const AABB put = mob.BoundingBox;
    std::vector<AABB> walls;
    mob.MakeRoom();
    map().GetCollidingBoundingBoxes(mob.BoundingBox, walls);
    EXPECT_THAT(walls, IsEmpty()) << mob.Id();
    EXPECT_NEAR(mob.BoundingBox.Size().x, mob.Width(), 1e-3f) << mob.Id();
    wide += mob.BoundingBox.MinX != put.MinX;
  };
  WhoComes({0, 0}, CreatureType::Creature, check);
  EXPECT_GT(wide, 0);
}

TEST_F(Spawning, FindsTheSurfaceOrACaveButNoTree) {
  Put({1, 68, 1}, LEAVES_ID);
  Fill({2, 64, 2}, {2, 66, 2}, WOOD_ID);
  Put({2, 67, 2}, LEAVES_ID);
  for (int y : {20, 30, 31}) map().RemoveBlock({3, y, 3});
  Randomizer random(1);
  const auto heights = [&](int column) {
    std::set<int> found;
    for (int i = 0; i < 50; ++i)
      found.insert(MobGenerator::GetSpawnHeight(*map().GetChunk({0, 0}), random, column, column));
    return found;
  };
  EXPECT_EQ(heights(1), std::set{64});
  EXPECT_EQ(heights(2), std::set{0});
  EXPECT_EQ(heights(3), (std::set{30, 64}));
}

TEST_F(Spawning, ANewChunkGetsItsAnimalsOnceAndOnlyWhenItHasArrived) {
  const MapGenerator::CreaturePass tell = Generator().CreaturePass();
  const ChunkPtr chunk = World::MakeChunk({0, 2}, {});
  auto wasTried = [&, last = chunk->Randomizer()]() mutable {
    Randomizer now = chunk->Randomizer(), before = std::exchange(last, now);
    return now.Next64() != before.Next64();
  };
  std::thread([&] { tell(chunk); }).join();
  Tick(3);
  EXPECT_FALSE(wasTried());
  map().Resize(Bounds2i({0, 1}, 1));
  map().SetChunk(chunk);
  Tick(1);
  EXPECT_TRUE(wasTried());
  Tick(3);
  EXPECT_FALSE(wasTried());
}

TEST_F(Spawning, AForcedOneStandsInTheMiddleOfItsCell) {
  const Mob* sheep = MobGenerator::ForceSpawnMob(EntityList::GetMobPrototypeById("Sheep"), {10.7f, 64.2f, -3.4f});
  EXPECT_EQ(sheep->Position(), Vector3(11, 64, -3));
  EXPECT_EQ(MobGenerator::ForceSpawnMob(nullptr, {0, 64, 0}), nullptr);
  EXPECT_EQ(MobGenerator::SpawnMobAt("Sheep", {500, 64, 0}), nullptr);
  EXPECT_EQ(MobGenerator::GetMobCountOnMap(CreatureType::Creature), 1);
}

TEST(SpawnList, NamesOnlyKindsThatThereAreAndPicksAnyOfThem) {
  for (const BiomeGenBase* biome : {&BiomeGenBase::Plains, &BiomeGenBase::Desert}) {
    for (const SpawnList* list : {&biome->spawnableCreatureList, &biome->spawnableMonsterList}) {
      Randomizer random(1);
      std::map<std::string_view, int> picks;
      const int count = static_cast<int>(list->end() - list->begin());
      for (int i = 0; i < 200 * count; ++i) ++picks[list->GetRandomItem(random).mob];
      for (const SpawnListEntry& entry : *list) {
        EXPECT_TRUE(EntityList::GetMobPrototypeById(entry.mob)) << entry.mob;
        EXPECT_NEAR(picks[entry.mob], 200, 60);
      }
    }
  }
}

}  // namespace
