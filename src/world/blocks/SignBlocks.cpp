/*
 * Places signs, drops them when their support goes, and chooses the faces and tiles to draw. Once
 * a sign that passed CanBePlaced is in the map, OnBlockAdded gives its cell a SignTileEntity and
 * opens the window. A wall sign's orientation is kept in its metadata: GetMetaData writes the
 * code, GetDirection turns it back into a side, and support, size and offset follow from that. The
 * codes in these two and in GetRotationAngle must therefore change together.
 */
#include "world/blocks/SignBlocks.h"

#include "world/Map.h"
#include "world/blocks/SignTileEntity.h"

using namespace BlockSet;

namespace {

constexpr float kThickness = 0.083f;

// The board shows the upper left of the planks.
Rectangle BoardFace(Tile planks, CubeFace face) {
  // The cut-outs have the measures of a wall sign's board, 1 by 0.5 by kThickness, so the narrow
  // edges take a narrow strip instead of a squeezed tile.
  switch (face) {
    case CubeFace::Front:
    case CubeFace::Back:
      return TileRectangle(planks, {0, 0}, 1, 0.5f);
    case CubeFace::Right:
    case CubeFace::Left:
      return TileRectangle(planks, {0, 0}, kThickness, 0.5f);
    default:
      return TileRectangle(planks, {0, 0}, 1, kThickness);
  }
}

// BlockRow::IsObstacle does not leave out the shapes of signs, so they are ruled out here by id.
bool CanCarrySign(BlockData cell) {
  return cell.IsObstacle() && cell.Id() != StandingSignId && cell.Id() != WallSignId;
}

// Gives a new sign its empty text, and opens its window.
void Write(const Block& sign, Map& map, Vector3i position) {
  // The entity goes in first: the click that follows is about the text it holds.
  map.GetChunk(Chunk::ToChunkPosition(position))->AddTileEntity(sign.CreateTileEntity(), position);
  sign.OnBlockClicked(position, 0);
}

}  // namespace

// ---- On a post ----

bool StandingSignBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition,
                                    CardinalDirections facing) const {
  return side == CardinalDirections::Top && CanCarrySign(map.GetBlockData(hitPosition)) &&
         Block::CanBePlaced(map, side, hitPosition, facing);
}

void StandingSignBlock::OnBlockAdded(Map& map, Vector3i position) const {
  Write(*this, map, position);
}

void StandingSignBlock::OnNeighborBlockChange(Map& map, Vector3i position) const {
  FallWithout(map, position, Vector3i::Down);
}

std::shared_ptr<TileEntity> StandingSignBlock::CreateTileEntity() const {
  return std::make_shared<SignTileEntity>();
}

uint8_t StandingSignBlock::GetVisibleFaces(BlockData cell, const Neighbours& around,
                                           std::optional<CubeFace> onlyFace) const {
  // Sides and bottom are drawn whatever the neighbours are; the top is left to the test in Block.
  return Block::GetVisibleFaces(cell, around, onlyFace) | kSides | Bit(CubeFace::Bottom);
}

Rectangle StandingSignBlock::GetFace(CubeFace face, CardinalDirections direction, int) const {
  static constexpr Tile kBark{4, 1};
  // Here the direction picks a part, not an orientation: Bottom asks for the post, any other value
  // for the board.
  if (direction == CardinalDirections::Bottom) return TileRectangle(kBark, {0.03125f, 0}, kThickness);
  return BoardFace(_row.tiles[0], face);
}

// ---- On a wall ----

float WallSignBlock::GetRotationAngle(int metadata) const {
  switch (metadata) {
    case 2:
      return 180;
    case 4:
      return 90;
    case 5:
      return -90;
    default:
      return 0;
  }
}

bool WallSignBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition,
                                CardinalDirections facing) const {
  // The directions run North, South, East, West, Top, Bottom, None, so this admits just the four
  // upright sides.
  return side <= CardinalDirections::West && CanCarrySign(map.GetBlockData(hitPosition)) &&
         Block::CanBePlaced(map, side, hitPosition, facing);
}

BlockMetaData WallSignBlock::GetMetaData(CardinalDirections side, Map&, Vector3i) const {
  return DataFor(side, {2, 3, 5, 4, 0, 0, 0});
}

CardinalDirections WallSignBlock::GetDirection(int metadata) const {
  switch (metadata) {
    case 3:
      return CardinalDirections::South;
    case 4:
      return CardinalDirections::West;
    case 5:
      return CardinalDirections::East;
    default:
      return CardinalDirections::North;
  }
}

void WallSignBlock::OnBlockAdded(Map& map, Vector3i position) const {
  Write(*this, map, position);
}

void WallSignBlock::OnNeighborBlockChange(Map& map, Vector3i position) const {
  // The support is behind the sign: with metadata 5 it faces East, so the cell to the West must
  // hold a block.
  FallWithout(map, position, Inverse(GetDirection(map.GetBlockData(position).Data())));
}

std::shared_ptr<TileEntity> WallSignBlock::CreateTileEntity() const {
  return std::make_shared<SignTileEntity>();
}

Vector3 WallSignBlock::GetSize(BlockData cell) const {
  bool runsAlongZ = GetDirection(cell.Data()) >= CardinalDirections::East;
  return runsAlongZ ? Vector3(kThickness, 0.5f, 1) : Vector3(1, 0.5f, kThickness);
}

Vector3 WallSignBlock::GetCenterOffset(BlockData cell) const {
  // Half a cell less half the board, 0.5 - 0.083 / 2 = 0.4585, sets the back of the board flush
  // with the cell's edge.
  return TowardsSupport(GetDirection(cell.Data()), 0.4585f);
}

uint8_t WallSignBlock::GetVisibleFaces(BlockData cell, const Neighbours& around,
                                       std::optional<CubeFace> onlyFace) const {
  return DirectionalBlock::GetVisibleFaces(cell, around, onlyFace) | Bit(CubeFace::Front) | Bit(CubeFace::Back) |
         Bit(CubeFace::Top) | Bit(CubeFace::Bottom);
}

Rectangle WallSignBlock::GetFace(CubeFace face, CardinalDirections, int) const {
  return BoardFace(_row.tiles[0], face);
}
