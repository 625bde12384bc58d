// Which tiles the main menu may show for other games: some of the built-in ones, and those that the ads server
// describes.
//
//   <configuration adToShowFirstId="7" builtInURL="https://example.org/other">
//     <builtInAds enabled="true"><name>Build</name><name>PVP</name></builtInAds>
//     <ad id="7" enabled="true">
//       <url>market://details?id=other</url>
//       <imageURL>https://example.org/tile.png</imageURL>
//       <label x="0" y="-60" rotationZ="0" width="170" height="40" fontSize="26" maxLines="1"
//              align="Center" effect="Outline" gradient="false">
//         <color><r>255</r><g>255</g><b>255</b><a>255</a></color>
//         <text languageCode="EN">New!</text>
//       </label>
//     </ad>
//   </configuration>
//
// What is missing keeps its default, but in a colour it is 0. Unknown names are skipped.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Maths.h"

struct LocalizationCaptions {
  std::string languageCode, text;
};

struct XMLLabel {
  enum class Alignment { Automatic, Left, Center, Right, Justified };
  enum class Effect { None, Shadow, Outline, Outline8 };

  Alignment alignment = Alignment::Automatic;
  std::vector<LocalizationCaptions> captions;
  Color color;
  Effect effect = Effect::None;
  int fontSize = 40;
  bool gradientEnabled = false;
  int height = 40;
  int maxLines = 0;  // no limit
  float positionX = 0, positionY = 0;
  float rotationZ = 0;  // degrees
  int width = 200;

  // That of the language, whatever its case; else that of "EN", in capitals; else an empty one.
  LocalizationCaptions GetCaptions(std::string_view code) const;
  LocalizationCaptions CurrentCaptions() const;
};

struct XMLCrossAd {
  bool enabled = true;
  int id = 0;  // the built-in tiles have -1 to -3
  std::vector<XMLLabel> labels;
  std::string url, imageURL;

  // What analytics calls its tile: the id and the first English caption, without blanks and colour marks.
  std::string TileName() const;
};

struct CrossAdsConfiguration {
  struct BuiltInCrossAds {
    bool enabled = true;
    std::vector<std::string> items;  // of "Build", "Multiplayer", "PVP"
  };

  static constexpr int RandomAdId = 0;

  int adToShowFirstId = RandomAdId;
  std::optional<BuiltInCrossAds> builtInAds;
  std::string builtInURL;
  std::vector<XMLCrossAd> xmlCrossAds;

  // One value that cannot be read voids the document: that is logged, and the configuration is the empty one.
  static CrossAdsConfiguration DeserializeConfiguration(std::string_view text);

  // Once, before use. Afterwards `builtInAds` is there and lists just the tiles to keep, and at most 20 ads are left,
  // each enabled, with at most 10 labels and with links that are http, https or market. A good `builtInURL` becomes
  // Constants::CrossAdsURL.
  void PostProcess();
};
