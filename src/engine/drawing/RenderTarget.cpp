#include "engine/drawing/RenderTarget.h"

#include <GLES3/gl3.h>

#include "engine/Errors.h"
#include "engine/drawing/Texture.h"

RenderTarget::RenderTarget(int width, int height) : _width(width), _height(height) {
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &_before);
  glGenFramebuffers(1, &_frame);
  glBindFramebuffer(GL_FRAMEBUFFER, _frame);
  glGenRenderbuffers(2, _parts);
  constexpr GLenum kFormats[] = {GL_RGBA8, GL_DEPTH_COMPONENT24};
  constexpr GLenum kPlaces[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};
  for (int i = 0; i < 2; i++) {
    glBindRenderbuffer(GL_RENDERBUFFER, _parts[i]);
    glRenderbufferStorage(GL_RENDERBUFFER, kFormats[i], width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, kPlaces[i], GL_RENDERBUFFER, _parts[i]);
  }
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
    Free();
    throw NotSupportedError("Cannot draw a picture of this size");
  }
}

RenderTarget::~RenderTarget() {
  Free();
}

void RenderTarget::Free() {
  glBindFramebuffer(GL_FRAMEBUFFER, GLuint(_before));
  glDeleteRenderbuffers(2, _parts);
  glDeleteFramebuffers(1, &_frame);
}

std::shared_ptr<Texture> RenderTarget::Read() const {
  std::vector<Color> pixels(size_t(_width) * size_t(_height));
  glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  for (Color& pixel : pixels) pixel.a = 255;
  return std::make_shared<Texture>(_width, _height, std::move(pixels));
}
