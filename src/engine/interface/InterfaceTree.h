// Finds the widgets, panels and 3D figures below the interface's root, puts them in place and knows in which order they
// are drawn. Part of Interface.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/Handle.h"
#include "engine/interface/PixelArea.h"

class Panel;
class Renderer;
class SceneObject;
class Widget;

class InterfaceTree {
 public:
  // An active object below the root, with what it has of each kind.
  struct Node {
    Handle<SceneObject> object;
    Panel* panel = nullptr;
    Widget* widget = nullptr;
    Renderer* figure = nullptr;
    size_t parent = 0;  // its number; that of a root is its own

    // Its place in the order of drawing.
    int panelDepth = 0;
    float windowDistance = 0;
    int innerDepth = 0, widgetDepth = 0;
    bool isInPanel = false;

    const Widget* owner = nullptr;  // the widget on it or above it
    float alpha = 1;
    PixelArea clip;
  };

  static void Layout(SceneObject& root, SceneObject* lastingRoot);
  // Follows the anchors and stacks of one subtree, inactive objects too.
  static void Place(SceneObject& subtree);

  // From the first drawn to the last. Objects may have been destroyed since the layout.
  static const std::vector<const Node*>& InOrder();

  // An object that is already known may have gained or lost a component.
  static void ComponentsChanged();
  // The last layout no longer tells what is where.
  static void Changed();
  static bool HasChanged();
  // A figure is a renderer that bears the number of the last layout.
  static uint32_t LayoutNumber();

 private:
  static void Visit(SceneObject& object, size_t parent);
  static void PlaceBelow(SceneObject& object);
  static void Forget(SceneObject& object);
  static void PlaceWithParents(const SceneObject& object);
  static void Place(Widget& widget);
  static void FollowAnchors(Widget& widget);
};
