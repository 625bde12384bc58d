/*
 * Shows an amount and, when it changes while active, runs a pulse of size and colour on the label.
 */
#include "ui/CoinCounter.h"

#include <cmath>
#include <numbers>

#include "engine/scene/SceneObject.h"
#include "ui/UILabelAdvanced.h"

void CoinCounter::SetAmount(int amount) {
  constexpr float kSwollen = 1.4f, kShrunk = 0.5f;
  if (amount == _amount) return;
  // Compared before the next call overwrites _amount.
  const bool isMore = amount > _amount;
  SetAmountWithoutPulse(amount);
  if (!IsActive()) return;
  _pulse = Tweens::Run(Object(), Theme::CoinPulse, [this, isMore](float part) {
    // Half a sine wave: 0, 1 in the middle, 0 again. The end is set to exactly 0 because the
    // rounded sine of pi is not.
    const float strength = part < 1 ? std::sin(part * std::numbers::pi_v<float>) : 0;
    _label.Object().SetLocalScale(Vector3(std::lerp(1.0f, isMore ? kSwollen : kShrunk, strength)));
    _label.SetTextColor(Blended(Theme::Text, isMore ? Theme::Good : Theme::Danger, strength));
  });
}

void CoinCounter::SetAmountWithoutPulse(int amount) {
  // Ends a running pulse before the new amount is shown.
  _pulse.Finish();
  _amount = amount;
  _label.Set(Verbatim(amount));
}
