/*
 * Draws land as pictures in four ways. FromAbove and Biomes give each column one pixel, Cut
 * enlarges a slice of blocks, and FromGround sends a ray through each pixel with Cast and colours
 * what it meets with Shade. All of them write through Put and read blocks from a Land, which
 * answers only inside its square. The map's x grows to the left in each picture, so columns are
 * counted back from the land's Max.
 */
#include "Views.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "world/blocks/BlockIds.h"

namespace {

Picture Blank(int width, int height) {
  return {width, height, std::vector<Color>(static_cast<size_t>(width) * height)};
}

// The pixel counts from the upper left corner; red, green and blue go from 0 to 1, and more is cut.
void Put(Picture& picture, int x, int y, Vector3 colour) {
  const Vector3 cut = glm::clamp(colour, 0.0f, 1.0f) * 255.0f + 0.5f;
  // The rows are stored from the bottom up, so y 0 goes into row height - 1.
  picture.pixels[x + static_cast<size_t>(picture.width) * (picture.height - 1 - y)] = {
      static_cast<uint8_t>(cut.x), static_cast<uint8_t>(cut.y), static_cast<uint8_t>(cut.z)};
}

Vector3 Rgb(uint32_t colour) {
  // 0x8d9196 is 141, 145 and 150, each divided by 255.
  return Vector3(colour >> 16 & 255, colour >> 8 & 255, colour & 255) / 255.0f;
}

Vector3 ColourOf(int block) {
  switch (block) {
    case BlockSet::STONE_ID:
      return Rgb(0x8d9196);
    case BlockSet::DIRT_WITH_GRASS_ID:
      return Rgb(0x7fb04a);
    case BlockSet::DIRT_ID:
      return Rgb(0x8a6242);
    case BlockSet::BEDROCK_ID:
      return Rgb(0x3a3a40);
    case BlockSet::SAND_ID:
      return Rgb(0xe3cf9a);
    case BlockSet::GRAVEL_ID:
      return Rgb(0xb3a7a0);
    case BlockSet::GOLD_ORE_ID:
      return Rgb(0xffd83a);
    case BlockSet::IRON_ORE_ID:
      return Rgb(0xe0a080);
    case BlockSet::COAL_ORE_ID:
      return Rgb(0x202024);
    case BlockSet::DIAMOND_ORE_ID:
      return Rgb(0x50f0f0);
    case BlockSet::WOOD_ID:
      return Rgb(0x6f5234);
    case BlockSet::LEAVES_ID:
      return Rgb(0x4f8a3c);
    case BlockSet::SnowBlockId:
      return Rgb(0xf3f7fb);
    case BlockSet::CACTUS_ID:
      return Rgb(0x3f7a35);
    case BlockSet::GRASS_ID:
      return Rgb(0x97c25a);
    case BlockSet::FLOWER_ID:
      return Rgb(0xe8503a);
    default:
      // A block without a case above comes out magenta.
      return Rgb(0xff00ff);
  }
}

// Biomes takes the number from Land::Biome as the index, so the order must follow those numbers
// and each needs its entry.
constexpr uint32_t kBiomeColours[] = {0x000000, 0x8db360, 0xfa9418, 0xbda55d, 0x056621, 0xcfe4ea};

// The map's column under a pixel: north is up, and the map's x grows to the left.
Vector2i ColumnAt(const Land& land, int pixelX, int pixelY) {
  // With a Max().X of 31, pixel 0 shows x 31 and pixel 1 shows x 30.
  return {land.Max().X - pixelX, land.Max().Z - pixelY};
}

// Ends at y 0 even in a column of nothing but air, so the result can be handed to GetBlock as it
// is.
int HighestBlock(const Land& land, int x, int z) {
  int y = 127;
  while (y > 0 && land.GetBlock(x, y, z).IsAir()) y--;
  return y;
}

// The first air above rock and earth: what lies below is a cave, not the shade of a tree.
int GroundHeight(const Land& land, int x, int z) {
  // Starts from the stored height and looks one block below y each time, so it ends on the cell
  // above the ground and not in it.
  int y = land.Height(x, z);
  const auto isGround = [](int id) {
    return id != BlockSet::AIR_ID && id != BlockSet::LEAVES_ID && id != BlockSet::WOOD_ID;
  };
  while (y > 0 && !isGround(land.GetBlock(x, y - 1, z).Id())) y--;
  return y;
}

// ---- Rays ----

// Points of this space lie in the block of their whole numbers; x is the map's.
struct Hit {
  BlockData block;
  Vector3i cell;
  int side;  // the axis along which the ray came in
  // Counted from the ray's origin, in blocks as long as the direction has length 1.
  float distance;
};

// Plants fill a part of their cell only.
bool IsMissed(BlockData block, Vector3 origin, Vector3 direction, Vector3i cell) {
  if (block.Id() != BlockSet::FLOWER_ID && block.Id() != BlockSet::GRASS_ID) return false;
  // A flower fills 0.38 to 0.62 of its cell's width and grass 0.25 to 0.75; both are 0.6 high.
  const float half = block.Id() == BlockSet::FLOWER_ID ? 0.12f : 0.25f;
  const Vector3 low = Vector3(cell) + Vector3(0.5f - half, 0, 0.5f - half);
  const Vector3 high = Vector3(cell) + Vector3(0.5f + half, 0.6f, 0.5f + half);
  const Vector3 toLow = (low - origin) / direction, toHigh = (high - origin) / direction;
  const Vector3 in = glm::min(toLow, toHigh), out = glm::max(toLow, toHigh);
  // The ray is inside the box once it has entered on all three axes and until it leaves on one.
  // Entries at 2, 1 and 3 with exits at 4, 2.5 and 5 are a miss, as 3 comes after 2.5.
  return std::max({in.x, in.y, in.z}) > std::min({out.x, out.y, out.z});
}

// Walks from cell to cell, each time through the nearest face, so that no block on the way is
// jumped over. The cell of the origin itself is not tested. Beyond the reach or outside the land
// there is no hit.
std::optional<Hit> Cast(const Land& land, Vector3 origin, Vector3 direction, float reach) {
  Vector3i cell(glm::floor(origin));
  // How far the ray goes between two faces of an axis: with a share of 0.5 it meets one every 2
  // blocks.
  const Vector3 step = 1.0f / glm::abs(direction);
  Vector3 next;  // the distance at which the ray leaves the cell, for each axis
  for (int axis = 0; axis < 3; axis++) {
    // From x 3.25 the first face is 0.75 away going up and 0.25 going down.
    const float inside = origin[axis] - static_cast<float>(cell[axis]);
    next[axis] = (direction[axis] > 0 ? 1 - inside : inside) * step[axis];
  }
  for (;;) {
    const int axis = next.x < next.y ? (next.x < next.z ? 0 : 2) : (next.y < next.z ? 1 : 2);
    const float distance = next[axis];
    if (distance > reach) return std::nullopt;
    cell[axis] += direction[axis] > 0 ? 1 : -1;
    next[axis] += step[axis];
    // This must come before GetBlock, which takes y from 0 to 127 only. Above 127 a falling ray
    // may still come down into the land, while a rising one cannot.
    if (cell.y < 0 || !land.Contains(cell.x, cell.z) || (cell.y > 127 && direction.y > 0)) return std::nullopt;
    if (cell.y > 127) continue;
    const BlockData block = land.GetBlock(cell.x, cell.y, cell.z);
    if (!block.IsAir() && !IsMissed(block, origin, direction, cell)) return Hit{block, cell, axis, distance};
  }
}

// Pale at the horizon and below it, and fully blue from a height of 0.625 on.
Vector3 Sky(float height) {
  return glm::mix(Rgb(0xcfe3ee), Rgb(0x5a9fd8), std::clamp(height * 1.6f, 0.0f, 1.0f));
}

Vector3 Shade(const Land& land, const Hit& hit, Vector3 origin, Vector3 direction) {
  constexpr float kBySide[] = {0.75f, 1, 0.85f};
  const Vector3 sun = glm::normalize(Vector3(-0.5f, 0.8f, -0.35f));
  // The upper four bits of the mixed hash give 0 to 15, so brightness goes from 0.94 to 1.06. It
  // hangs on the cell alone, and a block has the same grain from wherever it is seen.
  const uint32_t grain = static_cast<uint32_t>(std::hash<Vector3i>()(hit.cell)) * 2654435761u >> 28;
  Vector3 colour = ColourOf(hit.block.Id()) * (0.94f + static_cast<float>(grain) * 0.008f);
  // A rising ray that comes in along y sees the underside of a block, which is darkest.
  colour *= hit.side == 1 && direction.y > 0 ? 0.55f : kBySide[hit.side];

  // A little back towards the eye, so that the ray to the sun starts in the cell before the face
  // and not in the block itself.
  const Vector3 point = origin + direction * (hit.distance - 0.01f);
  // The ray runs against the face it meets, so moving the same way as the sun's direction means
  // that the face looks away from it. For tops and undersides the cast alone decides.
  const bool isTurnedAway = hit.side != 1 && direction[hit.side] * sun[hit.side] > 0;
  if (isTurnedAway || Cast(land, point, sun, 60)) colour *= 0.62f;
  return colour;
}

}  // namespace

Picture FromAbove(const Land& land) {
  const Vector2i size = land.Max() - land.Min() + Vector2i(1, 1);
  Picture picture = Blank(size.X, size.Z);
  for (int pixelX = 0; pixelX < size.X; pixelX++) {
    for (int pixelY = 0; pixelY < size.Z; pixelY++) {
      const auto [x, z] = ColumnAt(land, pixelX, pixelY);
      const int y = HighestBlock(land, x, z);
      // The neighbour to the upper left in the picture. At the edge of the land there is none, and
      // the column counts as level.
      const int beside = land.Contains(x + 1, z + 1) ? HighestBlock(land, x + 1, z + 1) : y;
      // Differences above 3 blocks are cut, so a cliff changes the brightness by 0.21 at most.
      const float slope = static_cast<float>(std::clamp(y - beside, -3, 3)) * 0.07f;
      const float height = static_cast<float>(y - 60) * 0.01f;
      Put(picture, pixelX, pixelY, ColourOf(land.GetBlock(x, y, z).Id()) * (0.8f + slope + height));
    }
  }
  return picture;
}

Picture Biomes(const Land& land) {
  const Vector2i size = land.Max() - land.Min() + Vector2i(1, 1);
  Picture picture = Blank(size.X, size.Z);
  for (int pixelX = 0; pixelX < size.X; pixelX++) {
    for (int pixelY = 0; pixelY < size.Z; pixelY++) {
      const auto [x, z] = ColumnAt(land, pixelX, pixelY);
      Put(picture, pixelX, pixelY, Rgb(kBiomeColours[land.Biome(x, z)]));
    }
  }
  return picture;
}

// The z must lie within the land.
Picture Cut(const Land& land, int z) {
  constexpr int kScale = 4, kHeight = 110;
  const int width = land.Max().X - land.Min().X + 1;
  Picture picture = Blank(width * kScale, kHeight * kScale);
  for (int pixelX = 0; pixelX < picture.width; pixelX++) {
    for (int pixelY = 0; pixelY < picture.height; pixelY++) {
      // Four rows of pixels show one block: rows 0 to 3 are y 109, rows 436 to 439 are y 0.
      const int x = land.Max().X - pixelX / kScale, y = kHeight - 1 - pixelY / kScale;
      const BlockData block = land.GetBlock(x, y, z);
      const Vector3 air = y >= GroundHeight(land, x, z) ? Sky(0.2f) : Rgb(0x18141c);
      Put(picture, pixelX, pixelY, block.IsAir() ? air : ColourOf(block.Id()));
    }
  }
  return picture;
}

Picture FromGround(const Land& land, Vector2i column, float yaw, float lift) {
  constexpr float kReach = 220, kOpening = 0.7f;  // the tangent of half the width
  Picture picture = Blank(1280, 720);
  const float angle = glm::radians(yaw);
  // At yaw 0 forward is +z and right is -x; at 90 forward is -x.
  const Vector3 forward(-std::sin(angle), 0, std::cos(angle)), right(-std::cos(angle), 0, -std::sin(angle));
  const Vector3 eye(static_cast<float>(column.X) + 0.5f,
                    static_cast<float>(land.Height(column.X, column.Z)) + 1.62f + lift,
                    static_cast<float>(column.Z) + 0.5f);
  for (int pixelX = 0; pixelX < picture.width; pixelX++) {
    for (int pixelY = 0; pixelY < picture.height; pixelY++) {
      const float halfWidth = static_cast<float>(picture.width) / 2;
      const float across = (static_cast<float>(pixelX) + 0.503f - halfWidth) / halfWidth * kOpening;
      // Divided by half the width, as across is, so that things keep their proportions. The
      // horizon lies at 0.42 of the height, which leaves more room for the ground.
      const float up = (static_cast<float>(picture.height) * 0.42f - static_cast<float>(pixelY) - 0.503f) / halfWidth;
      const Vector3 direction = glm::normalize(forward + right * across + Vector3(0, up * kOpening, 0));
      Vector3 colour = Sky(direction.y);
      if (const auto hit = Cast(land, eye, direction, kReach)) {
        // Fog begins at 77 blocks and is full at 209, short of the reach of 220, so land fades
        // into the horizon before the rays end.
        const float fog = std::clamp((hit->distance - kReach * 0.35f) / (kReach * 0.6f), 0.0f, 1.0f);
        colour = glm::mix(Shade(land, *hit, eye, direction), Sky(0), fog);
      }
      Put(picture, pixelX, pixelY, colour);
    }
  }
  return picture;
}
