// Sizes and anchors of widgets as values that can be taken off and put back. Four sides always stand in the order left,
// right, bottom, top.
#pragma once

#include <array>
#include <string>

#include "engine/interface/Widget.h"

class UIScrollViewAdv;

using SideOffsets = std::array<int, 4>;
using SideShares = std::array<float, 4>;

// The nine points of a rectangle.
enum class Pivot { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

// Anchors with one target for all sides.
struct AnchorAbsolute {
  AnchorAbsolute(SceneObject* target, SideOffsets absolute, SideShares relative);
  explicit AnchorAbsolute(const Widget& widget);  // with the target of its left side

  SideOffsets Absolute() const { return {LeftAbsolute, RightAbsolute, BottomAbsolute, TopAbsolute}; }
  SideShares Relative() const { return {LeftRelative, RightRelative, BottomRelative, TopRelative}; }
  std::string ToString() const;

  Handle<SceneObject> Target;
  int LeftAbsolute, RightAbsolute, BottomAbsolute, TopAbsolute;
  float LeftRelative, RightRelative, BottomRelative, TopRelative;
};

// Anchors with a target for each side; `Target` is the left one.
struct AnchorAdvanced : AnchorAbsolute {
  AnchorAdvanced(SceneObject* target, SideOffsets absolute, SideShares relative);
  AnchorAdvanced(std::array<SceneObject*, 4> targets, SideOffsets absolute, SideShares relative);
  explicit AnchorAdvanced(const Widget& widget);

  Handle<SceneObject>& Left() { return Target; }
  bool IsFullyAnchored() const { return Target && Right && Bottom && Top; }
  std::string ToString() const;

  Handle<SceneObject> Right, Bottom, Top;
};

// A widget and the anchors that it had.
struct OriginalAnchor {
  explicit OriginalAnchor(::Widget& widget, bool onlyDirectionAnchor = false)
      : OnlyDirectionAnchor(onlyDirectionAnchor), OriginalAnchors(widget), Widget(widget) {}

  bool OnlyDirectionAnchor;
  AnchorAdvanced OriginalAnchors;
  Handle<::Widget> Widget;
};

namespace WidgetExtensions {

namespace AnchorRelative {
namespace Horizontal {
constexpr float Left = 0, Center = 0.5f, Right = 1;
}
namespace Vertical {
constexpr float Bottom = 0, Center = 0.5f, Top = 1;
}
constexpr SideShares Bottom{0.5f, 0.5f, 0, 0}, BottomLeft{0, 0, 0, 0}, BottomRight{1, 1, 0, 0};
constexpr SideShares TopLeft{0, 0, 1, 1}, TopRight{1, 1, 1, 1};
constexpr SideShares LeftBottomTop{0, 0, 0, 1}, LeftRightBottom{0, 1, 0, 0}, LeftRightBottomTop{0, 1, 0, 1};
constexpr SideShares LeftRightTop{0, 1, 1, 1}, LeftRightTopBottom{0, 1, 1, 0}, LeftTopBottom{0, 0, 1, 0};
constexpr SideShares RightLeftBottomBottom{1, 0, 0, 0}, RightLeftTopBottom{1, 0, 1, 0};
}  // namespace AnchorRelative

// ---- Sizes, cut to whole units; a widget in a stack wishes them from then on ----
inline Vector2 GetVector2Scale(Widget& widget) {
  return widget.Size();
}
void SetVector2Scale(Widget& widget, Vector2 size);
void SetVector2Scale(Widget& widget, float x, float y);
void SetVector2Scale(Widget& widget, float multiplier);

// ---- Anchors, which the widget follows with the next layout ----
void RemoveAnchors(Widget& widget);  // it stays where it is
void SetAbsoluteValues(Widget& widget, SideOffsets absolute);
void SetUnifiedAnchor(Widget& widget, SceneObject* target);
void SetUnifiedAnchor(Widget& widget, SceneObject* target, int value);

// ---- Anchors, which it follows at once ----
void SetRelativeAnchor(Widget& widget, SideShares relative);
void SetUnifiedAnchor(Widget& widget, SceneObject* target, SideOffsets absolute);
void SetUnifiedAnchor(Widget& widget, SceneObject* target, SideOffsets absolute, SideShares relative);
void SetUnifiedAnchor(Widget& widget, const AnchorAbsolute& anchor);
void SetAnchorAdvanced(Widget& widget, const AnchorAdvanced& anchor);

inline bool HasAnchors(const Widget& widget) {
  return widget.GetAnchors().HoldAnything();
}
inline AnchorAbsolute GetAnchorsAbsolute(const Widget& widget) {
  return AnchorAbsolute(widget);
}
inline AnchorAdvanced GetAnchorsAdvanced(const Widget& widget) {
  return AnchorAdvanced(widget);
}

void StopScroll(UIScrollViewAdv& scrollView);

}  // namespace WidgetExtensions
