// A box in scene space: what bodies, blocks and explosions take up. A plain value, so the boxes that a movement derives
// from others cost no more than their six floats.
//
//   AABB swept = body.AddCoord(motion);
//   for (const AABB& obstacle : obstacles) motion.y = obstacle.CalculateYOffset(body, motion.y);
//   body.Offset(0, motion.y, 0);
//
// Nothing checks that the max is at least the min.
#pragma once

#include <optional>
#include <string>

#include "engine/Maths.h"

struct AABB {
  float MinX = 0, MinY = 0, MinZ = 0;
  float MaxX = 0, MaxY = 0, MaxZ = 0;

  constexpr AABB() = default;
  constexpr AABB(float minX, float minY, float minZ, float maxX, float maxY, float maxZ)
      : MinX(minX), MinY(minY), MinZ(minZ), MaxX(maxX), MaxY(maxY), MaxZ(maxZ) {}

  constexpr bool operator==(const AABB&) const = default;

  // ---- Changes of this box ----
  constexpr AABB& SetBounds(float minX, float minY, float minZ, float maxX, float maxY, float maxZ) {
    return *this = {minX, minY, minZ, maxX, maxY, maxZ};
  }
  constexpr AABB& Offset(float x, float y, float z) { return *this = GetOffsetBoundingBox(x, y, z); }
  constexpr AABB& Offset(Vector3 way) { return Offset(way.x, way.y, way.z); }

  // Keeps the size and puts the middle of the bottom at the point.
  constexpr AABB& TranslateEntityBB(float x, float y, float z) {
    float halfX = (MaxX - MinX) / 2, height = MaxY - MinY, halfZ = (MaxZ - MinZ) / 2;
    return *this = {x - halfX, y, z - halfZ, x + halfX, y + height, z + halfZ};
  }
  constexpr AABB& TranslateEntityBB(Vector3 point) { return TranslateEntityBB(point.x, point.y, point.z); }

  // ---- Other boxes ----
  constexpr AABB Expand(float x, float y, float z) const {
    return {MinX - x, MinY - y, MinZ - z, MaxX + x, MaxY + y, MaxZ + z};
  }
  constexpr AABB Contract(float x, float y, float z) const { return Expand(-x, -y, -z); }
  constexpr AABB GetOffsetBoundingBox(float x, float y, float z) const {
    return {MinX + x, MinY + y, MinZ + z, MaxX + x, MaxY + y, MaxZ + z};
  }
  // What this box sweeps over when it moves so far.
  constexpr AABB AddCoord(float x, float y, float z) const {
    return {x < 0 ? MinX + x : MinX, y < 0 ? MinY + y : MinY, z < 0 ? MinZ + z : MinZ,
            x > 0 ? MaxX + x : MaxX, y > 0 ? MaxY + y : MaxY, z > 0 ? MaxZ + z : MaxZ};
  }
  constexpr AABB AddCoord(Vector3 way) const { return AddCoord(way.x, way.y, way.z); }

  // ---- Questions ----
  constexpr Vector3 Center() const { return Vector3((MinX + MaxX) / 2, (MinY + MaxY) / 2, (MinZ + MaxZ) / 2); }
  // The middle of the bottom.
  constexpr Vector3 Feet() const { return Vector3((MinX + MaxX) / 2, MinY, (MinZ + MaxZ) / 2); }
  constexpr Vector3 Size() const { return Vector3(MaxX - MinX, MaxY - MinY, MaxZ - MinZ); }
  constexpr float GetAverageEdgeLength() const { return (MaxX - MinX + MaxY - MinY + MaxZ - MinZ) / 3; }

  // Touching is not enough for these two.
  constexpr bool IntersectWith(const AABB& other) const {
    return OverlapsOnX(other) && OverlapsOnY(other) && OverlapsOnZ(other);
  }
  constexpr bool IsVec3Inside(Vector3 point) const {
    return MinX < point.x && point.x < MaxX && MinY < point.y && point.y < MaxY && MinZ < point.z && point.z < MaxZ;
  }

  // How far the other box gets along one axis on its way by the offset, with this box as the obstacle.
  constexpr float CalculateXOffset(const AABB& other, float offset) const {
    return OverlapsOnY(other) && OverlapsOnZ(other) ? Clip(MinX, MaxX, other.MinX, other.MaxX, offset) : offset;
  }
  constexpr float CalculateZOffset(const AABB& other, float offset) const {
    return OverlapsOnX(other) && OverlapsOnY(other) ? Clip(MinZ, MaxZ, other.MinZ, other.MaxZ, offset) : offset;
  }
  // On the way up the other's bottom also never passes this top, even when the two stand side by side: so a step up
  // and a jump end right on the block.
  constexpr float CalculateYOffset(const AABB& other, float offset) const {
    if (OverlapsOnX(other) && OverlapsOnZ(other)) offset = Clip(MinY, MaxY, other.MinY, other.MaxY, offset);
    float toTop = MaxY - other.MinY;
    return toTop > 0 && offset > toTop ? toTop : offset;
  }

  // Where a segment first enters, and through which side: 0 bottom, 1 top, 2 and 3 lowest and highest z, 4 and 5
  // lowest and highest x.
  struct Intercept {
    Vector3 point{0};
    int side = 0;
  };
  std::optional<Intercept> CalculateIntercept(Vector3 from, Vector3 to) const;

  std::string ToString() const;

 private:
  constexpr bool OverlapsOnX(const AABB& other) const { return other.MaxX > MinX && other.MinX < MaxX; }
  constexpr bool OverlapsOnY(const AABB& other) const { return other.MaxY > MinY && other.MinY < MaxY; }
  constexpr bool OverlapsOnZ(const AABB& other) const { return other.MaxZ > MinZ && other.MinZ < MaxZ; }

  static constexpr float Clip(float min, float max, float otherMin, float otherMax, float offset) {
    if (offset > 0 && otherMax <= min && min - otherMax < offset) return min - otherMax;
    if (offset < 0 && otherMin >= max && max - otherMin > offset) return max - otherMin;
    return offset;
  }
};
