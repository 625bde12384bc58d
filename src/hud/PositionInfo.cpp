/*
 * Builds a plate with the compass, the facing and two chunk coordinates, and in debug builds a
 * line below it for the block. Enabling the component starts a routine that polls the player and
 * hands over to Refresh. Refresh remembers what it last wrote and sets a label's text only when
 * the facing or the block has changed.
 */
#include "hud/PositionInfo.h"

#include <cmath>

#include "core/settings/OptionsStorage.h"
#include "engine/interface/Interface.h"
#include "engine/platform/Input.h"
#include "hud/debug/DebugOverlays.h"
#include "player/Player.h"
#include "world/Chunk.h"

namespace {

constexpr float kRefreshSeconds = 0.5f;
constexpr const char* kDirectionLetters[] = {"N", "S", "E", "W"};  // by CardinalDirections

// Returns the label for the number; the axis letter beside it never changes.
Ui AddCoordinate(const Ui& row, const std::string& axis) {
  const Ui pair = row.Row(axis).Gap(2 * Theme::SmallGap);
  pair.Line("Axis", Verbatim(axis)).TextSize(Theme::SmallText).Tint(Theme::Dim).At(Side::Middle);
  return pair.Line("Chunk").TextSize(Theme::BodyText).At(Side::Middle);
}

}  // namespace

Control<PositionInfo> PositionInfo::AddTo(const Ui& ui, Player& player) {
  return ui.Column("PositionInfo").Gap(Theme::SmallGap).Hide().Add<PositionInfo>(player);
}

void PositionInfo::OnCreated() {
  const Ui column(Object());
  _background = column.Row("Background").Frame("inset").Tint(Theme::HudPlate).At(Side::Top);
  // Height() reckons with this same constant, so the two have to change together.
  _background.Padding({Theme::ScreenMargin, Theme::SmallGap}).Height(Theme::SmallestTouch);
  _compas = _background.Icon("Compas", "compass-small", Theme::Knob);
  _directionLabel =
      _background.Line("Direction").Tint(Theme::Accent).Centred().Width(Theme::SmallIcon).At(Side::Middle);
  _chunkLabelX = AddCoordinate(_background, "X");
  _chunkLabelZ = AddCoordinate(_background, "Z");
  // In other builds `_positionLabel` stays empty, which is why it is tested before each later use.
  if (!OptionsStorage::IsDebugBuild()) return;
  _positionLabel = column.Line("Position").TextSize(Theme::SmallText).Centred().SetShown(IsDebugInfoShown());
}

void PositionInfo::OnEnabled() {
  Start(RefreshRoutine());
}

int PositionInfo::Height() const {
  // Only the plate counts, not the debug line. With a plate of 40 units, scale 1 and 0.75 units to
  // a pixel, 53.3 is rounded up to 54.
  return int(std::ceil(Theme::SmallestTouch * _background.Object().Scale().x / Interface::UnitsPerPixel()));
}

Routine PositionInfo::RefreshRoutine() {
  for (;;) {
    // While the player has no chunk nothing is read, and the labels keep their last texts.
    const bool isInChunk = _player.OwnerChunk() != nullptr;
    if (isInChunk) Refresh();
    if (isInChunk && _positionLabel) {
      if (Input::IsHeld(Key::Tab)) _positionLabel.SetShown(!_positionLabel.IsShown());
      co_await Seconds(kRefreshSeconds);
    }
    co_await Seconds(kRefreshSeconds);
  }
}

void PositionInfo::Refresh() {
  const CardinalDirections direction = _player.GetPlayerDirection();
  // The exchange stores the new value and compares the old one. At first that is empty and equals
  // no direction, so the first round writes the label.
  if (std::exchange(_direction, direction) != direction) {
    _directionLabel.Set(Verbatim(kDirectionLetters[size_t(direction)]));
  }
  const Vector3i block = _player.Position3i();
  // The chunk follows from the block alone, so an unchanged block leaves nothing more to write.
  if (std::exchange(_position, block) == block) return;
  const Vector2i chunk = Chunk::ToChunkPosition(block);
  _chunkLabelX.Set(Verbatim(chunk.X));
  _chunkLabelZ.Set(Verbatim(chunk.Z));
  if (_positionLabel) _positionLabel.Set(Marked("{0}, {1}, {2}", block.x, block.y, block.z));
}
