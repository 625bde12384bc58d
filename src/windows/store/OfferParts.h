// The pieces that tiles and cards of the store are made of.
#pragma once

#include <string>

#include "store/items/StoreItem.h"
#include "ui/Ui.h"

// A row of a coin, "Currency", and a number, "Amount".
Ui AddPriceTag(const Ui& parent, std::string name = "Price", float textSize = Theme::ButtonText);
// A few words on a red plate.
Ui AddBadge(const Ui& parent, std::string name);

// A card with a picture on the left, what it is and costs on the right, and a row for buttons below.
struct OfferCard {
  static OfferCard AddTo(const Ui& ui, float pictureHeight);
  Ui picture;  // empty layers
  Ui name, description, price, buttons;
};

// Rounded, such as "12,500". Empty for 0.
std::string GroupedNumber(double number);
// In the player's language; a pack of skins is called as in the list of skins.
Caption NameOf(const StoreItem& item);
