/*
 * Copies a widget's anchors into value records, writes such records back, and sets widget sizes.
 * Anchor writes go through ChangeSides, which edits a copy of the anchors and hands it back whole.
 * The overloads that take offsets for each side or a record meet in SetAnchorAdvanced, which sets
 * targets, offsets and shares in that order; its last step, SetRelativeAnchor, lays the widget
 * out. The shorter setters start no layout themselves.
 */
#include "ui/WidgetExtensions.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/interface/Interface.h"
#include "engine/scene/SceneObject.h"
#include "ui/UIScrollViewAdv.h"

namespace {

std::string NameOf(const Handle<SceneObject>& target) {
  return target ? target->Name() : "null";
}

// Compares exactly: 0 gives the low word, 1 the high one, and anything else, such as 0.25, reads
// as "center".
const char* NameOf(float share, const char* low, const char* high) {
  return share == 0 ? low : share == 1 ? high : "center";
}

// The casts cut toward zero, 12.7 to 12 and -12.7 to -12, so fractions are lost once anchors were
// taken off and put back.
SideOffsets OffsetsOf(const Anchors& held) {
  return {int(held.left.absolute), int(held.right.absolute), int(held.bottom.absolute), int(held.top.absolute)};
}

SideShares SharesOf(const Anchors& held) {
  return {held.left.relative, held.right.relative, held.bottom.relative, held.top.relative};
}

// The numbers run from 0 to 3 in the order of SideOffsets and SideShares, so `change` can use its
// number as an index into them.
template <typename Change>  // void(AnchorSide&, size_t number)
void ChangeSides(Widget& widget, Change change) {
  Anchors anchors = widget.GetAnchors();
  size_t number = 0;
  for (AnchorSide* side : {&anchors.left, &anchors.right, &anchors.bottom, &anchors.top}) change(*side, number++);
  widget.SetAnchors(anchors);
}

}  // namespace

// ---- The records ----

AnchorAbsolute::AnchorAbsolute(SceneObject* target, SideOffsets absolute, SideShares relative)
    : Target(target),
      LeftAbsolute(absolute[0]),
      RightAbsolute(absolute[1]),
      BottomAbsolute(absolute[2]),
      TopAbsolute(absolute[3]),
      LeftRelative(relative[0]),
      RightRelative(relative[1]),
      BottomRelative(relative[2]),
      TopRelative(relative[3]) {}

// If the sides have different targets, just the left one survives here; AnchorAdvanced keeps all
// four.
AnchorAbsolute::AnchorAbsolute(const Widget& widget)
    : AnchorAbsolute(widget.GetAnchors().left.target.Get(), OffsetsOf(widget.GetAnchors()),
                     SharesOf(widget.GetAnchors())) {}

std::string AnchorAbsolute::ToString() const {
  return fmt::format("{} - {}:Left to {}, Right to {}, Bottom to {}, Top to {}", NameOf(Target),
                     fmt::join(Absolute(), ","), NameOf(LeftRelative, "left", "right"),
                     NameOf(RightRelative, "left", "right"), NameOf(BottomRelative, "bottom", "top"),
                     NameOf(TopRelative, "bottom", "top"));
}

AnchorAdvanced::AnchorAdvanced(SceneObject* target, SideOffsets absolute, SideShares relative)
    : AnchorAdvanced({target, target, target, target}, absolute, relative) {}

AnchorAdvanced::AnchorAdvanced(std::array<SceneObject*, 4> targets, SideOffsets absolute, SideShares relative)
    : AnchorAbsolute(targets[0], absolute, relative), Right(targets[1]), Bottom(targets[2]), Top(targets[3]) {}

AnchorAdvanced::AnchorAdvanced(const Widget& widget)
    : AnchorAbsolute(widget),
      Right(widget.GetAnchors().right.target),
      Bottom(widget.GetAnchors().bottom.target),
      Top(widget.GetAnchors().top.target) {}

// Not virtual: through a reference to AnchorAbsolute the form of the base is printed, with one
// target.
std::string AnchorAdvanced::ToString() const {
  return fmt::format("{},{},{},{} - Abs:[{}] Rel:[{}]", NameOf(Target), NameOf(Right), NameOf(Bottom), NameOf(Top),
                     fmt::join(Absolute(), ","), fmt::join(Relative(), ","));
}

// ---- The widgets ----

void WidgetExtensions::SetVector2Scale(Widget& widget, Vector2 size) {
  Wishes wishes = widget.GetWishes();
  // Cut once and used for both the wish and the present size, so that the two agree: 120.8 becomes
  // 120 in each.
  wishes.size = glm::trunc(size);
  widget.SetWishes(wishes);
  widget.SetSize(wishes.size);
}

void WidgetExtensions::SetVector2Scale(Widget& widget, float x, float y) {
  SetVector2Scale(widget, Vector2(x, y));
}

// Starts from the present size, so calls build on each other: 101 halved is 50, and halved again
// 25.
void WidgetExtensions::SetVector2Scale(Widget& widget, float multiplier) {
  SetVector2Scale(widget, widget.Size() * multiplier);
}

void WidgetExtensions::RemoveAnchors(Widget& widget) {
  Wishes wishes = widget.GetWishes();
  // Asked while the targets are still set. The |= leaves a free widget free, and one without
  // anchors keeps its flag.
  wishes.isFree |= HasAnchors(widget);
  widget.SetWishes(wishes);
  SetUnifiedAnchor(widget, nullptr);
}

void WidgetExtensions::SetAbsoluteValues(Widget& widget, SideOffsets absolute) {
  ChangeSides(widget, [&](AnchorSide& side, size_t number) { side.absolute = float(absolute[number]); });
}

void WidgetExtensions::SetUnifiedAnchor(Widget& widget, SceneObject* target) {
  ChangeSides(widget, [&](AnchorSide& side, size_t) { side.target = target; });
}

// Each side gets the same sign: 10 also puts the right and top offsets at +10, where an even
// margin would need -10.
void WidgetExtensions::SetUnifiedAnchor(Widget& widget, SceneObject* target, int value) {
  SetUnifiedAnchor(widget, target);
  SetAbsoluteValues(widget, {value, value, value, value});
}

void WidgetExtensions::SetRelativeAnchor(Widget& widget, SideShares relative) {
  ChangeSides(widget, [&](AnchorSide& side, size_t number) { side.relative = relative[number]; });
  Interface::Layout(widget.Object());
}

void WidgetExtensions::SetUnifiedAnchor(Widget& widget, SceneObject* target, SideOffsets absolute) {
  SetUnifiedAnchor(widget, target, absolute, SharesOf(widget.GetAnchors()));
}

void WidgetExtensions::SetUnifiedAnchor(Widget& widget, SceneObject* target, SideOffsets absolute,
                                        SideShares relative) {
  SetAnchorAdvanced(widget, AnchorAdvanced(target, absolute, relative));
}

// An AnchorAdvanced passed here loses its right, bottom and top targets: all sides get `Target`.
void WidgetExtensions::SetUnifiedAnchor(Widget& widget, const AnchorAbsolute& anchor) {
  SetUnifiedAnchor(widget, anchor.Target.Get(), anchor.Absolute(), anchor.Relative());
}

void WidgetExtensions::SetAnchorAdvanced(Widget& widget, const AnchorAdvanced& anchor) {
  const std::array targets{anchor.Target, anchor.Right, anchor.Bottom, anchor.Top};
  ChangeSides(widget, [&](AnchorSide& side, size_t number) { side.target = targets[number]; });
  SetAbsoluteValues(widget, anchor.Absolute());
  // The shares come last because setting them starts the layout, which needs the new targets and
  // offsets.
  SetRelativeAnchor(widget, anchor.Relative());
}

void WidgetExtensions::StopScroll(UIScrollViewAdv& scrollView) {
  scrollView.StopScroll();
}
