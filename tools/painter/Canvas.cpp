/*
 * Keeps inks instead of colours, so that later paint can still shift a tone; ColourAt looks the
 * colour up in the ramp. Both reach texels through At, which wraps round on the whole canvas and
 * gives null outside a smaller frame.
 */
#include "Canvas.h"

#include <algorithm>

Canvas::Canvas(int width, int height)
    : _fullWidth(width), _fullHeight(height), _width(width), _height(height), _texels(width * height) {}

void Canvas::Frame(int x, int y, int width, int height) {
  _left = x;
  _top = y;
  _width = width;
  _height = height;
}

void Canvas::WholeFrame() {
  Frame(0, 0, _fullWidth, _fullHeight);
}

static int Wrap(int value, int size) {
  // In C++ -1 % 16 is -1; adding the size makes it 15.
  return ((value % size) + size) % size;
}

Ink* Canvas::At(int x, int y) {
  if (IsWhole()) {
    x = Wrap(x, _width);
    y = Wrap(y, _height);
  } else if (x < 0 || y < 0 || x >= _width || y >= _height) {
    return nullptr;
  }
  return &_texels[(_top + y) * _fullWidth + _left + x];
}

void Canvas::Paint(int x, int y, Ink ink) {
  Ink* texel = At(x, y);
  if (!texel) return;
  if (_ground && (texel->ramp != _ground->ramp || texel->tone != _ground->tone)) return;
  if (ink.alpha == 0) {
    *texel = {};
  } else if (ink.ramp) {
    *texel = ink;
  } else if (texel->ramp) {
    texel->tone += ink.tone;
    // Shade can lower the alpha, never raise it.
    texel->alpha = std::min(texel->alpha, ink.alpha);
  }
}

Colour Canvas::ColourAt(int x, int y) {
  const Ink* texel = At(x, y);
  if (!texel || !texel->ramp) return {};
  Colour colour = texel->ramp->Tone(texel->tone);
  colour.alpha = texel->alpha;
  return colour;
}
