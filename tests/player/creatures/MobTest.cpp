// What all creatures share: being hurt, dying, loot, records.
#include <set>

#include "engine/drawing/Body.h"
#include "entities/mobs/MobGenerator.h"
#include "entities/mobs/Sheep.h"
#include "player/HeldItem.h"
#include "support/Allocations.h"
#include "support/Pasture.h"

using namespace BlockSet;
using testing::IsEmpty;

namespace {

Color ColorOf(const Mob& mob) {
  return mob.Object().FindInChildren<Body>()->Materials().front()->color;
}

TEST(Mob, ABlowThrowsItBackAndTurnsItRedByWhatItLacks) {
  Pasture pasture;
  Mob& zombie = pasture.SpawnDull("ZombiePigman");
  pasture.Tick(3);
  const Color usual = ColorOf(zombie);
  EXPECT_TRUE(pasture.Tap(zombie));
  EXPECT_EQ(zombie.Health(), 19);
  EXPECT_EQ(zombie.RevengeTarget(), &pasture.player);
  EXPECT_NEAR(zombie.Motion.z, 0.4f, 0.01f);
  pasture.Tick(1);
  EXPECT_NEAR(ColorOf(zombie).g, 135, 12);  // half red at least
  pasture.Tap(zombie, 17);
  pasture.Tick(1);
  EXPECT_LT(ColorOf(zombie).g, 55);
  pasture.Tick(22);
  EXPECT_EQ(ColorOf(zombie), usual);
}

TEST(Mob, HopsAMomentAfterHarmFromNobody) {
  Pasture pasture;
  Mob& cow = pasture.SpawnDull("Cow");
  pasture.Tick(3);
  cow.DamageEntity(1, nullptr);
  EXPECT_LE(cow.Motion.y, 0);
  EXPECT_GT(pasture.Within(20, [&] { return cow.NextPosition().y > kGround; }), 0);
  EXPECT_FALSE(cow.CanDropRareItems());
}

TEST(Mob, LeavesItsLootOnlyWhenItHasFallenEvenOutOfView) {
  Pasture pasture;
  const Handle<Mob> pig = pasture.Spawn("Pig", {-8, kGround, 8});
  pasture.Tick(2);
  EXPECT_TRUE(pasture.Tap(*pig, 7));
  EXPECT_FALSE(pasture.Tap(*pig, 7));
  EXPECT_THAT(pasture.Every("Pig"), IsEmpty());
  EXPECT_EQ(pig->Record(), nullptr);
  pig->Disable();
  pasture.Tick(15);
  EXPECT_THAT(pasture.Lying(), IsEmpty());
  EXPECT_EQ(MobGenerator::GetMobCountOnMap(CreatureType::Creature), 1);
  ASSERT_GE(pasture.Within(80, [&] { return !pig; }), 0);
  EXPECT_THAT(pasture.Lying(), testing::ElementsAre(testing::Key(RAW_PORKCHOP_ID)));
  EXPECT_EQ(MobGenerator::GetMobCountOnMap(CreatureType::Creature), 0);
}

TEST(Mob, LeavesItsLootOnceAlsoWhenItIsWantedEarlier) {
  Pasture pasture;
  const Handle<Mob> pig = pasture.Spawn("Pig", {-8, kGround, 8});
  pasture.Tap(*pig, 7);
  pasture.Tick(5);
  Mob::LeaveLoot();
  const std::map<int, int> loot = pasture.Lying();
  EXPECT_THAT(loot, testing::ElementsAre(testing::Key(RAW_PORKCHOP_ID)));
  ASSERT_GE(pasture.Within(80, [&] { return !pig; }), 0);
  EXPECT_EQ(pasture.Lying(), loot);
}

TEST(Mob, EachKindLeavesItsOwnLoot) {
  using Most = std::map<int, int>;  // of each item, in one roll
  const Most embers{{219, 3}, {220, 1}, {221, 1}}, finds{{107, 1}, {166, 1}, {168, 1}, {222, 1}, {223, 1}};
  const auto with = [](Most first, Most second) { return first.merge(second), first; };
  const Most allFinds = with(finds, {{228, 2}, {240, 1}});
  struct Case {
    std::vector<const char*> ids;
    Most usual, rare = {};
  };
  const Case cases[] = {
      {{"Zombie", "ZombieBaby", "ZombiePigman", "ZombiePigmanBaby"}, with(embers, {{70, 2}}), allFinds},
      {{"Skeleton"}, with(embers, {{215, 2}, {207, 2}, {213, 1}}), finds},
      {{"Creeper"}, with(embers, {{211, 2}, {213, 1}}), allFinds},
      {{"Enderman"}, with(embers, {{213, 1}}), allFinds},
      {{"Blaze"}, with(embers, {{213, 1}}), with(finds, {{228, 2}})},
      {{"Slime", "MagmaCube"}, with(embers, {{224, 2}, {213, 1}}), {{222, 1}, {223, 1}, {240, 1}}},
      {{"Witch"}, {{211, 2}, {173, 2}, {63, 2}, {219, 2}}},
      {{"Ghast"}, {{211, 2}, {222, 1}}},
      {{"PumpkinHead"}, {{86, 2}, {211, 2}}, {{107, 1}, {166, 1}, {168, 1}, {228, 1}}},
      {{"Spider", "Scorpion"}, {{172, 2}}, {{173, 1}}},
      {{"Sheep"}, {{35, 1}, {237, 2}}},
      {{"Cow", "Calf", "Camel", "CamelBaby"}, {{69, 3}, {152, 1}}},
      {{"Pig", "Piglet"}, {{68, 3}}},
      {{"Chicken", "Ostrich"}, {{161, 1}, {163, 1}}},
      {{"Turkey"}, {{161, 1}}},
      {{"Goat", "Goatling"}, {{152, 2}}},
      {{"Rabbit", "RabbitChild"}, {{208, 1}, {209, 1}}, {{210, 1}}},
      {{"Horse", "Foal"}, {{152, 1}, {244, 1}}},
      {{"Lamb", "Chick", "OstrichBaby", "Wolf", "Wolfling", "Ocelot", "OcelotKitten", "Dog", "Cat"}, {}},
  };
  Random::SetSeed(1);
  size_t kinds = 0;
  for (const Case& test : cases) {
    for (const char* id : test.ids) {
      const auto mostOf = [&](bool wasHit) {
        Most most;
        for (int i = 0; i < 4000; ++i) {
          for (const ItemStack& stack : EntityList::GetMobPrototypeById(id)->loot.Roll(wasHit))
            most[stack.ItemId()] = std::max<int>(most[stack.ItemId()], stack.StackSize());
        }
        return most;
      };
      EXPECT_EQ(mostOf(false), test.usual) << id;
      EXPECT_EQ(mostOf(true), with(test.usual, test.rare)) << id;
      ++kinds;
    }
  }
  EXPECT_EQ(kinds, MobKind::All().size());
}

TEST(Mob, RareLootWantsABlowInItsLastFiveSeconds) {
  Pasture pasture;
  Mob& rabbit = pasture.SpawnDull("Rabbit");
  pasture.Tap(rabbit);
  pasture.Tick(98);
  EXPECT_TRUE(rabbit.CanDropRareItems());
  pasture.Tick(4);
  EXPECT_FALSE(rabbit.CanDropRareItems());
}

TEST(Mob, SomeFallWithoutHarm) {
  Pasture pasture;
  const std::vector<std::pair<const char*, int>> cases{{"Cow", 3},     {"Rabbit", 2}, {"MagmaCube", 1},
                                                       {"Chicken", 0}, {"Ocelot", 0}, {"Ghast", 0}};
  for (const auto& [id, damage] : cases) {
    Mob& mob = pasture.SpawnDull(id, {8, kGround + 6, 8});
    ASSERT_GT(pasture.Within(100, [&] { return mob.IsGrounded; }), 0);
    EXPECT_EQ(mob.MaxHealth() - mob.Health(), damage) << id;
    mob.Dispose();
  }
}

TEST(Mob, EveryKindComesBackAsItWasStored) {
  Pasture pasture;
  for (const MobKind& kind : MobKind::All()) {
    Mob& mob = pasture.Spawn(kind.Id());
    mob.SetHealth(1);
    const Bytes before = WriteNbt(*mob.Record());
    Mob& again = pasture.Reload(mob);
    EXPECT_EQ(WriteNbt(*again.Record()), before) << kind.Id();
    again.Dispose();
  }
}

TEST(Mob, ARecordWithoutHealthIsAHealthyOne) {
  Pasture pasture;
  Mob& cow = pasture.Spawn("Cow");
  cow.SetHealth(2);
  auto& again = dynamic_cast<Mob&>(*Entity::Restore(Changed(*cow.Record(), "Health", {}), *cow.OwnerChunk()));
  EXPECT_EQ(again.Health(), 10);
}

TEST(Mob, AShornSheepIsTintedLikeAnyOther) {
  Pasture pasture;
  auto& shorn = pasture.Spawn<Sheep>("Sheep");
  shorn.Shear();
  Sheep& again = pasture.Reload(shorn);
  pasture.LetNightFall();
  pasture.Tick(3);
  EXPECT_TRUE(again.IsSheared());
  EXPECT_EQ(ColorOf(again), LightComputer::LightLevelToColor(4));
}

TEST(Mob, IsAsBrightAsItsPlaceLikeItemsAndTheHand) {
  Pasture pasture;
  pasture.Fill({-6, 68, -2}, {6, 68, 6}, STONE_ID);  // else there is only the open sky by day
  HeldItem& hand = HeldItem::Make(pasture.player);
  Mob& cow = pasture.SpawnDull("Cow");
  const auto& item = static_cast<SceneEntity&>(*Entity::Drop(ItemStack(STONE_ID, 1), {5, kGround, 4}, false));
  struct Case {
    int skyOffset, skyLight, lampLight, grey;
  };
  for (const Case& test : {Case{0, 14, 1, 241},
                           {0, 8, 1, 157},
                           {0, 5, 9, 171},
                           {0, 1, 1, 59},
                           {-11, 14, 1, 87},
                           {-11, 14, 12, 213},
                           {-11, 8, 1, 59}}) {
    SCOPED_TRACE(testing::Message() << test.skyOffset << " " << test.skyLight << " " << test.lampLight);
    LightComputer::SetSkyLightOffset(test.skyOffset);
    for (int x = -6; x <= 6; ++x)
      for (int y = 64; y < 68; ++y)
        for (int z = -2; z <= 6; ++z)
          pasture.map().SetBlock(BlockData(AIR_ID, 0, test.skyLight, test.lampLight), {x, y, z});
    pasture.Tick(3);
    const auto shade = static_cast<uint8_t>(test.grey);
    const Color grey{shade, shade, shade, 255};
    for (const SceneObject* object : {&cow.Object(), &item.Object(), &hand.Object()})
      EXPECT_EQ(object->FindInChildren<Renderer>()->Materials().front()->color, grey) << object->Name();
  }
  LightComputer::SetSkyLightOffset(0);
}

TEST(Mob, InARoomItDoesNotThinkButFallsAgesAndCanBeHit) {
  Pasture pasture;
  Globals::IsMultiplayerMode = true;
  Mob& pigman = pasture.Spawn("ZombiePigman", {0, kGround + 2, 3});
  auto& calf = pasture.Spawn<AgeableEntity>("Calf", {5, kGround, 5});
  pasture.Tick(100);
  EXPECT_EQ(pigman.NextPosition(), Vector3(0, kGround, 3));
  EXPECT_LT(std::abs(calf.GrowingAge - (AgeableEntity::kNewborn + 100)), 2);
  EXPECT_TRUE(pasture.Tap(pigman));
  Globals::IsMultiplayerMode = false;
}

TEST(Mob, SwimsUpHoweverLowItIs) {
  Pasture pasture;
  pasture.Fill({-14, 58, 2}, {14, 63, 30}, WATER_ID);
  for (const char* id : {"Horse", "Cow", "Rabbit", "Pig", "Spider", "RabbitChild"}) {
    Mob& mob = pasture.Spawn(id, {0, kGround - 3, 18});
    EXPECT_GT(pasture.Within(150, [&] { return mob.NextPosition().y > kGround - 0.5f; }), 0) << id;
    mob.Dispose();
  }
}

// Floats are coarse out there: a box that is made anew may reach into the fence.
TEST(Mob, StaysBehindTheWallThatItLeantOnWhenItWasStored) {
  Pasture pasture;
  pasture.Fill({-9, 64, 12}, {9, 66, 12}, STONE_ID);
  Mob& goat = pasture.SpawnDull("Goat", {0, kGround, 11.05f + 1e-4f});
  for (int i = 0; i < 20; ++i) {
    goat.AddVelocity({0, 0, 0.3f});
    pasture.Tick();
  }
  EXPECT_LE(goat.BoundingBox.MaxZ, 11.5f);
}

TEST(Mob, ATickOfAllKindsAllocatesNothing) {
  Pasture pasture;
  pasture.LetNightFall();
  LivingEntity::IsAttackOnPlayerDisabled = true;
  pasture.Fill({-8, 64, -8}, {8, 66, -8}, OBSIDIAN_ID);
  pasture.Fill({-24, 63, -24}, {24, 63, 24}, STONE_ID);  // a meal is a routine
  for (const MobKind& kind : MobKind::All()) {
    const std::set<std::string_view> busy{"Creeper", "PumpkinHead", "Wolf", "Wolfling", "Witch"};  // make or end things
    if (!busy.contains(kind.Id())) pasture.Spawn(kind.Id(), {Random::Float(-7, 7), kGround, Random::Float(-7, 7)});
  }
  pasture.Tick(1200);
  int quiet = 0;
  for (int i = 0; i < 200; ++i) {
    quiet += CountAllocations([&] { pasture.clock.Tick.Raise(); }) == 0;
    pasture.Frame();
  }
  LivingEntity::IsAttackOnPlayerDisabled = false;
  EXPECT_EQ(quiet, 200);
}

}  // namespace
