// What is seen of a block that is aimed at, struck, broken or on fire.
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "core/TimeController.h"
#include "core/settings/Globals.h"
#include "engine/Engine.h"
#include "engine/Time.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Particles.h"
#include "engine/scene/SceneObject.h"
#include "render/BlockCrushParticles.h"
#include "render/BlockCursor.h"
#include "render/ParticleGenerator.h"
#include "support/World.h"

using namespace BlockSet;

namespace {

// Flat land whose highest stone is at 63, with the clock running.
class BlockEffects : public ::testing::Test {
 protected:
  // Runs without output and on simulated time, so frames take no real time and come out the same
  // on each run.
  BlockEffects() {
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    Globals::GameType = GameType::Survival;
    _world = std::make_unique<World>();
  }
  // The body runs before the members are destroyed, so the engine stops while the world still
  // exists.
  ~BlockEffects() override { Engine::Stop(); }

  Map& map() { return _world->map; }
  // The clock moves by one frame length before each frame, which keeps game time and drawing in
  // step. Sixty frames make a second.
  void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      _clock.Advance(Time::FrameSeconds());
      Engine::RunFrame();
    }
  }
  static int CountOf(const SceneObject& owner, const std::string& emitter) {
    return owner.FindBelow(emitter)->Find<Particles>()->Count();
  }
  // Starts three blocks above the middle of the cell and looks straight down, so it meets the top
  // face if nothing lies higher.
  static Ray DownOn(Vector3i block) { return {Vector3i::Map2ScenePosition(block) + Vector3(0, 3, 0), {0, -1, 0}}; }

 private:
  std::unique_ptr<World> _world;
  TimeController _clock;
};

TEST_F(BlockEffects, CracksGrowAsLongAsTheBlockLasts) {
  SceneObject& object = SceneObject::Create("Cursor");
  // Each block is said to last 1.5 seconds, which sets the pace of the cracks below.
  auto& cursor = object.Add<BlockCursor>(map(), [](const Block&) { return 1.5f; });
  auto& box = *object.Find<MeshRenderer>();
  // The pictures lie side by side, each a sixteenth of the texture wide, so the offset times 16 is
  // the number of the one shown.
  auto picture = [&] { return box.Materials()[0]->offset.x * 16; };
  Frames(1);
  EXPECT_FALSE(box.IsActive());

  EXPECT_TRUE(cursor.Highlight(DownOn({3, 63, 5})));
  EXPECT_FALSE(cursor.Highlight(DownOn({3, 63, 5}))) << "the same block again";
  // Map x 3 is scene x -3: the two axes run against each other.
  EXPECT_EQ(object.Position(), Vector3(-3, 63, 5));
  const auto plain = box.Materials()[0];

  cursor.Crack(DownOn({3, 63, 5}));
  EXPECT_NE(box.Materials()[0], plain);
  // Ten pictures in 1.5 seconds are 0.15 seconds each: 0.2 / 0.15 gives picture 1, 1.3 / 0.15
  // gives 8 and 1.4 / 0.15 gives 9. After 1.5 seconds the row starts over. The times count from
  // the first crack, so only the frames still lacking are run.
  int frame = 0;
  for (auto [seconds, expected] :
       std::vector<std::pair<float, float>>{{0.1f, 0}, {0.2f, 1}, {1.3f, 8}, {1.4f, 9}, {1.6f, 0}}) {
    const int until = static_cast<int>(seconds * 60);
    Frames(until - frame);
    frame = until;
    EXPECT_EQ(picture(), expected) << seconds;
  }

  // Moves the cracks past picture 0, so that the 0 after the pause can only come from a fresh
  // start.
  Frames(20);
  cursor.HideUnlessHit(DownOn({3, 63, 5}));
  EXPECT_EQ(box.Materials()[0], plain) << "he stopped, and still aims at it";
  cursor.Crack(DownOn({3, 63, 5}));
  EXPECT_EQ(picture(), 0) << "begins anew";
  // Aiming at a neighbour drops the mark altogether, while aiming at the same block only took the
  // cracks away.
  cursor.HideUnlessHit(DownOn({4, 63, 5}));
  EXPECT_FALSE(box.IsActive());
  EXPECT_FALSE(cursor.MarkedBlock());
}

TEST_F(BlockEffects, BedrockIsChosenWithoutABox) {
  SceneObject& object = SceneObject::Create("Cursor");
  auto& cursor = object.Add<BlockCursor>(map(), [](const Block&) { return 1.0f; });
  map().SetBlock(Cell(BEDROCK_ID), {1, 63, 1});
  // True means that a new block was marked, although no box is shown for it.
  EXPECT_TRUE(cursor.Crack(DownOn({1, 63, 1})));
  EXPECT_FALSE(object.Find<MeshRenderer>()->IsActive());
}

TEST_F(BlockEffects, FragmentsFlyWhereBlocksAreStruckAndBroken) {
  SceneObject& object = SceneObject::Create("Fragments");
  auto& fragments = object.Add<BlockCrushParticles>(map());
  std::vector<int> heard;
  const Subscription sound = fragments.Hit.Subscribe([&](uint8_t id) { heard.push_back(id); });

  fragments.ShowHit(DownOn({3, 63, 5}));
  fragments.ShowHit({{0, 80, 0}, {0, 1, 0}});  // the sky
  // Three chips for the one blow that landed. The ray into the sky hits nothing and adds neither
  // chips nor a sound.
  EXPECT_EQ(CountOf(object, "Chips"), 3);
  EXPECT_EQ(heard, std::vector<int>{STONE_ID});

  map().GetBlock({3, 63, 5})->BreakBlock(map(), {3, 63, 5}, 1.0f);
  map().GetBlock({4, 63, 5})->BreakBlock(map(), {4, 63, 5}, 1.0f);
  map().GetBlock({5, 63, 5})->BreakBlock(map(), {5, 63, 5});  // by something that nobody sees
  // A burst has 7 fragments. The second replaces the first, or there would be 14, and the third
  // break starts none.
  EXPECT_EQ(CountOf(object, "Burst"), 7) << "the last burst only";
  Frames(60);
  EXPECT_EQ(CountOf(object, "Burst") + CountOf(object, "Chips"), 0);
}

TEST_F(BlockEffects, FragmentsAreCutFromTheirOwnPicture) {
  // The side of one picture in the atlas, and a hair's breadth for rounding.
  constexpr float kPicture = 1 / 16.0f, kHair = 1e-4f;
  for (const Block* block : All()) {
    // These two are compared with their top face, the others with their left one.
    const bool isFlat = block->Shape() == Shape::Bed || block->Shape() == Shape::TrapDoor;
    const Rectangle whole = block->GetPreviewFace(isFlat ? CubeFace::Top : CubeFace::Left, 0);
    // The piece is cut at random, so one draw would prove little.
    for (int i = 0; i < 50; ++i) {
      const Rectangle part = BlockCrushParticles::GetCrashParticleFace(Cell(block->Id()));
      EXPECT_GE(part.x, whole.x - kHair) << block->Name();
      EXPECT_GE(part.y, whole.y - kHair) << block->Name();
      EXPECT_LE(part.x + part.width, whole.x + kPicture + kHair) << block->Name();
      EXPECT_LE(part.y + part.height, whole.y + kPicture + kHair) << block->Name();
    }
  }
}

// The light has to be read from the cell in front of the face. Inside the stone it would be dark,
// yet its top lies in full sky light and must give 1.
TEST_F(BlockEffects, TheLightOnAStruckSideIsThatBeforeIt) {
  map().SetBlockAndRecompute(Cell(GLASS_ID), {2, 70, 2}, Announce::No);
  map().SetBlockAndRecompute(Cell(STONE_ID), {6, 70, 6}, Announce::No);
  for (Vector3i block : {Vector3i(2, 70, 2), Vector3i(6, 70, 6)}) {
    const auto hit = RayBoxCollision::Cast(map(), DownOn(block), 6);
    ASSERT_TRUE(hit);
    EXPECT_FLOAT_EQ(BlockCrushParticles::BrightnessAt(map(), *hit), 1) << block.ToString();
  }
}

TEST_F(BlockEffects, ATorchFlaresUpAgainOnlyWhenItsFlameIsOut) {
  SceneObject& viewer = SceneObject::Create("Viewer");
  viewer.SetPosition({0, 65, 0});
  SceneObject& object = SceneObject::Create("ParticleGenerator");
  auto& generator = object.Add<ParticleGenerator>(map(), viewer);
  const Vector3 torch(0, 64.38f, 0);

  generator.GenerateParticle("TorchParticle", torch, 0);
  const int burst = CountOf(object, "Puff");
  EXPECT_GE(burst, 3);
  EXPECT_LE(burst, 4);
  // Neither call adds anything: a flame already burns at this place, and the other name is
  // unknown.
  generator.GenerateParticle("TorchParticle", torch, 0);
  generator.GenerateParticle("NoSuchParticle", torch + Vector3(3, 0, 0), 0);
  EXPECT_EQ(CountOf(object, "Puff"), burst);
  EXPECT_EQ(generator.PlayingCount(), 1);

  Frames(5 * 60);
  EXPECT_EQ(generator.PlayingCount(), 0);
  generator.GenerateParticle("TorchParticle", torch + Vector3(1, 0, 0), 0);
  // The emitter that has gone out is used again at the new place, so no second child is made.
  EXPECT_EQ(object.Children().size(), 1u) << "the same one serves again";

  // Map x -1 is scene x 1, where the flame was just lit. No frame runs after the removal, so the
  // flame must go out with the block and not at some later update.
  map().SetBlockAndRecompute(Cell(TORCH_ID, 5), {-1, 64, 0}, Announce::No);
  map().RemoveBlock({-1, 64, 0});
  EXPECT_EQ(generator.PlayingCount(), 0) << "it went with its torch";
}

TEST_F(BlockEffects, BurningFurnacesNearbySmoke) {
  map().SetBlockAndRecompute(Cell(FURNACE_ACTIVE_ID, 4), {2, 64, 2}, Announce::No);
  SceneObject& viewer = SceneObject::Create("Viewer");
  viewer.SetPosition({0, 65, 0});
  auto& generator = SceneObject::Create("ParticleGenerator").Add<ParticleGenerator>(map(), viewer);
  bool hasSmoked = false;
  // Smoke comes by chance, so it gets up to 60 rounds of half a second, and the loop ends with the
  // first puff.
  for (int i = 0; i < 60 && !hasSmoked; ++i) {
    Frames(30);
    hasSmoked = generator.PlayingCount() > 0;
  }
  EXPECT_TRUE(hasSmoked);
}

}  // namespace
