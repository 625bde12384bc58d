// The catalogue: 298 skins in 13 packs, and which packs are offered.
//
//   for (const SkinPack* pack : SkinPackSet::Instance().SkinPacks()) AddRow(*pack);
//
// The store keeps it in step with price list and wallet, so windows only read. Packs and skins stay where they are for
// as long as the set lives. Main thread only.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "skins/SkinPack.h"

class SkinPackSet {
 public:
  // The game's; tests make their own.
  static SkinPackSet& Instance();
  SkinPackSet();
  SkinPackSet(const SkinPackSet&) = delete;
  SkinPackSet& operator=(const SkinPackSet&) = delete;

  // As before any price list and wallet: all is offered, and only the default pack unlocked.
  void Reset();

  std::span<SkinPack> AllSkinPacks() { return _all; }
  SkinPack& DefaultSkinPack() { return _all.front(); }

  // ---- The packs on offer: at first all. A pack's place among them is its index, in settings and rooms. ----
  const std::vector<SkinPack*>& SkinPacks() const { return _offered; }
  SkinPack& GetSkinPackAt(int index);                    // the default pack for an index outside the list
  SkinPack* GetSkinPackById(std::string_view id) const;  // none when it is not offered
  int GetSkinPackIndex(const SkinPack& pack) const;      // 0 when it is not offered

  // Leaves the default pack and those that are sold, in the order given.
  void UpdateAvailableSkinPacks(std::span<const std::string_view> soldIds);

 private:
  std::vector<SkinPack> _all;
  std::vector<SkinPack*> _offered;
};
