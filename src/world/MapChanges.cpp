// Placing and removing blocks.
#include <utility>

#include "world/Block.h"
#include "world/Map.h"

namespace {

// The least light in both halves of the byte, the low four bits and the four above them.
constexpr int kMinLight = LightComputer::MIN_LIGHT | LightComputer::MIN_LIGHT << 4;

// The cast turns a negative y into a huge number, so one comparison refuses heights below 0 as
// well as those from MaxBlockY up.
bool IsInHeight(Vector3i position) {
  return static_cast<unsigned>(position.y) < Map::MaxBlockY;
}

// One above the highest opaque block below a height.
int HeightBelow(const Chunk& chunk, Vector3i local) {
  // The block at the starting height is not looked at, so the caller must know that it is
  // transparent. From y 9 with the next opaque block at y 4 the walk ends at 5, and in a column
  // with none at 0.
  int y = local.y;
  while (y > 0 && chunk.GetBlock(local.x, y - 1, local.z).IsTransparent()) --y;
  return y;
}

}  // namespace

BlockChange BlockChange::Of(Vector3i position, BlockData cell, BlockData before) {
  return {.position = position,
          .id = static_cast<uint8_t>(cell.Id()),
          .data = static_cast<uint8_t>(cell.Data()),
          .previousId = static_cast<uint8_t>(before.IsEmpty() ? 0 : before.Id()),
          .previousData = static_cast<uint8_t>(before.Data())};
}

// Writes the cell and nothing more: no height, light, event or mesh follows, unlike in
// SetBlockAndRecompute.
ChunkPtr Map::SetBlock(BlockData cell, Vector3i position) {
  ChunkPtr chunk = GetChunkInstance(Chunk::ToChunkPosition(position));
  chunk->SetBlock(cell, Chunk::ToLocalPosition(position));
  return chunk;
}

bool Map::SetBlockAndRecompute(BlockData cell, Vector3i position, Announce announce) {
  if (!IsInHeight(position) || !BlockSet::IsPresent(cell.Id())) return false;
  ChunkPtr chunk = GetChunkInstance(Chunk::ToChunkPosition(position));
  Vector3i local = Chunk::ToLocalPosition(position);
  BlockData old;
  {
    // Held while the cell, the height of its column and the record of the change are written, so
    // that they change together. It ends before the events and the rebuilding.
    auto light = LightComputer::HoldLight();
    old = chunk->GetBlock(local);
    if (old.IsUndestroyable() || chunk->IsStub()) return false;

    // Light passes on unchanged between two transparent blocks. Otherwise the cell starts from the
    // least light, and the recorded change lets LightComputer work out the rest.
    cell.InitLight(old.IsTransparent() && cell.IsTransparent() ? old.Light() : kMinLight);
    if (int luminous = cell.Luminous()) cell.SetBlockLight(luminous);
    chunk->SetBlock(cell, local);

    // Read before either line below moves it, because the change must carry the old height. With a
    // height of 5, an opaque block at y 7 raises it to 8; a transparent one put there later finds
    // 7 + 1 == 8 and searches downwards for the new top.
    int height = chunk->Height(local.x, local.z);
    if (!cell.IsTransparent() && local.y >= height) chunk->SetHeight(local.x, local.z, local.y + 1);
    if (cell.IsTransparent() && local.y + 1 == height) chunk->SetHeight(local.x, local.z, HeightBelow(*chunk, local));
    _changes.push_back({position, old, height});
  }
  // The same id means that just the data or light of a block changed. BlockAdded stays silent
  // then, so its listeners do not set up a second tile entity for the block.
  if (announce == Announce::Yes) (old.Id() == cell.Id() ? BlockActioned : BlockAdded).Raise(position, cell);

  Rebuild(position);
  // While a LightLater lives, the changes pile up and its end computes them together.
  if (_lightLater == 0) LightChanges();
  return true;
}

// The old cell is read first, since it is overwritten by the time OnSetBlock needs it. A refused
// change reports nothing.
bool Map::SetBlockForAll(BlockData cell, Vector3i position, Announce announce) {
  const BlockData before = GetBlockData(position);
  if (!SetBlockAndRecompute(cell, position, announce)) return false;
  OnSetBlock(BlockChange::Of(position, cell, before));
  return true;
}

bool Map::RemoveBlock(Vector3i position) {
  ChunkPtr chunk = GetChunk(Chunk::ToChunkPosition(position));
  if (!IsInHeight(position) || chunk->IsStub()) return false;
  Vector3i local = Chunk::ToLocalPosition(position);
  BlockData old;
  {
    auto light = LightComputer::HoldLight();
    old = chunk->GetBlock(local);
    if (old.IsUndestroyable()) return false;
    // The empty cell keeps the light of the old block until the recorded change is computed.
    chunk->SetBlock(BlockData(0, 0, old.SkyLight(), old.BlockLight()), local);

    int height = chunk->Height(local.x, local.z);
    if (local.y + 1 == height) chunk->SetHeight(local.x, local.z, HeightBelow(*chunk, local));
    _changes.push_back({position, old, height});
  }
  // The cell is already empty here, so listeners learn what stood there from the argument.
  BlockRemoved.Raise(position, old);

  Rebuild(position);
  if (_lightLater == 0) LightChanges();
  return true;
}

// A block at the border of a chunklet also decides which faces its neighbour across the border
// shows, so that chunklet is built again too.
void Map::Rebuild(Vector3i position) {
  Vector3i own = Chunklet::ToChunkletPosition(position);
  Build(own);
  for (Vector3i way : Vector3i::Directions) {
    if (Vector3i other = Chunklet::ToChunkletPosition(position + way); other != own) Build(other);
  }
}

void Map::LightChanges() {
  // Each is taken along once, whatever the listeners of the changes changed meanwhile.
  std::vector<LightComputer::Change> changes = std::exchange(_changes, {});
  LightComputer::ComputeLightOfChanges(changes);
}

// These may be nested: the count reaches 0 with the last one, which computes the light for all.
Map::LightLater::~LightLater() {
  if (--_map._lightLater == 0) _map.LightChanges();
}

// Each neighbour is told its own position, not that of the block that changed.
void Map::NotifyBlockChange(Vector3i position) {
  for (Vector3i way : Vector3i::Directions) {
    if (const ::Block* block = GetBlock(position + way)) block->OnNeighborBlockChange(*this, position + way);
  }
}
