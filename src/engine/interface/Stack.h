// Arranges the widgets of its children: below each other, side by side, or over each other. What each child wants
// stands in its Wishes. Children that are switched off, anchored or free take no room, and scales don't count.
//
// Along a row or column a child gets what it measures, and those with a share divide the rest. When room is short,
// a row narrows all that have no fixed width, and a column lowers what scrolls. Across it a child is stretched, unless
// it wishes a size or a place. A stack is a sprite too: clear until it gets a tint.
#pragma once

#include <vector>

#include "engine/interface/Sprite.h"

class Stack : public Sprite {
 public:
  enum class Kind { Column, Row, Layers };
  struct Style {
    Kind kind = Kind::Column;
    float gap = 0;
    Vector2 padding{0};
    float gather = 0;     // where the children stand when room is left: 0 at the top or left, 1 at the other end
    bool isEven = false;  // all children without a fixed length have the same
  };

  explicit Stack(Style style);

  const Style& GetStyle() const { return _style; }
  void SetStyle(const Style& style);
  // Moves all children a little, as when a button is pressed.
  void SetShift(Vector2 shift);

 protected:
  Measure MeasureContent(float width) override;
  void ArrangeChildren() override;

 private:
  struct Child {
    Widget* widget;
    float length = 0, least = 0, share = 0;
  };
  float FindChildren();  // answers the sum of the gaps
  void MeasureAlong(int axis, float width);
  float Divide(float room);
  void PlaceBadge(Widget& badge);

  Style _style;
  Vector2 _shift{0};
  std::vector<Child> _children;  // only while measuring or arranging
  std::vector<Widget*> _badges;
};
