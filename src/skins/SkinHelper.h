// A skin as one number, the way settings keep it and rooms pass it on: index of the pack x 256 + index of the skin.
//
//   const Skin& worn = SkinHelper::GetSkin(OptionsStorage::Skin());
//   SkinHelper::SaveSkin(3, 5);
#pragma once

#include "engine/Maths.h"
#include "skins/SkinPack.h"

namespace SkinHelper {

constexpr int Packed(int skinPackId, int skinId) {
  return skinPackId * 256 + (skinId & 0xFF);
}

// ---- The two indices, unchecked ----
constexpr int GetSkinIndx(int packedSkin) {
  return packedSkin & 0xFF;
}
constexpr int GetSkinPackIndx(int packedSkin) {
  return packedSkin >> 8 & 0xFF;
}

// ---- What they name. Any number names something: an unknown pack is the default one, and skin indices wrap. ----
const SkinPack& GetSkinPack(int packedSkin);
const Skin& GetSkin(int packedSkin);

// ---- The player's own ----
int GetCurrentSkinIndx();
int GetCurrentSkinPackIndx();  // 0 when the stored pack is not offered
void SaveSkin(int skinPackId, int skinId);

// ---- Places in a pack's picture, whose rows count from the bottom ----
inline constexpr Vector2 kCellSize{0.25f, 0.125f};
// The upper left corner of a skin's cell, from 0 to 1.
Vector2 GetSkinOffset(int skinId);
// Its lower left corner in pixels.
Vector2 GetSkinVector(int skinId, int width, int height, int skinHeight);
// The front of the head, from 0 to 1: for lists of players.
Rectangle GetFaceArea(int skinId);

}  // namespace SkinHelper
