/*
 * Ties events of the map, the player, the held item and dropped items to calls on Audio, all of
 * them once at creation. Steps and blows carry a block id, which is first turned into the name of
 * a material.
 */
#include "game/GameSounds.h"

#include <string_view>

#include "core/Audio.h"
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

}  // namespace

void GameSounds::OnCreated() {
  HearBlocks();
  HearPlayer();
}

void GameSounds::HearBlocks() {
  Listen(_map.Sounded, [](std::string_view clip, Vector3i position) {
    Audio::PlaySoundAudioClip(SoundClip::Find(clip), {.place = Vector3i::Map2ScenePosition(position)});
  });
  // The particles must exist before this component is created, since their instance is used here
  // at once.
  Listen(BlockCrushParticles::Instance()->Hit, [](uint8_t id) { Audio::PlayHit(MaterialOf(id)); });
}

void GameSounds::HearPlayer() {
  Listen(_player.Stepped, [](uint8_t id) { Audio::PlayStep(MaterialOf(id)); });
  Listen(_player.Jumped, Audio::PlayJump);
  Listen(_player.Hurt, Audio::PlayPain);
  Listen(_hand.BowDrawn, Audio::PlayPullingBow);
  Listen(_hand.BowReleased, [this] {
    // Death is looked up when the bow is released, not when it is drawn, so a player who dies in
    // between lets go in silence.
    if (!_player.IsDead()) Audio::PlayBowShot();
  });
  Listen(DroppableItem::ItemPickedUp(), [](DroppableItem&) { Audio::PlayPickup(); });
}
