// The three rows of ten icons for health, food and armour. An icon is two points. They only show what they are given.
//
//   Control<LivesUI> lives = column.Row("Lives").Add<LivesUI>();
//   lives->SetValue(13);        // six hearts and a half
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "ui/Ui.h"

class StatsUIBase : public Component {
 public:
  virtual bool Enabled() const { return Object().IsSwitchedOn(); }
  virtual void SetEnabled(bool enabled) { Object().SetActive(enabled); }

  // From 0 to 20; what lies outside counts as the nearer of the two.
  virtual void SetValue(int value);
  void SetValue(int value, std::string_view fullName, std::string_view halfName, std::string_view emptyName);

  Sprite& FirstSprite() const { return *_sprites[0]; }

  void OnCreated() override;

 protected:
  explicit StatsUIBase(std::string spritePrefix) : _spritePrefix(std::move(spritePrefix)) {}
  // With the pictures "PREFIX-full", "PREFIX-half" and "PREFIX-empty"; the first two get the suffix.
  void Draw(int value, const std::string& suffix);

 private:
  std::string _spritePrefix;
  std::array<Handle<Sprite>, 10> _sprites;
};

class PoisonableStatsUIBase : public StatsUIBase {
 public:
  using StatsUIBase::SetValue;  // plain, also while it is poisoned
  // Without `isPoisoned` the tint stays as it was.
  void SetValue(int value, bool highLighted, std::optional<bool> isPoisoned);
  bool IsPoisoned() const { return _isPoisoned; }

 protected:
  using StatsUIBase::StatsUIBase;

 private:
  bool _isPoisoned = false;
};

class LivesUI : public PoisonableStatsUIBase {
 public:
  LivesUI() : PoisonableStatsUIBase("life") {}
};

class HungerUI : public PoisonableStatsUIBase {
 public:
  HungerUI() : PoisonableStatsUIBase("eat") {}
};

// Is never shown while the player wears no armour.
class ArmorUI : public StatsUIBase {
 public:
  ArmorUI() : StatsUIBase("armor") {}

  void SetEnabled(bool enabled) override { StatsUIBase::SetEnabled(enabled && _lastValue > 0); }
  void SetValue(int value) override;  // also shows or hides it

 private:
  int _lastValue = 0;
};
