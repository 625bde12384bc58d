/*
 * Keeps a small flat map and turns it into scene objects on request. The constructor fills 5 by 5
 * chunks with ground and then computes their light; Put and Write change the map, and nothing of
 * that is seen until Show builds the meshes anew. Callers use scene places, and x is inverted on
 * the way into the map and again on the way out. Each frame the map is updated and the clock moves
 * on.
 */
#include "Meadow.h"

#include <memory>
#include <utility>

#include "engine/Time.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "render/AtlasResources.h"
#include "render/building/ChunkletBuilder.h"
#include "render/building/SignTexts.h"
#include "world/Block.h"
#include "world/LightComputer.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/SignTileEntity.h"

using namespace BlockSet;

namespace {

// Ground fills y 0 to kFloor - 1 with grass on top, and air the rest. The height is stored by
// hand, since blocks go straight into the content.
ChunkPtr MakeGround(Vector2i position) {
  ChunkContentPtr content = ChunkContent::Create();
  for (int x = 0; x < 16; ++x) {
    for (int z = 0; z < 16; ++z) {
      for (int y = 0; y < kFloor; ++y)
        content->SetBlock(BlockData(y == kFloor - 1 ? DIRT_WITH_GRASS_ID : DIRT_ID, 0, 1, 1), x, y, z);
      for (int y = kFloor; y < Map::MaxBlockY; ++y) content->SetBlock(BlockData(AIR_ID, 0, 15, 1), x, y, z);
      content->SetHeight(x, z, kFloor);
    }
  }
  return std::make_shared<Chunk>(position, std::move(content));
}

}  // namespace

Meadow::Meadow() {
  map.Init(Bounds2i({0, 0}, 2), Bounds2i::Infinite, 0);
  for (int x = -2; x <= 2; ++x)
    for (int z = -2; z <= 2; ++z) map.SetChunk(MakeGround({x, z}));
  // A second pass, so that the light is computed when all the neighbours are in the map.
  for (const ChunkPtr& chunk : map.Chunks())
    LightComputer::ComputeLightForChunk(chunk->Position(), Chunklet::DirtyStatus::LightDirty);
}

void Meadow::Put(Vector3i place, int id, int metadata) {
  if (id == AIR_ID) {
    map.RemoveBlock(place.InvertXCoord());
  } else {
    map.SetBlockAndRecompute(BlockData(id, metadata, 0, 0), place.InvertXCoord(), Announce::No);
  }
}

void Meadow::Write(Vector3i place, std::string title) {
  auto sign = std::make_shared<SignTileEntity>();
  // The place must lie on the land, because its chunk is used directly.
  map.GetChunk(Chunk::ToChunkPosition(place.InvertXCoord()))->AddTileEntity(sign, place.InvertXCoord());
  sign->SetTitle(std::move(title));
}

void Meadow::Show() {
  // The sections are children of the land and go with it, so Show can be called again after each
  // change.
  if (_land) _land->Destroy();
  _land = SceneObject::Create("Land");
  _land->Add<SignTexts>(map, *_land);
  for (const ChunkPtr& chunk : map.Chunks()) {
    for (int y = 0; y < Map::MaxChunkletY; ++y) {
      Chunklet& chunklet = chunk->GetChunklet(y);
      chunklet.Enable();
      BuiltChunklet built = ChunkletBuilder::Build(chunklet);
      if (built.IsEmpty()) continue;
      auto mesh = std::make_shared<Mesh>();
      built.mesh->ToMesh(*mesh);
      SceneObject& section = SceneObject::Create("Section", _land.Get());
      // Chunklet positions count in steps of 16 blocks: 1, 1, 0 becomes -16, 16, 0 in the scene.
      section.SetLocalPosition(Vector3((chunklet.Position() * 16).InvertXCoord()));
      section.Add<MeshRenderer>(std::move(mesh)).SetMaterials(AtlasResources::GetBlockMaterials());
    }
  }
}

void Meadow::OnEarly() {
  map.Update();
  _clock.Advance(Time::FrameSeconds());
}
