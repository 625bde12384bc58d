#include "player/HeldItem.h"

#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <tuple>
#include <vector>

#include "core/settings/OptionsStorage.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Particles.h"
#include "player/FingerGesturesWrapper.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "player/PlayerParticles.h"
#include "render/BlockCrushParticles.h"
#include "render/building/ItemModels.h"
#include "support/Meadow.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

using namespace BlockSet;

namespace {

class HeldItemTest : public ::testing::Test {
 protected:
  HeldItemTest() {
    player.Restore({});
    player.SetPosition(Vector3(0, kGround, 0));
    Frames(1);
  }

  void Hold(int id, int durability = 0) {
    const auto stack = std::make_shared<ItemStack>(static_cast<uint8_t>(id), 1, static_cast<int16_t>(durability));
    player.Inventory().HotBar()[0] = id == 0 ? nullptr : stack;
    player.SetCurrentItem(0);
    Frames(1);
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) meadow.Frame();
  }
  std::shared_ptr<const Mesh> Shown() const {
    return hand.Object().FindBelow("Model")->Find<MeshRenderer>()->SharedMesh();
  }
  // How far the arm is from where it rests.
  float Sway() const { return glm::distance(hand.Object().LocalPosition(), _rest); }

  Meadow meadow;
  Player& player = Player::Make();
  HeldItem& hand = HeldItem::Make(player);

 private:
  const Vector3 _rest = hand.Object().LocalPosition();
};

TEST_F(HeldItemTest, ShowsWhatIsInTheHand) {
  const auto arm = Shown();
  EXPECT_EQ(arm->Content().uv, ItemModels::MakeHand(0)->Content().uv);
  for (auto [id, durability, variant] :
       std::vector<std::tuple<int, int, int>>{{IRON_SWORD_ID, 100, 0}, {SLAB_ID, 300, 44}, {SLAB_ID, 4, 4}}) {
    Hold(id, durability);
    EXPECT_EQ(Shown(), ItemModels::GetTool(ItemSet::Get(static_cast<uint8_t>(id)), variant)) << id;
  }

  Hold(0);
  OptionsStorage::Skin.Hold(5);
  Frames(1);
  EXPECT_NE(Shown()->Content().uv, arm->Content().uv) << "another skin";
  OptionsStorage::Skin.Hold(0);
}

TEST_F(HeldItemTest, ABowIsAsStrongAsItIsDrawn) {
  hand.PlayBowAnimation();
  EXPECT_FALSE(hand.IsPlayingBowAnimation()) << "there is none in the hand";

  Hold(BowId);
  for (auto [frames, strength, stage] :
       std::vector<std::tuple<int, float, int>>{{2, 0.1f, 1}, {24, 0.4f, 1}, {45, 0.75f, 2}, {61, 1, 3}, {300, 1, 3}}) {
    hand.PlayBowAnimation();
    Frames(frames);
    EXPECT_EQ(Shown(), ItemModels::GetBow(stage)) << frames;
    hand.StopBowAnimation();
    EXPECT_NEAR(hand.BowPullStrength(), strength, 0.02f) << frames;
    EXPECT_EQ(Shown(), ItemModels::GetBow(0));
    Frames(30);
    EXPECT_FALSE(hand.IsPlayingBowAnimation());
  }
}

TEST_F(HeldItemTest, SwaysAsThePlayerWalksButNotWithADrawnBow) {
  const auto farthest = [&] {
    float sway = 0;
    for (int i = 0; i < 60; ++i) {
      Frames(1);
      sway = std::max(sway, Sway());
    }
    return sway;
  };
  Hold(BowId);
  EXPECT_EQ(farthest(), 0);
  player.SetStrafingAndForward(1, 0);
  EXPECT_GT(farthest(), 0.01f);

  hand.PlayBowAnimation();
  Frames(30);
  EXPECT_LT(farthest(), 1e-5f);
  hand.StopBowAnimation();
  Frames(60);
  EXPECT_GT(farthest(), 0.01f) << "he still walks";

  player.SetStrafingAndForward(0, 0);
  Frames(60);
  EXPECT_LT(farthest(), 1e-5f);
}

TEST_F(HeldItemTest, ChipsFlyAtEachSwingOfADig) {
  SceneObject& object = SceneObject::Create("Effects");
  auto& fragments = object.Add<BlockCrushParticles>(meadow.map());
  auto& input = object.Add<PlayerInput>(player, object.Add<FingerGesturesWrapper>());
  object.Add<PlayerParticles>(player, input, hand);
  int hits = 0;
  const Subscription sound = fragments.Hit.Subscribe([&](uint8_t id) { hits += id == STONE_ID; });
  const Ray down{player.Head->Position(), {0, -1, 0}};

  hand.DigAnimation();
  Frames(60);
  EXPECT_EQ(hits, 0) << "he strikes at nothing";
  input.DigStart.Raise(down);
  player.SetStrafingAndForward(0.01f, 0);  // walking does not keep him from it
  Frames(120);
  EXPECT_EQ(hits, 5);
  hand.StopDigAnimation();
  Frames(60);
  EXPECT_LE(hits, 6) << "the last swing ends";

  const int before = hits;
  Hold(Apple);
  player.SetFoodLevel(5);
  hand.DigAnimation();
  Frames(60);
  EXPECT_EQ(hits, before) << "he is about to eat";
}

TEST_F(HeldItemTest, AMealCrumbles) {
  SceneObject& object = SceneObject::Create("Effects");
  auto& input = object.Add<PlayerInput>(player, object.Add<FingerGesturesWrapper>());
  object.Add<PlayerParticles>(player, input, hand);
  const Particles& crumbs = *hand.Object().Parent()->FindBelow("Crumbs")->Find<Particles>();
  Hold(Apple);
  hand.EatAnimation();
  int most = 0;
  for (int i = 0; i < 120; ++i) {
    Frames(1);
    most = std::max(most, crumbs.Count());
  }
  EXPECT_GE(most, 2);
  EXPECT_LE(most, 4);
  hand.StopEatAnimation();
  Frames(240);
  EXPECT_EQ(crumbs.Count(), 0);
}

}  // namespace
