/*
 * Sizes, measures and places one rectangle of the interface. Setters only mark what is outdated
 * and tell InterfaceTree; nothing is laid out on the spot. PlaceIn gets a room from outside, asks
 * Measured along the axes that are not stretched, then sets the size and last the object's
 * position. Measured remembers its answer for one width, and NeedsArranging throws that away for
 * the widget and for the unbroken row of widgets above it.
 */
#include "engine/interface/Widget.h"

#include <algorithm>

#include "engine/interface/InterfaceTree.h"
#include "engine/interface/Panel.h"
#include "engine/scene/SceneObject.h"

void Widget::SetSize(Vector2 size) {
  if (size == _size) return;
  _size = size;
  // Only its own children are outdated now. The measures of the parents stay, as PlaceIn calls
  // this while they are being arranged.
  _areChildrenArranged = false;
  InterfaceTree::Changed();
  SizeChanged.Raise();
}

void Widget::SetPivot(Vector2 pivot) {
  _pivot = pivot;
  NeedsArranging();
}

void Widget::SetPivotInPlace(Vector2 pivot) {
  // Must come before SetPivot, as it needs the old pivot. With a width of 100 and a scale of 2,
  // going from pivot 0 to 0.5 moves the object by 100 along its own x axis, turned into the
  // parent's space.
  const Vector3 way = Vector3((pivot - _pivot) * Size(), 0) * Object().LocalScale();
  Object().SetLocalPosition(Object().LocalPosition() + Object().LocalRotation() * way);
  SetPivot(pivot);
}

Rectangle Widget::Area() {
  Vector2 size = Size();
  return {-size.x * _pivot.x, -size.y * _pivot.y, size.x, size.y};
}

void Widget::SetAnchors(const Anchors& anchors) {
  _anchors = anchors;
  const bool holds = anchors.HoldAnything();
  // Arrangeable leaves out anchored widgets, so the parents' room changes only when the first side
  // is held or the last one let go.
  if (std::exchange(_hasAnchors, holds) != holds) NeedsArranging();
  InterfaceTree::Changed();
}

void Widget::SetDepth(int depth) {
  _depth = depth;
  InterfaceTree::Changed();
}

// ---- In a stack ----

void Widget::SetWishes(const Wishes& wishes) {
  if (std::exchange(_wishes, wishes) != wishes) NeedsArranging();
}

Measure Widget::Measured(float width) {
  for (float limit : {_wishes.size.x, _wishes.most.x}) {
    if (limit > 0) width = std::min(width, limit);
  }
  width = std::max(width, 0.0f);
  if (width == _measuredWidth) return _measure;

  // A fixed size beats both limits, and `least` beats `most`: with most 50 and least 80 the length
  // is 80.
  const auto wished = [this](float length, int axis) {
    if (_wishes.size[axis] > 0) return _wishes.size[axis];
    if (_wishes.most[axis] > 0) length = std::min(length, _wishes.most[axis]);
    return std::max(length, _wishes.least[axis]);
  };
  const bool isFixed = _wishes.size.x > 0 && _wishes.size.y > 0;
  const Measure content = isFixed ? Measure{} : MeasureContent(width);
  _measure = {{wished(content.size.x, 0), wished(content.size.y, 1)}, wished(content.leastHeight, 1)};
  _measuredWidth = width;
  return _measure;
}

void Widget::PlaceIn(const Rectangle& room) {
  const Vector2 roomSize(room.width, room.height);
  const auto isStretched = [this](int axis) { return _wishes.size[axis] == 0 && _wishes.place[axis] < 0; };
  const auto limited = [&](int axis) {
    return _wishes.most[axis] > 0 ? std::min(roomSize[axis], _wishes.most[axis]) : roomSize[axis];
  };
  Vector2 size;
  size.x = isStretched(0) ? limited(0) : std::min(Measured(room.width).size.x, room.width);
  size.y = limited(1);
  if (!isStretched(1)) {
    const Measure measure = Measured(size.x);
    // Less room lowers the height, but not below the least: 80 high with a least of 50 in a room
    // of 40 becomes 50 and stands out.
    size.y = std::max(std::min(measure.size.y, room.height), measure.leastHeight);
  }
  SetSize(size);

  size = Size();  // a text may know better
  const Vector2 place(_wishes.place.x < 0 ? 0.5f : _wishes.place.x, _wishes.place.y < 0 ? 0.5f : _wishes.place.y);
  // In a room 200 wide, a width of 100 at place 1 has its corner at 100; with pivot 0.5 the object
  // then stands at 150.
  const Vector2 corner = Vector2(room.x, room.y) + (roomSize - size) * place + _wishes.offset;
  Object().SetLocalPosition({corner + size * _pivot, Object().LocalPosition().z});
}

void Widget::NeedsArranging() {
  InterfaceTree::Changed();
  for (Widget* widget = this; widget;) {
    // Measured never works with a width below 0, so -1 matches none and forces a new measure.
    widget->_measuredWidth = -1;
    widget->_areChildrenArranged = false;
    const SceneObject* parent = widget->Object().Parent();
    widget = parent ? parent->Find<Widget>() : nullptr;
  }
}

Widget* Widget::Arrangeable(const SceneObject& child) {
  Widget* widget = child.IsSwitchedOn() ? child.Find<Widget>() : nullptr;
  return widget && !widget->_wishes.isFree && !widget->_hasAnchors ? widget : nullptr;
}

void Widget::OnCreated() {
  InterfaceTree::ComponentsChanged();
}

// ---- Panel ----

void Panel::OnCreated() {
  InterfaceTree::ComponentsChanged();
}

void Panel::SetDepth(int depth) {
  _depth = depth;
  InterfaceTree::Changed();
}
