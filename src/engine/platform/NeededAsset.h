// Assets that the game cannot do without: textures, fonts, bodies and clips. Sounds and translations may be missing.
#pragma once

#include <string>
#include <string_view>

#include "engine/platform/Folders.h"

namespace NeededAsset {

// As Folders::ReadAsset, but the listener hears of a failure before it is thrown. Any thread.
Bytes Read(std::string_view name);

// The message names the file. The game stops there: whatever wanted the asset is only half made.
void SetMissingListener(void (*listener)(const std::string& message));

}  // namespace NeededAsset
