/*
 * Turns colours into bytes, row by row, and has SDL write them as a PNG.
 */
#include "Picture.h"

#include <SDL_image.h>

#include <memory>

#include "engine/Errors.h"

void Picture::Set(int x, int y, Vector3 colour) {
  // The half makes the cast round to the nearest: 0.5 becomes 128.
  const Vector3 cut = glm::clamp(colour, 0.0f, 1.0f) * 255.0f + 0.5f;
  _pixels[x + static_cast<size_t>(_width) * y] = {static_cast<uint8_t>(cut.x), static_cast<uint8_t>(cut.y),
                                                  static_cast<uint8_t>(cut.z)};
}

void Picture::Save(const std::filesystem::path& file) const {
  // The surface borrows the pixels without copying them, so they must outlive it.
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color*>(_pixels.data()), _width, _height, 32, _width * 4,
                                         SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  if (!surface || IMG_SavePNG(surface.get(), file.c_str()) != 0) throw IoError(SDL_GetError());
}
