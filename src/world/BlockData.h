// The value of one cell of the world: which block stands there, its metadata, its light, and two flags that meshing,
// light and collisions test without asking the block. Four bytes, passed by value:
//
//   bits 0-7    faces: 128 an opaque block, 64 any block
//   bits 8-15   metadata, with a meaning of its own for each kind of block
//   bits 16-23  light: from the sky in the low half, from blocks in the high half, 0 to 15 each
//   bits 24-31  block id: 0 is air, 255 stands for what lies outside the loaded world
//
//   BlockData cell = map.GetBlockData(position);
//   if (cell.IsObstacle()) ...
//   cell.SetData(2);                                 // changes the copy; the map changes the world
#pragma once

#include <cstdint>
#include <string>

#include "core/maths/Vector3i.h"
#include "engine/Maths.h"
#include "world/blocks/BlockSet.h"

class Block;

class BlockData {
 public:
  static constexpr uint8_t SolidBlockMask = 128;
  static constexpr uint8_t VisibleBlockMask = 64;

  constexpr BlockData() = default;  // air, without light
  BlockData(int id, int data, int skyLight, int blockLight)
      : _bits(FacesOf(static_cast<uint8_t>(id)) | (data & 255u) << 8 | (skyLight & 15u) << 16 |
              (blockLight & 15u) << 20 | (id & 255u) << 24) {}

  // The cell of every place outside the loaded world.
  static constexpr BlockData Stub() { return FromBits(VisibleBlockMask | 0x11u << 16 | 255u << 24); }

  constexpr int Id() const { return _bits >> 24; }
  constexpr int Data() const { return _bits >> 8 & 255; }
  constexpr int SkyLight() const { return _bits >> 16 & 15; }
  constexpr int BlockLight() const { return _bits >> 20 & 15; }
  constexpr int Light() const { return _bits >> 16 & 255; }  // both
  constexpr int FacesMask() const { return _bits & 255; }

  constexpr void SetData(int data) { Put(8, 255, data); }
  constexpr void SetSkyLight(int light) { Put(16, 15, light); }
  constexpr void SetBlockLight(int light) { Put(20, 15, light); }
  constexpr void InitLight(int both) { Put(16, 255, both); }

  constexpr bool IsTransparent() const { return !(_bits & SolidBlockMask); }
  constexpr bool IsBlockVisible() const { return _bits & VisibleBlockMask; }
  constexpr bool IsAir() const { return Id() == 0; }
  constexpr bool IsStub() const { return Id() == 255; }
  constexpr bool IsFluid() const { return (Id() & ~3) == 8; }
  constexpr bool IsUndestroyable() const { return Id() == 7; }       // bedrock
  constexpr bool IsPartlyTransparent() const { return Id() == 44; }  // half slabs
  constexpr bool IsSeeThrough() const { return IsTransparent() || IsPartlyTransparent(); }

  // These look the id up.
  bool IsEmpty() const { return !Traits().registered; }  // air, or an id without a block
  bool IsObstacle() const { return Traits().obstacle; }
  bool IsDestroyable() const { return Traits().registered && !IsFluid() && !IsStub(); }
  bool HasTileEntity() const { return Traits().tileEntity; }
  int Luminous() const { return Traits().luminous; }
  const ::Block* Block() const { return BlockSet::Find(Id()); }  // none for air
  std::string Name() const;                                      // the key of its name
  Vector3 Size() const;
  Vector3 CenterOffset() const;
  Vector3 CursorSize() const;

  constexpr bool operator==(const BlockData&) const = default;

  // The four bytes as chunks hold them.
  constexpr uint32_t Bits() const { return _bits; }
  static constexpr BlockData FromBits(uint32_t bits) {
    BlockData cell;
    cell._bits = bits;
    return cell;
  }

 private:
  const BlockSet::Traits& Traits() const { return BlockSet::traits[static_cast<size_t>(Id())]; }
  static uint32_t FacesOf(uint8_t id) {
    const BlockSet::Traits& traits = BlockSet::traits[id];
    return traits.registered ? VisibleBlockMask | (traits.opaque ? SolidBlockMask : 0u) : 0u;
  }
  constexpr void Put(int shift, uint32_t mask, int value) {
    _bits = (_bits & ~(mask << shift)) | (static_cast<uint32_t>(value) & mask) << shift;
  }

  uint32_t _bits = 0;
};
static_assert(sizeof(BlockData) == 4);

// What a block that is about to be placed writes into its cell, and into a second one if it has two.
struct BlockMetaData {
  uint8_t dataLo = 0;
  uint8_t dataHi = 0;
  Vector3i direction;  // from the first cell to the second; zero for a block of one cell
};
