#include "world/items/Actor.h"

void UseUpCurrentItem(Actor& actor) {
  if (SharedStack current = actor.Inventory().CurrentItem()) current->DecreaseItemCount(1);
  actor.Inventory().CheckInventoryItems();
}
