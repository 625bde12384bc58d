// The ways back from wherever the player is, as steps; they fail where there is none.
#pragma once

// One step back: the back key, or the button of a window that does not hear it.
void BackOut();

// With no window over it, and no spinner.
bool IsAtMainMenu();
// One that is loaded, and not being left.
bool IsInAWorld();
