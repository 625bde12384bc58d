/*
 * Builds three rows of icons and keeps them in step with the player through events. OnCreated
 * first draws the current state by calling the same handlers that the events use later, and then
 * subscribes. Food and poison events lead to one drawing each, while a health event draws twice,
 * at once highlighted and after a delay plain. Armour is read anew from the inventory each time.
 */
#include "hud/PlayerStats.h"

#include <algorithm>

#include "core/ComponentExtensions.h"
#include "player/PlayerEntity.h"

Control<PlayerStats> PlayerStats::AddTo(const Ui& ui, PlayerEntity& player) {
  return ui.Column("Stats").Gap(Theme::SmallGap).Add<PlayerStats>(player);
}

void PlayerStats::OnCreated() {
  const Ui column(Object());
  _lives = column.Row("Lives").Add<LivesUI>();
  _hunger = column.Row("Hunger").Add<HungerUI>();
  _armor = column.Row("Armor").Add<ArmorUI>();

  // Effects that came with the saved world were never announced.
  PlayerEntityPoisonChanged(HasEffect(Potion::Poison));
  // This call and the one before also draw the present food and health, so neither bar has to wait
  // for its first event.
  PlayerEntityHungerChanged(HasEffect(Potion::Hunger));
  ShowArmor();

  Listen(_player.HealthsChanged, [this](int health) { PlayerEntityHealthsChanged(health); });
  Listen(_player.FoodLevelChanged, [this](int food) { _hunger->SetValue(food, false, std::nullopt); });
  Listen(_player.NotifyPoisonStateChanged, [this](bool isOn) { PlayerEntityPoisonChanged(isOn); });
  Listen(_player.NotifyHungerStateChanged, [this](bool isOn) { PlayerEntityHungerChanged(isOn); });
  Listen(_player.Inventory().ArmorDamaged, [this] { ShowArmor(); });
  Listen(_player.Inventory().NotifyInventoryChanged, [this] { ShowArmor(); });
}

// The column itself stays on, so that a blink ends also behind a window.
void PlayerStats::SetEnabled(bool enabled) {
  _isEnabled = enabled;
  _lives->SetEnabled(enabled);
  _hunger->SetEnabled(enabled);
  ShowArmor();
}

void PlayerStats::ShowArmor() {
  _armor->SetValue(_player.Inventory().TotalArmorValue());
  // Has to follow SetValue, which switches the bar on by itself when there is armour, even if the
  // column is disabled.
  _armor->SetEnabled(_isEnabled);
}

StatsUIBase& PlayerStats::LowestBar() const {
  if (_armor->Enabled()) return *_armor;
  return *_hunger;
}

void PlayerStats::PlayerEntityHealthsChanged(int health) {
  _lives->SetValue(health, true, std::nullopt);
  // Drops the end of an earlier blink, which holds an older value: if health goes from 12 to 9
  // during a blink, that routine would draw 12 over the 9.
  StopRoutines();
  ComponentExtensions::DelayedStart(
      *this, [this, health] { _lives->SetValue(health, false, std::nullopt); }, Theme::HealthBlink);
}

void PlayerStats::PlayerEntityPoisonChanged(bool isPoisoned) {
  _lives->SetValue(_player.Health(), false, isPoisoned);
}

void PlayerStats::PlayerEntityHungerChanged(bool isPoisoned) {
  _hunger->SetValue(_player.FoodLevel(), false, isPoisoned);
}

bool PlayerStats::HasEffect(uint8_t potionId) const {
  const std::vector<PotionEffect>& effects = _player.ActivePotions();
  return std::any_of(effects.begin(), effects.end(),
                     [=](const PotionEffect& effect) { return effect.potionId == potionId; });
}
