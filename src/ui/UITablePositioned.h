// Nothing in the game uses this yet.
// Lays out the children of its object in cells of any size, measured by their widgets, and then aligns the whole block
// at its origin. Unlike a Stack it changes no size, and works only when it is told to: in its first frame and with
// Reposition.
#pragma once

#include <functional>
#include <vector>

#include "engine/Maths.h"
#include "engine/scene/Component.h"

class UITablePositioned : public Component {
 public:
  enum class Direction { Down, Up };
  enum class PivotPosition { Left, Center, Right };
  enum class VerticalPivotPosition { Top, Center, Bottom };

  int columns = 0;  // 0 or less is one row
  Direction direction = Direction::Down;
  PivotPosition pivotPosition = PivotPosition::Left;
  VerticalPivotPosition VectivalPivotPosition = VerticalPivotPosition::Top;
  bool sorted = false;  // by name
  bool hideInactive = true;
  bool keepWithinPanel =
      false;                   // afterwards a list around it scrolls back inside its ends, or the table into its panel
  bool repositionNow = false;  // after this frame's updates
  std::function<void()> onReposition;
  Vector2 padding{0};  // around every cell

  // Before its first frame this only marks the layout as due.
  void Reposition();
  std::vector<SceneObject*> Children() const;  // in the order of their cells
  static bool SortByName(const SceneObject* a, const SceneObject* b);

  void OnStarted() override;
  void OnLateFrame() override;

 private:
  void RepositionVariableSize(const std::vector<SceneObject*>& children) const;
  void RepositionPivot(const std::vector<SceneObject*>& children) const;
  void KeepWithinPanel() const;

  bool _isStarted = false;
};
