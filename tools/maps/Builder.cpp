#include "Builder.h"

#include <algorithm>
#include <utility>

#include "core/text/StringUtils.h"
#include "world/blocks/BlockIds.h"

namespace {

constexpr std::string_view kSides[] = {"south", "west", "north", "east"};  // clockwise
constexpr CardinalDirections kDirections[] = {CardinalDirections::South, CardinalDirections::West,
                                              CardinalDirections::North, CardinalDirections::East};

template <typename Action>
void ForAllColumns(Action action) {
  for (int x = -Site::kHalf; x < Site::kHalf; ++x)
    for (int z = -Site::kHalf; z < Site::kHalf; ++z) action(x, z);
}

}  // namespace

Vector3i Builder::Place::Turned(Vector3i way) const {
  for (int i = 0; i < quarters % 4; ++i) way = {way.z, way.y, -way.x};
  return way;
}

void Builder::Follow(std::string_view recipe) {
  ReadLines(recipe);
  if (_openPart) Fail("The last part has no end, and has taken all that follows");
}

void Builder::ReadLine(const std::string& first) {
  if (_openPart) {
    if (first == "end") _openPart = nullptr;
    if (_openPart) _openPart->lines.push_back(first + " " + Rest());
    return;
  }
  if (Define(first) || ShapeLand(first) || Draw(first) || Furnish(first) || Multiply(first)) return;
  BuildPart(first, NextPoint());
}

void Builder::Follow(const std::string& line, Place place) {
  std::swap(_place, place);
  _words = std::istringstream(line);
  ReadLine(Next<std::string>("The step"));
  _place = std::move(place);
}

// ---- Steps; each of these answers whether the step was one of its own ----

bool Builder::Define(const std::string& step) {
  if (step == "block") {
    const auto name = Next<std::string>("The block's name");
    const int id = Next<int>("Its id");
    _blocks[name] = BlockData(id, HasMore() ? Next<int>("Its metadata") : 0, 1, 1);
  } else if (step == "part") {
    _openPart = &(_parts[Next<std::string>("The part's name")] = {});
    ReadExchanges(_openPart->blocks);
  } else {
    return false;
  }
  return true;
}

bool Builder::ShapeLand(const std::string& step) {
  if (step == "rough") {
    const Vector2 size = NextColumn();
    _relief.Roughen(size.x, size.y);
  } else if (step == "hill") {
    const Vector2 middle = NextColumn(), size = NextColumn();
    _relief.AddHill(middle, size.x, size.y);
  } else if (step == "level") {
    const Vector2 from = NextColumn(), to = NextColumn();
    _relief.Level(from, to, Next<float>("The height"));
  } else if (step == "land") {
    MakeLand();
  } else if (step == "sea") {
    Flood();
  } else if (step == "path") {
    LayPath();
  } else {
    return false;
  }
  return true;
}

bool Builder::Draw(const std::string& step) {
  using namespace Shapes;
  if (step == "box" || step == "walls" || step == "line") {
    const Put brush = NextBrush();
    const Vector3i from = NextPoint(), to = NextPoint();
    (step == "box" ? Shapes::Box : step == "walls" ? Walls : Line)(from, to, brush);
  } else if (step == "round" || step == "ring" || step == "cone") {
    const Put brush = NextBrush();
    const Vector3i foot = NextPoint();
    const Vector2 size = NextColumn();
    (step == "round" ? Round : step == "ring" ? Ring : Cone)(foot, size.x, static_cast<int>(size.y), brush);
  } else if (step == "ball") {
    const Put brush = NextBrush();
    const Vector3i middle = NextPoint();
    const Vector2 size = NextColumn();
    Ball(middle, size.x, size.y, brush);
  } else if (step == "roof") {
    const Put tile = NextBrush(), gable = NextBrush();
    const Vector3i from = NextPoint();
    const glm::ivec2 to(NextColumn());
    Roof(from, {to.x, from.y, to.y}, tile, gable);
  } else if (step == "maze") {
    const Put brush = NextBrush();
    const Vector3i corner = NextPoint();
    const glm::ivec2 size(NextColumn());
    Maze(corner, size.x, size.y, _random, brush);
  } else {
    return false;
  }
  return true;
}

bool Builder::Furnish(const std::string& step) {
  if (step == "put") {
    const std::vector<BlockData> mixture = NextMixture();
    const BlockData cell = mixture[_random.Next(static_cast<int>(mixture.size()))];
    const Vector3i point = _place.ToSite(NextPoint());
    HasMore() ? _site.Put(static_cast<uint8_t>(cell.Id()), point, NextSide()) : _site.Put(cell, point);
  } else if (step == "sign") {
    const Vector3i point = _place.ToSite(NextPoint());
    const CardinalDirections side = NextSide();
    std::string text = Rest();
    std::replace(text.begin(), text.end(), '/', '\n');
    _site.PutSign(point, side, text);
  } else if (step == "start") {
    const Vector3i feet = NextPoint();
    const Vector2 angles = NextColumn();
    _site.SetStart(feet, angles.x, angles.y);
  } else {
    return false;
  }
  return true;
}

bool Builder::Multiply(const std::string& step) {
  Place place = _place;
  if (step == "repeat") {
    const int count = Next<int>("The count");
    const Vector3i way = place.Turned(NextPoint());
    const std::string line = Rest();
    for (int i = 0; i < count; ++i, place.origin = place.origin + way) Follow(line, place);
  } else if (step == "four") {
    const std::string line = Rest();
    for (int i = 0; i < 4; ++i, ++place.quarters) Follow(line, place);
  } else if (step == "scatter") {
    Scatter();
  } else {
    return false;
  }
  return true;
}

// ---- The land ----

void Builder::MakeLand() {
  constexpr int kSoil = 3, kCliff = 3;  // blocks deep; and high, from where nothing grows on a slope
  const Shapes::Put top = NextBrush(), under = NextBrush();
  const BlockData stone(BlockSet::STONE_ID, 0, 1, 1);
  ForAllColumns([&](int x, int z) {
    const int height = _relief.HeightAt(x, z);
    for (int y = -Site::kGround; y <= height; ++y) _site.Put(stone, {x, y, z});
    const int lowest = std::min({_relief.HeightAt(x - 1, z), _relief.HeightAt(x + 1, z), _relief.HeightAt(x, z - 1),
                                 _relief.HeightAt(x, z + 1)});
    if (height - lowest >= kCliff) return;
    Shapes::Box({x, height - kSoil, z}, {x, height - 1, z}, under);
    top({x, height, z});
  });
}

// Towards the border the floor rises to the surface, or one would look through the water under the map's edge.
void Builder::Flood() {
  const int level = Next<int>("The height");
  const Shapes::Put water = NextBrush(), shore = NextBrush();
  ForAllColumns([&](int x, int z) {
    const int height = _relief.HeightAt(x, z);
    if (height > level) return;
    const int toBorder = Site::kHalf - 1 - std::max({x, -1 - x, z, -1 - z});
    const int floor = std::max(height, level - toBorder / 2);
    Shapes::Box({x, height - 1, z}, {x, floor, z}, shore);
    for (int y = floor + 1; y <= level; ++y) water({x, y, z});
  });
}

void Builder::LayPath() {
  const Shapes::Put brush = NextBrush();
  const auto radius = Next<float>("The radius");
  const auto pave = [&](Vector3i cell) { brush({cell.x, _relief.HeightAt(cell.x, cell.z), cell.z}); };
  for (glm::ivec2 from(NextColumn()), to; HasMore(); from = to) {
    to = NextColumn();
    Shapes::Line({from.x, 0, from.y}, {to.x, 0, to.y}, [&](Vector3i step) { Shapes::Ball(step, radius, 0, pave); });
  }
}

// ---- Parts ----

void Builder::BuildPart(const std::string& name, Vector3i point) {
  const auto part = _parts.find(name);
  if (part == _parts.end()) Fail("There is no step or part " + name);
  Place place{_place.ToSite(point), _place.quarters + NextQuarters(), part->second.blocks};
  ReadExchanges(place.blocks);
  for (const std::string& line : part->second.lines) Follow(line, place);
}

void Builder::Scatter() {
  constexpr int kTries = 30;  // for each
  int left = Next<int>("The count");
  const int ground = NextMixture().front().Id();
  const glm::ivec2 from(NextColumn()), to(NextColumn());
  const auto name = Next<std::string>("The part");
  const std::string exchanges = Rest();
  for (int tries = left * kTries; tries > 0 && left > 0; --tries) {
    const int x = _random.Next(from.x, to.x + 1), z = _random.Next(from.y, to.y + 1), y = _site.Top(x, z);
    bool hasRoom = true;
    Shapes::Box({x - 1, 0, z - 1}, {x + 1, 0, z + 1}, [&](Vector3i column) {
      hasRoom = hasRoom && _site.IdAt({column.x, _site.Top(column.x, column.z), column.z}) == ground;
    });
    if (!hasRoom) continue;
    Follow(fmt::format("{} {} {} {} {} {}", name, x, y + 1, z, kSides[_random.Next(4)], exchanges), {});
    --left;
  }
}

// ---- The words of a line ----

bool Builder::HasMore() {
  return _words.good() && (_words >> std::ws).good();
}

std::string Builder::Rest() {
  std::string rest;
  if (HasMore()) std::getline(_words, rest);
  return std::string(StringUtils::Trim(rest));
}

Vector2 Builder::NextColumn() {
  const auto first = Next<float>("A number");
  return {first, Next<float>("A number")};
}

Vector3i Builder::NextPoint() {
  const int x = Next<int>("x");
  const auto height = Next<std::string>("y");
  const int z = Next<int>("z");
  if (!height.starts_with('~')) return {x, std::stoi(height), z};
  const Vector3i column = _place.ToSite({x, 0, z});
  const int above = height.size() > 1 ? std::stoi(height.substr(1)) : 0;
  return {x, _relief.HeightAt(column.x, column.z) + 1 + above - column.y, z};
}

// 0, and nothing is taken, when the next word is no side.
int Builder::NextQuarters() {
  if (!HasMore()) return 0;
  const auto before = _words.tellg();
  const auto side = std::find(std::begin(kSides), std::end(kSides), Next<std::string>("The side"));
  if (side != std::end(kSides)) return static_cast<int>(side - kSides);
  _words.seekg(before);
  return 0;
}

CardinalDirections Builder::NextSide() {
  if (HasMore() && _words.peek() == 'u') return CardinalDirections::Top;
  return kDirections[(NextQuarters() + _place.quarters) % 4];
}

std::vector<BlockData> Builder::NextMixture() {
  auto word = Next<std::string>("The block");
  if (_place.blocks.contains(word)) word = _place.blocks[word];
  std::vector<BlockData> mixture;
  std::istringstream names(word);
  for (std::string name; std::getline(names, name, '/');) {
    if (!_blocks.contains(name)) Fail("There is no block " + name);
    mixture.push_back(_blocks[name]);
  }
  return mixture;
}

Shapes::Put Builder::NextBrush() {
  return [this, mixture = NextMixture()](Vector3i point) {
    _site.Put(mixture[_random.Next(static_cast<int>(mixture.size()))], _place.ToSite(point));
  };
}

void Builder::ReadExchanges(Exchanges& blocks) {
  for (std::string word; _words >> word;) {
    const size_t sign = word.find('=');
    if (sign == word.npos) Fail("Expected a side or name=block, not " + word);
    const std::string block = word.substr(sign + 1);
    blocks[word.substr(0, sign)] = _place.blocks.contains(block) ? _place.blocks[block] : block;
  }
}
