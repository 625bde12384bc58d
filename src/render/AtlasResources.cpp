#include "render/AtlasResources.h"

#include <string>

#include "core/settings/OptionsStorage.h"
#include "engine/drawing/Texture.h"

namespace {

constexpr const char* kPacks[] = {"classic", "medieval", "modern", "technology"};  // by AtlasTypeEnum

std::shared_ptr<Texture> Load(const char* sheet) {
  auto chosen = static_cast<size_t>(OptionsStorage::TexturePack());
  const char* pack = kPacks[chosen < std::size(kPacks) ? chosen : 0];
  return Texture::FromAsset(std::string("textures/") + sheet + '_' + pack + ".png");
}

// Made when they are first needed; they stay as long as the program.
struct Atlases {
  AtlasResources::Materials blocks, items;
  Subscription packChanged;

  Atlases() {
    for (Shader shader : {Shader::Opaque, Shader::Cutout, Shader::Additive, Shader::Transparent})
      blocks.push_back(std::make_shared<Material>(Material{.shader = shader}));
    items.push_back(std::make_shared<Material>(Material{.shader = Shader::Cutout}));
    ShowPack();
    packChanged = OptionsStorage::TexturePackChanged.Subscribe([this] {
      ShowPack();
      AtlasResources::UpdateAtlas.Raise();
    });
  }

  void ShowPack() {
    std::shared_ptr<Texture> texture = Load("blocks");
    texture->SetHalvings(4);
    for (const auto& material : blocks) material->texture = texture;
    items.front()->texture = Load("items");
  }
};

const Atlases& GetAtlases() {
  static const Atlases& atlases = *new Atlases;
  return atlases;
}

}  // namespace

const AtlasResources::Materials& AtlasResources::GetBlockMaterials() {
  return GetAtlases().blocks;
}

const AtlasResources::Materials& AtlasResources::GetItemMaterials() {
  return GetAtlases().items;
}
