#include "engine/interface/Stack.h"

#include <algorithm>
#include <utility>

#include "engine/scene/SceneObject.h"

Stack::Stack(Style style) : Sprite({}, Vector2(0)), _style(style) {
  SetTint({255, 255, 255, 0});
}

void Stack::SetStyle(const Style& style) {
  _style = style;
  NeedsArranging();
}

void Stack::SetShift(Vector2 shift) {
  if (std::exchange(_shift, shift) != shift) _areChildrenArranged = false;
}

float Stack::FindChildren() {
  _children.clear();
  _badges.clear();
  for (const SceneObject* child : Object().Children()) {
    Widget* widget = Arrangeable(*child);
    if (widget) widget->GetWishes().isBadge ? _badges.push_back(widget) : _children.push_back({widget});
  }
  return _children.empty() ? 0 : _style.gap * float(_children.size() - 1);
}

void Stack::MeasureAlong(int axis, float width) {
  float longest = 0;
  for (Child& child : _children) {
    const Wishes& wishes = child.widget->GetWishes();
    const Measure measure = child.widget->Measured(width);
    const bool isFixed = wishes.size[axis] > 0;
    child.length = measure.size[axis];
    child.least = axis == 1 ? measure.leastHeight : isFixed ? child.length : wishes.least.x;
    child.share = isFixed ? 0 : _style.isEven ? 1 : wishes.share;
    if (!isFixed) longest = std::max(longest, child.length);
  }
  for (Child& child : _children) {
    if (_style.isEven && child.share > 0) child.length = longest;
  }
}

// Gives each child its length, and answers the room that nobody wanted.
float Stack::Divide(float room) {
  float shares = 0, slack = 0;
  for (Child& child : _children) {
    room -= child.share > 0 ? child.least : child.length;
    shares += child.share;
    if (child.share == 0) slack += child.length - child.least;
  }
  if (room < 0 || shares == 0) {
    const float given = room < 0 && slack > 0 ? std::min(1.0f, -room / slack) : 0;
    for (Child& child : _children) {
      child.length = child.share > 0 ? child.least : child.length - (child.length - child.least) * given;
    }
    return std::max(room, 0.0f);
  }

  // A child whose share is less than it needs keeps that, and the others divide again.
  for (const Child& child : _children) room += child.share > 0 ? child.least : 0;
  for (bool isSettled = false; !isSettled;) {
    isSettled = true;
    for (Child& child : _children) {
      if (child.share == 0) continue;
      child.length = room * child.share / shares;
      if (child.length >= child.least) continue;
      child.length = child.least;
      room -= child.least;
      shares -= std::exchange(child.share, 0.0f);
      isSettled = false;
    }
  }
  return 0;
}

Measure Stack::MeasureContent(float width) {
  const float gaps = FindChildren();
  width -= 2 * _style.padding.x;
  Measure all;
  if (_style.kind == Kind::Row) {
    MeasureAlong(0, width);
    all.size.x = gaps;
    for (const Child& child : _children) all.size.x += child.length;
    all.size.x = std::min(all.size.x, width);
    Divide(width - gaps);
  } else if (_style.kind == Kind::Column) {
    all.size.y = all.leastHeight = gaps;
  }
  for (const Child& child : _children) {
    const Measure one = child.widget->Measured(_style.kind == Kind::Row ? child.length : width);
    const bool addsUp = _style.kind == Kind::Column;
    all.size.x = std::max(all.size.x, one.size.x);
    all.size.y = addsUp ? all.size.y + one.size.y : std::max(all.size.y, one.size.y);
    all.leastHeight = addsUp ? all.leastHeight + one.leastHeight : std::max(all.leastHeight, one.leastHeight);
  }
  return {all.size + 2.0f * _style.padding, all.leastHeight + 2 * _style.padding.y};
}

void Stack::ArrangeChildren() {
  const float gaps = FindChildren();
  const Rectangle area = Area();
  const Vector2 size = glm::max(Vector2(area.width, area.height) - 2.0f * _style.padding, 0.0f);
  const Vector2 corner = Vector2(area.x, area.y) + _style.padding + _shift;
  const int axis = _style.kind == Kind::Row ? 0 : 1;
  float along = 0;
  if (_style.kind != Kind::Layers) {
    MeasureAlong(axis, size.x);
    along = Divide(size[axis] - gaps) * _style.gather;
  }
  for (size_t i = 0; i < _children.size(); i++) {
    const Child child = _children[i];
    Rectangle room{corner.x, corner.y, size.x, size.y};
    if (_style.kind == Kind::Row) room = {corner.x + along, corner.y, child.length, size.y};
    if (_style.kind == Kind::Column) room = {corner.x, corner.y + size.y - along - child.length, size.x, child.length};
    along += child.length + _style.gap;
    child.widget->PlaceIn(room);
  }
  for (size_t i = 0; i < _badges.size(); i++) PlaceBadge(*_badges[i]);
}

void Stack::PlaceBadge(Widget& badge) {
  const Rectangle area = Area();
  const Vector2 size = badge.Measured(area.width).size;
  const Vector2 corner = Vector2(area.x, area.y) + Size() * badge.GetWishes().place - size / 2.0f + _shift;
  badge.PlaceIn({corner.x, corner.y, size.x, size.y});
}
