// A rectangle of the interface: what sprites and labels share. On its own it takes room or touches, or says where a
// panel clips. An object has one widget at most.
//
//   Widget& slot = object.Add<Widget>(Vector2{64, 64});
//   slot.SetDepth(2);
//   slot.SetAnchors({.left = {&window, 0, 10}, .right = {&window, 1, -10}});   // as wide as the window less 10 each
//   side
#pragma once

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
};

class Widget : public Component {
 public:
  explicit Widget(Vector2 size = {100, 100}) : _size(size) {}

  virtual Vector2 Size() { return _size; }
  virtual void SetSize(Vector2 size) { _size = size; }
  // The point of the rectangle that lies on the object, from 0 (left, bottom) to 1 (right, top).
  Vector2 Pivot() const { return _pivot; }
  void SetPivot(Vector2 pivot) { _pivot = pivot; }
  // The rectangle in the object's own space.
  Rectangle Area();

  const Anchors& GetAnchors() const { return _anchors; }
  void SetAnchors(const Anchors& anchors) { _anchors = anchors; }

  // Higher ones of a panel are drawn later.
  int Depth() const { return _depth; }
  void SetDepth(int depth) { _depth = depth; }

  Color Tint() const { return _tint; }
  void SetTint(Color tint) { _tint = tint; }
  // From 0 to 1, for this widget and everything below it.
  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha) { _alpha = alpha; }

  // Whether Interface::At finds it.
  bool TakesTouches() const { return _takesTouches; }
  void SetTakesTouches(bool takes) { _takesTouches = takes; }

  void OnCreated() override;

 protected:
  friend class InterfaceTree;
  friend class InterfaceDrawing;
  virtual void Draw(WidgetPainter& /*painter*/) {}

  Vector2 _size;

 private:
  Vector2 _pivot{0.5f};
  Anchors _anchors;
  int _depth = 0;
  Color _tint;
  float _alpha = 1;
  bool _takesTouches = false;
  uint32_t _placing = 0;  // the last one that put it in place
};
