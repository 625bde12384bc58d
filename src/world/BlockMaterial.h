// What blocks are made of.
//
//   if (block.Material() == BlockMaterial::Water) ...
#pragma once

#include <cstdint>

// Describes a substance by an identifying number, a set of yes-or-no properties packed into one
// byte, and a mobility. The constants below are the ready-made values; blocks keep a reference to
// one, so a material must outlive the blocks made of it. Code either compares a material with a
// constant or asks one of the questions, each of which tests a single bit.
class BlockMaterial {
 public:
  // Each value is a bit of its own, so that they combine with |. Water is Replaced | SeenThrough |
  // Flows, 2 + 8 + 16 = 26. The byte has room for three more.
  enum Flags : uint8_t {
    None = 0,
    Burns = 1,
    Replaced = 2,   // placing another block overwrites it
    NeedsTool = 4,  // drops its items only when dug with a fitting tool
    SeenThrough = 8,
    Flows = 16,
  };
  enum class Mobility : uint8_t { Normal, NoPush, Immovable };

  // Takes the flags as int because | on two values of this plain enum yields an int; the cast then
  // cuts it to the byte.
  constexpr BlockMaterial(int number, int flags, Mobility mobility = Mobility::Normal)
      : _number(static_cast<uint8_t>(number)), _flags(static_cast<uint8_t>(flags)), _mobility(mobility) {}

  // Only the number counts. Two materials with the same number would be equal whatever their flags
  // and mobility, so a new constant needs a number that is still free.
  constexpr bool operator==(const BlockMaterial& other) const { return _number == other._number; }

  constexpr bool CanBurn() const { return _flags & Burns; }
  constexpr bool Replaceable() const { return _flags & Replaced; }
  constexpr bool RequiresTool() const { return _flags & NeedsTool; }
  constexpr bool Transparent() const { return _flags & SeenThrough; }
  constexpr bool Liquid() const { return _flags & Flows; }
  // Means no more than that it does not flow: Air and Plants count as solid too, so this cannot
  // stand in for a collision test.
  constexpr bool Solid() const { return !Liquid(); }
  constexpr Mobility MobilityFlag() const { return _mobility; }

  // Only declared here, because the class is still incomplete at this point and constexpr objects
  // of it cannot be made yet. The definitions below are inline, so every source file that includes
  // them shares the same objects.
  static const BlockMaterial Air, Grass, Ground, Wood, WoodDoor, Rock, Iron, IronDoor, Anvil, Water, Lava, Leaves,
      Plants, Vine, Sponge, Cloth, Bed, Fire, Sand, Circuits, Torch, Ladder, Glass, RedStoneLight, Tnt, Coral, Unused,
      Ice, Snow, CraftedSnow, Cactus, Clay, Pumpkin, DragonEgg, Portal, Cake, Web, Piston, Fence;

 private:
  uint8_t _number;  // tells it from the others
  uint8_t _flags;
  Mobility _mobility;
};

// clang-format off
inline constexpr BlockMaterial
    BlockMaterial::Air          { 0, Replaced | SeenThrough},
    BlockMaterial::Grass        { 1, Replaced | SeenThrough},
    BlockMaterial::Ground       { 2, None},
    BlockMaterial::Wood         { 3, Burns},
    BlockMaterial::WoodDoor     { 4, Burns | SeenThrough},
    BlockMaterial::Rock         { 5, NeedsTool},
    BlockMaterial::Iron         { 6, NeedsTool},
    BlockMaterial::IronDoor     { 7, NeedsTool | SeenThrough},
    BlockMaterial::Anvil        { 8, NeedsTool,                      Mobility::Immovable},
    BlockMaterial::Water        { 9, Replaced | SeenThrough | Flows, Mobility::NoPush},
    BlockMaterial::Lava         {10, Replaced | SeenThrough | Flows, Mobility::NoPush},
    BlockMaterial::Leaves       {11, Burns,                          Mobility::NoPush},
    BlockMaterial::Plants       {12, SeenThrough,                    Mobility::NoPush},
    BlockMaterial::Vine         {13, Burns | Replaced | SeenThrough, Mobility::NoPush},
    BlockMaterial::Sponge       {14, None},
    BlockMaterial::Cloth        {15, Burns},
    BlockMaterial::Bed          {16, Burns | SeenThrough},
    BlockMaterial::Fire         {17, SeenThrough,                    Mobility::NoPush},
    BlockMaterial::Sand         {18, None},
    BlockMaterial::Circuits     {19, None,                           Mobility::NoPush},
    BlockMaterial::Torch        {20, SeenThrough,                    Mobility::NoPush},
    BlockMaterial::Ladder       {21, SeenThrough,                    Mobility::NoPush},
    BlockMaterial::Glass        {22, SeenThrough},
    BlockMaterial::RedStoneLight{23, SeenThrough},
    BlockMaterial::Tnt          {24, Burns},
    BlockMaterial::Coral        {25, None,                           Mobility::NoPush},
    BlockMaterial::Unused       {26, SeenThrough},
    BlockMaterial::Ice          {27, SeenThrough},
    BlockMaterial::Snow         {28, Replaced | NeedsTool | SeenThrough, Mobility::NoPush},
    BlockMaterial::CraftedSnow  {29, NeedsTool},
    BlockMaterial::Cactus       {30, SeenThrough,                    Mobility::NoPush},
    BlockMaterial::Clay         {31, None},
    BlockMaterial::Pumpkin      {32, None,                           Mobility::NoPush},
    BlockMaterial::DragonEgg    {33, None,                           Mobility::NoPush},
    BlockMaterial::Portal       {34, None,                           Mobility::Immovable},
    BlockMaterial::Cake         {35, None,                           Mobility::Immovable},
    BlockMaterial::Web          {36, NeedsTool,                      Mobility::NoPush},
    BlockMaterial::Piston       {37, None,                           Mobility::Immovable},
    BlockMaterial::Fence        {38, SeenThrough};
// clang-format on
