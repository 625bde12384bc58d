#include "entities/SceneEntity.h"

#include "core/Nbt.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "support/Meadow.h"
#include "world/items/ItemSet.h"
#include "world/items/ItemStack.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr float kClose = 0.001f;

TEST(SceneEntity, IsShownMovingEvenlyBetweenTicks) {
  Meadow meadow;
  Walker& walker = meadow.Add<Walker>({0, kGround, 0});
  walker.MoveStrafing = 0.5f;
  meadow.Tick(40);
  float last = walker.Position().z, step = 0;
  for (int frame = 0; frame < 30; ++frame) {
    meadow.Frame();
    const float way = walker.Position().z - last;
    EXPECT_NEAR(way, frame == 0 ? way : step, way * 0.02f) << frame;
    step = way;
    last += way;
  }
  EXPECT_GT(step, 0.01f);

  TimeController::PauseTime();
  for (int frame = 0; frame < 60; ++frame) meadow.Frame();
  EXPECT_NEAR(walker.Position().z, walker.NextPosition().z, kClose);
}

// A hair lower, and it would pass for one in the ground.
TEST(SceneEntity, IsShownExactlyWhereItRests) {
  Meadow meadow;
  const Walker& walker = meadow.Add<Walker>({0, kGround, 0});
  for (int frame = 0; frame < 300; ++frame) {
    meadow.clock.Advance(static_cast<float>(frame % 17) / 1000);  // real frames are never alike
    meadow.Frame();
    ASSERT_EQ(walker.Position(), Vector3(0, kGround, 0)) << frame;
  }
}

TEST(SceneEntity, IsSmallerWhereItIsLow) {
  Meadow meadow;
  const Vector3i roof(0, 65, 0);
  meadow.Put(roof, BlockSet::STONE_ID);
  meadow.Put({0, 64, 0}, BlockSet::SLAB_ID);
  Walker& walker = meadow.Add<Walker>({0, kGround, 0});
  const float height = walker.BoundingBox.Size().y, floor = kGround + 0.5f;
  walker.SetPosition({0, floor + 0.25f - height / 2, 0});
  for (int tick = 0; tick < 10; ++tick) {
    meadow.Tick(1);
    ASSERT_NEAR(walker.BoundingBox.Size().y, 0.5f, kClose) << tick;
    ASSERT_NEAR(walker.BoundingBox.MinY, floor, kClose) << tick;
  }
  meadow.map().RemoveBlock(roof);
  meadow.Tick(2);
  EXPECT_NEAR(walker.BoundingBox.Size().y, height, kClose);
}

TEST(SceneEntity, BelongsToTheChunkThatItIsSeenIn) {
  Meadow meadow;
  Walker& walker = meadow.Add<Walker>({0.4f, kGround, 15.3f});
  EXPECT_THAT(meadow.In({-1, 0}), IsEmpty());
  EXPECT_THAT(meadow.In({0, 0}), ElementsAre("Walker"));
  walker.Motion.z = 0.5f;
  meadow.Tick(10);
  EXPECT_THAT(meadow.In({0, 0}), IsEmpty());
  EXPECT_THAT(meadow.In({0, 1}), ElementsAre("Walker"));

  Handle<Walker> handle = walker;
  walker.SetPosition({0, kGround, 40});  // beyond the window
  EXPECT_FALSE(handle);
  EXPECT_THAT(meadow.In({0, 1}), IsEmpty());
}

TEST(SceneEntity, WaitsWhereNothingIsLoaded) {
  Meadow meadow({.radius = 2});
  meadow.map().Init(Bounds2i({0, 0}, 1), Bounds2i::Infinite, 0);
  meadow.map().SetChunk(World::MakeChunk({0, 0}, {}));
  Walker& walker = meadow.Add<Walker>({0, kGround, 15.3f});
  walker.SetPosition({0, kGround, 15.7f});
  meadow.Tick(40);
  EXPECT_GT(walker.Position().z, 15.5f);
  EXPECT_NEAR(walker.Position().y, kGround, 0.1f);
  EXPECT_THAT(meadow.In({0, 0}), ElementsAre("Walker"));  // so that it is stored
  meadow.map().SetChunk(World::MakeChunk({0, 1}, {}));
  meadow.Tick(2);
  EXPECT_THAT(meadow.In({0, 0}), IsEmpty());
  EXPECT_THAT(meadow.In({0, 1}), ElementsAre("Walker"));
}

TEST(SceneEntity, RestsOutOfViewAndComesBack) {
  Meadow meadow;
  Chunklet& section = meadow.map().GetChunk({0, 1})->GetChunklet(3);
  section.Disable();
  Walker& walker = meadow.Add<Walker>({0, kGround - 0.1f, 15.3f});  // in a section that is seen
  meadow.Tick(1);
  EXPECT_TRUE(walker.Enabled());
  walker.SetPosition({0, 63.4f, 15.6f});
  EXPECT_FALSE(walker.Enabled());
  EXPECT_FALSE(walker.Object().IsActive());
  section.Enable();
  meadow.Tick(1);
  EXPECT_TRUE(walker.Enabled());
}

TEST(SceneEntity, OneThatHasLeftTheWorldNeverComesBack) {
  Meadow meadow;
  Walker& dying = meadow.Add<Walker>({0, kGround, 15.3f});
  meadow.Tick(1);
  dying.LeaveWorld();
  EXPECT_THAT(meadow.In({0, 0}), IsEmpty());
  EXPECT_EQ(dying.Record(), nullptr);
  dying.SetPosition({0, kGround, 17});
  dying.Disable();
  meadow.Tick(2);
  EXPECT_THAT(meadow.In({0, 1}), IsEmpty());
  EXPECT_TRUE(dying.Object().IsActive());  // still falls over
  EXPECT_TRUE(dying.OwnerChunk());
}

// ---- Records ----

NbtCompound SheepAt(double x, double y, double z) {
  NbtCompound record;
  record.Add<std::string>("id", "Sheep");
  record.Add<int32_t>("MetaData", 2);
  record.Add<NbtList>("Pos", NbtList::Of<double>({x, y, z}));
  record.Add<NbtList>("Rotation", NbtList::Of<float>({0, 90}));
  record.Add<NbtList>("Motion", NbtList::Of<float>({0, 0, 1e30f}));
  record.Add<int16_t>("Health", 3);
  return record;
}

TEST(SceneEntity, IsStoredWithItsChunkAndComesBackWithIt) {
  Meadow meadow;
  EntityList& list = *EntityList::Instance();
  auto& sheep = static_cast<LivingEntity&>(list.Instantiate("Sheep", {-3, kGround, 4}));
  sheep.SetHealth(5);
  sheep.SetRotation({0, 30, 0});
  ChunkPtr chunk = meadow.map().GetChunk({0, 0});
  meadow.map().Clear();
  meadow.Tick(1);
  EXPECT_TRUE(chunk->Entities()->empty());

  meadow.map().SetChunk(chunk);
  meadow.Tick(1);
  ASSERT_THAT(meadow.In({0, 0}), ElementsAre("Sheep"));
  auto& again = static_cast<LivingEntity&>(*chunk->Entities()->front());
  EXPECT_EQ(again.Health(), 5);
  EXPECT_NEAR(again.Rotation().y, 30, 0.01f);
  EXPECT_NEAR(glm::distance(again.Position(), {-3, kGround, 4}), 0, 0.1f);
}

// The window jumps away while it walks from one chunk to the next, which was loaded in that very frame.
TEST(SceneEntity, IsNotLostWhenTheWindowJumps) {
  for (bool isCrossing : {false, true}) {
    Meadow meadow;
    SceneEntity& sheep = EntityList::Instance()->Instantiate("Sheep", {0, kGround, 15.3f});
    meadow.Tick(1);
    ChunkPtr from = meadow.map().GetChunk({0, 0}), to = World::MakeChunk({0, 1}, {});
    meadow.map().Resize(Bounds2i({0, -1}, 1));
    meadow.map().Resize(Bounds2i({0, 0}, 1));
    meadow.map().SetChunk(to);
    if (isCrossing) sheep.SetPosition({0, kGround, 15.7f});
    meadow.map().Clear();
    sheep.SetPosition({0, kGround, 16.5f});
    meadow.Tick(1);
    EXPECT_EQ(from->EntityRecords().size(), !isCrossing);
    EXPECT_EQ(to->EntityRecords().size(), isCrossing);
    EXPECT_TRUE(from->Entities()->empty() && to->Entities()->empty());
  }
}

// The window may leave a chunk at any moment, also while an animal glides over its border.
TEST(SceneEntity, WaitsJustBeyondTheWindowsEdgeAndEndsFarFromIt) {
  for (const float z : {15.7f, 24.0f}) {
    Meadow meadow;
    const Handle<SceneEntity> sheep = EntityList::Instance()->Instantiate("Sheep", {0, kGround, 15.3f});
    meadow.Tick(1);
    meadow.map().Resize(Bounds2i({0, -1}, 1));
    sheep->SetPosition({0, kGround, z});
    meadow.Tick(2);
    EXPECT_EQ(meadow.map().GetChunk({0, 0})->EntityRecords().size(), z < 16) << z;
  }
}

TEST(SceneEntity, ABadRecordLosesOnlyItself) {
  NbtCompound unknown = SheepAt(0, 64, 0), dead = SheepAt(0, 64, 0);
  const auto change = [](const NbtCompound& record, const std::string& name, NbtValue value) {
    NbtCompound changed;
    for (const NbtTag& tag : record.Tags()) changed.Add(tag.name, tag.name == name ? value : tag.value);
    return std::make_shared<const NbtCompound>(changed);
  };
  const NbtCompound good = SheepAt(-2, 64, 3);
  Chunk::Records records{
      change(good, "id", std::string("Unicorn")),
      change(good, "Health", int16_t(0)),
      change(good, "Pos", NbtList::Of<double>({1})),
      change(good, "Pos", NbtList::Of<double>({NAN, 1, 1})),
      change(good, "Pos", NbtList::Of<double>({1e20, 1, 1})),
      change(good, "Pos", NbtList::Of<double>({-8, 65600, 8})),  // the square of its distance would overflow
      std::make_shared<const NbtCompound>(),
      change(good, "MetaData", int32_t(-700)),
      std::make_shared<const NbtCompound>(good)};

  int losses = 0;
  Subscription log = Log::Written.Subscribe([&](Log::Kind, const std::string& text, const std::string&) {
    losses += text.find("is lost") != std::string::npos;
  });
  Meadow meadow;
  ChunkPtr chunk = World::MakeChunk({0, 0}, {});
  chunk->KeepEntities(records);
  meadow.map().Clear();
  meadow.map().SetChunk(chunk);
  for (int y = 0; y < 8; ++y) chunk->GetChunklet(y).Enable();
  meadow.Tick(5);
  EXPECT_EQ(losses, 7);
  EXPECT_THAT(meadow.In({0, 0}), ElementsAre("Sheep", "Sheep"));
  for (Entity* entity : chunk->Entities()) {
    const SceneEntity& sheep = SceneEntity::Of(*entity);
    EXPECT_TRUE(sheep.MetaData >= 0 && sheep.MetaData < sheep.Model().SkinCount()) << sheep.MetaData;
  }
}

// ---- The registry ----

TEST(EntityList, MakesWhatItKnows) {
  Meadow meadow;
  EntityList& list = *EntityList::Instance();
  for (const EntityList::Kind& kind : EntityList::AllEntities()) {
    SceneEntity& entity = list.Instantiate(kind.id, {1, 70, 1});
    EXPECT_EQ(entity.Id(), kind.id);
    EXPECT_EQ(&entity.Type(), &kind.type);
    EXPECT_EQ(entity.NextPosition(), Vector3(1, 70, 1));
    EXPECT_EQ(EntityList::GetMobPrototypeById(kind.id) != nullptr, kind.type.Is(EntityType::Mob));
  }
  try {
    list.Instantiate("Unicorn", {1, 70, 1});
    FAIL();
  } catch (const InvalidOperationError& error) {
    EXPECT_STREQ(error.what(), "Unknown entity id: Unicorn");
  }
  EXPECT_THROW(EntityList(), InvalidOperationError);
}

TEST(EntityList, MakesNothingBeyondTheBordersOfTheWorld) {
  Meadow meadow;
  auto& thrower = meadow.Add<Walker>({0, kGround, 0});
  const Ray ray{{5000, 70, 0}, {0, 0, 1}};
  EXPECT_EQ(Entity::Drop(ItemStack(BlockSet::Apple), ray.origin, false), nullptr);
  Entity::Shoot(thrower, ray, 1);
  Entity::Throw(thrower, ray, ItemSet::Get(BlockSet::Egg));
  Entity::LightTnt({5000, 70, 0}, 20);
  meadow.Tick(30);
}

}  // namespace
