/*
 * Lights charges of TNT and counts ticks until they go off, alone or in a row. LightTnt makes the
 * burning entity, ticks use up its fuse, and the blocks around it show whether it has exploded.
 * Other tests listen to its hiss while time stands still, and send it through the record of its
 * chunk.
 */
#include "entities/things/TntEntity.h"

#include <algorithm>

#include "core/Nbt.h"
#include "core/TimeController.h"
#include "core/settings/OptionsStorage.h"
#include "support/Meadow.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

TEST(TntEntity, ExplodesOneTickAfterItsFuse) {
  Meadow meadow;
  meadow.Tick(1);
  Entity::LightTnt({0, 64, 0}, 15);
  meadow.Frame();  // hears the clock from the next frame on
  meadow.Tick(15);
  // After as many ticks as the fuse is long, the charge and the stone below are still there. The
  // 16th tick takes both.
  EXPECT_THAT(meadow.In({0, 0}), ElementsAre("TntEntity"));
  EXPECT_EQ(meadow.map().GetBlockData({0, 63, 0}).Id(), BlockSet::STONE_ID);
  meadow.Tick(1);
  EXPECT_THAT(meadow.In({0, 0}), Not(Contains("TntEntity")));
  EXPECT_EQ(meadow.map().GetBlockData({0, 63, 0}).Id(), BlockSet::AIR_ID);
  meadow.Tick(60);  // its smoke is gone, and it never explodes again
}

TEST(TntEntity, LightsTheChargesNearbyOneAfterAnother) {
  Meadow meadow;
  constexpr int kCharges = 5;
  for (int i = 1; i < kCharges; ++i) meadow.Put({2 * i, 64, 0}, BlockSet::TNT_ID);
  const auto left = [&] {
    int count = 0;
    // Counts only blocks, so a charge that was lit and became an entity is no longer among them.
    for (int i = 1; i < kCharges; ++i) count += meadow.map().GetBlockData({2 * i, 64, 0}).Id() == BlockSet::TNT_ID;
    return count;
  };
  Entity::LightTnt({0, 64, 0}, 0);
  meadow.Tick(3);
  // Some of the four blocks are gone and some are not, so the blast does not set off the whole row
  // at once.
  EXPECT_TRUE(left() > 0 && left() < kCharges - 1) << left();
  meadow.Tick(kCharges * 31);
  EXPECT_EQ(left(), 0);
  EXPECT_THAT(meadow.In({0, 0}), Not(Contains("TntEntity")));
}

TEST(TntEntity, HissesNoLongerThanThePlayerWantsSound) {
  Meadow meadow;
  Sounds::SetListener({0, 64, 0}, {1, 0, 0, 0});
  Entity::LightTnt({0, 64, 0}, 80);
  meadow.Tick(10);
  // The fuse of 80 stands still while frames and sound go on, so the charge cannot explode during
  // the measuring.
  TimeController::PauseTime();  // as behind the options
  const auto loudest = [&] {
    float peak = 0;
    for (int frame = 0; frame < 60; ++frame) {
      meadow.Frame();
      for (float sample : Sounds::Rendered()) peak = std::max(peak, std::abs(sample));
    }
    return peak;
  };
  EXPECT_GT(loudest(), 0.01f);
  OptionsStorage::SoundVolume.Hold(0);
  // Gives the new volume a frame to take hold before the peak is measured.
  meadow.Frame();
  EXPECT_LT(loudest(), 0.001f);
  OptionsStorage::SoundVolume.Hold(0.3f);
}

TEST(TntEntity, BurnsOnWhenItsChunkComesBack) {
  Meadow meadow;
  Entity::LightTnt({0, 64, 0}, 40);
  meadow.Frame();
  meadow.Tick(10);
  ChunkPtr chunk = meadow.map().GetChunk({0, 0});
  meadow.map().Clear();
  meadow.Tick(50);
  meadow.map().SetChunk(chunk);
  meadow.Frame();
  ASSERT_THAT(meadow.In({0, 0}), ElementsAre("TntEntity"));
  // Ten of the 40 ticks were burnt before the chunk left, and the 50 without it do not count.
  EXPECT_EQ(static_cast<TntEntity&>(*chunk->Entities()->front()).TicksToExplosion(), 30);
}

TEST(TntEntity, ComesBackWithNoLessThanNoTimeLeft) {
  Meadow meadow;
  auto& charge = meadow.Add<TntEntity>({0, kGround, 0});
  // The lowest number there is has to come out of the record as 0.
  charge.Activate(INT32_MIN);
  NbtCompound record;
  charge.Write(record);
  charge.Read(record);
  EXPECT_EQ(charge.TicksToExplosion(), 0);
}

}  // namespace
