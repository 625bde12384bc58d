// What creatures need to know of the player, whose class comes after theirs: who it is, and the held item.
#pragma once

class Entity;
class ItemStack;

bool IsPlayer(const Entity* entity);  // false for none

namespace PlayersHand {

const ItemStack* Stack();  // none for the bare hand, and without a player
void UseUpOne();

}  // namespace PlayersHand
