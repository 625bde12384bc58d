// A kind of item, shared by every stack of its id: what it is called, how it looks, and what happens when it is used.
// The table of items makes them; they never change.
//
// What only differs in data is a row of the table (see ItemTable.cpp). The classes in Items.h do something of their
// own.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Directions.h"
#include "engine/Maths.h"
#include "world/blocks/Atlas.h"
#include "world/items/ItemStack.h"
#include "world/items/Materials.h"

class Actor;
class Block;
class Entity;
class Map;

// What a piece of armour is: its place on the body and its material.
struct ArmorPiece {
  ArmorType type;
  const ArmorMaterial& material;
};

class Item {
 public:
  explicit Item(uint8_t id) : _id(id) {}
  virtual ~Item() = default;
  Item(const Item&) = delete;

  uint8_t Id() const { return _id; }
  const std::string& Name() const { return _name; }  // the key of its text
  int MaxStackSize() const { return _maxStackSize; }
  int MaxDurability() const { return _maxDurability; }  // 0 for what does not wear out
  // Whether a stack's durability is a variant of the item, not wear.
  bool HasSubtypes() const { return _hasSubtypes; }
  bool IsDamageable() const { return _maxDurability > 0 && !_hasSubtypes; }
  // Left out of the creative inventory.
  bool DontAddToPalette() const { return _dontAddToPalette; }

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
  bool IsBlock() const { return _isBlock; }
  // Whether a button shows it as a little cube.
  bool IsCube() const;
  Atlas AtlasId() const { return _atlas; }
  Rectangle GetFace() const { return _face; }  // of the icon in its atlas
  Rectangle GetPreviewFace(CubeFace face) const;
  float DroppabelItemScale() const;

  // ---- Use ----
  virtual void OnItemUse(Map&, ItemStack&, const Ray&, Actor&) const {}
  virtual bool OnItemUse(ItemStack&, Entity&, Actor&) const { return false; }
  virtual void OnEaten(ItemStack&, Actor&) const {}

  // ---- As a tool and as a weapon ----
  virtual float GetStrengthVsBlock(const Block&) const { return 1; }
  virtual bool CanHarvestBlock(const Block&) const { return false; }
  virtual int GetDamageVsEntity() const { return 1; }
  virtual void OnBlockDestroyed(ItemStack&, const Block&) const {}
  virtual void HitEntity(ItemStack&) const {}

 protected:
  int _maxStackSize = 64;
  int _maxDurability = 0;
  bool _isBlock = false;
  bool _hasSubtypes = false;
  Atlas _atlas = Atlas::Item;

 private:
  friend class ItemTable;  // names it and gives it its icon
  uint8_t _id;
  std::string _name;
  Rectangle _face;
  bool _dontAddToPalette = false;
};
