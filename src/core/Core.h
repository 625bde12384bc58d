// Where the game begins: preferences, log, languages and settings, in the order in which they need each other. Called
// once, before the first scene is loaded and before any thread reads a setting.
#pragma once

void InitCore();
