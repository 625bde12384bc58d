/*
 * Turns sides and pivots into the signs -1, 0 and 1, so that one formula finds the distances on
 * either axis. Each request runs as a routine that waits for the frame to end, has a docking
 * parent located first, and then works out the place from the parent's position, size and pivot.
 */
#include "ui/DockUI.h"

#include "engine/drawing/Graphics.h"
#include "engine/interface/Interface.h"
#include "engine/scene/SceneObject.h"

namespace {

struct Shape {
  Vector2 size;
  float pivotSign = 0;
};

Shape ShapeOf(Widget& widget) {
  return {widget.Size(), std::round(2 * widget.Pivot().x - 1)};
}

}  // namespace

int DockUI::GetSideSign(DockSide side) {
  if (side >= DockSide::Top && side <= DockSide::BottomRight) return 1;
  // The first test has already taken out Top to BottomRight, which leaves the left sides and
  // Bottom; Center gives 0.
  return side >= DockSide::BottomLeft && side <= DockSide::Bottom ? -1 : 0;
}

RoutineHandle DockUI::Locate(bool forceLocate) {
  return Start(LocateLater(forceLocate));
}

Routine DockUI::LocateLater(bool forceLocate) {
  co_await EndOfFrame();
  if (!forceLocate && Located) co_await NextFrame();
  DockUI* first = ParentSpriteUI ? ParentSpriteUI->Find<DockUI>() : nullptr;
  // Place reads the parent's position, so a parent that docks itself must be in place before.
  if (first && !first->Located) co_await EndOf(first->Locate(true));
  if (ParentSpriteUI) Place();
}

void DockUI::Place() {
  Widget *parentWidget = ParentSpriteUI->FindInChildren<Widget>(), *ownWidget = Object().Find<Widget>();
  const Shape parent = parentWidget ? ShapeOf(*parentWidget) : Shape{ParentSpriteUI->LocalScale()};
  const Rectangle bounds = Interface::Bounds(Object(), Object());
  const float forcedSign = ForcePivot == ForcedPivot::NotForced ? 0 : float(ForcePivot);
  const Shape own = ownWidget ? ShapeOf(*ownWidget) : Shape{{bounds.width, bounds.height}, forcedSign};

  Vector2 gap(OffsetFromParent);
  if (OffsetTypeIs == OffsetType::ParentSizeX) gap.x *= parent.size.x;
  if (OffsetTypeIs == OffsetType::ScreenWidth) gap.x *= float(Graphics::Width());
  if (OffsetTypeIs == OffsetType::ScreenHeight) gap.y *= float(Graphics::Height());

  const auto side = float(GetSideSign(Side));
  const Vector2 toParentSide = parent.size * (float(GetSideSign(ParentSide)) - parent.pivotSign);
  // Half the own size times the difference of the signs leads from the touching side to the pivot:
  // 40 wide, with a middle pivot and side Left, gives 20 * (0 + 1) = 20.
  const Vector2 rest = Vector2(ParentSpriteUI->LocalPosition()) + own.size * 0.5f * (own.pivotSign - side) + gap + side;
  Vector3 place = Object().LocalPosition();
  if (Docking == Dock::Horizontal) place.x = (rest.x + toParentSide.x * 0.5f) * 0.5f;
  if (Docking == Dock::Vertical) place.y = rest.y + toParentSide.y;
  Object().SetLocalPosition(place);
  Located = true;
}
