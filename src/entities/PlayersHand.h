// What creatures see of the player beside a body: the thing in the hand.
#pragma once

class Entity;
class ItemStack;

bool IsPlayer(const Entity* entity);  // false for none

namespace PlayersHand {

const ItemStack* Stack();  // none for the bare hand, and without a player
void UseUpOne();

}  // namespace PlayersHand
