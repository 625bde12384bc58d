/*
 * These tests follow a section through its mesh builds. A request marks the section, TakeDirty()
 * hands out the marked sections with a build already begun, and FinishBuild() or FailBuild()
 * closes that build. A section has at most one build under way; requests made meanwhile wait for
 * its end, and disabling the section drops everything. The last tests look at sections surrounded
 * by solid ones and at the box of sections in a view.
 */
#include "world/Chunklet.h"

#include <gtest/gtest.h>

#include "support/World.h"
#include "world/ChunkletsBounds3i.h"

namespace {

using Status = Chunklet::DirtyStatus;

class ChunkletBuilds : public testing::Test {
 protected:
  // Gives the section a finished build with a mesh, so that each test starts with nothing waiting.
  // Without a mesh, light requests would be ignored.
  ChunkletBuilds() {
    section().Enable();
    section().FinishBuild(section().BeginBuild(), false);
  }

  // Section 3 covers y = 48 to 63, the top of the ground.
  Chunklet& section(int y = 3) { return world.map.GetChunk({0, 0})->GetChunklet(y); }

  std::vector<DirtyChunklet> Take() {
    std::vector<DirtyChunklet> list;
    Chunklet::TakeDirty(list);
    return list;
  }

  World world;
};

TEST_F(ChunkletBuilds, HearTheMostUrgentRequest) {
  using Request = void (Chunklet::*)();
  Request priority = &Chunklet::SetPriorityDirty, dirty = &Chunklet::SetDirty, light = &Chunklet::SetLightDirty;
  // The stronger request wins whichever came first: priority before dirty before light. Mixed
  // pairs stand in both orders for that reason.
  for (auto [first, second, expected] :
       std::vector<std::tuple<Request, Request, Status>>{{dirty, priority, Status::PriorityDirty},
                                                         {priority, dirty, Status::PriorityDirty},
                                                         {light, dirty, Status::Dirty},
                                                         {dirty, light, Status::Dirty},
                                                         {light, light, Status::LightDirty}}) {
    (section().*first)();
    (section().*second)();
    auto list = Take();
    ASSERT_EQ(list.size(), 1u);
    EXPECT_EQ(list[0].build.status, expected);
    // Closes the build, or the next row would find the section still busy and get nothing.
    EXPECT_TRUE(section().FinishBuild(list[0].build, false));
    EXPECT_TRUE(Take().empty());
  }
}

TEST_F(ChunkletBuilds, ComeInTheOrderOfUrgencyThenOfRequests) {
  for (int y = 0; y < 5; ++y) {
    section(y).Enable();
    // Section 4 needs a mesh for its light request to count.
    section(y).FinishBuild(section(y).BeginBuild(), false);
  }
  section(4).SetLightDirty();
  section(3).SetDirty();
  section(2).SetDirty();
  section(1).SetPriorityDirty();
  std::vector<int> order;
  for (const auto& dirty : Take()) order.push_back(dirty.chunklet->Position().y);
  // Section 4 asked first but only for light, so it comes last. Sections 3 and 2 are equally
  // urgent and keep the order in which they asked.
  EXPECT_EQ(order, (std::vector{1, 3, 2, 4}));
}

TEST_F(ChunkletBuilds, WaitForTheOneUnderWay) {
  section().SetDirty();
  auto build = Take()[0].build;
  // Number 0 means that no build was begun, because one is under way.
  EXPECT_EQ(section().BeginBuild().number, 0u);
  section().SetDirty();
  section().SetPriorityDirty();
  EXPECT_TRUE(Take().empty());
  EXPECT_TRUE(section().FinishBuild(build, false));
  auto next = Take();
  // The two requests that waited have become one.
  ASSERT_EQ(next.size(), 1u);
  section().FailBuild(next[0].build);  // blocks nothing
  section().SetDirty();
  // After a failed build the section can be taken again at once.
  EXPECT_EQ(Take().size(), 1u);
}

TEST_F(ChunkletBuilds, AreHeardOnlyInView) {
  section().SetDirty();
  auto build = Take()[0].build;
  section().SetDirty();
  // Drops the waiting request and also the build under way, which is why BeginBuild() below
  // succeeds although the first build was never finished.
  section().Disable();
  EXPECT_TRUE(Take().empty());
  section().SetPriorityDirty();
  EXPECT_TRUE(Take().empty());

  // A result that comes late does not count for the build that follows.
  section().Enable();
  auto next = section().BeginBuild();
  EXPECT_FALSE(section().FinishBuild(build, false));
  EXPECT_TRUE(section().IsBuilding());
  EXPECT_TRUE(section().FinishBuild(next, false));
}

TEST_F(ChunkletBuilds, LeaveColoursAloneWithoutAMesh) {
  // Going out of view and back loses the mesh, and light alone does not ask for a new one.
  section().Disable();
  section().Enable();
  section().SetLightDirty();
  EXPECT_TRUE(Take().empty());
}

TEST_F(ChunkletBuilds, TakeTheLightThatCameMeanwhile) {
  section().Disable();
  section().Enable();
  for (bool isMeshEmpty : {true, false}) {
    auto build = section().BeginBuild();
    section().SetLightDirty();
    EXPECT_TRUE(section().FinishBuild(build, isMeshEmpty));
    // With an empty mesh there is nothing to colour again. Otherwise the mesh may hold the old
    // light, and the request leads to one more build.
    EXPECT_EQ(Take().size(), isMeshEmpty ? 0u : 1u);
  }
}

TEST_F(ChunkletBuilds, HideWhatDrewNothingUntilItChanges) {
  auto build = section().BeginBuild();
  EXPECT_TRUE(section().FinishBuild(build, true));
  EXPECT_TRUE(section().IsHidden());
  EXPECT_FALSE(section().IsVisible());

  // Digging shows it again, also when the result of an older build comes afterwards.
  build = section().BeginBuild();
  world.map.RemoveBlock({5, 51, 5});
  EXPECT_FALSE(section().IsHidden());
  // This build began before the block went, so its empty result is accepted but must not hide the
  // section.
  EXPECT_TRUE(section().FinishBuild(build, true));
  EXPECT_FALSE(section().IsHidden());
}

TEST(Chunklet, IsSurroundedBySolidsAndUnloadedPlaces) {
  World world({.radius = 0, .ground = 64});
  ChunkPtr chunk = world.map.GetChunk({0, 0});
  EXPECT_TRUE(chunk->GetChunklet(1).IsSolid());
  // The chunk has no loaded neighbours, and unloaded places count as solid; section 3 fails only
  // for the empty section 4 above it.
  EXPECT_TRUE(chunk->GetChunklet(2).IsSurroundedBySolids());
  EXPECT_FALSE(chunk->GetChunklet(3).IsSurroundedBySolids());  // the sky above
  EXPECT_TRUE(chunk->GetChunklet(7).IsEmpty());
  EXPECT_FALSE(chunk->GetChunklet(7).IsVisible());
}

TEST(ChunkletsBounds3i, ListsTheSectionsOfAView) {
  ChunkletsBounds3i view({0, 3, 0}, 5);
  EXPECT_EQ(view.Min, Vector3i(-5, 0, -5));
  // Heights are cut to the sections that exist: 3 - 5 and 3 + 5 become 0 and 7.
  EXPECT_EQ(view.Max, Vector3i(5, 7, 5));
  std::vector<Vector3i> list;
  view.GetVectorsIntoList(list);
  // Both ends belong to the box: 11 * 8 * 11 = 968. The list runs through z fastest.
  ASSERT_EQ(list.size(), 968u);
  EXPECT_EQ(list[0], Vector3i(-5, 0, -5));
  EXPECT_EQ(list[1], Vector3i(-5, 0, -4));
  view.Substract(ChunkletsBounds3i({0, 3, 0}, 4), list);
  // The smaller box is also cut to 8 sections in height, so 648 go and 320 stay.
  EXPECT_EQ(list.size(), 968u - 9 * 8 * 9);
}

}  // namespace
