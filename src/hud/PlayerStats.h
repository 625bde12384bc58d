// The column of bars in survival, which follows the player by itself: health, which blinks at each change, food, and
// armour while some is worn. Poison and the hunger effect tint their bar.
#pragma once

#include "hud/StatsUI.h"

class PlayerEntity;

class PlayerStats : public Component {
 public:
  static Control<PlayerStats> AddTo(const Ui& ui, PlayerEntity& player);
  explicit PlayerStats(PlayerEntity& player) : _player(player) {}

  void SetEnabled(bool enabled);
  // For changes of which the inventory does not tell, as at death.
  void ShowArmor();
  // The armour's while it is shown, else that of food.
  StatsUIBase& LowestBar() const;

  void OnCreated() override;

 private:
  void PlayerEntityHealthsChanged(int health);
  void PlayerEntityPoisonChanged(bool isPoisoned);
  void PlayerEntityHungerChanged(bool isPoisoned);
  bool HasEffect(uint8_t potionId) const;

  PlayerEntity& _player;
  Control<LivesUI> _lives;
  Control<HungerUI> _hunger;
  Control<ArmorUI> _armor;
  bool _isEnabled = true;
};
