// The interface: widgets on scene objects below one root named "UI".
//
//   SceneObject& title = SceneObject::Create("Title", &Interface::Root());
//   title.SetLocalPosition({0, 200, 0});
//   title.Add<Label>("Tarnwick", 48);
//
// It is kDesignHeight units high on every screen, and as wide as the screen's shape makes it. The root stands in the
// middle of the screen; x grows to the right, y up, and a smaller z is nearer to the player.
//
// Order of drawing: panel depth, then far windows before near ones (by the z of their panel), then the depth of panels
// inside them, then widget depth, then the order in the tree. Touches go the other way. Meshes and bodies below the
// root are drawn at their place in that order, with the depth of the widget on or above them, and whatever comes later
// covers them.
//
// Buttons, scroll views and text inputs are made of these parts, in src/ui.
#pragma once

#include "engine/Event.h"
#include "engine/Maths.h"

class SceneObject;
class Widget;

namespace Interface {

constexpr float kDesignHeight = 720;

// Made when there is none. It goes with its scene.
SceneObject& Root();
// A second root, for what outlives its scene.
SceneObject& LastingRoot();

// What banners and the screen's own cut-outs leave of it: a target for anchors, which windows follow.
SceneObject& SafeArea();
struct Insets {
  float left = 0, right = 0, bottom = 0, top = 0;  // units from the edges of the screen
  bool operator==(const Insets&) const = default;
};
Insets SafeInsets();                // what banners take, beyond the cut-outs
void SetSafeInsets(Insets insets);  // they outlive a scene: who sets them takes them back
inline Event<> SafeAreaChanged;     // also by another size of the screen

Vector2 Size();  // of the screen, in units
float UnitsPerPixel();
// Between pixels, counted from the lower left corner of the screen, and units below the root.
Vector2 FromPixels(Vector2 pixel);
Vector2 ToPixels(Vector2 point);

// Margins that grow with the width of the screen, in units.
inline float SmallMargin() {
  return 0.00625f * Size().x;
}
inline float BigMargin() {
  return 2 * SmallMargin();
}

// Puts every anchored widget in its place and finds the order of drawing. The engine calls it once a frame, before
// drawing.
void Layout();
// The same for the widgets of one subtree, at once, when code must know their sizes now.
void Layout(SceneObject& subtree);

// The rectangle around the widgets on and below `content` that are switched on, in the space of another object. Without
// any it is the point at which `content` stands.
Rectangle Bounds(const SceneObject& relativeTo, const SceneObject& content);

// The uppermost widget that takes touches at a pixel, none when there is none.
Widget* At(Vector2 pixel);

}  // namespace Interface
