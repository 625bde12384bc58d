// Drawing as a whole: the window, fog, and what one frame shows.
//
//   Graphics::Start(Graphics::Output::Window);
//   Graphics::DrawFrame();                        // once a frame
//   Graphics::SavePicture("shot.png");            // what the player would see now
//   Graphics::Stop();
//
// A frame shows the cameras of the scene in their order and the interface over them. Everything drawable (meshes,
// textures, fonts, renderers) can be made and used before Start and without it: it is data, and reaches the graphics
// processor when it is first drawn, again after the context was lost. Main thread only, but for the making of textures
// and meshes.
#pragma once

#include <filesystem>

#include "engine/Maths.h"

namespace Graphics {

enum class Output {
  Window,   // on the screen
  Memory,   // without a display: for pictures
  Nothing,  // no drawing at all; frames and pictures do nothing
};

// Opens the window with the size that Device tells. It keeps its size while the program runs. Throws
// NotSupportedError when this machine cannot draw that way.
void Start(Output output);
void Stop();
bool IsDrawing();

int Width();  // pixels
int Height();

void DrawFrame();

// Draws the scene as it stands now and writes it as PNG, also when no frame was drawn before. Throws IoError.
void SavePicture(const std::filesystem::path& path);

// Linear fog for everything in the world: none nearer than start, only its colour from end on.
struct Fog {
  float start = 60, end = 80;
  Color color{170, 200, 230, 255};
};
const Fog& CurrentFog();
void SetFog(const Fog& fog);

// What the last frame cost.
struct Figures {
  int drawCalls = 0, triangles = 0, renderersInView = 0;
};
const Figures& LastFrame();

}  // namespace Graphics
