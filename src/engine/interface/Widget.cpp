#include "engine/interface/Widget.h"

#include "engine/interface/InterfaceTree.h"
#include "engine/interface/Panel.h"

Rectangle Widget::Area() {
  Vector2 size = Size();
  return {-size.x * _pivot.x, -size.y * _pivot.y, size.x, size.y};
}

void Widget::OnCreated() {
  InterfaceTree::ComponentsChanged();
}
void Panel::OnCreated() {
  InterfaceTree::ComponentsChanged();
}
