// Every way in which the toolbox moves items between the player, chests, furnaces and the armour that is worn. None
// of them makes or loses an item: what finds no room stays where it was, or falls at the player's feet.
//
// A stack that is no longer where it is taken from moves nothing, and neither does a chest or a furnace that has left
// the world. After a move the inventory tells of its change, and the chunk is marked to be saved.
#pragma once

#include "world/blocks/FurnaceTileEntity.h"
#include "world/items/ItemStack.h"
#include "world/items/Materials.h"

class ChestTileEntity;
class InventoryPlayer;
struct Recipe;

namespace ItemMoves {

// How many a press moves that has come this far, from 0 to 1. A tap, which lasts up to 0.3 s, moves one.
uint8_t AmountOf(const ItemStack& stack, float progress);

// ---- These tell whether anything has moved ----
bool IntoChest(InventoryPlayer& inventory, SharedStack stack, uint8_t count, ChestTileEntity& chest);
bool OutOfChest(ChestTileEntity& chest, SharedStack stack, uint8_t count, InventoryPlayer& inventory);

// Into the source or the fuel. Other fuel is never replaced, and another source only while the fire is out.
bool IntoFurnace(InventoryPlayer& inventory, SharedStack stack, uint8_t count, FurnaceTileEntity& furnace,
                 FurnaceTileEntity::Slot slot);
bool OutOfFurnace(FurnaceTileEntity& furnace, FurnaceTileEntity::Slot slot, InventoryPlayer& inventory);

bool PutOn(InventoryPlayer& inventory, SharedStack stack);
bool TakeOff(InventoryPlayer& inventory, ArmorType type);  // not into a full inventory

// Crafts once, with CraftingFactory::DoCraft; of a result that finds only some room, the rest falls.
void Craft(const Recipe& recipe, InventoryPlayer& inventory);

}  // namespace ItemMoves
