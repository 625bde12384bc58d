// Nothing in the game uses this yet.
// Places its object beside another one, along one axis, at the end of its first frame and whenever it is asked to.
#pragma once

#include "engine/scene/Component.h"
#include "ui/WidgetExtensions.h"

class DockUI : public Component {
 public:
  enum class Dock { Horizontal, Vertical };
  enum class DockSide { BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, Center };
  enum class ForcedPivot { NotForced = -2, Left, Center, Right };
  enum class OffsetType { ParentSizeX, ScreenWidth, ScreenHeight, Pixels };

  Dock Docking = Dock::Horizontal;
  Handle<SceneObject> ParentSpriteUI;
  DockSide ParentSide = DockSide::BottomLeft, Side = DockSide::BottomLeft;  // the two that touch
  ForcedPivot ForcePivot = ForcedPivot::NotForced;                          // of an object without a widget
  float OffsetFromParent = 0;
  OffsetType OffsetTypeIs = OffsetType::ScreenWidth;
  bool Located = false;

  // One that is located already waits a frame longer, unless it is forced.
  RoutineHandle Locate(bool forceLocate);

  static int GetSideSign(DockSide side);
  static int GetPivotSign(Pivot pivot) { return int(pivot) % 3 - 1; }

  void OnStarted() override { Locate(false); }

 private:
  Routine LocateLater(bool forceLocate);
  void Place();
};
