/*
 * Resolves packed skin numbers through the SkinPackSet and computes where a skin lies in its
 * pack's picture. The places build on GetSkinOffset, which counts four cells to a row from the
 * top.
 */
#include "skins/SkinHelper.h"

#include "core/settings/OptionsStorage.h"
#include "skins/SkinPackSet.h"

const SkinPack& SkinHelper::GetSkinPack(int packedSkin) {
  return SkinPackSet::Instance().GetSkinPackAt(GetSkinPackIndx(packedSkin));
}

const Skin& SkinHelper::GetSkin(int packedSkin) {
  const std::vector<Skin>& skins = GetSkinPack(packedSkin).Skins;
  // Index 9 in a pack of 8 skins gives skin 1. The pack must not be empty.
  return skins[static_cast<size_t>(GetSkinIndx(packedSkin)) % skins.size()];
}

int SkinHelper::GetCurrentSkinIndx() {
  return GetSkinIndx(OptionsStorage::Skin());
}

int SkinHelper::GetCurrentSkinPackIndx() {
  return SkinPackSet::Instance().GetSkinPackIndex(GetSkinPack(OptionsStorage::Skin()));
}

void SkinHelper::SaveSkin(int skinPackId, int skinId) {
  OptionsStorage::Skin.Set(Packed(skinPackId, skinId));
}

Vector2 SkinHelper::GetSkinOffset(int skinId) {
  constexpr int kColumns = 4;
  // Skin 5 is in column 1 of row 1: (0.25, 1 - 0.125) = (0.25, 0.875).
  return Vector2(0, 1) + Vector2(skinId % kColumns, -(skinId / kColumns)) * kCellSize;
}

Vector2 SkinHelper::GetSkinVector(int skinId, int width, int height, int skinHeight) {
  return GetSkinOffset(skinId) * Vector2(width, height) - Vector2(0, skinHeight);
}

Rectangle SkinHelper::GetFaceArea(int skinId) {
  const Vector2 side = kCellSize * Vector2(16) / Vector2(Skin::kWidth, Skin::kHeight);
  // One face to the right and two down, as a rectangle starts at its lower corner.
  const Vector2 corner = GetSkinOffset(skinId) + side * Vector2(1, -2);
  return {corner.x, corner.y, side.x, side.y};
}
