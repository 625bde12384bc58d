// A rectangle of the interface: what sprites, labels and panels share. On its own it only takes room or touches.
//
//   Widget& slot = object.Add<Widget>(Vector2{64, 64});
//   slot.SetDepth(2);
//   slot.Anchor({.left = {&window, 0, 10}, .right = {&window, 1, -10}});   // as wide as the window less 10 on each
//   side
#pragma once

#include "engine/Component.h"
#include "engine/Maths.h"

// Nine places of a rectangle, from 0 (left, bottom) to 1 (right, top).
struct Pivot {
  float x = 0.5f, y = 0.5f;
  bool operator==(const Pivot&) const = default;
};

// One side held at a place of another object: `relative` runs from 0 (its left or lower edge) to 1 (its right or upper
// edge), `absolute` units are added. The target is a widget or panel, the interface's root (the whole screen) or any
// other object (its point).
struct AnchorSide {
  Handle<SceneObject> target;
  float relative = 0, absolute = 0;
};

// Sides without a target are free: the widget keeps its size, or its place when both are free.
struct Anchors {
  AnchorSide left, right, bottom, top;
};

class Widget : public Component {
 public:
  explicit Widget(Vector2 size = {100, 100}) : _size(size) {}

  Vector2 Size() const { return _size; }
  virtual void SetSize(Vector2 size) { _size = size; }
  // The point of the rectangle that lies on the object's position.
  Pivot GetPivot() const { return _pivot; }
  void SetPivot(Pivot pivot) { _pivot = pivot; }
  // The rectangle in the object's own space.
  Rectangle Area() const;

  const Anchors& GetAnchors() const { return _anchors; }
  void Anchor(const Anchors& anchors) { _anchors = anchors; }

  // Higher ones are drawn later.
  int Depth() const { return _depth; }
  void SetDepth(int depth) { _depth = depth; }

  Color Tint() const { return _tint; }
  void SetTint(Color tint) { _tint = tint; }
  // From 0 to 1, for this widget and all below it.
  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha) { _alpha = alpha; }

  bool TakesTouches() const { return _takesTouches; }
  void SetTakesTouches(bool takes) { _takesTouches = takes; }

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  friend class InterfaceTree;
  // Adds its picture; `alpha` is its own and that of all above it.
  virtual void Draw(class WidgetPainter& /*painter*/, float /*alpha*/) {}

 private:
  Vector2 _size;
  Pivot _pivot;
  Anchors _anchors;
  int _depth = 0;
  Color _tint;
  float _alpha = 1;
  bool _takesTouches = false;
  int64_t _laidOut = -1;
};
