/*
 * Plays clips on a pool of voices, and music on one source of its own. The named sounds look up a
 * clip and hand it to PlaySoundAudioClip, which asks the settings, picks a voice, sets it up and
 * starts it. A voice is free again once it is silent, but a loop keeps its voice until
 * StopAudioClip, even while StopSounds has silenced it. The music remembers its clip and whether
 * it is on, so it can be faded out and begun again.
 */
#include "core/Audio.h"

#include <algorithm>
#include <deque>
#include <string>

#include "core/settings/OptionsStorage.h"
#include "engine/Random.h"
#include "engine/platform/Sound.h"

namespace Audio {

// ---- Sources: taken again as soon as they are silent ----

namespace {

struct Voice {
  SoundSource source;
  bool isLoop = false;  // then it is taken until StopAudioClip

  bool IsTaken() const { return isLoop || source.IsPlaying(); }
  // A free voice may still have its last clip, so the clip alone does not say that it is in use.
  bool Holds(const SoundClip* clip) const { return IsTaken() && source.Clip() == clip; }
};

// A deque leaves its elements in place when it grows at the end, so references to voices stay
// valid. It is never deleted, so it is still there while other statics are destroyed at exit.
std::deque<Voice>& Voices() {
  static auto& voices = *new std::deque<Voice>;
  return voices;
}

// The pool grows only when all voices are taken and never shrinks.
Voice& FreeVoice() {
  for (Voice& voice : Voices()) {
    if (!voice.IsTaken()) return voice;
  }
  return Voices().emplace_back();
}

Voice* FindLoop(const SoundClip* clip) {
  const auto found = std::ranges::find_if(Voices(), [&](Voice& voice) { return voice.isLoop && voice.Holds(clip); });
  return found == Voices().end() ? nullptr : &*found;
}

}  // namespace

// ---- Any clip ----

float PlaySoundAudioClip(const SoundClip* clip, const Playing& how) {
  if (!OptionsStorage::IsSoundEnabled() || !clip) return 0;
  if (Voice* loop = how.isLoop ? FindLoop(clip) : nullptr) {
    // A loop silenced by StopSounds begins again on its own voice, with the volume, pitch and
    // place it had; those in how are not used.
    return loop->source.IsPlaying() ? clip->Seconds() : loop->source.Play(clip);
  }
  Voice& voice = FreeVoice();
  // Everything is set each time, since a voice used before still has the values of its last clip.
  voice.isLoop = how.isLoop;
  voice.source.SetVolume(how.volume.value_or(OptionsStorage::SoundVolume()));
  voice.source.SetLooping(how.isLoop);
  voice.source.SetPitch(how.pitch);
  voice.source.SetPosition(how.place);
  return voice.source.Play(clip, how.delay);
}

// The same clip may sound on several voices, so the search goes on after the first. Clearing
// isLoop is what gives a loop's voice back to the pool.
void StopAudioClip(const SoundClip* clip) {
  for (Voice& voice : Voices()) {
    if (!voice.Holds(clip)) continue;
    voice.source.Stop();
    voice.isLoop = false;
  }
}

bool IsPlaying(const SoundClip* clip) {
  return std::ranges::any_of(Voices(), [&](const Voice& voice) { return voice.Holds(clip); });
}

const SoundClip* GetRandomSound(const std::vector<const SoundClip*>& clips) {
  // The index must stay below the size, so this counts on Int leaving out its upper end: 0 to 2
  // for three clips.
  return clips.empty() ? nullptr : clips[static_cast<size_t>(Random::Int(0, static_cast<int>(clips.size())))];
}

// ---- All of them ----

void StopSounds() {
  for (Voice& voice : Voices()) voice.source.Stop();
}

void PlaySounds() {
  for (Voice& voice : Voices()) {
    if (voice.isLoop && !voice.source.IsPlaying()) voice.source.Play(voice.source.Clip());
  }
}

void PauseSounds() {
  Sounds::PauseAll();
}
void ResumeSounds() {
  Sounds::ResumeAll();
}

// ---- Buttons, and the player ----

void PlayButtonClick() {
  PlaySoundAudioClip(SoundClip::Find("ButtonClick"));
}
void PlayCoinsPurchase() {
  PlaySoundAudioClip(SoundClip::Find("CoinsPurchase"));
}
void PlayPickup() {
  PlaySoundAudioClip(SoundClip::Find("PickupBlockDrop"));
}
void PlayJump() {
  PlaySoundAudioClip(SoundClip::Find("JumpBegin"));
}
void PlayGrounded() {
  PlaySoundAudioClip(SoundClip::Find("JumpEnd"));
}
void PlayPullingBow() {
  PlaySoundAudioClip(SoundClip::Find("PullingBow"));
}
void PlayBowShot() {
  PlaySoundAudioClip(SoundClip::Find("BowShot"));
}
void PlayPain() {
  if (Random::Int(0, 2) == 0) PlaySoundAudioClip(GetRandomSound(SoundClip::FindAll("Pain")));
}

// ---- Blocks ----

namespace {

void PlayMaterialRandomSound(const char* action, std::string_view material, float volume, float speed) {
  // "Step" and "Stone" look for "StepStone". When no clip is found, the null passes through and
  // nothing plays.
  const auto& clips = SoundClip::FindAll(std::string(action).append(material));
  PlaySoundAudioClip(GetRandomSound(clips), {.volume = volume, .pitch = speed});
}

}  // namespace

void PlayStep(std::string_view material) {
  // A fifth of the volume in the settings: 0.5 there gives 0.1.
  constexpr float kVolume = 0.2f, kSpeed = 1;
  PlayMaterialRandomSound("Step", material, OptionsStorage::SoundVolume() * kVolume, kSpeed);
}

void PlayHit(std::string_view material) {
  constexpr float kVolume = 0.2f, kSpeed = 0.65f;
  PlayMaterialRandomSound("Dig", material, OptionsStorage::SoundVolume() * kVolume, kSpeed);
}

void PlayAppeared(std::string_view material) {
  PlayMaterialRandomSound("Place", material, 1, 1);
}

// ---- Music ----

namespace {

struct Music {
  SoundSource source;
  const SoundClip* clip = nullptr;
  bool isOn = false;  // and not fading away

  void Begin() {
    source.SetLooping(true);
    source.Play(clip);
    isOn = true;
  }
};

Music& TheMusic() {
  static auto& music = *new Music;
  return music;
}

}  // namespace

void PlayMusicAudioClip(const SoundClip* clip) {
  constexpr float kFadeTime = 1;
  if (TheMusic().isOn && TheMusic().clip == clip) return;
  // Kept even while music is off in the settings, so that a later PlayMusic knows the piece.
  TheMusic().clip = clip;
  PlayMusic(kFadeTime);
}

void PlayMusic(float fadeTime) {
  if (!OptionsStorage::IsMusicEnabled()) return;
  // Silent before it begins, or the start would be heard at the old volume ahead of the fade.
  TheMusic().source.SetVolume(0);
  TheMusic().Begin();
  TheMusic().source.FadeTo(OptionsStorage::MusicVolume(), fadeTime);
}

void StopMusic(float fadeTime) {
  if (!OptionsStorage::IsMusicEnabled()) return;
  TheMusic().source.SetVolume(OptionsStorage::MusicVolume());
  TheMusic().source.FadeTo(0, fadeTime);
  // Off from here on, though the source still fades; asking for the same piece meanwhile begins it
  // anew.
  TheMusic().isOn = false;
}

float MusicVolume() {
  return TheMusic().source.Volume();
}

void SetMusicVolume(float volume) {
  // The old volume must be read before the new one is set. From 0 to 0.5 the piece begins again;
  // from 0.3 to 0.5 it just gets louder.
  if (volume > 0 && (!TheMusic().isOn || MusicVolume() == 0)) TheMusic().Begin();
  TheMusic().source.SetVolume(volume);
}

}  // namespace Audio
