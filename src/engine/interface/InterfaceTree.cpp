/*
 * Flattens the active objects below the roots into a list of nodes, places widgets by their
 * anchors, and finds the order of drawing. A layout visits the tree, places the widgets, derives
 * depth, alpha and clip from parent to child, and then sorts; each step needs the results of those
 * before it. The nodes stay between layouts, so an unchanged tree needs no new search for
 * components. Placing one subtree shares the code for widgets but leaves nodes and order alone.
 */
#include "engine/interface/InterfaceTree.h"

#include <algorithm>
#include <optional>
#include <tuple>
#include <utility>

#include "engine/drawing/Graphics.h"
#include "engine/drawing/Renderer.h"
#include "engine/interface/Panel.h"
#include "engine/interface/Widget.h"
#include "engine/scene/SceneObject.h"

namespace {

using Node = InterfaceTree::Node;

// The active objects in tree order. They stay from layout to layout: only where the tree has changed are components
// looked for again.
std::vector<Node> nodes;
// How many nodes the present layout has visited. Until the visit is over, `nodes` keeps its older
// entries beyond this, to be compared and used again.
size_t nodeCount = 0;
std::vector<const Node*> order;
// The first tells a layout to rebuild the order, the second to look for components again, and the
// third tells others that the last layout is out of date.
bool isTreeChanged = true, haveComponentsChanged = false, hasChanged = true;
uint32_t layoutNumber = 0, placingNumber = 0;  // placings are those of subtrees too

// Tree order decides between equals.
bool IsDrawnBefore(const Node* a, const Node* b) {
  // Distances are negated because a larger z is farther away and drawn first. The nodes lie in one
  // vector in tree order, so comparing their addresses last settles equals by that order.
  return std::tuple(a->panelDepth, -a->windowDistance, a->innerDepth, a->widgetDepth, a) <
         std::tuple(b->panelDepth, -b->windowDistance, b->innerDepth, b->widgetDepth, b);
}

// Fills in what a node has of its own and what of its parent.
void Derive(Node& node, const Node& parent) {
  // The parent must have been derived already. Going through `nodes` from the front ensures it,
  // since a parent is numbered before its children.
  node.panelDepth = parent.panelDepth;
  node.windowDistance = parent.windowDistance;
  node.innerDepth = parent.innerDepth;
  node.isInPanel = parent.isInPanel;
  node.widgetDepth = parent.widgetDepth;
  node.owner = parent.owner;
  node.alpha = parent.alpha;
  node.clip = parent.clip;
  if (node.widget) {
    node.widgetDepth = node.widget->Depth();
    node.owner = node.widget;
    node.alpha *= node.widget->Alpha();
  }
  // The outermost active panel adds to the panel depth, those inside it to the inner depth: a
  // panel of depth 2 within one of depth 10 gives 10 and 2.
  if (node.panel && node.panel->IsActive()) {
    (node.isInPanel ? node.innerDepth : node.panelDepth) += node.panel->Depth();
    node.isInPanel = true;
    node.windowDistance = node.object->Position().z;
    if (node.panel->Clips() && node.widget) {
      node.clip = parent.clip.Common(PixelsAround(node.widget->Area(), node.object->LocalToWorld()));
    }
  }
}

bool IsHeld(const AnchorSide& side) {
  return bool(side.target);
}

// Where the side of another object lies for the children of `parent`.
float Find(const AnchorSide& side, const SceneObject* parent, int axis) {
  const SceneObject& target = *side.target;
  Widget* widget = target.Find<Widget>();
  Rectangle area = widget ? widget->Area() : Rectangle{};
  // Along the asked axis the point lies at the relative position, along the other in the middle of
  // the target.
  Vector3 point(area.x + area.width * (axis == 0 ? side.relative : 0.5f),
                area.y + area.height * (axis == 1 ? side.relative : 0.5f), 0);
  Vector3 place = target.ToWorld(point);
  return (parent ? parent->ToLocal(place) : place)[axis] + side.absolute;
}

// Where a widget lies along one axis: its object's place and its length.
struct Span {
  float place, length;
};

// With both sides held at 10 and 110 and a pivot of 0.5, the length becomes 100 and the place 60.
// With just the far side at 110 a length of 40 stays, and the place is 90. With neither, nothing
// changes. Sides that cross give length 0.
Span Hold(Span span, float pivot, std::optional<float> from, std::optional<float> to) {
  if (from && to) span.length = std::max(0.0f, *to - *from);
  if (from) return {*from + span.length * pivot, span.length};
  if (to) return {*to - span.length * (1 - pivot), span.length};
  return span;
}

}  // namespace

void InterfaceTree::Layout(SceneObject& root, SceneObject* lastingRoot) {
  layoutNumber++;
  placingNumber++;
  nodeCount = 0;
  isTreeChanged = haveComponentsChanged;
  Visit(root, 0);
  // The number passed is the one this root is about to get, so it becomes its own parent, which
  // marks it as a root when nodes are derived.
  if (lastingRoot) Visit(*lastingRoot, nodeCount);
  haveComponentsChanged = false;
  // Visiting does not notice nodes that have dropped off the end of the list.
  if (nodeCount != nodes.size()) isTreeChanged = true;
  nodes.resize(nodeCount);

  // Must be finished before nodes are derived, because clips are taken from the places and sizes
  // of widgets.
  for (const Node& node : nodes) {
    if (node.widget) Place(*node.widget);
  }
  Node screen{.clip = {0, 0, float(Graphics::Width()), float(Graphics::Height())}};
  for (size_t i = 0; i < nodes.size(); i++) Derive(nodes[i], nodes[i].parent == i ? screen : nodes[nodes[i].parent]);

  // The order points into `nodes`. When that vector grows, its nodes may move, but a new node also
  // marks the tree as changed, so the pointers are renewed here.
  if (isTreeChanged) {
    order.clear();
    for (const Node& node : nodes) order.push_back(&node);
  }
  if (!std::is_sorted(order.begin(), order.end(), IsDrawnBefore)) std::sort(order.begin(), order.end(), IsDrawnBefore);
  // Comes last, so that changes reported while placing do not ask for another layout.
  hasChanged = false;
}

void InterfaceTree::Visit(SceneObject& object, size_t parent) {
  size_t number = nodeCount++;
  if (number == nodes.size()) nodes.emplace_back();
  Node& node = nodes[number];
  if (haveComponentsChanged || node.object.Get() != &object) {
    node = {&object, object.Find<Panel>(), object.Find<Widget>(), object.Find<Renderer>()};
    isTreeChanged = true;
  }
  node.parent = parent;
  if (node.figure) node.figure->_inLayout = layoutNumber;
  // From here on `node` must not be used: visiting a child may grow `nodes` and move its contents.
  // Children are therefore given the parent's number.
  for (SceneObject* child : object.Children()) {
    if (child->IsActive()) Visit(*child, number);
  }
}

void InterfaceTree::Place(SceneObject& subtree) {
  // A new number makes all earlier placings count as old, so that widgets are placed again even
  // within the same frame.
  placingNumber++;
  Forget(subtree);
  PlaceWithParents(subtree);
  PlaceBelow(subtree);
}

// What is switched off does not notice which of its children come and go.
void InterfaceTree::Forget(SceneObject& object) {
  if (Widget* widget = object.IsActive() ? nullptr : object.Find<Widget>()) widget->NeedsArranging();
  for (SceneObject* child : object.Children()) {
    if (child->IsSwitchedOn()) Forget(*child);
  }
}

// Goes up first, since a place depends on those above. It stops at a widget that was already
// placed in this round.
void InterfaceTree::PlaceWithParents(const SceneObject& object) {
  Widget* widget = object.Find<Widget>();
  if (widget && widget->_placing == placingNumber) return;
  if (object.Parent()) PlaceWithParents(*object.Parent());
  if (widget) Place(*widget);
}

void InterfaceTree::PlaceBelow(SceneObject& object) {
  if (Widget* widget = object.Find<Widget>()) Place(*widget);
  for (SceneObject* child : object.Children()) PlaceBelow(*child);
}

void InterfaceTree::Place(Widget& widget) {
  if (widget._placing == placingNumber) return;
  // Set before the anchors are followed, so that two widgets anchored to each other end the
  // recursion instead of calling forever.
  widget._placing = placingNumber;
  if (widget._hasAnchors) FollowAnchors(widget);
  // Anchors come first because they may change the size in which the children are arranged. The
  // flag is set before the call, so a request made while arranging stays for the next placing.
  if (!std::exchange(widget._areChildrenArranged, true)) widget.ArrangeChildren();
}

void InterfaceTree::FollowAnchors(Widget& widget) {
  const Anchors& anchors = widget._anchors;
  const AnchorSide* sides[] = {&anchors.left, &anchors.right, &anchors.bottom, &anchors.top};
  for (const AnchorSide* side : sides) {
    if (IsHeld(*side)) PlaceWithParents(*side->target);  // first things first
  }

  SceneObject& object = widget.Object();
  Vector3 place = object.LocalPosition(), scale = object.LocalScale();
  Vector2 size = widget.Size();
  for (int axis = 0; axis < 2; axis++) {
    std::optional<float> from, to;
    if (IsHeld(*sides[axis * 2])) from = Find(*sides[axis * 2], object.Parent(), axis);
    if (IsHeld(*sides[axis * 2 + 1])) to = Find(*sides[axis * 2 + 1], object.Parent(), axis);
    // Anchors are compared in the parent's space, so the size is scaled on the way in and divided
    // by the scale on the way out: a span of 100 at scale 2 is a size of 50. A scale of 0 keeps
    // the old size.
    Span span = Hold({place[axis], size[axis] * scale[axis]}, widget._pivot[axis], from, to);
    place[axis] = span.place;
    if (from && to && scale[axis] != 0) size[axis] = span.length / scale[axis];
  }
  constexpr float kRounding = 0.001f;  // a target that only moves must not make stacks arrange anew
  if (glm::distance(size, widget.Size()) > kRounding) widget.SetSize(size);
  if (place != object.LocalPosition()) object.SetLocalPosition(place);
}

const std::vector<const Node*>& InterfaceTree::InOrder() {
  return order;
}
void InterfaceTree::ComponentsChanged() {
  haveComponentsChanged = hasChanged = true;
}
void InterfaceTree::Changed() {
  hasChanged = true;
}
bool InterfaceTree::HasChanged() {
  return hasChanged;
}
uint32_t InterfaceTree::LayoutNumber() {
  return layoutNumber;
}
