// A rectangle of the interface: what sprites and labels share. On its own it takes room or touches, or says where a
// panel clips. An object has one widget at most.
//
//   Widget& slot = object.Add<Widget>(Vector2{64, 64});
//   slot.SetDepth(2);
//   slot.SetAnchors({.left = {&window, 0, 10}, .right = {&window, 1, -10}});   // 10 narrower at each side
//
// A widget gets its place from its anchors, else from the Stack that it stands in, else it stays where it was put.
#pragma once

#include "engine/Event.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"

class WidgetPainter;

// One side held at a place of another object: `relative` runs from 0 (its left or lower edge) to 1 (its right or upper
// edge), and `absolute` units are added. The edges are those of the object's widget, for the interface's root those of
// the screen; an object without a widget is a point.
struct AnchorSide {
  Handle<SceneObject> target;
  float relative = 0, absolute = 0;
};

// Sides without a target are free: with one of a pair held the widget keeps its size, with none its place too.
struct Anchors {
  AnchorSide left, right, bottom, top;
  bool HoldAnything() const { return left.target || right.target || bottom.target || top.target; }
};

// What a widget asks of the Stack that it stands in. A length of 0 is no wish.
struct Wishes {
  static constexpr float kStretched = -1;

  Vector2 size{0}, least{0}, most{0};
  float share = 0;            // of the room that is left along a row or a column
  Vector2 place{kStretched};  // in the room that it gets: 0 left or bottom, 1 right or top, or all over it
  Vector2 offset{0};          // from there
  bool isFree = false;        // the stack leaves it alone
  bool isBadge = false;       // takes no room, and is centred on its place at the stack's edge

  bool operator==(const Wishes&) const = default;
};

// The room that a widget needs at some width. What scrolls can do with less height.
struct Measure {
  Vector2 size{0};
  float leastHeight = 0;
};

class Widget : public Component {
 public:
  explicit Widget(Vector2 size = {100, 100}) : _size(size), _firstSize(size) {}

  virtual Vector2 Size() { return _size; }
  virtual void SetSize(Vector2 size);
  Event<> SizeChanged;
  // The point of the rectangle that lies on the object, from 0 (left, bottom) to 1 (right, top).
  Vector2 Pivot() const { return _pivot; }
  void SetPivot(Vector2 pivot);
  void SetPivotInPlace(Vector2 pivot);  // moves the object, so that the rectangle stays
  // The rectangle in the object's own space.
  Rectangle Area();

  const Anchors& GetAnchors() const { return _anchors; }
  void SetAnchors(const Anchors& anchors);

  // Higher ones of a panel are drawn later.
  int Depth() const { return _depth; }
  void SetDepth(int depth);

  Color Tint() const { return _tint; }
  void SetTint(Color tint) { _tint = tint; }
  // From 0 to 1, for this widget and everything below it.
  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha) { _alpha = alpha; }

  // Whether Interface::At finds it.
  bool TakesTouches() const { return _takesTouches; }
  void SetTakesTouches(bool takes) { _takesTouches = takes; }

  // ---- In a stack ----
  const Wishes& GetWishes() const { return _wishes; }
  void SetWishes(const Wishes& wishes);
  // With its wishes, when there is this much width.
  Measure Measured(float width);
  // Takes its place in a part of its parent's space, as it wishes.
  void PlaceIn(const Rectangle& room);
  // What it needs has changed: it and the stacks around it are arranged anew with the next layout. Widgets notice new
  // texts, wishes and children that come and go by themselves.
  void NeedsArranging();

  // Subclasses that override one of these call it from theirs.
  void OnCreated() override;
  void OnEnabled() override { NeedsArranging(); }
  void OnDisabled() override { NeedsArranging(); }

 protected:
  friend class InterfaceTree;
  friend class InterfaceDrawing;
  virtual void Draw(WidgetPainter& /*painter*/) {}
  virtual Measure MeasureContent(float /*width*/) { return {_firstSize, _firstSize.y}; }
  virtual void ArrangeChildren() {}
  // The widget of a child that is switched on and leaves its place to its parent; else none.
  static Widget* Arrangeable(const SceneObject& child);

  Vector2 _size, _pivot{0.5f};
  bool _areChildrenArranged = false;

 private:
  Vector2 _firstSize;
  Anchors _anchors;
  Wishes _wishes;
  Measure _measure;
  float _measuredWidth = -1;  // none
  int _depth = 0;
  Color _tint;
  float _alpha = 1;
  bool _takesTouches = false, _hasAnchors = false;
  uint32_t _placing = 0;  // the last one that put it in place
};
