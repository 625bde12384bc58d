// Wolves and ocelots, wild and tame.
#include "entities/mobs/TameableEntity.h"

#include "support/Pasture.h"

using namespace BlockSet;

namespace {

struct Pets : testing::Test, Pasture {
  TameableEntity& Pet(std::string_view id, Vector3 feet = {0, kGround, 4}) {
    auto& pet = Spawn<TameableEntity>(id, feet);
    pet.Tame(player);
    return pet;
  }
};

TEST_F(Pets, EachTryCostsABoneAndAboutThreeInTenSucceed) {
  const SharedStack bones = Hold(BoneItem);
  int tamed = 0;
  for (int i = 0; i < 300; ++i) {
    auto& wolf = Spawn<TameableEntity>("Wolf");
    // Filled up for each wolf, so that 4 left means one bone spent, whether or not the try
    // succeeded.
    bones->SetStackSize(5);
    EXPECT_FALSE(Tap(wolf));
    EXPECT_EQ(bones->StackSize(), 4);
    // Compares two truths: a tame wolf wears the last skin, and a wild one must not.
    EXPECT_EQ(wolf.MetaData == wolf.Model().SkinCount() - 1, wolf.IsTamed());
    tamed += wolf.IsTamed();
    wolf.Dispose();
  }
  // 88 of 300 is about 29 in a hundred. The margin of 25 is some three standard deviations, so
  // chance alone rarely fails this.
  EXPECT_NEAR(tamed, 88, 25);

  auto& angry = Spawn<TameableEntity>("Wolf");
  angry.SetAttackTarget(&player);
  // The anger must outlive the reload, and an angry wolf takes no bone: the stack stays at the 4
  // left by the loop.
  Tap(Reload(angry));
  EXPECT_EQ(bones->StackSize(), 4);
  Pet("Wolf");
  EXPECT_EQ(bones->StackSize(), 4);
}

TEST_F(Pets, ATapIsAnOrderAMealOrABlow) {
  TameableEntity& wolf = Pet("Wolf");
  Tick(2);
  // An axe is neither food nor taken for a weapon here, so the tap is an order to sit. Tap gives
  // true only for the blow with the sword further down.
  Hold(IRON_AXE_ID);
  EXPECT_FALSE(Tap(wolf));
  Tick(4);
  EXPECT_TRUE(wolf.IsSitting && wolf.Model().IsPlaying("Sitting"));
  Hold(STEAK_ID);
  EXPECT_FALSE(Tap(wolf));
  EXPECT_TRUE(wolf.IsInLove() && wolf.IsOrderedToSit());
  Hold(WOOD_SWORD_ID);
  EXPECT_TRUE(Tap(wolf));
  Tick(20);
  // Struck by its owner, the wolf does not turn on him.
  EXPECT_EQ(wolf.AttackTarget(), nullptr);
  wolf.DamageEntity(1, nullptr);
  Tick(4);
  EXPECT_FALSE(wolf.IsSitting);
}

TEST_F(Pets, AWolfStandsUpForItsOwnerButSparesSome) {
  TameableEntity& wolf = Pet("Wolf");
  wolf.SetSit(true);
  // The wolf leaves its seat for each of these, but only goes for those marked true. Once the
  // enemy is gone it sits again, since the order to sit still holds.
  const std::vector<std::pair<const char*, bool>> cases{
      {"Creeper", false}, {"Ghast", false}, {"Foal", false}, {"Enderman", true}, {"Wolf", true}};
  for (const auto& [id, isAttacked] : cases) {
    Mob& enemy = SpawnDull(id, {9, kGround, -9});
    player.SetRevengeTarget(&enemy);
    Tick(7);
    EXPECT_FALSE(wolf.IsSitting);
    EXPECT_EQ(wolf.AttackTarget() == &enemy, isAttacked) << id;
    enemy.Dispose();
    Tick(7);
    EXPECT_TRUE(wolf.IsSitting);
  }
  // A wild wolf is attacked in the table above; one with the same owner is spared.
  player.SetRevengeTarget(&Pet("Wolf", {5, kGround, 0}));
  Tick(7);
  EXPECT_EQ(wolf.AttackTarget(), nullptr);
}

TEST_F(Pets, AWolfCallsTheWildOnesOfItsPack) {
  auto& hit = Spawn<TameableEntity>("Wolf");
  auto& brother = Spawn<TameableEntity>("Wolf", {9, kGround, 9});
  TameableEntity& pet = Pet("Wolf", {-5, kGround, 5});
  Tick(2);
  Tap(hit);
  Tick(4);
  // Nobody touched the brother, so its anger can only come from the call. The pet hears it as well
  // and stays calm.
  EXPECT_TRUE(hit.IsAngry() && brother.IsAngry());
  EXPECT_FALSE(pet.IsAngry());
}

TEST_F(Pets, WildOnesHuntTheirPreyAndItsYoung) {
  // About 35 blocks off, so that a wild ocelot hunts and does not flee from the player.
  player.SetPosition(Vector3(-25, kGround, 25));
  const std::vector<std::tuple<const char*, const char*, bool>> cases{
      {"Wolf", "Lamb", true}, {"Wolf", "Pig", false}, {"Ocelot", "OstrichBaby", true}, {"Ocelot", "Turkey", false}};
  for (const auto& [hunterId, preyId, isHunted] : cases) {
    Mob& hunter = Spawn(hunterId);
    Mob& prey = SpawnDull(preyId, {0, kGround, 10});
    Tick(5);
    EXPECT_EQ(hunter.AttackTarget() == &prey, isHunted) << preyId;
    hunter.Dispose();
    prey.Dispose();
  }
}

TEST_F(Pets, OnlyAWildOcelotShunsThePlayer) {
  Mob& wild = Spawn("Ocelot", {0, kGround, 3});
  // Reloaded, so that what is tested is tameness read back from storage.
  TameableEntity& tame = Reload(Pet("Ocelot", {3, kGround, 0}));
  EXPECT_GT(Within(300,
                   [&] {
                     // Looked at on each tick, because a flight could begin and end between two
                     // looks.
                     EXPECT_EQ(tame.MoveSpeed, 0.3f);  // never in flight
                     return wild.GetDistanceSqrToEntity(player) > 11 * 11;
                   }),
            0);
}

TEST_F(Pets, PupsKeepTheirOwnerAndKittensDoNot) {
  for (const std::string id : {"Wolf", "Ocelot"}) {
    TameableEntity& parent = Pet(id);
    auto& young = static_cast<TameableEntity&>(*parent.CreateChild());
    // With the parent gone, the young one is the only animal of its kind, which the lookup by
    // index 0 below relies on.
    parent.Dispose();
    EXPECT_EQ(young.IsTamed(), id == "Wolf");
    young.Tame(player);
    // One step short of grown up, which it then becomes within the three ticks. It is looked up
    // afresh afterwards and not used through the old reference. A kitten is wild again by then,
    // though it was tamed by hand.
    young.GrowingAge = -1;
    Tick(3);
    EXPECT_EQ(Every<TameableEntity>(id).at(0)->IsTamed(), id == "Wolf");
  }
}

TEST_F(Pets, OnlyTameOnesThatStandMate) {
  TameableEntity &one = Pet("Wolf"), &other = Pet("Wolf"), &wild = Spawn<TameableEntity>("Wolf");
  // All three are in love, so only tameness and sitting can decide.
  one.InLove = other.InLove = wild.InLove = 600;
  EXPECT_TRUE(one.CanMateWith(other));
  EXPECT_FALSE(one.CanMateWith(wild) || wild.CanMateWith(one));
  other.IsSitting = true;
  EXPECT_FALSE(one.CanMateWith(other));
}

TEST_F(Pets, WalksFromTenBlocksAndAppearsFromTwelve) {
  TameableEntity& wolf = Pet("Wolf", {0, kGround, 11});
  // Taking more than 60 ticks shows that it walked; appearing would be far quicker.
  EXPECT_GT(Within(300, [&] { return wolf.GetDistanceSqrToEntity(player) < 5; }), 60);
  Fill({-2, 64, -2}, {-2, 65, 2}, STONE_ID);  // the first five places
  wolf.SetPosition({0, kGround, 20});
  ASSERT_GT(Within(15, [&] { return wolf.GetDistanceSqrToEntity(player) < 12; }), 0);
  // The places are tried along z first, then x. With the column at x -2 blocked from z -2 to 2,
  // the next is x -1, z -2.
  EXPECT_EQ(wolf.Position3i(), Vector3i(-1, 64, -2));
}

TEST_F(Pets, AWolfIsTooWideToAppearInACorridor) {
  // The four walls leave a lane one block wide at x 0, enough for the ocelot but not for the wolf.
  Fill({-1, 64, -3}, {-1, 66, 3}, STONE_ID);
  Fill({1, 64, -3}, {1, 66, 3}, STONE_ID);
  Fill({-3, 64, -3}, {-2, 66, 3}, STONE_ID);
  Fill({2, 64, -3}, {3, 66, 3}, STONE_ID);
  TameableEntity &wolf = Pet("Wolf", {0, kGround, 20}), &ocelot = Pet("Ocelot", {0, kGround, 20});
  Tick(15);
  EXPECT_GT(wolf.GetDistanceSqrToEntity(player), 10 * 10);
  EXPECT_LT(ocelot.GetDistanceSqrToEntity(player), 3 * 3);
}

}  // namespace
