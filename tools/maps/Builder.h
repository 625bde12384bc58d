// Follows the recipes of one map, line by line. README.md has their language.
//
//   Builder builder(site);
//   builder.Follow(blocks);  builder.Follow(parts);  builder.Follow(harbour);
#pragma once

#include <map>
#include <string>
#include <vector>

#include "Relief.h"
#include "Shapes.h"
#include "Site.h"
#include "engine/LineReader.h"

class Builder : LineReader {
 public:
  explicit Builder(Site& site) : _site(site) {}

  void Follow(std::string_view recipe);

 private:
  using Exchanges = std::map<std::string, std::string>;  // such as wall=brick
  struct Part {
    Exchanges blocks;
    std::vector<std::string> lines;
  };
  // Where the line that is being followed stands: in a part, in a row, turned.
  struct Place {
    Vector3i origin;
    int quarters = 0;  // clockwise
    Exchanges blocks;

    Vector3i Turned(Vector3i way) const;
    Vector3i ToSite(Vector3i point) const { return origin + Turned(point); }
  };

  void ReadLine(const std::string& first) override;
  void Follow(const std::string& line, Place place);
  bool Define(const std::string& step);
  bool ShapeLand(const std::string& step);
  bool Draw(const std::string& step);
  bool Furnish(const std::string& step);
  bool Multiply(const std::string& step);

  void MakeLand();
  void Flood();
  void LayPath();
  void Scatter();
  void BuildPart(const std::string& name, Vector3i point);

  // ---- The words of a line ----
  bool HasMore();
  std::string Rest();
  Vector2 NextColumn();
  Vector3i NextPoint();
  int NextQuarters();  // of a side, counted from the south
  CardinalDirections NextSide();
  std::vector<BlockData> NextMixture();
  Shapes::Put NextBrush();
  void ReadExchanges(Exchanges& blocks);

  Site& _site;
  Relief _relief;
  Randomizer _random{1};
  std::map<std::string, BlockData> _blocks;
  std::map<std::string, Part> _parts;
  Part* _openPart = nullptr;  // takes the lines up to its end
  Place _place;
};
