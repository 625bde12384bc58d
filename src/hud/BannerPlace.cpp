#include "hud/BannerPlace.h"

#include "core/log/SLogger.h"
#include "engine/Errors.h"

BannerPlace BannerPlace::Find(const Location& location, Parent parent, const HudMeasures& hud) {
  const Vector2 percent(location.x, location.y);
  const Vector2 plain = hud.screen * percent / 100.0f;
  const auto under = [&](float depth, float height) {
    return Vector2(plain.x, depth + height * (percent.y + 100) / 100);
  };
  switch (parent) {
    case Parent::ProgressBarCancel:
      SLogger::LogError(LogComponents::Ads, "Inappropriate parent for this location");
      [[fallthrough]];
    case Parent::None:
      return {location.adPivot, plain};
    case Parent::MenuButton:
      return {AdPivot::TopRight, under(hud.topMargin, hud.menuButtonHeight)};
    case Parent::ChatButton:
      return {AdPivot::TopLeft, under(hud.topMargin, hud.menuButtonHeight)};
    case Parent::PositionInfo:
      return {location.adPivot, under(hud.topMargin, hud.positionInfoHeight)};
    case Parent::Stats:
      return {AdPivot::TopLeft, under(hud.statsDepth, hud.statsIconHeight)};
    case Parent::Hotbar: {
      if (hud.besideControls) return {AdPivot::BottomLeft, {*hud.besideControls, 0}};
      const Vector2 topLeft(hud.hotbar.x, hud.hotbar.y + hud.hotbar.height);
      return {AdPivot::BottomLeft, topLeft + Vector2(hud.hotbar.width, hud.hotbar.height) * percent / 100.0f};
    }
  }
  throw ArgumentOutOfRangeError("parent");
}
