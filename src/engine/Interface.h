// The interface: widgets on scene objects below one root named "UI".
//
//   SceneObject& root = Interface::Root();
//   SceneObject& title = SceneObject::Create("Title", &root);
//   title.Add<Label>("Tarnwick").SetTextHeight(48);
//   title.SetLocalPosition({0, 200, 0});
//
// It is kDesignHeight units high on every screen, and as wide as the screen's shape gives. The root lies in the middle;
// x grows to the right, y up, and a smaller z is nearer to the player.
//
// Order of drawing: panel depth, then far windows before near ones (the z of the panel that they stand in), then widget
// depth, then the order in the tree. Touches go the other way. Meshes and bodies below the root are drawn at their
// place in that order, with the depth of the widget on or above them; whatever comes later covers them.
//
// Buttons, scroll views and text inputs are built from these parts, elsewhere.
#pragma once

#include "engine/Maths.h"

class SceneObject;
class Widget;

namespace Interface {

constexpr float kDesignHeight = 720;

// The active root object; made when there is none. It goes with its scene.
SceneObject& Root();

float UnitsPerPixel();
Vector2 Size();                      // of the screen, in units
Vector2 FromPixels(Vector2 pixels);  // from the lower left corner of the screen to units below the root

// Puts every anchored widget in its place and sets the order of drawing. The engine calls it each frame before drawing.
void Layout();
// The same for one subtree at once, when code must know its sizes now.
void Layout(SceneObject& subtree);

// The uppermost widget that takes touches at a pixel, clipped by its panels; none when there is none.
Widget* At(Vector2 pixel);

}  // namespace Interface
