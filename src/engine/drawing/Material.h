// How a surface looks. Many renderers share one: who changes it changes all of them.
//
//   auto stone = std::make_shared<Material>(Material{.texture = blocks});
//   renderer.OwnMaterial().color.a = 128;    // this renderer only
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/Maths.h"

class Texture;

// All but Sky and Stars take the fog. The last five are drawn after the others, far ones first, and cover nothing.
enum class Shader : uint8_t {
  Opaque,       // texture x vertex colour
  Cutout,       // the same; clear texels are holes
  Body,         // creatures: as Cutout, and each side has its own shade, so that a box reads as a box
  Transparent,  // see-through by its alpha
  Additive,     // water and lava: adds its light and dims what lies behind it, from both sides
  Sky,          // see-through, from both sides, without fog
  Stars,        // the same, but outshone by the glow round the sun
  Text,         // letters of the game's font, see WorldText.h
};

struct Material {
  Shader shader = Shader::Opaque;
  std::shared_ptr<Texture> texture;  // none is plain white
  Color color;
  Vector2 offset{0}, scale{1};  // which part of the texture is shown
  std::string name;
};
