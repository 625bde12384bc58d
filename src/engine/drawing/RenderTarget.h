// A picture to draw on in place of the screen: while it lives, all drawing goes there.
#pragma once

#include <cstdint>
#include <memory>

class Texture;

class RenderTarget {
 public:
  // Throws NotSupportedError when the graphics processor cannot draw so large a picture.
  RenderTarget(int width, int height);
  ~RenderTarget();
  RenderTarget(const RenderTarget&) = delete;
  RenderTarget& operator=(const RenderTarget&) = delete;

  std::shared_ptr<Texture> Read() const;

 private:
  void Free();

  int _width, _height, _before = 0;
  uint32_t _frame = 0, _parts[2] = {};
};
