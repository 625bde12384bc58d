/*
 * Reads the description of a creature into bones, boxes, layers and pictures. ShapeReader goes
 * line by line, and remembers the bones and the layer that the next boxes belong to. Turns and
 * resizes are only gathered on the way; at the end they are worked into the joints and boxes, a
 * resized body is put back on the ground, and the pictures are packed into one skin. A body may
 * start from another one, which is read to its end in the same way first.
 */
#include "entities/models/BodyShape.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <limits>
#include <utility>

#include "engine/LineReader.h"

namespace {

constexpr Vector3 kMirror{-1, 1, 1};

Matrix4 Shifted(Vector3 by) {
  return glm::translate(Matrix4(1), by);
}
Matrix4 Scaled(Vector3 by) {
  return glm::scale(Matrix4(1), by);
}
Matrix4 Turned(Vector3 degrees) {
  return glm::mat4_cast(FromEuler(degrees));
}

// In rows, the highest pictures first.
void PlacePictures(BodyShape& shape) {
  std::vector<BodyShape::Picture*> pictures;
  // At least 128 wide, and wider if one picture needs it, so that every picture fits into an empty
  // row.
  Vector2 size(128, 0), next(0);
  for (auto& [name, picture] : shape.pictures) {
    pictures.push_back(&picture);
    size.x = std::max(size.x, picture.Extent().x);
  }
  std::stable_sort(pictures.begin(), pictures.end(), [](auto* a, auto* b) { return a->Extent().y > b->Extent().y; });
  for (BodyShape::Picture* picture : pictures) {
    // The first picture in a row is its highest, so size.y is where the next row may begin. Two
    // pictures 80 wide, 32 and 20 high, do not fit side by side in 128: the second goes to (0,
    // 32), and the skin becomes 128 by 52.
    if (next.x + picture->Extent().x > size.x) next = {0, size.y};
    picture->corner = next;
    next.x += picture->Extent().x;
    size.y = std::max(size.y, next.y + picture->Extent().y);
  }
  shape.skinSize = size;
}

void StandOnGround(BodyShape& shape) {
  float lowest = std::numeric_limits<float>::max();
  for (const BodyShape::Part& part : shape.parts) {
    // How much each axis of the box adds to the height. With half the size, this tells how far a
    // turned box reaches below its middle: one that is upright, 12 high and centred at 10 reaches
    // down to 4.
    const Vector3 upwards(part.place[0].y, part.place[1].y, part.place[2].y);
    lowest = std::min(lowest, part.place[3].y - glm::dot(glm::abs(upwards), part.size) / 2);
  }
  for (BodyShape::Part& part : shape.parts) part.place[3].y -= lowest;
  // Bone 0 is the root and stays where it is. The other joints move with the boxes, or these would
  // shift against their bones.
  for (size_t i = 1; i < shape.bones.size(); ++i) shape.bones[i].joint.y -= lowest;
}

class ShapeReader : public LineReader {
 public:
  ShapeReader(const std::string& name, const BodyShape::TextOf& textOf) : _name(name), _textOf(textOf) {
    // Bone 0 carries whatever names no other parent, and layer 0, which has no name, is the body
    // itself.
    _shape.bones = {{"Figure", -1, Vector3(0)}};
    _shape.layers = {{}};
    _shape.clipsOf = name;
  }

  BodyShape Read() {
    ReadLines(_textOf(_name));
    if (_shape.skins.empty()) Fail("The skins are missing");
    // Has to come before StandOnGround, which measures the boxes where they end up.
    ApplyChanges();
    if (_isResized) StandOnGround(_shape);
    PlacePictures(_shape);
    return std::move(_shape);
  }

 private:
  void ReadLine(const std::string& first) override {
    if (first == "skins") return ReadSkins();
    if (first == "bone" || first == "bones") return ReadBone(first == "bones");
    if (first == "box" || first == "boxes") return ReadBox(first == "boxes");
    if (first == "rod" || first == "rods") return ReadRod(first == "rods");
    if (first == "layer") return ReadLayer();
    if (first == "resize") return ReadResize();
    if (first == "without") return ReadWithout();
    if (first == "on") {
      _bones = FindBones(Next<std::string>("The bone"));
    } else if (first == "like") {
      // Replaces all that was read above, so it belongs at the beginning. The other body comes
      // finished, its turns already in its boxes, and lends its skins and clips until other lines
      // name new ones.
      _shape = BodyShape::Read(Next<std::string>("The other body"), _textOf);
    } else if (first == "scale") {
      _shape.scale = Next<float>("The scale");
    } else if (first == "pace") {
      _shape.pace = Next<float>("The pace");
    } else if (first == "clips") {
      _shape.clipsOf = Next<std::string>("The name of the clips");
    } else {
      Fail("A body has no \"" + first + "\"");
    }
  }

  Vector3 NextThree(const char* what) {
    const float x = Next<float>(what), y = Next<float>(what), z = Next<float>(what);
    return Vector3(x, y, z);
  }

  void ReadSkins() {
    // From here on the skin is this body's own, which is what lets AddPart accept new boxes.
    _shape.skinsOf = _name;
    _shape.skins.clear();
    for (std::string name; _words >> name;) _shape.skins.push_back(name);
  }

  void ReadLayer() {
    BodyShape::Layer layer{Next<std::string>("The layer's name")};
    if (Takes("glowing")) layer.look = BodyShape::Look::Glowing;
    if (Takes("clear")) layer.look = BodyShape::Look::Clear;
    _layer = static_cast<int>(_shape.layers.size());
    _shape.layers.push_back(std::move(layer));
  }

  // ---- Bones ----

  void ReadBone(bool isPair) {
    const auto name = Next<std::string>("The bone's name");
    // A pair may hang on a pair: the right bone takes the first parent, the left one the last.
    // With a single parent both are the same.
    const std::vector<int> parents = Takes("on") ? FindBones(Next<std::string>("The other bone")) : std::vector{0};
    // A line that ends here puts the joint where the parent's is, so a turn needs the joint
    // written out before it.
    const Vector3 joint = IsAtEnd() ? _shape.bones[static_cast<size_t>(parents[0])].joint : NextThree("The joint");
    const Matrix4 turn = Turned(Takes("turn") ? NextThree("The turn") : Vector3(0));
    _bones.clear();
    AddBone({isPair ? name + "Right" : name, parents.front(), joint}, turn);
    // Mirroring before and after gives the turn as a mirror shows it: 30 degrees about x stay 30,
    // while about y or z they become -30.
    if (isPair) AddBone({name + "Left", parents.back(), joint * kMirror}, Scaled(kMirror) * turn * Scaled(kMirror));
  }

  void AddBone(BodyShape::Bone bone, const Matrix4& turn) {
    // The number of bones is the index that this one is about to get, so it is added last.
    _bones.push_back(static_cast<int>(_shape.bones.size()));
    _changes.emplace(_shape.bones.size(), turn);
    _shape.bones.push_back(std::move(bone));
  }

  // One, or the right and the left one of a pair.
  std::vector<int> FindBones(const std::string& name) const {
    std::vector<int> found;
    for (size_t i = 0; i < _shape.bones.size(); ++i) {
      const std::string& known = _shape.bones[i].name;
      // "Leg" finds LegRight and LegLeft, "LegLeft" only itself. Pairs are added right bone first,
      // and the uses of front and back rely on that order.
      if (known == name || known == name + "Right" || known == name + "Left") found.push_back(static_cast<int>(i));
    }
    if (found.empty()) Fail("There is no bone \"" + name + "\" above");
    return found;
  }

  // ---- Boxes ----

  BodyShape::Part BeginPart() {
    if (_bones.empty()) Fail("A box needs a bone above it");
    return {Next<std::string>("The box's name"), _bones.front(), _layer, Vector3(0)};
  }

  void ReadBox(bool isPair) {
    BodyShape::Part part = BeginPart();
    part.size = NextThree("The size");
    part.place = Shifted(NextThree("The middle"));
    ReadTraits(part, part.topShare);
    AddPart(std::move(part), isPair);
  }

  // The top of its picture is at its higher end.
  void ReadRod(bool isPair) {
    BodyShape::Part part = BeginPart();
    part.size.x = Next<float>("The width");
    part.size.z = Next<float>("The length");
    const Vector3 from = NextThree("The beginning"), to = NextThree("The end");
    part.size.y = glm::distance(from, to);
    // The box always has its top at the higher end, whichever end is named first. The taper
    // belongs to the second end: from a height of 10 down to 4 the rod is 6 long, and its bottom
    // is what gets thinner.
    const bool isRising = to.y >= from.y;
    const Quaternion lean(Vector3(0, 1, 0), (isRising ? to - from : from - to) / part.size.y);
    part.place = Shifted((from + to) / 2.0f) * glm::mat4_cast(lean);
    ReadTraits(part, isRising ? part.topShare : part.bottomShare);
    AddPart(std::move(part), isPair);
  }

  void ReadTraits(BodyShape::Part& part, float& taper) {
    for (std::string word; _words >> word;) {
      if (word == "turn") {
        // Multiplied from the right, so the box turns about its own middle, and a rod does so
        // after it has been leaned.
        part.place *= Turned(NextThree("The turn"));
      } else if (word == "round") {
        part.rounding = Next<float>("The radius");
      } else if (word == "taper") {
        taper = Next<float>("The share that is left");
      } else {
        Fail("A box has no \"" + word + "\"");
      }
    }
  }

  void AddPart(BodyShape::Part part, bool isPair) {
    const float thinnest = std::min({part.size.x, part.size.y, part.size.z});
    // A radius above half the thinnest side would leave the rounded box no core; 4 pixels allow at
    // most 2. A rod whose ends meet has no length and fails here too.
    if (!(thinnest > 0) || 2 * part.rounding > thinnest) Fail("The box is too thin");
    // Boxes of one name share a picture, and the first one sets its size, rounded up to whole
    // pixels: 3.5 becomes 4.
    const bool isNew = _shape.pictures.emplace(part.name, BodyShape::Picture{glm::ceil(part.size)}).second;
    if (isNew && _shape.skinsOf != _name) Fail("A new box needs skins of this body above it");
    _shape.parts.push_back(part);
    // A second, mirrored box is made for a pair of boxes or a pair of bones. Two boxes on a single
    // bone both hang on it, as front and back are then the same.
    if (!isPair && _bones.size() == 1) return;
    part.bone = _bones.back();
    part.place = Scaled(kMirror) * part.place;
    _shape.parts.push_back(std::move(part));
  }

  // ---- Changes ----

  void ReadResize() {
    const auto beginning = Next<std::string>("The bones");
    const Matrix4 change = Scaled(NextThree("The factor"));
    const size_t before = _changes.size();
    for (size_t i = 0; i < _shape.bones.size(); ++i) {
      // Goes by the beginning of the name, so "Leg" resizes both legs. What hangs below them
      // follows in ApplyChanges.
      if (_shape.bones[i].name.starts_with(beginning)) _changes.emplace(i, change);
    }
    if (_changes.size() == before) Fail("No bone begins with \"" + beginning + "\"");
    _isResized = true;
  }

  void ReadWithout() {
    for (std::string name; _words >> name;) {
      // Only the box goes. Its picture stays, so that the others keep their places in the skin.
      if (std::erase_if(_shape.parts, [&](const auto& part) { return part.name == name; }) == 0)
        Fail("There is no box \"" + name + "\" above");
    }
  }

  // Turns and sizes go into the boxes, so that every bone rests unturned and clips suit all bodies.
  void ApplyChanges() {
    std::vector<Matrix4> places;
    for (BodyShape::Bone& bone : _shape.bones) {
      // Starts from the place of the parent, which stands earlier in the list, so that a change
      // reaches all bones below it.
      Matrix4 place = bone.parent < 0 ? Matrix4(1) : places[static_cast<size_t>(bone.parent)];
      // The number of places so far is the index of this bone, and its changes come in the order
      // they were read. Each works about the joint: doubling about a joint at height 10 takes a
      // point from 12 to 14 and leaves the joint alone.
      for (auto [change, end] = _changes.equal_range(places.size()); change != end; ++change)
        place *= Shifted(bone.joint) * change->second * Shifted(-bone.joint);
      bone.joint = place * Vector4(bone.joint, 1);
      places.push_back(place);
    }
    for (BodyShape::Part& part : _shape.parts) part.place = places[static_cast<size_t>(part.bone)] * part.place;
  }

  // Both are references, so the reader must not outlive the call that made it.
  const std::string& _name;
  const BodyShape::TextOf& _textOf;
  BodyShape _shape;
  std::vector<int> _bones;  // on which boxes hang now
  int _layer = 0;
  std::multimap<size_t, Matrix4> _changes;  // of bones, about their joints
  bool _isResized = false;
};

}  // namespace

BodyShape BodyShape::Read(const std::string& name, const TextOf& textOf) {
  try {
    return ShapeReader(name, textOf).Read();
  } catch (const ArgumentError& error) {
    // An error in a body named by "like" passes here once for each file, so the message leads from
    // one to the other.
    throw ArgumentError("name", "models/" + name + ".txt: " + error.what());
  }
}
