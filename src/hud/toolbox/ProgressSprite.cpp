#include "hud/toolbox/ProgressSprite.h"

#include "engine/interface/WidgetPainter.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

ProgressArrow::ProgressArrow() : ProgressSprite(Pictures::Get("progress")) {}

FireIcon::FireIcon() : ProgressSprite(Pictures::Get("fire")) {}

void ProgressSprite::Draw(WidgetPainter& painter) {
  const Texture* texture = GetPicture().texture.get();
  const Rectangle area = Area(), part = GetPicture().part;
  painter.AddSlantedPicture(texture, {area.x, area.y}, {area.width, 0}, {0, area.height}, part, Theme::Ghost);
  const Vector2 open = _shutter.y < 1 ? Vector2(1, 1 - _shutter.y) : Vector2(1 - _shutter.x, 1);
  painter.AddPicture(texture, {area.x, area.y, area.width * open.x, area.height * open.y},
                     {part.x, part.y, part.width * open.x, part.height * open.y});
}
