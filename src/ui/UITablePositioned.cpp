#include "ui/UITablePositioned.h"

#include <algorithm>
#include <utility>

#include "engine/interface/Interface.h"
#include "engine/interface/Panel.h"
#include "engine/scene/SceneObject.h"
#include "ui/UIScrollViewAdv.h"

namespace {

struct Extent {
  Vector2 min{0}, max{0};

  Vector2 Size() const { return max - min; }
  void Include(const Extent& other) {
    min = glm::min(min, other.min);
    max = glm::max(max, other.max);
  }
};

Extent ExtentOf(const Rectangle& area) {
  return {{area.x, area.y}, {area.x + area.width, area.y + area.height}};
}

}  // namespace

void UITablePositioned::OnStarted() {
  _isStarted = true;
  Reposition();
}

void UITablePositioned::OnLateFrame() {
  if (std::exchange(repositionNow, false)) Reposition();
}

void UITablePositioned::Reposition() {
  if (!_isStarted) {
    repositionNow = true;
    return;
  }
  Interface::Layout(Object());
  if (const std::vector<SceneObject*> children = Children(); !children.empty()) {
    RepositionVariableSize(children);
    RepositionPivot(children);
  }
  if (keepWithinPanel) KeepWithinPanel();
  if (onReposition) onReposition();
}

std::vector<SceneObject*> UITablePositioned::Children() const {
  std::vector<SceneObject*> children = Object().Children();
  if (hideInactive) std::erase_if(children, [](const SceneObject* child) { return !child->IsSwitchedOn(); });
  if (sorted) std::stable_sort(children.begin(), children.end(), SortByName);
  return children;
}

bool UITablePositioned::SortByName(const SceneObject* a, const SceneObject* b) {
  return a->Name() < b->Name();
}

void UITablePositioned::RepositionVariableSize(const std::vector<SceneObject*>& children) const {
  const size_t perRow = columns > 0 ? size_t(columns) : children.size();
  std::vector<Extent> cells, ofColumn(perRow), ofRow(children.size() / perRow + 1);  // each holds its origin
  for (size_t i = 0; i < children.size(); i++) {
    const Extent own = ExtentOf(Interface::Bounds(*children[i], *children[i]));
    const Vector2 scale = children[i]->LocalScale();
    cells.push_back({own.min * scale, own.max * scale});
    ofColumn[i % perRow].Include(cells[i]);
    ofRow[i / perRow].Include(cells[i]);
  }

  Vector2 offset(0);
  for (size_t i = 0; i < children.size(); i++) {
    const Extent &cell = cells[i], &column = ofColumn[i % perRow], &row = ofRow[i / perRow];
    const Vector2 half = cell.Size() / 2.0f, centre = cell.min + half;
    const float x = offset.x + half.x - centre.x + padding.x + (cell.min.x - column.min.x);
    const float along = direction == Direction::Down ? -offset.y - half.y : offset.y + half.y;
    const float y = along - centre.y + ((cell.Size().y - row.Size().y) * 0.5f - padding.y);
    children[i]->SetLocalPosition({x, y, children[i]->LocalPosition().z});
    offset.x += column.Size().x + 2 * padding.x;
    if ((i + 1) % perRow == 0) offset = {0, offset.y + row.Size().y + 2 * padding.y};
  }
}

void UITablePositioned::RepositionPivot(const std::vector<SceneObject*>& children) const {
  const Rectangle all = Interface::Bounds(Object(), Object());
  const float x = -(all.width * float(pivotPosition) / 2 + padding.x);
  const bool isAtTop = VectivalPivotPosition == VerticalPivotPosition::Top;
  const float y = isAtTop ? -padding.y : all.height * float(VectivalPivotPosition) / 2 + padding.y;
  for (SceneObject* child : children) child->SetLocalPosition(child->LocalPosition() + Vector3(x, y, 0));
}

void UITablePositioned::KeepWithinPanel() const {
  if (auto* list = Object().FindInParents<UIScrollViewAdv>()) return list->SetPosition(list->Position());
  const Panel* panel = Object().FindInParents<Panel>();
  Widget* opening = panel && panel->Clips() ? panel->Object().Find<Widget>() : nullptr;
  if (!opening) return;
  const Extent room = ExtentOf(opening->Area()), table = ExtentOf(Interface::Bounds(panel->Object(), Object()));
  const Vector2 toMin = room.min - table.min, toMax = room.max - table.max;
  const Vector2 way = glm::clamp(Vector2(0), glm::min(toMin, toMax), glm::max(toMin, toMax));
  Object().SetPosition(Object().Position() + Vector3(way, 0) * panel->Object().Scale());
}
