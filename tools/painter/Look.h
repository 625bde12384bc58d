#pragma once

#include "Canvas.h"
#include "Sheets.h"

// Pictures for whoever paints, to judge tiles as players will see them.

// The whole sheet, enlarged.
Image EnlargedSheet(const Image& sheet, int scale);

// The named tiles one by one, each repeated `repeat` times across and down as in a wall.
Image Tiles(const Image& sheet, const Sheet& layout, const Places& places, const std::vector<std::string>& tiles,
            int repeat, int scale);

// The people who wear the skins, from the front, from the side and from behind.
Image Figures(const Image& skins, int scale);
