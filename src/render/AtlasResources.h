// The textures of the texture pack that the player chose, and the materials that draw blocks and items with them.
//
//   renderer.SetMaterials(AtlasResources::GetBlockMaterials());
//
// When the player chooses another pack, the materials show it at once; nobody has to set them again. Main thread.
#pragma once

#include <memory>
#include <vector>

#include "engine/Event.h"
#include "engine/drawing/Material.h"

namespace AtlasResources {

// The texture packs, as OptionsStorage::TexturePack stores them.
enum class AtlasTypeEnum : int { Classic, Medieval, Modern, Technology };

using Materials = std::vector<std::shared_ptr<Material>>;

// For the lists of a block mesh: opaque, with holes, fluids, and one that no block uses.
const Materials& GetBlockMaterials();
// For items drawn as their icons, one list.
const Materials& GetItemMaterials();

// Another pack is shown: for whoever copied a picture or a texture out of the materials.
inline Event<> UpdateAtlas;

}  // namespace AtlasResources
