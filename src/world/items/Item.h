// A kind of item, shared by every stack of its id: what it is called, how it looks, and what happens when it is used.
// The table of items makes them; they never change.
//
// What differs only in data is a row of that table. The classes beside this one do something of their own.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/maths/Directions.h"
#include "engine/Maths.h"
#include "world/blocks/Atlas.h"
#include "world/items/ItemStack.h"
#include "world/items/Materials.h"

class Actor;
struct Aim;
class Block;
class Entity;
class Map;

struct ItemRow {
  uint8_t id;
  const char* name;  // the key of its text
  Tile icon;         // of the item atlas
  int maxStackSize = 64;
  bool isInPalette = false;  // offered by the creative inventory
};

class Item {
 public:
  explicit Item(const ItemRow& row);
  virtual ~Item() = default;
  Item(const Item&) = delete;
  Item& operator=(const Item&) = delete;

  uint8_t Id() const { return _id; }
  const std::string& Name() const { return _name; }  // the key of its text
  int MaxStackSize() const { return _maxStackSize; }
  int MaxDurability() const { return _maxDurability; }  // 0 for what does not wear out
  // Whether a stack's durability is a variant of the item, not wear.
  virtual bool HasSubtypes() const { return false; }
  bool IsDamageable() const { return _maxDurability > 0 && !HasSubtypes(); }
  bool DontAddToPalette() const { return !_isInPalette; }

  // ---- What it is good for ----
  virtual bool IsFood() const { return false; }
  virtual const ToolMaterial* Tool() const { return nullptr; }  // none for what is no tool
  virtual const ArmorPiece* Armor() const { return nullptr; }   // none for what is not worn
  virtual uint8_t GetBlockId() const { return _id; }            // the block that it places

  // ---- Names ----
  virtual std::string GetName(const ItemStack&) const { return _name; }
  virtual std::string GetDisplayName(const ItemStack& stack) const;
  // One stack for each variant, as the creative inventory shows them.
  std::vector<ItemStack> GetSubItems() const;

  // ---- Looks ----
  // Whether it is drawn and dropped as its block, not as a flat icon.
  virtual bool IsBlock() const { return false; }
  // Whether a button shows it as a little cube.
  bool IsCube() const;
  Rectangle GetFace() const { return _face; }  // the icon in the item atlas
  Rectangle GetPreviewFace(CubeFace face) const;
  Vector3 DroppabelItemScale() const;

  // ---- Use ----
  virtual void OnItemUse(Map&, ItemStack&, const Aim&, Actor&) const {}
  // Whether the entity took it.
  virtual bool OnItemUse(ItemStack&, Entity&, Actor&) const { return false; }
  virtual void OnEaten(ItemStack&, Actor&) const {}

  // ---- As a tool and as a weapon ----
  virtual float GetStrengthVsBlock(const Block&) const { return 1; }
  virtual bool CanHarvestBlock(const Block&) const { return false; }
  virtual int GetDamageVsEntity() const { return 1; }
  virtual void OnBlockDestroyed(ItemStack&, const Block&) const {}  // wears it
  virtual void HitEntity(ItemStack&) const {}                       // so does this

 protected:
  int _maxStackSize;
  int _maxDurability = 0;

 private:
  uint8_t _id;
  bool _isInPalette;
  std::string _name;
  Rectangle _face;
};
