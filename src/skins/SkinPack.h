// Skins, which are what a player looks like, and the packs in which they come. The store writes price, offer and
// ownership into them; hand, avatars and windows read them. Main thread only.
//
// The skins of a pack share one picture of 512 x 512: 4 columns and 8 rows of cells, counted from the upper left. It is
// painted from assets/paint/skins/PACK. What players call a pack or a skin stands in assets/texts; an id is only a key.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Texture;

struct Skin {
  static constexpr int kWidth = 128, kHeight = 64;  // of its cell

  Skin(int index, std::string_view id) : Index(index), Id(id), Name(id) {}

  // The text of the term "SKIN_" + Name without blanks, or Name itself when there is none.
  std::string DisplayName() const;

  bool IsUnlocked = false;  // the player may wear it
  bool IsAvailable = true;  // it is listed
  bool IsSold = false;      // the price list has it
  int Price = 100;          // coins
  int Index;                // in its pack, and of its cell
  std::string Id;           // in price list and wallet, exact in case
  std::string Name;
};

class SkinPack {
 public:
  static constexpr std::string_view kDefaultId = "default";  // the pack that everybody owns

  SkinPack(std::string_view id, std::span<const std::string_view> skinIds);

  // The text of the term "SKIN_" + Id.
  std::string DisplayName() const;
  // Whether nothing of it is left to buy.
  bool IsUnlocked() const;
  // -1 when the pack has no such skin.
  int GetSkinIndx(std::string_view skinId) const;

  // The picture of all its skins, read when it is first asked for. A pack without one shows the default pack's.
  const std::shared_ptr<Texture>& Atlas() const;

  std::string Id;  // also of its store item and its icon
  std::string Name;
  std::vector<Skin> Skins;

 private:
  mutable std::shared_ptr<Texture> _atlas;
};
