// What tools and armour are made of, and what that gives them.
#pragma once

#include <cstddef>
#include <cstdint>

struct ToolMaterial {
  const char* name;
  int miningLevel;  // ores ask for a level: 1 iron, 2 gold and diamond, 3 obsidian
  int maxDurability;
  float efficiencyOnProperMaterial;
  int damageVsEntity;  // added to what the kind of tool does
  int enchantability;

  static const ToolMaterial Wood, Stone, Iron, Emerald, Gold, Custom;  // Emerald is diamond, Custom the shears
};

enum class ArmorType : uint8_t { Helmet, ChestPlate, Leggins, Boots };
enum class ArmorMaterialType : uint8_t { Leather, Chain, Iron, Gold, Diamond };

struct ArmorMaterial {
  ArmorMaterialType type;
  int maxDamageFactor;
  uint8_t damageReductionAmountArray[4];  // armour points by ArmorType
  int enchantability;

  // How long a piece lasts.
  constexpr int MaxDurability(ArmorType armor) const {
    constexpr int kMaxDamageArray[] = {11, 16, 15, 13};
    return maxDamageFactor * kMaxDamageArray[static_cast<int>(armor)];
  }

  static const ArmorMaterial Leather, Chain, Iron, Gold, Diamond;
};

// clang-format off
//                                                   name    level  uses  speed damage enchantability
inline constexpr ToolMaterial ToolMaterial::Wood   {"WOOD",      0,   59,  2.0f,  0,  15};
inline constexpr ToolMaterial ToolMaterial::Stone  {"STONE",     1,  131,  4.0f,  1,   5};
inline constexpr ToolMaterial ToolMaterial::Iron   {"IRON",      2,  250,  6.0f,  2,  14};
inline constexpr ToolMaterial ToolMaterial::Emerald{"EMERALD",   3, 1561,  8.0f,  3,  10};
inline constexpr ToolMaterial ToolMaterial::Gold   {"GOLD",      0,   32, 12.0f,  0,  22};
inline constexpr ToolMaterial ToolMaterial::Custom {"CUSTOM",    0,    0,  0.0f,  0,   0};

//                                                                              factor  armour points  enchantability
inline constexpr ArmorMaterial ArmorMaterial::Leather{ArmorMaterialType::Leather,  5, {1, 3, 2, 1}, 15};
inline constexpr ArmorMaterial ArmorMaterial::Chain  {ArmorMaterialType::Chain,   15, {2, 5, 4, 1}, 12};
inline constexpr ArmorMaterial ArmorMaterial::Iron   {ArmorMaterialType::Iron,    15, {2, 6, 5, 2},  9};
inline constexpr ArmorMaterial ArmorMaterial::Gold   {ArmorMaterialType::Gold,     7, {2, 5, 3, 1}, 25};
inline constexpr ArmorMaterial ArmorMaterial::Diamond{ArmorMaterialType::Diamond, 33, {3, 8, 6, 3}, 10};
// clang-format on

// A piece of armour: its place on the body and what it is made of.
struct ArmorPiece {
  ArmorType type;
  const ArmorMaterial& material;

  constexpr int MaxDurability() const { return material.MaxDurability(type); }
  constexpr int DamageReduceAmount() const { return material.damageReductionAmountArray[static_cast<size_t>(type)]; }
};
