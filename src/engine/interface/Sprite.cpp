#include "engine/interface/Sprite.h"

#include <algorithm>

#include "engine/interface/WidgetPainter.h"

void Sprite::Draw(WidgetPainter& painter) {
  const Texture* texture = _picture.texture.get();
  Rectangle part = _picture.part;
  if (texture && part.width == 0) part = {0, 0, float(texture->Width()), float(texture->Height())};
  Rectangle area = Area();
  if (_picture.border <= 0) return painter.AddPicture(texture, area, part, _lightened);

  // Where the border ends on the widget and on the picture; a small widget has a thinner border.
  float border = std::min({_picture.border * _picture.borderScale, area.width / 2, area.height / 2});
  float x[] = {area.x, area.x + border, area.x + area.width - border, area.x + area.width};
  float y[] = {area.y, area.y + border, area.y + area.height - border, area.y + area.height};
  float u[] = {part.x, part.x + _picture.border, part.x + part.width - _picture.border, part.x + part.width};
  float v[] = {part.y, part.y + _picture.border, part.y + part.height - _picture.border, part.y + part.height};
  for (int row = 0; row < 3; row++) {
    for (int column = 0; column < 3; column++) {
      painter.AddPicture(texture, {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                         {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]}, _lightened);
    }
  }
}

void Gradient::Draw(WidgetPainter& painter) {
  painter.AddGradient(Area(), _top, _bottom);
}
