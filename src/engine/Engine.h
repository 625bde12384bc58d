// The engine as a whole: it starts its parts, runs frames and ends.
//
//   Engine::Start({});
//   Scenes::Register("Menu", BuildMenu);
//   Scenes::Load("Menu");
//   Engine::Run();    // until Quit is called or the player closes the window
//   Engine::Stop();
//
// One frame, in this order:
//   scene loads that are due
//   input, and what else arrived for the main thread
//   OnStarted of new components
//   OnEarly: the game's main-thread tasks, then its clock
//   OnInput: touches go to the interface, then to gestures
//   OnStarted of new components
//   OnFixedStep, once, also while the game's clock is paused
//   OnFrame
//   routines that are due, then tweens
//   OnLateFrame: clips, then what follows a moving thing
//   layout of the interface, sound, drawing
//   routines that wait for the end of the frame
//   the memory of what was destroyed
#pragma once

#include <cstdint>
#include <functional>

#include "engine/drawing/Graphics.h"

namespace Engine {

struct Options {
  Graphics::Output output = Graphics::Output::Window;
  // Each frame lasts exactly 1/60 s for the game, routines, tweens and sound, and takes as little real time as it
  // needs. Nothing is drawn but the pictures that somebody asks for, and chance is the same at each run.
  bool isSimulated = false;
};

void Start(const Options& options);
bool IsSimulated();

// Frames, at most 60 a second, until the frame in which Quit is called has ended.
void Run();
void RunFrame();
void Quit();
bool IsQuitting();

// Tells the components that the program ends, stops the game's threads, destroys all scenes and closes the window.
void Stop();

}  // namespace Engine
