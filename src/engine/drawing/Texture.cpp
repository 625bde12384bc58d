#include "engine/drawing/Texture.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <optional>
#include <string>

#include <fmt/format.h>

#include "engine/Errors.h"
#include "engine/drawing/PictureSize.h"
#include "engine/platform/NeededAsset.h"

namespace {

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// Once, before any thread has a surface. SDL shares the descriptions of pixels between all surfaces: those that
// pictures have are kept for good, so that no thread frees what another has made.
bool PreparePictures() {
  static const bool isReady = [] {
    for (Uint32 format : {SDL_PIXELFORMAT_RGBA32, SDL_PIXELFORMAT_RGB24}) SDL_AllocFormat(format);
    return IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG) != 0;
  }();
  return isReady;
}

// The picture at half its size. Clear texels count for nothing, so that their colour does not darken the edges.
std::vector<Color> Halve(const std::vector<Color>& pixels, int& width, int& height) {
  int newWidth = std::max(1, width / 2), newHeight = std::max(1, height / 2);
  std::vector<Color> halved(size_t(newWidth) * size_t(newHeight));
  for (int y = 0; y < newHeight; y++) {
    for (int x = 0; x < newWidth; x++) {
      int red = 0, green = 0, blue = 0, alpha = 0;
      for (int corner = 0; corner < 4; corner++) {
        int fromX = std::min(width - 1, x * 2 + corner % 2), fromY = std::min(height - 1, y * 2 + corner / 2);
        Color from = pixels[size_t(fromY) * size_t(width) + size_t(fromX)];
        red += from.r * from.a;
        green += from.g * from.a;
        blue += from.b * from.a;
        alpha += from.a;
      }
      Color& to = halved[size_t(y) * size_t(newWidth) + size_t(x)];
      int whole = std::max(1, alpha);
      to = {uint8_t(red / whole), uint8_t(green / whole), uint8_t(blue / whole), uint8_t(alpha / 4)};
    }
  }
  width = newWidth;
  height = newHeight;
  return halved;
}

size_t AppendToBytes(SDL_RWops* stream, const void* data, size_t size, size_t count) {
  auto* bytes = static_cast<std::vector<std::byte>*>(stream->hidden.unknown.data1);
  auto* begin = static_cast<const std::byte*>(data);
  bytes->insert(bytes->end(), begin, begin + size * count);
  return count;
}

}  // namespace

Texture::Texture(int width, int height, std::vector<Color> pixels, Edge edge)
    : _width(width), _height(height), _pixels(std::move(pixels)), _edge(edge) {
  if (width <= 0 || height <= 0 || _pixels.size() != size_t(width) * size_t(height)) {
    throw ArgumentError("pixels", "A texture needs width x height pixels");
  }
}

std::shared_ptr<Texture> Texture::FromPicture(std::span<const std::byte> file, uint64_t mostPixels, Edge edge) {
  const std::optional<PictureSize> size = SizeOfPicture(file);
  if (!size) throw IoError("Not a picture");
  if (std::max(size->width, size->height) > kLongestSide || uint64_t(size->width) * size->height > mostPixels)
    throw IoError(fmt::format("The picture is too large: {} x {}", size->width, size->height));

  if (!PreparePictures()) throw IoError(std::string("Cannot read pictures: ") + SDL_GetError());
  // SDL keeps the last error of each thread, and frees it by itself only for threads of its own.
  thread_local const struct AtThreadEnd {
    ~AtThreadEnd() { SDL_TLSCleanup(); }
  } forgetErrors;
  const bool isPng = size->kind == PictureSize::Kind::Png;
  const Bytes chunks = isPng ? ChunksOfPicture(file) : Bytes();
  if (isPng) file = chunks;
  if (file.empty()) throw IoError("Not a picture: its end is missing");
  const std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)> stream(SDL_RWFromConstMem(file.data(), int(file.size())),
                                                               SDL_RWclose);
  const auto decode = isPng ? IMG_LoadPNG_RW : IMG_LoadJPG_RW;
  Surface surface(decode(stream.get()));
  if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32) {
    surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
  }
  if (!surface) throw IoError(std::string("Not a picture: ") + SDL_GetError());

  int width = surface->w, height = surface->h;
  std::vector<Color> pixels(size_t(width) * size_t(height));
  for (int y = 0; y < height; y++) {
    auto* row = reinterpret_cast<const Color*>(static_cast<const std::byte*>(surface->pixels) + y * surface->pitch);
    std::copy(row, row + width, pixels.begin() + ptrdiff_t(height - 1 - y) * width);
  }
  return std::make_shared<Texture>(width, height, std::move(pixels), edge);
}

std::shared_ptr<Texture> Texture::FromAsset(std::string_view name, Edge edge) {
  return FromPicture(NeededAsset::Read(name), kLongestSide * kLongestSide, edge);
}

void Texture::SetHalvings(int count) {
  _halvings = count;
  _isChanged = true;
}

std::vector<std::byte> Texture::ToPng() const {
  bool isOpaque = std::all_of(_pixels.begin(), _pixels.end(), [](Color pixel) { return pixel.a == 255; });
  int channels = isOpaque ? 3 : 4;
  PreparePictures();
  Surface surface(SDL_CreateRGBSurfaceWithFormat(0, _width, _height, channels * 8,
                                                 isOpaque ? SDL_PIXELFORMAT_RGB24 : SDL_PIXELFORMAT_RGBA32));
  if (!surface) throw IoError(std::string("Cannot make a picture: ") + SDL_GetError());
  for (int y = 0; y < _height; y++) {
    auto* to = static_cast<uint8_t*>(surface->pixels) + (_height - 1 - y) * surface->pitch;
    for (int x = 0; x < _width; x++, to += channels) {
      Color pixel = Pixel(x, y);
      std::copy_n(&pixel.r, channels, to);
    }
  }

  std::vector<std::byte> png;
  SDL_RWops* stream = SDL_AllocRW();
  stream->type = SDL_RWOPS_UNKNOWN;
  stream->hidden.unknown.data1 = &png;
  stream->write = AppendToBytes;
  stream->size = [](SDL_RWops*) { return Sint64(-1); };
  stream->seek = [](SDL_RWops*, Sint64, int) { return Sint64(-1); };
  stream->read = [](SDL_RWops*, void*, size_t, size_t) { return size_t(0); };
  stream->close = [](SDL_RWops* closed) { return SDL_FreeRW(closed), 0; };
  if (IMG_SavePNG_RW(surface.get(), stream, 1) != 0) {
    throw IoError(std::string("Cannot write a picture: ") + SDL_GetError());
  }
  return png;
}

void Texture::Bind(int unit) const {
  glActiveTexture(GLenum(GL_TEXTURE0 + unit));
  if (!_texture.Name()) _isChanged = true;
  glBindTexture(GL_TEXTURE_2D, _texture.Make());
  if (_isChanged) Send();
}

void Texture::Send() const {
  int width = _width, height = _height;
  std::vector<Color> smaller;
  for (int level = 0; level <= _halvings; level++) {
    if (level > 0) smaller = Halve(level == 1 ? _pixels : smaller, width, height);
    const Color* pixels = level == 0 ? _pixels.data() : smaller.data();
    glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  }
  GLint edge = _edge == Edge::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, _halvings);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, _halvings > 0 ? GL_NEAREST_MIPMAP_LINEAR : GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
  _isChanged = false;
}
