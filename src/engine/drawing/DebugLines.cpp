/*
 * Keeps a list of lines with an end time and builds one mesh from them anew for each view. In a
 * frame Draw must come before ForgetOld, or lines of 0 seconds vanish unseen.
 */
#include "engine/drawing/DebugLines.h"

#include <vector>

#include "engine/Time.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/SceneDrawing.h"

namespace {

struct Line {
  Vector3 from, to;
  Color color;
  double until;
};
std::vector<Line> lines;

constexpr float kWidth = 0.002f;  // for each unit of distance

// Thin faces that turn to the camera.
class Lines : public Renderer {
 public:
  Lines() { SetMaterial(std::make_shared<Material>(Material{.shader = Shader::Sky})); }
  Box Bounds() const override { return kEmptyBox; }

 protected:
  int TriangleCount(int list) const override { return list == 0 ? int(lines.size()) * 2 : 0; }
  void Draw(int list, const View& view) const override {
    MeshContent faces;
    for (const Line& line : lines) {
      Vector3 from = line.from - view.position, to = line.to - view.position;
      // At right angles to both the line and the look at it, so the face turns to the camera.
      // Scaling by distance keeps its width on the screen alike: 10 units away it reaches 0.02 to
      // both sides.
      Vector3 side = Normalized(glm::cross(to - from, from)) * kWidth;
      Vector3 atFrom = side * glm::length(from), atTo = side * glm::length(to);
      faces.AddFace({from - atFrom, to - atTo, to + atTo, from + atFrom}, {}, line.color);
    }
    _mesh.Set(faces);
    // The corners are already counted from the camera, hence no move and a view at 0.
    SceneDrawing::SetPlace(glm::mat4(1), {.position = Vector3(0)});
    _mesh.Draw(list);
  }

 private:
  mutable Mesh _mesh;
};

}  // namespace

void DebugLines::Add(Vector3 from, Vector3 to, Color color, float seconds) {
  lines.push_back({from, to, color, Time::Seconds() + double(seconds)});
}

void DebugLines::AddBox(const Box& box, Color color, float seconds) {
  for (int corner = 0; corner < 8; corner++) {
    auto at = [&](int which) {
      return Vector3(which & 1 ? box.max.x : box.min.x, which & 2 ? box.max.y : box.min.y,
                     which & 4 ? box.max.z : box.min.z);
    };
    // Joins corners that differ in one bit, starting where the bit is clear: corner 5 leads to 7
    // alone, and the 12 edges come once.
    for (int axis = 1; axis < 8; axis *= 2) {
      if (!(corner & axis)) Add(at(corner), at(corner | axis), color, seconds);
    }
  }
}

void DebugLines::Draw(const View& view) {
  static const Lines renderer;
  if (!lines.empty()) SceneDrawing::Draw(renderer, view);
}

void DebugLines::ForgetOld() {
  std::erase_if(lines, [](const Line& line) { return line.until <= Time::Seconds(); });
}
