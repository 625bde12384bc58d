// The game's sounds and its music, as loud as the settings want them. Whoever makes a sound calls:
//
//   Audio::PlayButtonClick();
//   Audio::PlayStep("Stone");
//   Audio::PlaySoundAudioClip(SoundClip::Find("DoorOpen"));
//
// While sound is off in the settings, nothing begins. What happens in a world is heard by itself: see GameSounds.h.
//
// Main thread only.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/Maths.h"

class SoundClip;

namespace Audio {

// ---- Buttons, and the player ----
void PlayButtonClick();
void PlayCoinsPurchase();
void PlayPickup();
void PlayJump();
void PlayGrounded();  // nothing calls this yet
void PlayPullingBow();
void PlayBowShot();
void PlayPain();  // every other time

// ---- Blocks, by what they sound like: "Glass", "Grass", "Wood", "Stone" or "Earth" ----
void PlayStep(std::string_view material);
void PlayHit(std::string_view material);       // struck, but not broken
void PlayAppeared(std::string_view material);  // set down, or broken; nothing calls this yet

// ---- Any clip ----
struct Playing {
  std::optional<float> volume;  // 0 to 1, else that of the settings
  bool isLoop = false;          // until StopAudioClip; a loop that plays already is not doubled
  float delay = 0;              // seconds
  float pitch = 1;
  std::optional<Vector3> place;  // in the scene, else it is everywhere
};
// Returns the clip's length in seconds; 0 when nothing plays.
float PlaySoundAudioClip(const SoundClip* clip, const Playing& how = {});
void StopAudioClip(const SoundClip* clip);
bool IsPlaying(const SoundClip* clip);
// One of several variants at random; nothing plays when there are none.
const SoundClip* GetRandomSound(const std::vector<const SoundClip*>& clips);

// ---- All of them ----
void StopSounds();
void PlaySounds();   // loops that were stopped play again
void PauseSounds();  // with the music
void ResumeSounds();

// ---- Music: one piece at a time, round and round, unless its volume is 0 in the settings. Nothing plays any yet. ----
void PlayMusicAudioClip(const SoundClip* clip);  // goes on when it plays already
void PlayMusic(float fadeTime);                  // the last piece, from its beginning; seconds until it is loud
void StopMusic(float fadeTime);
float MusicVolume();
void SetMusicVolume(float volume);  // at once

}  // namespace Audio
