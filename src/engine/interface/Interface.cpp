#include "engine/interface/Interface.h"

#include <algorithm>

#include "engine/drawing/Graphics.h"
#include "engine/interface/InterfaceTree.h"
#include "engine/interface/Widget.h"
#include "engine/scene/SceneObject.h"

SceneObject& Interface::Root() {
  static Handle<SceneObject> root;
  if (!root) {
    root = SceneObject::Create("UI");
    root->Add<Widget>(Size());
  }
  return *root;
}

float Interface::UnitsPerPixel() {
  return kDesignHeight / float(Graphics::Height());
}
Vector2 Interface::Size() {
  return Vector2(Graphics::Width(), Graphics::Height()) * UnitsPerPixel();
}
Vector2 Interface::FromPixels(Vector2 pixel) {
  return pixel * UnitsPerPixel() - Size() / 2.0f;
}
Vector2 Interface::ToPixels(Vector2 point) {
  return (point + Size() / 2.0f) / UnitsPerPixel();
}

PixelArea PixelsAround(const Rectangle& area, const Matrix4& place) {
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
  Root().Find<Widget>()->SetSize(Size());
  InterfaceTree::Layout(Root());
}
void Interface::Layout(SceneObject& subtree) {
  InterfaceTree::Place(subtree);
}

Widget* Interface::At(Vector2 pixel) {
  Layout();
  const auto& order = InterfaceTree::InOrder();
  auto isHit = [pixel](const InterfaceTree::Node* node) {
    if (!node->widget || !node->widget->IsActive() || !node->widget->TakesTouches() || !node->clip.Has(pixel))
      return false;
    Vector2 point = node->object->ToLocal(Vector3(FromPixels(pixel), 0));
    Rectangle area = node->widget->Area();
    return point.x >= area.x && point.y >= area.y && point.x < area.x + area.width && point.y < area.y + area.height;
  };
  auto hit = std::find_if(order.rbegin(), order.rend(), isHit);
  return hit == order.rend() ? nullptr : (*hit)->widget;
}
