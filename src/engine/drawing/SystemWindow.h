// The program's one window and its OpenGL ES 3.0 context, through SDL. Part of Graphics.
#pragma once

#include "engine/drawing/Graphics.h"

namespace SystemWindow {

// Throws NotSupportedError when there is no such display or driver. Device then tells the size that the screen gave.
void Open(Graphics::Output output);
void Close();
bool IsOpen();
// Not while it is minimised, as it is on a phone whose player does something else: some phones end a program that still
// draws then.
bool IsInView();

// Shows what was drawn, at the screen's pace.
void Show();

// Makes a new context when the old one was lost, as happens to phones in the background.
void RenewLostContext();
// Loses the context on purpose, for tests.
void LoseContext();

}  // namespace SystemWindow
