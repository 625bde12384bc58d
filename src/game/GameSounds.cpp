#include "game/GameSounds.h"

#include <string_view>
#include <utility>

#include "core/OptionsStorage.h"
#include "engine/Sound.h"
#include "entities/DroppableItem.h"
#include "game/Audio.h"
#include "player/HeldItem.h"
#include "player/Player.h"
#include "render/BlockCrushParticles.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"

namespace {

void PlayOneOf(std::string_view name) {
  Audio::PlaySoundAudioClip(Audio::GetRandomSound(SoundClip::FindAll(name)));
}

}  // namespace

void GameSounds::OnCreated() {
  HearBlocks();
  HearPlayer();
}

void GameSounds::HearBlocks() {
  Listen(_map.Sounded, [](std::string_view clip, Vector3i position) {
    Audio::PlaySoundAudioClip(SoundClip::Find(clip), {.place = Vector3i::Map2ScenePosition(position)});
  });
  Listen(_map.SetBlockEvent, [](Vector3i, uint8_t id, uint8_t previousId, uint8_t, uint8_t) {
    if (id != BlockSet::AIR_ID && id != previousId) Audio::PlayAppeared(id);
  });
  Listen(_map.BlockCrushed, [](Vector3i, BlockData cell, float) {
    if (cell.Id() == BlockSet::GLASS_ID) return PlayOneOf("BreakGlass");
    Audio::PlayAppeared(static_cast<uint8_t>(cell.Id()));
  });
  Listen(BlockCrushParticles::Instance()->Hit, Audio::PlayHit);
}

void GameSounds::HearPlayer() {
  Listen(_player.Stepped, Audio::PlayStep);
  Listen(_player.Jumped, Audio::PlayJump);
  Listen(_player.Hurt, Audio::PlayPain);
  Listen(_hand.Eat, [this] {
    const SharedStack meal = _player.Inventory().CurrentItem();
    PlayOneOf(meal && meal->ItemId() == BlockSet::BucketMilk ? "Drink" : "Eat");
  });
  Listen(_hand.BowDrawn, Audio::PlayPullingBow);
  Listen(_hand.BowReleased, [this] {
    if (!_player.IsDead()) Audio::PlayBowShot();
  });
  Listen(DroppableItem::ItemPickedUp(), [](DroppableItem&) { Audio::PlayPickup(); });
}

// ---- What nobody says, but can be seen ----

void GameSounds::OnFrame() {
  HearFall();
  HearMusic();
}

void GameSounds::HearFall() {
  constexpr float kHeardFrom = 0.5f;  // blocks, up to the last tick in the air
  const float fallen = std::exchange(_fallDistance, _player.FallDistance);
  const bool wasInWater = std::exchange(_isInWater, _player.IsInWater);
  if (fallen < kHeardFrom || _fallDistance >= fallen) return;
  if (_isInWater && !wasInWater) return PlayOneOf("Splash");
  if (_player.IsGrounded) Audio::PlayGrounded();
}

// The settings have one switch for all that is heard.
void GameSounds::HearMusic() {
  const bool isSoundOn = OptionsStorage::IsSoundEnabled();
  if (std::exchange(_isSoundOn, isSoundOn) == isSoundOn) return;
  isSoundOn ? Audio::PlayMusicAudioClip(SoundClip::Find("Music")) : Audio::StopMusic(1);
}
