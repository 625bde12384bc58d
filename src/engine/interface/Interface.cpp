/*
 * Keeps the two roots and the safe area, converts between pixels and units, and is the way into
 * the layout. The roots and the safe area are made when they are first asked for. A full layout
 * fits the roots to the screen, then the safe area, and then hands over to InterfaceTree, which
 * places the widgets and finds their order; the search for a touched widget reads that order
 * backwards.
 */
#include "engine/interface/Interface.h"

#include <algorithm>
#include <utility>

#include "engine/drawing/Graphics.h"
#include "engine/interface/InterfaceTree.h"
#include "engine/interface/Widget.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"

namespace {

Handle<SceneObject> root, lastingRoot, safeArea;
Interface::Insets insets, heldInsets;
Vector2 heldScreen{0};  // pixels: a larger screen of the same shape has as many units

void FitRootsToScreen() {
  Interface::Root().Find<Widget>()->SetSize(Interface::Size());
  if (lastingRoot) lastingRoot->Find<Widget>()->SetSize(Interface::Size());
}

// The device gives its cut-outs in pixels while banners are given in units, so the former are
// converted before the two are added.
Interface::Insets AllInsets() {
  const Device::Edges& cutouts = Device::Get().cutouts;
  const float unit = Interface::UnitsPerPixel();
  return {.left = insets.left + float(cutouts.left) * unit,
          .right = insets.right + float(cutouts.right) * unit,
          .bottom = insets.bottom + float(cutouts.bottom) * unit,
          .top = insets.top + float(cutouts.top) * unit};
}

// Remembers the insets and screen it was fitted to, which FollowScreen compares with the present
// ones. The sides are tied to the lasting root: 0 is its left or lower edge and 1 its right or
// upper one, hence the negative distances there. With 40 at the top, the area ends 40 units below
// the upper edge.
void HoldSafeArea() {
  heldInsets = AllInsets();
  heldScreen = Graphics::Size();
  safeArea->Find<Widget>()->SetAnchors({{lastingRoot, 0, heldInsets.left},
                                        {lastingRoot, 1, -heldInsets.right},
                                        {lastingRoot, 0, heldInsets.bottom},
                                        {lastingRoot, 1, -heldInsets.top}});
  Interface::Layout(*safeArea);
}

// A phone that is turned has its camera at another edge, and one that unfolds has a larger screen.
void FollowScreen() {
  if (!safeArea || (heldInsets == AllInsets() && heldScreen == Graphics::Size())) return;
  HoldSafeArea();
  Interface::SafeAreaChanged.Raise();
}

void Include(const SceneObject& object, const Matrix4& toSpace, Vector2& min, Vector2& max) {
  if (Widget* widget = object.Find<Widget>()) {
    const Rectangle area = widget->Area();
    const Matrix4 place = toSpace * object.LocalToWorld();
    // Bit 0 of the number chooses right, bit 1 upper, so 3 is the upper right corner. All four are
    // needed, because a turned widget can have any of them outermost.
    for (int corner = 0; corner < 4; corner++) {
      const Vector2 point =
          place * Vector4(area.x + (corner & 1 ? area.width : 0), area.y + (corner & 2 ? area.height : 0), 0, 1);
      min = glm::min(min, point);
      max = glm::max(max, point);
    }
  }
  for (const SceneObject* child : object.Children()) {
    if (child->IsSwitchedOn()) Include(*child, toSpace, min, max);
  }
}

}  // namespace

SceneObject& Interface::Root() {
  if (!root) {
    root = SceneObject::Create("UI");
    root->Add<Widget>(Size());
  }
  return *root;
}

SceneObject& Interface::LastingRoot() {
  if (!lastingRoot) {
    lastingRoot = SceneObject::Create("Lasting UI");
    lastingRoot->SurviveSceneChanges();
    lastingRoot->Add<Widget>(Size());
  }
  return *lastingRoot;
}

SceneObject& Interface::SafeArea() {
  if (!safeArea) {
    safeArea = SceneObject::Create("Safe area", &LastingRoot());
    safeArea->Add<Widget>();
    HoldSafeArea();
  }
  return *safeArea;
}

Interface::Insets Interface::SafeInsets() {
  return insets;
}

void Interface::SetSafeInsets(Insets changed) {
  // Stores the new insets and compares the old ones in one step; the same insets again raise no
  // event.
  if (std::exchange(insets, changed) == changed) return;
  // Comes before the event, so that listeners find the safe area already in its new place.
  if (safeArea) HoldSafeArea();
  SafeAreaChanged.Raise();
}

float Interface::UnitsPerPixel() {
  return kDesignHeight / float(Graphics::Height());
}
Vector2 Interface::Size() {
  return Graphics::Size() * UnitsPerPixel();
}
// Pixels count from the lower left corner, units from the middle. On a screen of 2560 x 1440 a
// pixel is 0.5 units, so pixel (0, 0) becomes (-640, -360).
Vector2 Interface::FromPixels(Vector2 pixel) {
  return pixel * UnitsPerPixel() - Size() / 2.0f;
}
Vector2 Interface::ToPixels(Vector2 point) {
  return (point + Size() / 2.0f) / UnitsPerPixel();
}

PixelArea PixelsAround(const Rectangle& area, const Matrix4& place) {
  // The limits start inside out, so that the first corner replaces both.
  Vector2 min(1e9f), max(-1e9f);
  for (int corner = 0; corner < 4; corner++) {
    Vector2 local(area.x + (corner & 1 ? area.width : 0), area.y + (corner & 2 ? area.height : 0));
    Vector2 pixel = Interface::ToPixels(place * Vector4(local, 0, 1));
    min = glm::min(min, pixel);
    max = glm::max(max, pixel);
  }
  return {std::round(min.x), std::round(min.y), std::round(max.x), std::round(max.y)};
}

void Interface::Layout() {
  FitRootsToScreen();
  // Must come before the tree is laid out: whatever listeners to SafeAreaChanged alter is then
  // placed in this same layout.
  FollowScreen();
  InterfaceTree::Layout(Root(), lastingRoot.Get());
}
void Interface::Layout(SceneObject& subtree) {
  FitRootsToScreen();
  InterfaceTree::Place(subtree);
}

Rectangle Interface::Bounds(const SceneObject& relativeTo, const SceneObject& content) {
  Vector2 min(1e9f), max(-1e9f);
  Include(content, glm::inverse(relativeTo.LocalToWorld()), min, max);
  // The limits are still inside out when no widget was found.
  if (min.x > max.x) min = max = relativeTo.ToLocal(content.Position());
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

Widget* Interface::At(Vector2 pixel) {
  // Without this a touch could be tested against places and an order that no longer hold.
  if (InterfaceTree::HasChanged()) Layout();
  const auto& order = InterfaceTree::InOrder();
  auto isHit = [pixel](const InterfaceTree::Node* node) {
    if (!node->object || !node->widget || !node->widget->IsActive() || !node->widget->TakesTouches() ||
        !node->clip.Has(pixel))
      return false;
    Vector2 point = node->object->ToLocal(Vector3(FromPixels(pixel), 0));
    Rectangle area = node->widget->Area();
    // The right and upper edges do not count, so a point on the border between two neighbours
    // belongs to just one of them.
    return point.x >= area.x && point.y >= area.y && point.x < area.x + area.width && point.y < area.y + area.height;
  };
  // What is drawn last lies uppermost, so the search starts at the end of the order.
  auto hit = std::find_if(order.rbegin(), order.rend(), isHit);
  return hit == order.rend() ? nullptr : (*hit)->widget;
}
