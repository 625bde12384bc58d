/*
 * Follows the texts over signs through a small world: which signs get one, where it stands, and
 * how it changes with the title, the viewer's distance and the removal of blocks. Signs are
 * written into the map as a block plus a tile entity, and the kept entities let the test change
 * titles later. The results are read from the scene after a frame has run, since that is when
 * SignTexts catches up with the map.
 */
#include "render/building/SignTexts.h"

#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "engine/drawing/WorldText.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTree.h"
#include "support/World.h"
#include "world/blocks/BlockKeeper.h"
#include "world/blocks/SignTileEntity.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

TEST(SignTexts, FollowTheSigns) {
  World world({.radius = 3});
  auto write = [&](Vector3i position, int id, std::string title) {
    auto sign = std::make_shared<SignTileEntity>();
    sign->Restore(std::move(title));
    world.map.SetBlockAndRecompute(Cell(id, 4), position, Announce::No);
    world.map.GetChunk(Chunk::ToChunkPosition(position))->AddTileEntity(sign, position);
    return sign;
  };
  auto standing = write({3, 64, 5}, BlockSet::StandingSignId, "Mill");
  auto onWall = write({-10, 64, 5}, BlockSet::WallSignId, "");

  // 47 blocks from the viewer's first place, too far to be shown. From z = 40 the signs at z = 5
  // are 35 and 36 blocks away and still visible; from z = 47 they are over 42 away and gone.
  write({3, 64, 47}, BlockSet::StandingSignId, "Sea");

  BlockKeeper keeper(world.map);
  SceneObject& signs = SceneObject::Create("Signs");
  SceneObject& viewer = SceneObject::Create("Viewer");
  viewer.SetLocalPosition({0, 65, 0});
  signs.Add<SignTexts>(world.map, viewer);
  auto texts = [&] {
    // Without a frame the list would still show the state before the last change.
    Engine::RunFrame();
    std::vector<std::string> all;
    for (WorldText* text : signs.FindAllInChildren<WorldText>()) all.push_back(text->Text());
    return all;
  };
  // The sign on the wall has an empty title and so gets no text.
  EXPECT_THAT(texts(), ElementsAre("Mill"));
  Vector3 place = signs.Children()[0]->Position();
  // The map's x runs against the scene's, so x = 3 becomes -3.
  EXPECT_LT(glm::distance(place, Vector3(-3, 64.35f, 5)), 1e-4f);
  EXPECT_LT(glm::distance(signs.Children()[0]->Forward(), Vector3(1, 0, 0)), 1e-4f);

  // Wide letters must fit on the board, and trailing spaces must survive, as whole strings are
  // compared.
  for (std::string line : {"ЩЩЩЩЩЩЩЩЩЩЩЩЩЩЩ", "日本語日本語日本語日本語日本語", "WWWWWWWWWWWWW  "}) {
    standing->SetTitle(line);
    onWall->SetTitle(line);
    EXPECT_THAT(texts(), ElementsAre(line, line));
    for (WorldText* text : signs.FindAllInChildren<WorldText>()) {
      // Both signs stand at z = 5 and their text runs along z, so a board one block wide spans 4.5
      // to 5.5.
      EXPECT_GT(text->Bounds().min.z, 4.5f) << line;  // the edges of the board
      EXPECT_LT(text->Bounds().max.z, 5.5f) << line;
    }
  }

  onWall->SetTitle("Inn");
  standing->SetTitle("Old mill");
  EXPECT_THAT(texts(), testing::UnorderedElementsAre("Inn", "Old mill"));

  viewer.SetLocalPosition({0, 65, 40});
  EXPECT_THAT(texts(), testing::UnorderedElementsAre("Inn", "Old mill", "Sea"));
  viewer.SetLocalPosition({0, 65, 47});
  EXPECT_THAT(texts(), ElementsAre("Sea"));
  viewer.SetLocalPosition({0, 65, 0});

  world.map.RemoveBlock({3, 64, 5});
  EXPECT_THAT(texts(), ElementsAre("Inn"));
  world.map.Clear();
  world.map.Update();
  EXPECT_THAT(texts(), IsEmpty());

  // The scene objects must go before `world`, whose map SignTexts was given.
  signs.Destroy();
  viewer.Destroy();
  SceneTree::FreeDestroyed();
}

}  // namespace
