/*
 * Picks the holiday whose days include the present local time, then looks up pictures by holiday,
 * view and corner and shows those that exist. A fully anchored picture is sized to the screen,
 * tied to its anchors and given a Floating, which soon takes the anchors off and starts a tween
 * back and forth. Before a place gets its picture, StandStill ends the motion left from an earlier
 * call.
 */
#include "windows/base/SeasonalTexturesLoader.h"

#include <fmt/format.h>

#include <cmath>

#include "core/log/SLogger.h"
#include "engine/Random.h"
#include "engine/animation/Tween.h"
#include "engine/interface/Interface.h"
#include "ui/Ui.h"

using SeasonalTexturesLoader::Holiday;

namespace {

struct Date {
  Holiday holiday;
  const char* name;
  int month, day;
};
// Ordered as in Holiday, since LoadSeasonalResources finds the name by the holiday's number.
constexpr Date kHolidays[] = {{Holiday::Halloween, "Halloween", 10, 31}, {Holiday::Christmas, "Christmas", 12, 25}};
constexpr int kDaysAround = 7;
constexpr float kUnitsPerTexel = 3;

// In the order of Pivot.
constexpr const char* kCorners[] = {"TopLeft", "Top",        "TopRight", "Left",       "Center",
                                    "Right",   "BottomLeft", "Bottom",   "BottomRight"};

std::time_t Midnight(int year, int month, int day) {
  std::tm date{};
  date.tm_year = year;
  date.tm_mon = month - 1;
  // Days outside the month are allowed, as mktime carries them over: October 38 becomes November
  // 7. HolidayNear relies on this when it adds kDaysAround.
  date.tm_mday = day;
  date.tm_isdst = -1;
  return std::mktime(&date);
}

// Left, right, bottom and top, measured from the anchor: a picture of 300 by 200 gives {-150, 150,
// -200, 0} at the top.
SideOffsets EdgesAround(Pivot pivot, int w, int h) {
  switch (pivot) {
    case Pivot::Top:
      return {-w / 2, w / 2, -h, 0};
    case Pivot::Left:
      return {0, w, -h / 2, h / 2};
    case Pivot::Right:
      return {-w, 0, -h / 2, h / 2};
    case Pivot::BottomLeft:
      return {0, w, 0, h};
    case Pivot::Bottom:
      return {-w / 2, w / 2, 0, h};
    case Pivot::BottomRight:
      return {-w, 0, 0, h};
    default:
      SLogger::LogError(LogComponents::GUI, fmt::format("Unsupported pivot {}", kCorners[int(pivot)]));
      return {};
  }
}

// Once the picture has found its place it lets go of its anchors: what hangs or lies along an edge swells and shrinks,
// the left one hops, the right one rocks.
class Floating : public Component {
 public:
  explicit Floating(Pivot pivot) : _pivot(pivot) {}
  void OnCreated() override { Start(Float()); }
  void OnDestroyed() override { _tween.Stop(); }

 private:
  Routine Float() {
    co_await Seconds(0.03f);
    SceneObject& object = Object();
    Widget& widget = *object.Find<Widget>();
    WidgetExtensions::RemoveAnchors(widget);
    // The top picture is held at its upper edge and the others at their lower one, so resizing
    // leaves that edge where it is.
    widget.SetPivotInPlace({0.5f, _pivot == Pivot::Top ? 1 : 0});
    const float seconds = Random::Float(0.8f, 1);
    TweenOptions options{.easing = Easing::SineInOut, .repeat = Repeat::BackAndForth};
    options.delay = Random::Float(0.1f, 0.8f);
    if (_pivot == Pivot::BottomLeft) {
      _tween = Tweens::Move(object, object.LocalPosition() + Vector3(0, 10, 0), seconds, options);
    } else if (_pivot == Pivot::BottomRight) {
      object.SetLocalRotation(FromEuler({0, 0, -2}));
      _tween = Tweens::Turn(object, FromEuler({0, 0, 2}), seconds, options);
    } else {
      _tween = Tweens::Resize(object, {1, 0.95f, 1}, seconds, options);
    }
  }

  Pivot _pivot;
  Tween _tween;
};

void StandStill(SceneObject& object) {
  // Removed first, as a tween still running would write over the values set below.
  if (Floating* floating = object.Find<Floating>()) floating->Remove();
  object.SetLocalRotation(FromEuler({0, 0, 0}));
  object.SetLocalScale(Vector3(1));
}

}  // namespace

std::optional<Holiday> SeasonalTexturesLoader::HolidayNear(std::time_t time) {
  std::tm local{};
  localtime_r(&time, &local);
  for (const Date& date : kHolidays) {
    const std::time_t first = Midnight(local.tm_year, date.month, date.day - kDaysAround);
    // The last moment is the midnight that begins the day: Halloween lasts from October 24 to 0:00
    // on November 7. Christmas ends with the year, since a time in January is compared with its
    // own year's dates.
    const std::time_t last = Midnight(local.tm_year, date.month, date.day + kDaysAround);
    if (first <= time && time <= last) return date.holiday;
  }
  return std::nullopt;
}

Vector2 SeasonalTexturesLoader::FitToScreen(Vector2 size, Vector2 screen) {
  // On a screen of 1000 by 600, a picture of 1200 by 300 first becomes 900 by 225. That is over
  // the 90000 square units allowed, so the height becomes the root of 90000 / 4, which is 150, and
  // the width 600.
  const Vector2 most = glm::trunc(screen * 0.9f);
  const float ratio = size.x / size.y, mostArea = screen.x * screen.y * 0.15f;
  if (size.y > screen.y) size = {std::trunc(ratio * most.y), most.y};
  if (size.x > screen.x) size = {most.x, std::trunc(most.x / ratio)};
  if (size.x * size.y <= mostArea) return size;
  const float height = std::trunc(std::sqrt(mostArea / ratio));
  return {std::trunc(ratio * height), height};
}

void SeasonalTexturesLoader::LoadSeasonalResources(std::string_view viewName, SeasonalImages& images) {
  const std::optional<Holiday> holiday = HolidayNear(Now());
  const char* holidayName = holiday ? kHolidays[int(*holiday)].name : "";
  SLogger::Log(LogComponents::GUI, fmt::format("{}: set seasonable resources type to {}", viewName, holidayName));
  for (auto& [pivot, place] : images) {
    Sprite& sprite = *place.first;
    const std::string name = fmt::format("Images/Seasonal/{}/{}/{}", holidayName, viewName, kCorners[int(pivot)]);
    StandStill(sprite.Object());
    const Ui image = Ui(sprite.Object()).Free().SetShown(Pictures::Has(name));
    if (!image.IsShown()) continue;

    sprite.SetPicture(Pictures::Get(name));
    const Vector2 size = FitToScreen(Pictures::SizeOf(sprite.GetPicture()) * kUnitsPerTexel, Interface::Size());
    if (!place.second.IsFullyAnchored()) {
      WidgetExtensions::RemoveAnchors(sprite);
      image.Size(size);
      return;
    }
    WidgetExtensions::SetAnchorAdvanced(sprite, place.second);
    WidgetExtensions::SetAbsoluteValues(sprite, EdgesAround(pivot, int(size.x), int(size.y)));
    sprite.Object().Add<Floating>(pivot);
  }
}
