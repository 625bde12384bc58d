#include "driver/Thumbs.h"

#include "driver/GameSteps.h"
#include "driver/WindowSteps.h"
#include "engine/drawing/Graphics.h"
#include "engine/platform/Input.h"
#include "game/Game.h"
#include "hud/toolbox/CraftListItem.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "world/items/CraftingFactory.h"
#include "world/items/Item.h"

using Journey::NotPossibleError;
using Journey::Words;

namespace {

constexpr int kViewFinger = 1;
bool areUsed = false;

Vector2 WayToTurn(Vector2 angles) {
  const Vector2 way = angles - Playing().Input().RotationAngle();
  return {std::remainder(way.x, 360.0f), way.y};
}

// One stroke over the view, until the player looks there or the finger has come too near the controls.
void Stroke(Vector2 angles) {
  constexpr float kPixelsPerDegree = 2, kFastest = 20, kCloseEnough = 0.2f;
  const Vector2 screen = Graphics::Size(), start = screen * Vector2(0.5f, 0.55f);
  const auto moveTo = [](Vector2 pixel) {
    Input::SimulateTouchMove(kViewFinger, pixel);
    Journey::RunFrames(1);
  };
  Input::SimulateTouchDown(kViewFinger, start);
  Journey::RunFrames(1);
  Vector2 pixel = start + Vector2(screen.y / 15, 0);  // begins the drag
  moveTo(pixel);
  for (int frame = 0; frame < 60 && glm::length(WayToTurn(angles)) > kCloseEnough; ++frame) {
    pixel += glm::clamp(WayToTurn(angles) * Vector2(kPixelsPerDegree, -kPixelsPerDegree), -kFastest, kFastest);
    if (glm::any(glm::greaterThan(glm::abs(pixel - start), screen * 0.25f))) break;
    moveTo(pixel);
  }
  Input::SimulateTouchUp(kViewFinger, pixel);
  Journey::RunFrames(1);
}

void PressSlot(const Item& item, SceneObject& palette, int frames) {
  for (ToolBtn* slot : palette.FindAllInChildren<ToolBtn>()) {
    if (slot->IsActive() && slot->Stack() && slot->Stack()->ItemId() == item.Id())
      return TouchWidget(slot->Object(), frames);
  }
  throw NotPossibleError("No slot there holds " + item.Name());
}

SceneObject& WidgetAt(std::string_view path) {
  Words words(path);
  return NextWidget(words);
}

// "press slot COAL in ChestWnd/Inventory for 2 seconds"
void PressSlotStep(Words& words) {
  const Item& item = NextItem(words);
  if (!words.Take("in")) throw ArgumentError("words", "Expected \"press slot THING in WIDGET\"");
  SceneObject& palette = NextWidget(words);
  PressSlot(item, palette, words.Take("for") ? words.NextFrames() : 2);
}

void PressRecipe(Words& words) {
  const Item& item = NextItem(words);
  for (CraftListItem* row : WidgetAt("CraftWnd/Recipes").FindAllInChildren<CraftListItem>()) {
    if (row->IsActive() && row->GetRecipe().result.id == item.Id()) return TouchWidget(row->Object(), 2);
  }
  throw NotPossibleError("No recipe for " + item.Name() + " is listed");
}

const Journey::Steps kSteps([] {
  Journey::AddStep("use thumbs only", [](Words&) { areUsed = true; });
  Journey::AddStep("press slot", PressSlotStep);
  Journey::AddStep("press recipe", PressRecipe);
});

}  // namespace

bool Thumbs::AreUsed() {
  return areUsed;
}

void Thumbs::Refuse() {
  if (areUsed) throw InvalidOperationError("No thumb can do that");
}

void Thumbs::Turn(Vector2 angles) {
  constexpr float kCloseEnough = 0.5f, kSteepest = 89;
  angles.y = std::clamp(angles.y, -kSteepest, kSteepest);
  for (int strokes = 0; glm::length(WayToTurn(angles)) > kCloseEnough; ++strokes) {
    if (strokes == 20) throw InvalidOperationError("The view does not follow the finger");
    Stroke(angles);
  }
}

void Thumbs::WalkTo(Vector3 goal) {
  constexpr float kNear = 0.3f, kFar = 4, kAstray = 8;
  const auto way = [&] { return (goal - ThePlayer().NextPosition()) * Vector3(1, 0, 1); };
  const auto heading = [&] { return Vector2(ToEuler(LookRotation(way())).y, 0); };
  for (int starts = 0; glm::length(way()) > kNear; ++starts) {
    if (starts == 20) throw InvalidOperationError("The player did not get there");
    Turn(heading());
    Journey::Do("thumb 0 on Joystick/Forward");
    const auto mustStop = [&] {
      const bool isAstray = std::abs(WayToTurn(heading()).x) > kAstray;
      if (glm::length(way()) < kFar) return isAstray || glm::length(way()) < kNear;
      if (isAstray) Turn(heading());
      return false;
    };
    Journey::RunUntil(mustStop, "The player did not get there");
    Journey::Do("thumb 0 off");
    if (glm::length(way()) < kNear) break;
  }
  Journey::RunFrames(20);
}

void Thumbs::Take(const Item& item) {
  Journey::Do("press Hotkeys/Bag");
  PressSlot(item, WidgetAt("InventoryWnd"), 2);
  Journey::Do("press InventoryWnd/Close");
}
