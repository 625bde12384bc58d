// How a skin is laid out when it is exported, from a document such as assets/skinexportsettings.xml:
//
//   <skin width="64" height="64" scale="0.5">
//     <point start="0,16" end="15,31" shift="16,32" iscopy="true" ismirror="true"/>
//   </skin>
//
// The skin is scaled first. Each `point`, wherever it stands, then moves, copies or clears (`isclear`) an area of it.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/Picture.h"

struct SkinExportSettings {
  int Width = 0, Height = 0;  // of the exported picture
  float Scale = 1;
  std::vector<TextureArea> Items;
};

// Nothing, and a line in the log, when the document is faulty.
std::optional<SkinExportSettings> ParseSkinExportSettings(std::string_view settings);
