/*
 * Makes the creeper's body grow and shrink while it flashes white, and blows it up. StartSwelling
 * and StopSwelling only set the direction; OnLivingUpdate then takes one step of blinking and size
 * at a time, until the scale reaches 1.3 or 1 and both rest.
 */
#include "entities/mobs/Creeper.h"

#include <algorithm>
#include <utility>

#include "engine/Time.h"
#include "entities/mobs/MobParticles.h"
#include "entities/models/BodyModel.h"
#include "world/Map.h"
#include "world/blocks/Explosion.h"

void Creeper::StartSwelling() {
  // A repeated call changes nothing, so a creeper that is already fully swollen does not begin to
  // blink again.
  if (!std::exchange(_isSwelling, true)) _isChanging = true;
}

void Creeper::StopSwelling() {
  if (std::exchange(_isSwelling, false)) _isChanging = true;
}

void Creeper::OnLivingUpdate() {
  EntityMob::OnLivingUpdate();
  if (IsDead() || !_isChanging) return;
  Blink();
  Swell();
}

void Creeper::Swell() {
  constexpr float kSmallest = 1, kLargest = 1.3f, kSwellingTime = 1.5f;
  SceneObject& body = Model().Object();
  const float step = Time::FrameSeconds() * (kLargest - kSmallest) / kSwellingTime;
  const float scale = std::clamp(body.LocalScale().x + (_isSwelling ? step : -step), kSmallest, kLargest);
  body.SetLocalScale(Vector3(scale));
  // The exact comparison works because clamp returns the bound itself once the step would pass it.
  _isChanging = scale != (_isSwelling ? kLargest : kSmallest);
  if (!_isChanging) SetWhite(false);
}

void Creeper::Blink() {
  constexpr double kBlinkPeriod = 0.1;
  if (Time::Seconds() - _lastBlinkingTime >= kBlinkPeriod) SetWhite(!_isWhite);
}

void Creeper::SetWhite(bool isWhite) {
  _isWhite = isWhite;
  _lastBlinkingTime = Time::Seconds();
  Figure().SetWhite(isWhite);
}

void Creeper::Kill() {
  SetWhite(false);
  EntityMob::Kill();
}

void Creeper::Explode() {
  constexpr float kExplosionPower = 2, kSecondsOfSmoke = 2;
  LeaveWorld();
  StopActing();
  Explosion::DoExplosion(*Map::Instance(), Position(), kExplosionPower);
  SetHealth(0);
  PlaySound(SoundClip::Find("Explosion"));
  MobParticles::ShowBlast(*this);
  // Only the model is hidden at once; the object stays for two more seconds.
  Model().Object().SetActive(false);
  Object().DestroyAfter(kSecondsOfSmoke);
}
