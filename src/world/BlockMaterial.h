// What blocks are made of. Each material is one shared object: compare materials, never copy them.
//
//   if (block.Material() == BlockMaterial::Water) ...
#pragma once

#include <cstdint>

class BlockMaterial {
 public:
  enum Flags : uint8_t {
    None = 0,
    Burns = 1,
    Replaced = 2,   // placing another block overwrites it
    NeedsTool = 4,  // drops its items only when dug with a fitting tool
    SeenThrough = 8,
    Flows = 16,
  };
  enum class Mobility : uint8_t { Normal, NoPush, Immovable };

  constexpr explicit BlockMaterial(int flags, Mobility mobility = Mobility::Normal)
      : _flags(static_cast<uint8_t>(flags)), _mobility(mobility) {}
  BlockMaterial(const BlockMaterial&) = delete;
  BlockMaterial& operator=(const BlockMaterial&) = delete;

  bool operator==(const BlockMaterial& other) const { return this == &other; }

  constexpr bool CanBurn() const { return _flags & Burns; }
  constexpr bool Replaceable() const { return _flags & Replaced; }
  constexpr bool RequiresTool() const { return _flags & NeedsTool; }
  constexpr bool Transparent() const { return _flags & SeenThrough; }
  constexpr bool Liquid() const { return _flags & Flows; }
  constexpr bool Solid() const { return !Liquid(); }
  constexpr Mobility MobilityFlag() const { return _mobility; }

  static const BlockMaterial Air, Grass, Ground, Wood, WoodDoor, Rock, Iron, IronDoor, Anvil, Water, Lava, Leaves,
      Plants, Vine, Sponge, Cloth, Bed, Fire, Sand, Circuits, Torch, Ladder, Glass, RedStoneLight, Tnt, Coral, Unused,
      Ice, Snow, CraftedSnow, Cactus, Clay, Pumpkin, DragonEgg, Portal, Cake, Web, Piston, Fence;

 private:
  uint8_t _flags;
  Mobility _mobility;
};

// clang-format off
inline constexpr BlockMaterial
    BlockMaterial::Air          {Replaced | SeenThrough},
    BlockMaterial::Grass        {Replaced | SeenThrough},
    BlockMaterial::Ground       {None},
    BlockMaterial::Wood         {Burns},
    BlockMaterial::WoodDoor     {Burns | SeenThrough},
    BlockMaterial::Rock         {NeedsTool},
    BlockMaterial::Iron         {NeedsTool},
    BlockMaterial::IronDoor     {NeedsTool | SeenThrough},
    BlockMaterial::Anvil        {NeedsTool,                      Mobility::Immovable},
    BlockMaterial::Water        {Replaced | SeenThrough | Flows, Mobility::NoPush},
    BlockMaterial::Lava         {Replaced | SeenThrough | Flows, Mobility::NoPush},
    BlockMaterial::Leaves       {Burns,                          Mobility::NoPush},
    BlockMaterial::Plants       {SeenThrough,                    Mobility::NoPush},
    BlockMaterial::Vine         {Burns | Replaced | SeenThrough, Mobility::NoPush},
    BlockMaterial::Sponge       {None},
    BlockMaterial::Cloth        {Burns},
    BlockMaterial::Bed          {Burns | SeenThrough},
    BlockMaterial::Fire         {SeenThrough,                    Mobility::NoPush},
    BlockMaterial::Sand         {None},
    BlockMaterial::Circuits     {None,                           Mobility::NoPush},
    BlockMaterial::Torch        {SeenThrough,                    Mobility::NoPush},
    BlockMaterial::Ladder       {SeenThrough,                    Mobility::NoPush},
    BlockMaterial::Glass        {SeenThrough},
    BlockMaterial::RedStoneLight{SeenThrough},
    BlockMaterial::Tnt          {Burns},
    BlockMaterial::Coral        {None,                           Mobility::NoPush},
    BlockMaterial::Unused       {SeenThrough},
    BlockMaterial::Ice          {SeenThrough},
    BlockMaterial::Snow         {Replaced | NeedsTool | SeenThrough, Mobility::NoPush},
    BlockMaterial::CraftedSnow  {NeedsTool},
    BlockMaterial::Cactus       {SeenThrough,                    Mobility::NoPush},
    BlockMaterial::Clay         {None},
    BlockMaterial::Pumpkin      {None,                           Mobility::NoPush},
    BlockMaterial::DragonEgg    {None,                           Mobility::NoPush},
    BlockMaterial::Portal       {None,                           Mobility::Immovable},
    BlockMaterial::Cake         {None,                           Mobility::Immovable},
    BlockMaterial::Web          {NeedsTool,                      Mobility::NoPush},
    BlockMaterial::Piston       {None,                           Mobility::Immovable},
    BlockMaterial::Fence        {SeenThrough};
// clang-format on
