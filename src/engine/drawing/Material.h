// How a surface looks. Many renderers share one; change a shared one and all of them change.
//
//   auto stone = std::make_shared<Material>(Material{.shader = Shader::Opaque, .texture = blocks});
//   renderer.OwnMaterial().color.a = 128;    // this renderer only
#pragma once

#include <memory>
#include <string>

#include "engine/Maths.h"

class Texture;

enum class Shader : uint8_t {
  Opaque,    // texture x vertex colour
  Cutout,    // the same; clear texels are holes
  Additive,  // water and lava: adds light, from both sides, covers nothing; fog fades it to black
  Body,      // creatures and items: cut-out, one colour for the whole body
  Sky,       // see-through, without fog
  Text,      // signs and names in the world
};

struct Material {
  Shader shader = Shader::Opaque;
  std::shared_ptr<Texture> texture;  // none is plain white
  Color color;
  Vector2 offset{0}, scale{1};  // which part of the texture is shown
  std::string name;
};
