// A picture that can be drawn. Row 0 is at the bottom, texels are shown as sharp squares.
//
//   std::shared_ptr<Texture> grass = Texture::FromAsset("textures/grass.png");
//   auto dot = std::make_shared<Texture>(1, 1, std::vector<Color>{{255, 0, 0, 255}});
//
// The pixels stay readable. A texture may be made on any thread; after that it belongs to the main thread.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "engine/Maths.h"
#include "engine/drawing/GpuObject.h"

class Texture {
 public:
  enum class Edge { Clamp, Repeat };

  Texture(int width, int height, std::vector<Color> pixels, Edge edge = Edge::Clamp);

  static constexpr uint32_t kLongestSide = 4096;

  // From the bytes of a picture file (PNG or JPEG). Throws IoError when they are none, or when the picture is larger
  // than that: each pixel takes 4 bytes, however small the file is.
  static std::shared_ptr<Texture> FromPicture(std::span<const std::byte> file,
                                              uint64_t mostPixels = kLongestSide * kLongestSide,
                                              Edge edge = Edge::Clamp);
  // What ships with the game. Throws IoError when there is none of that name.
  static std::shared_ptr<Texture> FromAsset(std::string_view name, Edge edge = Edge::Clamp);

  int Width() const { return _width; }
  int Height() const { return _height; }
  const std::vector<Color>& Pixels() const { return _pixels; }
  Color Pixel(int x, int y) const { return _pixels[size_t(y) * size_t(_width) + size_t(x)]; }

  // How often it may be halved for what is far away, which keeps distant surfaces calm. An atlas whose tiles lie on
  // multiples of 2^n texels allows n; 0 is none.
  void SetHalvings(int count);

  std::vector<std::byte> ToPng() const;

  // Draws the next triangles with it.
  void Bind(int unit = 0) const;

 private:
  void Send() const;

  int _width, _height;
  std::vector<Color> _pixels;
  Edge _edge;
  int _halvings = 0;
  mutable GpuObject _texture{GpuObject::Kind::Texture};
  mutable bool _isChanged = true;
};
