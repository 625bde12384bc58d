// What the compass tells, twice a second: where the player faces, and the chunk that the player is in. In debug mode a
// second line has the block; holding Tab hides and shows that.
#pragma once

#include <optional>

#include "core/maths/Vector3i.h"
#include "ui/Ui.h"

class Player;

class PositionInfo : public Component {
 public:
  static Control<PositionInfo> AddTo(const Ui& ui, Player& player);
  explicit PositionInfo(Player& player) : _player(player) {}

  bool Enabled() const { return Object().IsSwitchedOn(); }
  void SetEnabled(bool enabled) { Object().SetActive(enabled); }
  void SetIsCompasVisible(bool isVisible) { _compas.SetShown(isVisible); }
  int Height() const;  // in pixels

  void OnCreated() override;
  void OnEnabled() override;

 private:
  Routine RefreshRoutine();
  void Refresh();

  Player& _player;
  Ui _background, _compas, _directionLabel, _chunkLabelX, _chunkLabelZ, _positionLabel;
  // What the labels say: a player who stands still costs no new texts.
  std::optional<CardinalDirections> _direction;
  std::optional<Vector3i> _position;
};
