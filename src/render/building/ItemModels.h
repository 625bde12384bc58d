// Bodies of what is held in the hand, lies on the ground or flies: blocks as small blocks, everything else as its icon,
// one pixel deep; and the bare hand.
//
//   renderer.SetMesh(ItemModels::GetTool(item, metadata));
//   renderer.SetMaterials(ItemModels::GetMaterials(item));
//
// Each body is made once and shared; it is fully lit, so darken it through the renderer's own material or mesh. Main
// thread.
#pragma once

#include <memory>

#include "render/AtlasResources.h"

class Item;
class Mesh;

namespace ItemModels {

// As the player holds it. The metadata is the low byte of the stack's durability.
std::shared_ptr<const Mesh> GetTool(const Item& item, int metadata);
// The bow in the same way, as it is drawn: from 0, at rest, to 3. It takes the materials of items.
std::shared_ptr<const Mesh> GetBow(int stage);
// As it lies on the ground or flies.
std::shared_ptr<const Mesh> GetDrop(const Item& item, int metadata);

const AtlasResources::Materials& GetMaterials(const Item& item);

// The arm of a skin, by its number in the texture of its pack. A new one at each call.
std::shared_ptr<const Mesh> MakeHand(int skin);

}  // namespace ItemModels
