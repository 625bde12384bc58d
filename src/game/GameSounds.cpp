#include "game/GameSounds.h"

#include <string_view>
#include <utility>

#include "core/Audio.h"
#include "core/settings/OptionsStorage.h"
#include "engine/platform/Sound.h"
#include "entities/things/DroppableItem.h"
#include "player/HeldItem.h"
#include "player/Player.h"
#include "render/BlockCrushParticles.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"

namespace {

std::string_view MaterialOf(int blockId) {
  using namespace BlockSet;
  switch (blockId) {
    case GLASS_ID:
      return "Glass";
    case GRASS_ID:
    case LEAVES_ID:
    case CACTUS_ID:
    case LEAVES_JUNGLE_ID:
    case MELON_ID:
      return "Grass";
    case WOOD_ID:
      return "Wood";
    case STONE_ID:
      return "Stone";
    default:
      return "Earth";  // sand, gravel, earth and all others
  }
}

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
  Listen(_map.SetBlockEvent, [](const BlockChange& change) {
    if (change.id != BlockSet::AIR_ID && change.id != change.previousId) Audio::PlayAppeared(MaterialOf(change.id));
  });
  Listen(_map.BlockCrushed, [](Vector3i, BlockData cell, float) {
    if (cell.Id() == BlockSet::GLASS_ID) return PlayOneOf("BreakGlass");
    Audio::PlayAppeared(MaterialOf(cell.Id()));
  });
  Listen(BlockCrushParticles::Instance()->Hit, [](uint8_t id) { Audio::PlayHit(MaterialOf(id)); });
}

void GameSounds::HearPlayer() {
  Listen(_player.Stepped, [](uint8_t id) { Audio::PlayStep(MaterialOf(id)); });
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
