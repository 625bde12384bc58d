/*
 * Ranks the sections of a box by how soon they should appear. VisibilityOrder walks planes along
 * the main axis of sight, sorts their sections with IsInView and collects them in an Order, which
 * drops those outside the box or already taken. Later passes can therefore offer sections again
 * without harm. Stepping is done in map directions and the cone test in the scene, where x is
 * mirrored.
 */
#include "render/streaming/VisibilityOrder.h"

#include <algorithm>
#include <cmath>

#include "world/Map.h"

namespace {

Vector3i Middle(const Viewpoint& from) {
  Vector3i middle = from.ChunkletPosition();
  middle.y = std::clamp(middle.y, 0, Map::MaxChunkletY - 1);
  return middle;
}

// Whether some of the section may lie in the view of the player's camera, seen as a cone.
bool IsInView(const Ray& sight, Vector3i section) {
  constexpr float kCosine = 0.64f, kReach = 14;  // of the corner of a wide screen; from the middle to a corner
  Vector3 middle = Vector3i::Map2ScenePosition(section * 16) + Vector3(-7.5f, 7.5f, 7.5f);
  // At a right angle to the sight the dot product is 0: a section 20 away passes, as 14 > 12.8,
  // and one 24 away fails, as 14 < 15.36.
  Vector3 way = middle - sight.origin;
  return glm::dot(way, sight.direction) + kReach > glm::length(way) * kCosine;
}

// Sections in the order in which they are added, each once and none outside the box.
class Order {
 public:
  explicit Order(const ChunkletsBounds3i& box) : _box(box), _size(box.Max - box.Min + Vector3i::One) {
    _isTaken.resize(static_cast<size_t>(_size.x * _size.y * _size.z));
  }

  // The box is tested first, because IndexOf is valid only inside it.
  bool IsFree(Vector3i section) { return _box.Contains(section) && !_isTaken[IndexOf(section)]; }
  void Add(Vector3i section) {
    if (!IsFree(section)) return;
    _isTaken[IndexOf(section)] = true;
    _sections.push_back(section);
  }
  std::vector<Vector3i> Take() { return std::move(_sections); }

 private:
  size_t IndexOf(Vector3i section) const {
    Vector3i place = section - _box.Min;
    // In a box of 5 by 3 by 5 the place (1, 2, 3) gets (1 * 3 + 2) * 5 + 3 = 28.
    return static_cast<size_t>((place.x * _size.y + place.y) * _size.z + place.z);
  }

  ChunkletsBounds3i _box;
  Vector3i _size;
  std::vector<bool> _isTaken;
  std::vector<Vector3i> _sections;
};

// The plane across an axis, in square rings round its middle.
template <typename Action>
void ForEachInPlane(Vector3i middle, int axis, int reach, Action action) {
  int first = (axis + 1) % 3, second = (axis + 2) % 3;
  auto visit = [&](int onFirst, int onSecond) {
    Vector3i section = middle;
    section[first] += onFirst;
    section[second] += onSecond;
    action(section);
  };
  visit(0, 0);
  for (int ring = 1; ring <= reach; ++ring) {
    for (int i = -ring; i <= ring; ++i) {
      visit(i, -ring);
      visit(i, ring);
    }
    // Two sides leave out the corners, which the loop above has visited: ring 1 has 6 + 2
    // sections, ring 2 has 10 + 6.
    for (int i = 1 - ring; i < ring; ++i) {
      visit(-ring, i);
      visit(ring, i);
    }
  }
}

int MainAxis(Vector3 way) {
  float x = std::abs(way.x), y = std::abs(way.y), z = std::abs(way.z);
  float longest = std::max({x, y, z});
  // Ties go to x, then z, so the planes are level only when the sight is clearly steepest along y.
  return NearlyEqual(x, longest) ? 0 : NearlyEqual(z, longest) ? 2 : 1;
}

}  // namespace

ChunkletsBounds3i ViewBox(const Viewpoint& from, int radius) {
  return {Middle(from), radius};
}

std::vector<Vector3i> VisibilityOrder(const Viewpoint& from, int radius) {
  const ChunkletsBounds3i box = ViewBox(from, radius);
  const Vector3i middle = Middle(from);
  const Ray sight{from.position, from.rotation * Vector3(0, 0, 1)};
  const Vector3 way = sight.direction * Vector3(-1, 1, 1);  // in the map
  const int axis = MainAxis(way);

  Order order(box);
  std::vector<Vector3i> beside;
  Vector3i plane = middle;
  for (float distance = 0; box.Contains(plane);) {
    // The plane's centre follows the sight and can be a radius off the middle, so the far side of
    // the box is up to two radii away.
    ForEachInPlane(plane, axis, 2 * radius, [&](Vector3i section) {
      if (IsInView(sight, section)) {
        order.Add(section);
      } else if (order.IsFree(section)) {
        beside.push_back(section);
      }
    });
    // The main part of a unit vector is about 0.57 or more, so a few steps reach the next plane.
    const int last = plane[axis];
    while (plane[axis] == last) plane = Vector3i(Vector3(middle) + way * ++distance);
  }
  for (Vector3i section : beside) order.Add(section);

  // Away from the sight, starting with the middle plane again. These planes move along the axis
  // alone and stay centred, so one radius is enough.
  const int back = way[axis] < 0 ? 1 : -1;
  for (plane = middle; box.Contains(plane); plane[axis] += back)
    ForEachInPlane(plane, axis, radius, [&](Vector3i section) { order.Add(section); });

  std::vector<Vector3i> leftOut;
  box.GetVectorsIntoList(leftOut);
  std::erase_if(leftOut, [&](Vector3i section) { return !order.IsFree(section); });
  std::ranges::stable_sort(leftOut, {}, [&](Vector3i section) {
    // False sorts before true: a section in view at squared distance 9 comes before one out of
    // view at 1.
    return std::pair(!IsInView(sight, section), section.DistanceSquared(middle));
  });
  for (Vector3i section : leftOut) order.Add(section);
  return order.Take();
}
