#include "entities/models/BodyPlan.h"

#include <algorithm>
#include <array>
#include <map>
#include <utility>

#include "engine/LineReader.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Texture.h"

namespace {

constexpr float kPixel = 1.0f / 32;

class PlanReader : public LineReader {
 public:
  BodyPlan Read(std::string_view text) {
    ReadLines(text);
    FinishLayer();
    return std::move(_plan);
  }

 private:
  void ReadLine(const std::string& first) override {
    if (first == "skins") return ReadSkins();
    if (first == "bone") return ReadBone();
    if (first == "box") return ReadBox();
    if (first != "layer") Fail("Expected skins, bone, box or layer");
    FinishLayer();
    _layer = Next<std::string>("The layer's name");
  }

  Vector3 NextPixels(const char* what) {
    const float x = Next<float>(what), y = Next<float>(what), z = Next<float>(what);
    return Vector3(x, y, z);
  }

  void ReadSkins() {
    _skinSize.x = Next<float>("The width of a skin");
    _skinSize.y = Next<float>("The height of a skin");
    _plan.skinCount = 0;
    for (std::string name; _words >> name;) ++_plan.skinCount;
    if (_plan.skinCount == 0) Fail("The names of the skins are missing");
  }

  void ReadBone() {
    BodyPlan::Bone bone{Next<std::string>("The bone's name"), -1, Vector3(0)};
    const auto start = _words.tellg();
    if (Next<std::string>("The joint") == "on") {
      bone.parent = FindBone(Next<std::string>("The other bone"));
    } else {
      _words.seekg(start);
    }
    bone.place = NextPixels("The joint") * kPixel;
    _plan.bones.push_back(std::move(bone));
  }

  int FindBone(const std::string& name) const {
    const auto& bones = _plan.bones;
    const auto found = std::find_if(bones.begin(), bones.end(), [&](const auto& bone) { return bone.name == name; });
    if (found == bones.end()) Fail("There is no bone \"" + name + "\" above");
    return static_cast<int>(found - bones.begin());
  }

  void ReadBox() {
    Next<std::string>("The box's name");
    const int bone = FindBone(Next<std::string>("The bone"));
    const Vector3 size = NextPixels("The size"), middle = NextPixels("The middle");
    if (Next<std::string>("\"at\"") != "at") Fail("Expected \"at\" and the place in the skin");
    Vector2 corner;
    corner.x = Next<float>("The place in the skin");
    corner.y = Next<float>("The place in the skin");
    AddBox(size, middle, corner);
    _mesh.bones.resize(_mesh.positions.size(), static_cast<uint8_t>(bone));
  }

  // Each side with the way that is up in its picture.
  void AddBox(Vector3 size, Vector3 middle, Vector2 corner) {
    struct Side {
      Vector3 normal, up;
      Vector2 place;  // of its upper left corner
    };
    const float w = size.x, h = size.y, l = size.z;
    const std::array<Side, 6> sides{{{{0, 1, 0}, {0, 0, -1}, {l, 0}},
                                     {{0, -1, 0}, {0, 0, 1}, {l + w, 0}},
                                     {{1, 0, 0}, {0, 1, 0}, {0, l}},
                                     {{0, 0, 1}, {0, 1, 0}, {l, l}},
                                     {{-1, 0, 0}, {0, 1, 0}, {l + w, l}},
                                     {{0, 0, -1}, {0, 1, 0}, {2 * l + w, l}}}};
    if (corner.x + 2 * (l + w) > _skinSize.x || corner.y + l + h > _skinSize.y) Fail("The box leaves the skin");
    for (const Side& side : sides) {
      const Vector3 right = glm::cross(side.normal, side.up);  // as seen from outside
      const float width = glm::dot(glm::abs(right), size), height = glm::dot(glm::abs(side.up), size);
      const Vector3 center = middle + side.normal * size * 0.5f;
      const Vector3 x = right * width * 0.5f, y = side.up * height * 0.5f;
      const Vector2 place = corner + side.place;
      const Rectangle part{place.x / _skinSize.x, 1 - (place.y + height) / _skinSize.y, width / _skinSize.x,
                           height / _skinSize.y};
      _mesh.AddFace(
          {(center - x - y) * kPixel, (center - x + y) * kPixel, (center + x + y) * kPixel, (center + x - y) * kPixel},
          part);
    }
  }

  void FinishLayer() {
    if (!_mesh.positions.empty()) _plan.layers.push_back({_layer, std::make_shared<Mesh>(_mesh)});
    _mesh.Clear();
  }

  BodyPlan _plan;
  MeshContent _mesh;
  std::string _layer;
  Vector2 _skinSize{0};
};

}  // namespace

BodyPlan BodyPlan::FromText(std::string_view text) {
  return PlanReader().Read(text);
}

const BodyPlan& BodyPlan::Get(std::string_view name) {
  static auto& plans = *new std::map<std::string, BodyPlan, std::less<>>;
  const auto known = plans.find(name);
  if (known != plans.end()) return known->second;

  BodyPlan plan = ReadTextAsset("models/" + std::string(name) + ".txt", FromText);
  plan.texture = Texture::FromAsset("textures/creature_" + std::string(name) + ".png");
  return plans.emplace(name, std::move(plan)).first->second;
}
