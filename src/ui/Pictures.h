// The pictures of the interface by name.
//
// Every recipe in any file of assets/paint/interface is one: 32 x 32 texels unless its first line says `size=96x48`,
// and a frame when it says `border=8`. The small ones share one texture. Other names are the painter's whole textures,
// such as "title".
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "engine/interface/Sprite.h"

namespace Pictures {

// An unknown name draws nothing and is logged once; an empty one just draws nothing.
const SpritePicture& Get(std::string_view name);
bool Has(std::string_view name);
Vector2 SizeOf(const SpritePicture& picture);  // in texels

// The unknown names that were asked for.
const std::set<std::string, std::less<>>& Missing();

}  // namespace Pictures
