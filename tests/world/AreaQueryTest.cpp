/*
 * Checks what the map answers about a box: which blocks it hits, how a body can be moved or cut to
 * fit, which materials it touches and which entities are near. The tests place blocks and simple
 * bodies in a small world and compare the answers with known boxes. Scene and map count x in
 * opposite directions, so block (5, 63, 5) lies round the scene point (-5, 63, 5) and reaches half
 * a unit to each side.
 */
#include <gtest/gtest.h>

#include "support/World.h"
#include "world/Entity.h"

namespace {

constexpr EntityType kCow{"Cow", &EntityType::Mob};

// The least that the map needs of an entity. It enters itself into the chunk at its position,
// which must be loaded, and the chunk refers to it from then on.
class Body : public Entity {
 public:
  Body(Map& map, const EntityType& type, Vector3 position) : _type(type), _position(position) {
    BoundingBox.SetBounds(0, 0, 0, 0.6f, 1.8f, 0.6f).TranslateEntityBB(position);
    map.GetChunk(Chunk::ToChunkPosition(Vector3i::Scene2MapPosition(position)))->AddEntity(*this);
  }
  const EntityType& Type() const override { return _type; }
  Vector3 Position() const override { return _position; }
  bool Enabled() const override { return enabled; }
  void Enable() override { enabled = true; }
  void Disable() override { enabled = false; }
  void Dispose() override {}

  bool enabled = true;

 private:
  const EntityType& _type;
  Vector3 _position;
};

class AreaQueries : public testing::Test {
 protected:
  static AABB Around(Vector3 point, float far) {
    // A box without size grows by the distance in every direction, so 0.2 gives a cube 0.4 wide.
    return AABB(point.x, point.y, point.z, point.x, point.y, point.z).Expand(far, far, far);
  }
  void Place(int id, Vector3i position) { map.SetBlockAndRecompute(Cell(id), position, Announce::No); }

  World world;
  Map& map = world.map;
};

TEST_F(AreaQueries, FindTheBoxesOfBlocks) {
  // Starts with an entry, so that the empty result below shows that a query clears the list first.
  std::vector<AABB> boxes{AABB()};
  Vector3 feet(-5, 63.5f, 5);  // on the ground of block (5, 63, 5)
  AABB body = AABB(0, 0, 0, 0.6f, 1.8f, 0.6f).TranslateEntityBB(feet);
  map.GetCollidingBoundingBoxes(body, boxes);
  EXPECT_TRUE(boxes.empty());
  // Standing on the ground at 63.5 is touching and not yet colliding. Stretched down by 0.1 the
  // body hits just the block beneath.
  map.GetCollidingBoundingBoxes(body.AddCoord(0, -0.1f, 0), boxes);
  EXPECT_EQ(boxes, (std::vector{AABB(-5.5f, 62.5f, 4.5f, -4.5f, 63.5f, 5.5f)}));

  Place(BlockSet::TORCH_ID, {5, 64, 5});
  Place(BlockSet::STONE_ID, {6, 64, 5});
  map.GetCollidingBoundingBoxes(body.AddCoord(-0.5f, 0, 0), boxes);
  // The torch in the body's own cell has no box to collide with. The stone begins at x -5.5 and
  // the stretched body reaches to -5.8, so the stone is the one hit.
  EXPECT_EQ(boxes.size(), 1u);
  map.GetCollidingBoundingBoxes(Around(Vector3(-500, 64, 0), 0.2f), boxes);  // the unloaded world is solid
  EXPECT_FALSE(boxes.empty());

  EXPECT_TRUE(map.CheckAverageLength({6, 64, 5}));
  EXPECT_FALSE(map.CheckAverageLength({5, 65, 5}));
}

// Round block (5, 64, 5), whose floor is at 63.5.
TEST_F(AreaQueries, MakeRoomForABody) {
  using Walls = std::vector<Vector3i>;
  struct Case {
    const char* place;
    Walls walls;
    float width, height;
    Vector3 feet;
    // Whether the body keeps its full size. It is false when the body had to be cut and also when
    // no room was found.
    bool isWhole;
    AABB body;
  };
  const Walls corridor{{4, 64, 5}, {6, 64, 5}}, roof{{5, 66, 5}}, inside{{5, 64, 5}, {5, 65, 5}};
  const Vector3 floor(-5, 63.5f, 5);
  // Moving is tried before cutting. Beside the wall the body from -5.7 to -4.3 slides by 0.2 to
  // start at -5.5. The corridor is only 1 wide, so there the width of 1.4 is cut. Under the roof
  // at 65.5 a head at 65.8 moves down by 0.3, and a body sunk to 63.2 is lifted to 63.5. Wholly
  // inside stone the body stays as it was.
  for (const Case& test : std::vector<Case>{
           {"open", {}, 1.4f, 1.75f, floor, true, {-5.7f, 63.5f, 4.3f, -4.3f, 65.25f, 5.7f}},
           {"beside a wall", {{6, 64, 5}}, 1.4f, 1.75f, floor, true, {-5.5f, 63.5f, 4.3f, -4.1f, 65.25f, 5.7f}},
           {"narrow", corridor, 1.4f, 1.75f, floor, false, {-5.5f, 63.5f, 4.3f, -4.5f, 65.25f, 5.7f}},
           {"under a roof", roof, 0.6f, 1.8f, {-5, 64, 5}, true, {-5.3f, 63.7f, 4.7f, -4.7f, 65.5f, 5.3f}},
           {"low", roof, 0.6f, 2.75f, floor, false, {-5.3f, 63.5f, 4.7f, -4.7f, 65.5f, 5.3f}},
           {"a bit too deep", {}, 0.6f, 1.8f, {-5, 63.2f, 5}, true, {-5.3f, 63.5f, 4.7f, -4.7f, 65.3f, 5.3f}},
           {"in a wall", inside, 0.6f, 1.8f, floor, false, {-5.3f, 63.5f, 4.7f, -4.7f, 65.3f, 5.3f}}}) {
    SCOPED_TRACE(test.place);
    for (Vector3i wall : test.walls) Place(BlockSet::STONE_ID, wall);
    AABB body = AABB(0, 0, 0, test.width, test.height, test.width).TranslateEntityBB(test.feet);
    EXPECT_EQ(map.MakeRoom(body), test.isWhole);
    // MakeRoom changes the body in place. Its edges are sums of floats, so middle and size are
    // compared with a small tolerance.
    EXPECT_LT(glm::distance(body.Center(), test.body.Center()), 1e-4f) << body.ToString();
    EXPECT_LT(glm::distance(body.Size(), test.body.Size()), 1e-4f) << body.ToString();
    // The next case must find the place empty again.
    for (Vector3i wall : test.walls) map.RemoveBlock(wall);
  }
}

TEST_F(AreaQueries, FindMaterials) {
  Place(BlockSet::STILL_WATER_ID, {5, 64, 5});
  AABB inside = Around(Vector3(-5, 64, 5), 0.2f), beside = Around(Vector3(-7, 64, 5), 0.2f);
  EXPECT_TRUE(map.IsAnyLiquid(inside));
  EXPECT_FALSE(map.IsAnyLiquid(Around(Vector3(-8, 66, 5), 0.2f)));
  EXPECT_TRUE(map.IsMaterialInAABB(inside, BlockMaterial::Water));
  EXPECT_FALSE(map.IsMaterialInAABB(inside, BlockMaterial::Lava));
  EXPECT_FALSE(map.IsMaterialInAABB(beside, BlockMaterial::Water));

  Body swimmer(map, kCow, Vector3(-5, 64, 5));
  // The body counts as being in water although still water gives it no push.
  EXPECT_TRUE(map.HandleMaterialAcceleration(inside, BlockMaterial::Water, swimmer));
  EXPECT_EQ(swimmer.Motion, Vector3(0));  // still water
}

TEST_F(AreaQueries, FindEntities) {
  // The area reaches from 14.2 to 18.2 in x, so only the one at -9 lies outside. The resting one
  // shares the cow's place and differs from it only in being disabled, which keeps it out of the
  // results.
  Body cow(map, kCow, Vector3(15.4f, 64, 0)), mob(map, EntityType::Mob, Vector3(15.4f, 64, 1)),
      item(map, EntityType::DroppableItem, Vector3(15.4f, 64, 1)), far(map, kCow, Vector3(-9, 64, 0)),
      resting(map, kCow, Vector3(15.4f, 64, 0));
  resting.Disable();

  AABB area = Around(Vector3(16.2f, 64, 0), 2);  // from the next chunk
  std::vector<Entity*> found{&far};
  // This query takes the type and those derived from it, so the cow counts as a mob. The one that
  // selects takes the exact type only.
  map.GetEntitiesWithinAABB(EntityType::Mob, area, found);
  EXPECT_EQ(found, (std::vector<Entity*>{&cow, &mob}));
  map.SelectEntitiesWithinAABB(EntityType::Mob, area, found);
  EXPECT_EQ(found, (std::vector<Entity*>{&mob}));
  map.GetEntitiesWithinAABBExcludingEntity(mob, area, found);
  EXPECT_EQ(found, (std::vector<Entity*>{&cow, &item}));
  // The cow asks for its neighbour and is not found itself. The item is as near as the mob but is
  // no living thing.
  EXPECT_EQ(map.FindNearestEntityWithinAABB(EntityType::Living, area, cow), &mob);
  EXPECT_EQ(map.FindNearestEntityWithinAABB(EntityType::Player, area, cow), nullptr);
  // The bodies are locals and end before the fixture's world does, so the map is cleared while
  // they still exist.
  map.Clear();
}

}  // namespace
