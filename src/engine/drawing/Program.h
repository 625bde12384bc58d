// The shader programs: one for each shader of Material.h and one for the interface.
//
// Colours leave them multiplied by their alpha, so one blending serves all: what adds light has alpha 0.
#pragma once

#include <array>
#include <cstdint>

#include "engine/drawing/Material.h"

// Where the parts of a vertex arrive. Outline and Region belong to the interface.
enum class VertexInput { Position, Uv, Color, Bone, Outline, Region };

class Program {
 public:
  // Compiles all of them for the present context, so that nothing halts when it is first seen. Those of a later context
  // are compiled on their first use.
  static void Prepare();

  // The program for a surface, in use from now on together with its blending and depth writing.
  static const Program& Use(Shader shader);
  static const Program& UseInterface();

  // What stays the same for all triangles of a draw call. -1 when the program has no use for it.
  enum Value {
    kClip,       // mat4: from the camera's place to the screen
    kPlace,      // vec4[3 * bones]: rows of the matrices from the mesh or bone to the camera's place
    kTint,       // vec4
    kPart,       // vec4: offset and scale of the texture coordinates
    kFog,        // vec3: start, 1 / length, root of the haze / start squared
    kFogColor,   // vec3
    kOverhead,   // vec4
    kGlow,       // vec4
    kSun,        // vec3
    kLight,      // vec4: the colour of the sky's light, and the brightest that it makes anything
    kLamplight,  // vec3
    kPicture,    // sampler2D
    kLetters,    // sampler2D
    kValues
  };
  int operator[](Value value) const { return _locations[value]; }

  // Which triangles see both sides, cover nothing and so on.
  static bool IsSeeThrough(Shader shader);

 private:
  void Compile(const char* defines, const char* vertex, const char* fragment);

  uint32_t _name = 0, _context = 0;
  std::array<int, kValues> _locations{};
};
