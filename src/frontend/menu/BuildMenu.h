// The scene "Menu": the MainMenu, and the flows that its buttons lead to.
#pragma once

void BuildMenu();
