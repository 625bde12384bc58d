/*
 * Each way of setting a value ends in one loop that picks a full, half or empty picture for every
 * icon; the subclasses only choose the suffix or the visibility.
 */
#include "hud/StatsUI.h"

void StatsUIBase::OnCreated() {
  const Ui row = Ui(Object()).Gap(0);
  for (size_t i = 0; i < _sprites.size(); i++) {
    _sprites[i] = *row.Icon(std::to_string(i), _spritePrefix + "-empty", Theme::StatIcon);
  }
}

void StatsUIBase::SetValue(int value) {
  Draw(value, "");
}

void StatsUIBase::Draw(int value, const std::string& suffix) {
  SetValue(value, _spritePrefix + "-full" + suffix, _spritePrefix + "-half" + suffix, _spritePrefix + "-empty");
}

void StatsUIBase::SetValue(int value, std::string_view fullName, std::string_view halfName,
                           std::string_view emptyName) {
  for (int i = 0; i < int(_sprites.size()); i++) {
    // For 13, icon 5 is full (13 >= 12), icon 6 is half (13 == 13) and icon 7 is empty.
    const std::string_view name = value >= 2 * i + 2 ? fullName : value == 2 * i + 1 ? halfName : emptyName;
    _sprites[size_t(i)]->SetPicture(Pictures::Get(name));
  }
}

void PoisonableStatsUIBase::SetValue(int value, bool highLighted, std::optional<bool> isPoisoned) {
  _isPoisoned = isPoisoned.value_or(_isPoisoned);
  Draw(value, std::string(highLighted ? "-hl" : "") + (_isPoisoned ? "-poisoned" : ""));
}

void ArmorUI::SetValue(int value) {
  _lastValue = value;
  // SetEnabled looks at `_lastValue`, so that has to be stored first; a value of 0 hides the row
  // here.
  SetEnabled(true);
  StatsUIBase::SetValue(value);
}
