// Drawing as a whole: the window, fog, and what one frame shows.
//
//   Graphics::Start(Graphics::Output::Window);
//   Graphics::DrawFrame();                  // once a frame, or SkipFrame
//   Graphics::SavePicture("shot.png");      // what the player would see now
//   Graphics::Stop();
//
// A frame shows the cameras of the scene one after another and the interface over them. Everything drawable (meshes,
// textures, fonts, renderers) can be made and used before Start and without it: it is data, and reaches the graphics
// processor when it is first drawn, and again after the context was lost. Main thread only, but for what Texture.h and
// Mesh.h allow.
#pragma once

#include <filesystem>
#include <memory>

#include "engine/Maths.h"

class Texture;

namespace Graphics {

enum class Output {
  Window,   // on the screen
  Memory,   // without a display: for pictures
  Nothing,  // no drawing at all: frames are skipped, and there are no pictures
};

// Opens the window with the size that Device tells, and tells Device if the screen gave it another. Throws
// NotSupportedError when this machine cannot draw that way.
void Start(Output output);
void Stop();
bool IsDrawing();

int Width();  // pixels
int Height();
inline Vector2 Size() {
  return {Width(), Height()};
}

void DrawFrame();
// A frame whose picture nobody wants: renderers still learn whether they are in view.
void SkipFrame();

// The scene as it stands now, also when no frame was drawn before. None when nothing is drawn.
std::shared_ptr<Texture> Picture();
// The same as a PNG file. Throws IoError.
void SavePicture(const std::filesystem::path& path);

// Everything in the world fades into the sky behind it: from `start` on more and more, wholly from `end` on. The sky
// has one colour, or from the horizon up a second one, and may glow round the sun.
struct Fog {
  float start = 60, end = 80;
  float haze = 0;  // how much has faded already at `start`: none close by, then slowly more
  Color color{170, 200, 230, 255};
  Color overhead{0, 0, 0, 0};  // the second colour; its alpha is how much of it is seen
  Color glow{0, 0, 0, 0};      // the same for the one round the sun
  Vector3 sun{0, 1, 0};        // the way to it, with length 1
  Color light;                 // what the light of this sky makes of white things in the world
  float brightest = 1;         // that it makes anything; what is brighter stands near a lamp
  Color lamplight;             // and gets this colour instead
};
const Fog& CurrentFog();
void SetFog(const Fog& fog);

// What the last frame took.
struct Figures {
  int drawCalls = 0, triangles = 0, renderersInView = 0;
};
const Figures& LastFrame();

}  // namespace Graphics
