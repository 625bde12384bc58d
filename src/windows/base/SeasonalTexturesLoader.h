// Decorations at the edges of the menu and the loading screen, from a week before Halloween and Christmas until a week
// after. They are the pictures "Images/Seasonal/HOLIDAY/VIEW/CORNER" of assets/paint/interface/seasons.txt; a corner
// without one stays empty.
#pragma once

#include <ctime>
#include <functional>
#include <map>
#include <optional>
#include <string_view>
#include <utility>

#include "engine/interface/Sprite.h"
#include "ui/WidgetExtensions.h"

// Places for a holiday's pictures, each with the anchors that hold it. They are hidden until they get one.
using SeasonalImages = std::map<Pivot, std::pair<Handle<Sprite>, AnchorAdvanced>>;

namespace SeasonalTexturesLoader {

enum class Holiday { Halloween, Christmas };

// Gives each place its picture, or none, and lets it float. Call it again when the anchors' targets have moved.
void LoadSeasonalResources(std::string_view viewName, SeasonalImages& images);

std::optional<Holiday> HolidayNear(std::time_t time);
// In whole units: with its proportions, inside the screen, and over no more than 15% of it.
Vector2 FitToScreen(Vector2 size, Vector2 screen);

// The calendar that it goes by.
inline std::function<std::time_t()> Now = [] { return std::time(nullptr); };

}  // namespace SeasonalTexturesLoader
