// Widgets as journeys name them: by a path such as "ChestWnd/Inventory/000", in which names between may be left out,
// or by "caption OK". Only what is shown counts.
#pragma once

#include "driver/Journey.h"

class SceneObject;

// Throws Journey::NotPossibleError when there is none, or more than one. A caption takes the words up to "for".
SceneObject& NextWidget(Journey::Words& words);
std::string PathOf(const SceneObject& object);
// Of a field what was typed; else all that its labels show, with blanks between.
std::string TextOf(const SceneObject& object);
// Scrolls it into view, and answers the pixel at which a finger reaches it.
Vector2 Reach(SceneObject& object);
// Scrolls it into view and rests a finger on it for these frames.
void TouchWidget(SceneObject& widget, int frames);
// "WIDGET for 1 second": scrolls it into view and rests a finger on it.
void HoldWidget(Journey::Words& words);
