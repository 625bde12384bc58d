/*
 * Builds packs from lists of ids, finds their texts and loads their pictures on demand. Texts and
 * pictures both have a fallback: the plain name, and the default pack's picture.
 */
#include "skins/SkinPack.h"

#include <algorithm>

#include "core/log/SLogger.h"
#include "core/text/LanguageWrapper.h"
#include "engine/drawing/Texture.h"
#include "engine/platform/Folders.h"

namespace {

std::string TextOr(const std::string& name) {
  std::string term = "SKIN_" + name, text;
  // "Dark Knight" is looked up as "SKIN_DarkKnight".
  std::erase(term, ' ');
  return LanguageWrapper::TryGet(text, term) ? text : name;
}

std::string AtlasName(std::string_view packId) {
  return "textures/skins_" + std::string(packId) + ".png";
}

}  // namespace

std::string Skin::DisplayName() const {
  return TextOr(Name);
}

SkinPack::SkinPack(std::string_view id, std::span<const std::string_view> skinIds) : Id(id), Name(id) {
  // The position becomes the index that saved numbers hold, so reordering the ids would change
  // what players wear.
  for (std::string_view skinId : skinIds) Skins.emplace_back(static_cast<int>(Skins.size()), skinId);
}

std::string SkinPack::DisplayName() const {
  return TextOr(Id);
}

bool SkinPack::IsUnlocked() const {
  // A pack without sold skins counts as unlocked.
  return std::none_of(Skins.begin(), Skins.end(), [](const Skin& skin) { return skin.IsSold && !skin.IsUnlocked; });
}

int SkinPack::GetSkinIndx(std::string_view skinId) const {
  const auto found = std::find_if(Skins.begin(), Skins.end(), [&](const Skin& skin) { return skin.Id == skinId; });
  // Check for -1 before packing: Packed would turn it into 255.
  return found == Skins.end() ? -1 : found->Index;
}

const std::shared_ptr<Texture>& SkinPack::Atlas() const {
  if (_atlas) return _atlas;
  const bool isPainted = Folders::HasAsset(AtlasName(Id));
  if (!isPainted) SLogger::LogError(LogComponents::Store, "The skin pack " + Id + " has no picture");
  // Kept after the first load, so a missing picture is not logged at each call.
  return _atlas = Texture::FromAsset(AtlasName(isPainted ? Id : kDefaultId));
}
